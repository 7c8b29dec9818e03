#include "view/mine/MineEventDialog.h"

#include "engine/Button.h"
#include "manager/Game.h"
#include "rules/mine/RareMine.h"
#include "view/common/AwardItem.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

MineEventDialog::MineEventDialog(int id, const AwardList& gain, bool asHolder)
    : BaseDialog("view/mine/MineEventDialog") {
  const MineEvent& event = tables().of<MineEvent>().at(id);
  Node& middle = find("container");
  // The design has neither a face nor texts.
  auto& face = middle.make<ImageView>();
  face.setPicture("Resources/common/img/get_interface_0003.png");
  face.setSlice(Rect{20, 20, 25, 25});
  face.setSize({620, 450});
  face.setPosition({0, -10});
  face.setZ(-1);
  face.setTouchable(true);
  const auto write = [&](const char* name, const std::string& string, const TextStyle& style,
                         float y) {
    auto& text = middle.make<Text>();
    text.setName(name);
    text.setStyle(style);
    text.setMaxWidth(580);
    text.setPosition({0, y});
    text.setText(string);
  };
  write("eventName", event.name, type::heading(ink::kGold), 76);
  write("eventText", asHolder ? event.holderText : event.raiderText, type::small(), 40);
  float x = -60 * float(int(gain.size()) - 1);
  for (const AwardEntry& award : gain) {
    middle.make<AwardItem>(award, true).setPosition({x, -42});
    x += 120;
  }
  find<Button>("closeBtn").onClick([this] { close(); });
  useFrame(5);
}
