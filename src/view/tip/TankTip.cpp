#include "view/tip/TankTip.h"

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"
#include "rules/garage/Decomposition.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/Entrance.h"
#include "view/common/AwardItem.h"

namespace {

constexpr float kGap = 6;

// Name, class, stars and the values at the start.
class TankTipCell : public BaseItem {
 public:
  static constexpr float height = 208;

  explicit TankTipCell(const TankModel& tank) : BaseItem("view/tip/TankTipCell") {
    const auto set = [&](const char* name, const std::string& text) -> Text& {
      auto& node = layout().find<Text>(name);
      node.setText(text);
      return node;
    };
    Text& name = set("tankName", tank.name);
    name.setTextColor(colorOf(tank.quality));
    name.setMaxWidth(176);
    set("tankType", nameOf(tank.type));
    set("attack", std::to_string(tank.initial[AttributeType::Attack]));
    set("defense", std::to_string(tank.initial[AttributeType::Defence]));
    set("blood", std::to_string(tank.initial[AttributeType::Hp]));
    // Their names don't follow their places.
    constexpr std::array stars = {"star1", "star3", "star2", "star4", "star5", "star6"};
    for (int i = 0; i < int(stars.size()); ++i) {
      layout().find(stars[i]).setVisible(i < tank.star);
    }
  }
};

// A label and a text of any length, which hang from the cell's origin.
class DescribeCell : public BaseItem {
 public:
  DescribeCell(std::string_view title, std::string_view text, float width)
      : BaseItem("view/tip/DescribeCell") {
    auto& label = layout().find<Text>("title");
    auto& description = layout().find<Text>("des");
    label.setText(title);
    description.setBox(Size{width - description.position().x, 0});
    description.setText(text);
    for (Text* part : {&label, &description}) {
      part->setAnchor({0, 1});
      part->setPosition({part->position().x, 0});
    }
    height_ = description.size().height;
  }
  float height() const { return height_; }

 private:
  float height_;
};

// Beside the end of texts that go on below.
void showMoreSign(ScrollView& list) {
  Node& sign = list.parent()->find("moreSign");
  sign.setPosition(list.position() + Vec2{list.size().width + 4, 14});
  sign.setVisible(list.innerSize().height - list.size().height - list.offset().y > kGap);
}

}  // namespace

TankTip::TankTip(TankId id) : BaseDialog("view/tip/TankTip") {
  const auto& tank = tables().of<TankModel>().at(id);
  const auto& ordinary = tables().of<Skill>().at(tank.commonSkill);
  const auto& released = tables().of<Skill>().at(tank.compatSkill);
  const auto& talent = tables().of<Talent>().at(tank.talent);

  auto& list = layout().find<ScrollView>("scrollView");
  const float width = list.size().width - 10;
  auto& cell = list.content().make<TankTipCell>(tank);
  auto& picture = list.content().make<AwardItem>(AwardEntry{1, AwardType::Tank, int(id)});
  picture.setTouchable(false);
  std::vector<DescribeCell*> rows;
  float height = TankTipCell::height + kGap;
  const auto describe = [&](const char* title, const std::string& text) {
    rows.push_back(&list.content().make<DescribeCell>(title, text, width));
    height += rows.back()->height() + kGap;
  };
  const auto& tanks = user().get<Garage>().tanks;
  if (const auto owned = tanks.find(id); owned != tanks.end() && owned->second.spare > 0) {
    const AwardList yield = yieldOf(tables(), user().player(), {.spares = {{id, 1}}});
    const std::string when = whenOpened(ModuleType::Decomposition);
    describe("备用：", std::to_string(owned->second.spare) + "辆，每辆可分解换取" + inWords(yield) +
                           (when.empty() ? "" : "，" + when));
  }
  describe("技能：", ordinary.name + "，" + ordinary.ordinaryText());
  describe("绝技：", released.name + "，" + released.releasedText());
  describe("天赋：", talent.name + "，" + talent.text());
  if (!tank.history.empty()) describe("历史：", tank.history);

  list.setInnerSize({list.size().width, height});
  float top = list.innerSize().height - TankTipCell::height;
  cell.setPosition({0, top});
  picture.setPosition({(264 + width) / 2, top + TankTipCell::height / 2});
  for (DescribeCell* row : rows) {
    top -= kGap;
    row->setPosition({10, top});
    top -= row->height();
  }
  auto& sign = list.parent()->make<Sprite>("Resources/common/icon/SJ_5.png");
  sign.setName("moreSign");
  sign.setRotation(90);
  sign.setScale(0.8f);
  sign.keep(list.onScroll([&list] { showMoreSign(list); }));
  showMoreSign(list);
  useFrame(5);
  closeOutside();
}

void TankTip::offerReviews(std::function<void()> open) {
  constexpr float above = 42;  // the buttons, which lie across the edge
  auto& list = layout().find<ScrollView>("scrollView");
  const Vec2 place = list.position();
  list.setSize({list.size().width, place.y + list.size().height - above});
  list.setPosition({place.x, above});
  showMoreSign(list);
  const auto offer = [this](const char* name, std::function<void()> click) {
    auto& button = layout().find<Button>(name);
    button.setVisible(true);
    button.onClick(std::move(click));
  };
  offer("btn_comment", std::move(open));
  offer("btn_ok", [this] { close(); });
}
