#include "view/service_war/Welfare.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/common/AwardRow.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr Size kCell{575, 277};

// "11-23 20:00", Chinese time.
std::string dateText(Time time) {
  const std::time_t local = time + hours(8);
  std::tm parts{};
  gmtime_r(&local, &parts);
  char text[16];
  std::strftime(text, sizeof text, "%m-%d %H:%M", &parts);
  return text;
}

class AwardsCell : public BaseItem {
 public:
  explicit AwardsCell(const WelfareGift& gift) : BaseItem("view/service_war/AwardsCell") {
    find<Text>("name").setText(gift.giver.empty() ? "众位指挥官" : gift.giver);
    find<Text>("time").setText(dateText(gift.time));
    Node& awards = find("listContent");
    const Size size = awards.size();
    addAwardRow(awards, {size.width / 2, size.height / 2}, welfareOf(tables(), gift));
  }
};

}  // namespace

Welfare::Welfare()
    : BaseDialog("view/service_war/Welfare"),
      list_(find("contentLayer"), {0, 0, 587, 347}, {.size = kCell},
            [this](int row) { return std::make_unique<AwardsCell>(gifts_[size_t(row)]); }),
      title_(find("Image_2").make<Text>("全服福利", 32)) {
  find<Text>("backBtn").onClick([this] { close(); });
  auto& button = find<Button>("getrawardsBtn");
  button.setEnabled(false, "正在查看福利");
  button.onClick([this] { claim(); });
  // The design's frame is four pieces that leave gaps: one frame holds the header and the face.
  for (const char* piece : {"Image_3", "Image_4", "Image_5"}) find(piece).setVisible(false);
  Node &face = find("Image_1"), &header = find("Image_2");
  header.setSize({face.size().width, header.size().height});
  header.setPosition({face.size().width / 2, face.size().height + header.size().height / 2});
  addRim(face, header.size().height);
  title_.setStyle(type::heading(ink::kGold));
  title_.setPosition({header.size().width / 2, 42});
  useCloseControl();
  loading_ = requests().send("cross.open", {}, [this](const Reply& reply) {
    gifts_ = reply.get<std::vector<WelfareGift>>("gifts");
    show();
  });
}

void Welfare::show() {
  find<Button>("getrawardsBtn").setEnabled(!gifts_.empty(), wordsOf(noWelfare));
  list_.show(int(gifts_.size()));
  title_.setText(gifts_.empty() ? "暂无全服福利" : "全服福利");
}

void Welfare::claim() {
  request_ = requests().send("cross.claim_welfare", {}, [this](const Reply& reply) {
    gifts_.clear();
    show();
    showAwards(reply.awards());
  });
}
