#include "view/legion/club/FarmView.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "widget/Toast.h"

namespace {

constexpr const char* kFields[] = {"farm_field", "farm_glory", "farm_supreme"};

const LegionHarvest& harvestOf(int card) {
  return tables().of<LegionHarvest>().rows()[size_t(card)];
}

std::string priceText(const LegionHarvest& harvest) {
  return std::to_string(harvest.price.num) + lookOf(harvest.price).name;
}

}  // namespace

FarmView::FarmView()
    : RoadView("Resources/legion/title_farm.png", "Resources/legion/farm.jpg",
               [](int card) {
                 const LegionHarvest& harvest = harvestOf(card);
                 const bool ripe = !membership().harvest.today(user().now());
                 return RoadCard::Content{
                     .picture = std::string("Resources/legion/") + kFields[card] + ".jpg",
                     .number = harvest.name,
                     .name = "军团经验+" + std::to_string(harvest.legionExp),
                     .state = ripe ? priceText(harvest) : "今日已收获",
                     .ready = ripe,
                     .numberColor = colorOf(harvest.color)};
               }),
      changed_(legionModel().onChange([this] { refresh(); })) {
  line("每日收获一次，军团共同成长");
  showCards(int(tables().of<LegionHarvest>().size()));
}

void FarmView::showChosen() {
  const LegionHarvest& harvest = harvestOf(chosen());
  std::string latest;
  for (const LegionNews& news : legionModel().state().news) {
    if (news.part != LegionPart::Farm) continue;
    latest = momentText(news.time, user().now()) + "  " + news.text;
    break;
  }
  tell({.name = harvest.name, .power = "花费 " + priceText(harvest), .advice = latest});
  note("军团" + std::to_string(legionModel().level()) + "级");
  auto& button = act("收获", [this] {
    const int kind = harvestOf(chosen()).id;
    request_ = legionModel().ask("legion.harvest", {{"kind", kind}}, [kind](const Reply&) {
      toast("收获成功，军团经验+" +
            std::to_string(tables().of<LegionHarvest>().at(kind).legionExp));
    });
  });
  button.setEnabled(!membership().harvest.today(user().now()), wordsOf(harvested));
  setRedDot(button, chosen() == 0 && isLit("legion_farm"));
}
