/*
 * Closes the guide with a group picture of the regiment and a line of greeting; the button only
 * closes the dialog. The figures are laid out from a table and share one node behind the dialog's
 * text.
 */
#include "view/guide/noviceGuide/FinishGuideDialog.h"

#include "engine/Sprite.h"
#include "view/common/Ground.h"
#include "view/style/Type.h"

namespace {

// The regiment, from the back to the front; its leader stands in the middle.
struct Place {
  const char* picture;
  Vec2 foot;
  float scale;
};
// The order matters: later figures are drawn over earlier ones, so the leader comes last and is
// also the largest.
constexpr Place kRegiment[] = {
    {"Resources/guide/role/lead_30.png", {244, 0}, 0.65f},
    {"Resources/guide/role/lead_31.png", {570, 0}, 0.65f},
    {"Resources/guide/role/lead_27.png", {110, 0}, 0.62f},
    {"Resources/guide/role/lead_28.png", {688, 0}, 0.62f},
    {"Resources/guide/role/lead_26.png", {400, 0}, 0.74f},
};

}  // namespace

FinishGuideDialog::FinishGuideDialog() : BaseDialog("view/guide/noviceGuide/FinishGuideDialog") {
  auto& group = find("bg").make<Node>("regiment");
  group.setZ(-1);  // behind what is written
  for (const Place& place : kRegiment) {
    auto& figure = group.make<Sprite>(place.picture);
    // Anchored at the bottom middle, so that each place is where the figure stands and a change of
    // scale leaves its feet on the ground.
    figure.setAnchor({0.5f, 0});
    figure.setPosition(place.foot);
    figure.setScale(place.scale);
  }
  auto& message = find("bg").make<Text>("灰雁团，听你的。", 54);
  message.setStyle(type::onPicture(type::title(ink::kGold)));
  message.setPosition({find("bg").size().width / 2, 438});
  find<Button>("confirmBtn").onClick([this] { close(); });
}
