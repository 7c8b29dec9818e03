#include "view/mine/PlunderLogCell.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Sprite.h"
#include "rules/battle/FightRecord.h"
#include "rules/mine/Mine.h"
#include "utils/NumberText.h"
#include "view/common/TouchArea.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr float kLeft = 39;  // a row is narrower than its list

std::string agoText(Time passed) {
  if (passed < minutes(1)) return "（刚刚）";
  if (passed < hours(1)) return "（" + std::to_string(passed / minutes(1)) + "分钟前）";
  if (passed < days(1)) return "（" + std::to_string(passed / hours(1)) + "小时前）";
  return "（" + std::to_string(passed / days(1)) + "天前）";
}

struct Words {
  std::string text;
  Color color;
};

Words wordsOf(const RaidNews& raid) {
  const std::string mine = raid.rareMine ? "稀有矿" : "矿区";
  const std::string silver = shortNumber(raid.silver) + "银币";
  if (raid.isOwn) {
    return raid.succeeded
               ? Words{"掠夺了" + raid.name + "的" + mine + "，获得" + silver, ink::kGreen}
               : Words{"掠夺" + raid.name + "的" + mine + "，被对方击退", ink::kWhite};
  }
  if (!raid.succeeded) return {raid.name + "进攻您的" + mine + "，已被击退", ink::kGreen};
  const std::string took = raid.rareMine ? "夺走了您的" : "洗劫了您的";
  return {raid.name + took + mine + "，损失" + silver, ink::kRed};
}

}  // namespace

std::string textOf(const RaidNews& raid) {
  return wordsOf(raid).text;
}

PlunderLogCell::PlunderLogCell(const RaidNews& raid, Time now, std::function<void()> watch,
                               std::function<void()> revenge)
    : BaseItem("view/mine/PlunderLogCell") {
  layout().setPosition({kLeft, 0});
  const Words words = wordsOf(raid);
  auto& line = find("bg").make<Text>();
  line.setName("words");
  line.setStyle(type::text(words.color));
  line.setAnchor({0, 0.5f});
  line.setPosition({40, 92});
  line.setMaxWidth(610);
  line.setText(words.text);
  find<Text>("time").setText(agoText(std::max<Time>(0, now - raid.time)));
  auto& view = find<Button>("viewBtn");
  view.onClick(std::move(watch));
  view.setVisible(mayWatch(raid.time, now));
  if (!revenge) return;
  auto& way = find("bg").make<Text>("前去复仇", 24);
  way.setName("revenge");
  way.setTextColor(ink::kGreen);
  way.setAnchor({0, 0.5f});
  way.setPosition({40, 38});
  way.onClick(std::move(revenge));
  auto& arrow = way.make<Sprite>("Resources/common/icon/SJ_5.png");
  arrow.setScale(0.7f);
  arrow.setPosition({way.size().width + 18, way.size().height / 2});
  addTouchArea(way, {-10, -14, way.size().width + 56, way.size().height + 28});
}
