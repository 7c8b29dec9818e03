/*
 * Lets a new commander choose a portrait and a name. choose() marks the portrait and may call
 * drawName(), which fills in a random name and asks the server whether it is free. drawn_
 * remembers that name, and comparing it with the input tells whether the player has typed another.
 * confirm() sends what stands in the input.
 */
#include "view/guide/noviceGuide/CreateRole.h"

#include <random>

#include "controller/LoginController.h"
#include "manager/Game.h"
#include "rules/Lengths.h"
#include "rules/RandomName.h"
#include "view/common/Breathe.h"
#include "widget/InputBox.h"

namespace {

constexpr int kPortraits = 4;

}  // namespace

CreateRole::CreateRole()
    : BaseView("view/guide/noviceGuide/CreateRole"),
      name_(addInput(layout().find("xsyd_0004_5"), "请输入名称", int(longestRoleName), 12)) {
  for (int i = 1; i <= kPortraits; ++i) {
    layout().find<Widget>("roleBg_" + std::to_string(i)).onClick([this, i] { choose(i); });
  }
  layout().find<Widget>("randomNameBtn").onClick([this] { drawName(); });
  layout().find<Button>("confirmBtn").onClick([this] { confirm(); });
  choose(1);
}

void CreateRole::choose(int portrait) {
  // Names depend only on whether the portrait is a woman's, so a switch between two alike keeps
  // the name. Zero means that nothing was chosen yet, which makes the constructor's call draw the
  // first one.
  const bool otherNames = portrait_ == 0 || isWoman(portrait) != isWoman(portrait_);
  portrait_ = portrait;
  for (int i = 1; i <= kPortraits; ++i) {
    layout()
        .find<Sprite>("frame_" + std::to_string(i))
        .setPicture(i == portrait ? "Resources/guide/xsyd_0001.png"
                                  : "Resources/guide/xsyd_00014.png");
  }
  Node& chosen = layout().find("role_" + std::to_string(portrait));
  // An earlier breath may have stopped halfway, so the figure starts again from rest.
  chosen.setScale(1);
  chosen.setPosition({});
  breathing_ = breathe(chosen);
  // A name that the player has typed stays.
  if (otherNames && name_.text() == drawn_) drawName();
}

void CreateRole::drawName() {
  Random random(std::random_device{}());
  drawn_ = ::drawName(tables().of<RandomName>(), isWoman(portrait_), random);
  name_.setText(drawn_);
  offering_ =
      requests().sendQuietly("role.offer_name", {{"name", drawn_}}, [this](const Reply& reply) {
        // Draws again until a name is free, but only if the name asked about still stands in the
        // input; a late answer mustn't overwrite what was typed.
        if (!reply.get<bool>("free") && name_.text() == drawn_) drawName();
      });
}

void CreateRole::confirm() {
  loginService().createRole(name_.text(), portrait_, [] { startPlaying(); });
}
