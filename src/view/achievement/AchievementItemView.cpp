#include "view/achievement/AchievementItemView.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/data/Tables.h"
#include "view/achievement/AttributeListDialog.h"
#include "view/achievement/PictureView.h"
#include "view/achievement/UpgradeDescDialog.h"
#include "view/common/RedDot.h"
#include "view/common/TankItem.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {
constexpr int kPlaces = 6;
constexpr Vec2 kNote{53, 132}, kStars{470, 132};  // where the lower cards would lie
}  // namespace

AchievementItemView::AchievementItemView(const TankSet& set)
    : BaseItem("view/achievement/AchievementItemView") {
  const int star = starOf(user().player(), set.id);
  find<Text>("Name").setText(set.name);
  showTanks(set);
  showStar(set, star);
  auto& raise = find<Button>("Btn_upgrade");
  raise.onClick([id = set.id] { openView<UpgradeDescDialog>(id); });
  if (star == 0)
    raise.find<Sprite>("pinzhishengji_50").setPicture("Resources/achievement/activate.png");
  find<Button>("Btn_Attruite").onClick([id = set.id] { openView<AttributeListDialog>(id); });
  makeRedDot(raise, Vec2{146, 58})
      .setVisible(!whyNotRaiseSet(tables(), user().player(), set.id, user().now()));
}

void AchievementItemView::showTanks(const TankSet& set) {
  for (int i = 0; i < kPlaces; ++i) {
    Node& card = find("Item" + std::to_string(i + 1));
    card.setVisible(i < int(set.tanks.size()));
    if (!card.visible()) continue;
    const TankId tank = set.tanks[size_t(i)];
    showTankItem3(card, tank, hadTank(user().player(), tank), false);
    card.find<ImageView>("Tank/fatherSprite").onClick([tank] { openCatalogueTip(tank); });
  }
}

void AchievementItemView::showStar(const TankSet& set, int star) {
  find<Text>("Quality").setText("当前品质：" + std::string(nameOfStar(star)));
  const SetStar* now = star ? &tables().of<SetStar>().at(SetStar::key(set.id, star)) : nullptr;
  constexpr std::array lines = {"Actack", "Defense", "Blood"};
  for (size_t i = 0; i < lines.size(); ++i) {
    const bool has = now && now->bonuses[i].type != AttributeType::None;
    find<Text>(lines[i]).setText(has ? std::string(nameOf(now->bonuses[i].type)) + " + " +
                                           std::to_string(now->bonuses[i].amount)
                                     : "");
  }

  auto& note = layout().make<Text>();
  note.setName("note");
  note.setStyle(type::text(ink::kQuiet));
  note.setAnchor({0, 0.5f});
  note.setPosition(kNote);
  const int missing = int(set.tanks.size()) - tanksHad(user().player(), set);
  if (star > 0) {
    note.setText("全体战车永久提升属性");
  } else if (missing > 0) {
    note.setText("再获得" + std::to_string(missing) + "辆战车即可激活");
  } else {
    note.setText("战车已集齐，可以激活！");
    note.setTextColor(ink::kGreen);
  }
  for (int i = 1; i <= highestSetStar; ++i) {
    auto& sprite = layout().make<Sprite>(i <= star ? "Resources/achievement/star_on.png"
                                                   : "Resources/achievement/star_off.png");
    sprite.setPosition(kStars + Vec2{52 * float(i), 0});
  }
}
