#include "view/warPicture/PictureTroopsView.h"

#include "engine/Button.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/BuyNumDialog.h"
#include "widget/ViewStack.h"

PictureTroopsView::PictureTroopsView()
    : RoadView("Resources/warPicture/title.png", "Resources/warPicture/bg.jpg",
               [this](int card) { return contentOf(card); }),
      troops_(user().get<WarPicture>().troops),
      changed_(user().onChange([this] { show(); })) {
  above(1, "刷新", [this] { exchange(); });
  above(2, "布阵", [] { openModule(ModuleType::Formation); });
  above(3, "放弃", [this] {
    confirm("放弃后不会获得任何奖励，也不返还次数，确定吗？", [this] {
      request_ = requests().send("war_picture.give_up", {}, [this](const Reply&) { close(); });
    });
  });
  showCards(int(troops_.size()));
  show();
}

RoadCard::Content PictureTroopsView::contentOf(int card) const {
  const auto slot = size_t(card);
  const PictureTroop& troop = tables().of<PictureTroop>().at(troops_[slot]);
  const Monster& unit = tables().of<Monster>("war_picture_monster").at(troop.enemies[slot]);
  const AwardLook award = lookOf(troop.award.front());
  const bool held = user().get<WarPicture>().held[slot];
  std::string stars;
  for (int star = 0; star < troop.stars; ++star) stars += "★";
  return {.picture = tankPicture(unit.fighter.tank),
          .number = stars,
          .name = troop.name,
          .state = held ? "已锁定" : award.name + "x" + shortNumber(award.count),
          .ready = held,
          .whole = true};
}

void PictureTroopsView::show() {
  const auto& picture = user().get<WarPicture>();
  if (picture.open) troops_ = picture.troops;
  const Time now = user().now();
  line("免费刷新" + std::to_string(refreshesLeft(user().player(), now)) + "次 锁定" +
       std::to_string(locksLeft(user().player(), now)) + "次");
  const int64_t own = formationPower();
  note("我方战力 " + shortNumber(own));
  setRedDot(act("出击", [this] { fight(); }), isLit("warfarejigsaws"));
  refresh();
}

void PictureTroopsView::showChosen() {
  const FightSide enemy = enemySide(tables(), troops_);
  const int64_t power = fightPower(enemy.formation);
  tell({.name = enemy.name,
        .power = "敌军战力 " + shortNumber(power),
        .advice = "获胜可得全部物资",
        .awards = awardOf(tables(), troops_)});
  const auto slot = size_t(chosen());
  auto held = user().get<WarPicture>().held;
  held[slot] = !held[slot];
  blueButton(foot(), held[slot] ? "锁定" : "解锁", [this, held] {
    request_ = requests().send("war_picture.hold", {{"held", held}});
  });
}

void PictureTroopsView::exchange() {
  const int64_t price = priceOfRefresh(user().player(), user().now());
  const auto send = [this, price] {
    request_ = requests().send("war_picture.refresh", {{"price", price}});
  };
  if (price == 0) return send();
  const Time now = user().now();
  const int locks = heldTroops(user().player()) - locksLeft(user().player(), now);  // not free
  std::string goods = refreshesLeft(user().player(), now) > 0 ? "" : "1次刷新";
  if (locks > 0) goods += (goods.empty() ? "" : "和") + std::to_string(locks) + "次锁定";
  openView<BuyNumDialog>(price, goods, send);
}

void PictureTroopsView::fight() {
  request_ = requests().send("war_picture.fight", {}, [this](const Reply& reply) {
    if (!user().get<WarPicture>().open) close();
    showFight(reply);
  });
}
