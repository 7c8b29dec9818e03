#include "view/achievement/UpgradeDescDialog.h"

#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/garage/TankSet.h"
#include "utils/AwardUtils.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"

UpgradeDescDialog::UpgradeDescDialog(SetId set)
    : BaseDialog("view/achievement/UpgradeDescDialog"), set_(set) {
  auto& name = find("Image_2").make<Text>("", 22);
  name.setName("setName");
  name.setPosition({177, 18});
  find<Button>("Btn_upgrade").onClick([this] { raise(); });
  useFrame(6, "Resources/achievement/raise.png");
  closeOutside();
  changed_ = user().onChange([this] { showStep(); });
  showStep();
}

void UpgradeDescDialog::showStep() {
  const int star = starOf(user().player(), set_);
  find<Text>("setName").setText(tables().of<TankSet>().at(set_).name +
                                (star == highestSetStar ? "  已达最高品质" : ""));
  // Before the first star and after the last there is nothing to show.
  const auto column = [&](int first, int of) {
    const SetStar* row = tables().of<SetStar>().find(SetStar::key(set_, of));
    for (int i = 0; i < 3; ++i) {
      const SetStar::Bonus bonus = row ? row->bonuses[size_t(i)] : SetStar::Bonus{};
      const bool has = bonus.type != AttributeType::None;
      find<Text>("Text_" + std::to_string(first + i))
          .setText(has ? gainText(bonus.type, bonus.amount) : "");
    }
  };
  column(1, star);
  column(4, star + 1);
  if (star == 0) find<Text>("Text_1").setText("未激活");
  for (const char* ofNext : {"Text_1_0_0", "zctjcj_0012_1", "Text_3_0"}) {
    find(ofNext).setVisible(star < highestSetStar);
  }

  const AwardList price = priceOfStar(tables(), user().player(), set_);
  find("Price").setVisible(!price.empty());
  find<Text>("Price_num").setText(price.empty() ? "" : std::to_string(price[0].num));
  if (!price.empty()) {
    const bool enough = user().amount(price[0].type) >= price[0].num;
    find<Sprite>("Price").setPicture(coinPicture(price[0].type));
    find<Text>("Price_num").setTextColor(enough ? ink::kWhite : ink::kRed);
  }
  find<Text>("Text_3_0").setText(star == 0 ? "激活不消耗精铁" : "升级消耗：精铁");
  find<Sprite>("pinzhishengji_1")
      .setPicture(star == 0 ? "Resources/achievement/activate.png"
                            : "Resources/common/txt/pinzhishengji.png");
  const auto no = whyNotRaiseSet(tables(), user().player(), set_, user().now());
  find<Button>("Btn_upgrade").setEnabled(no != setAtItsTop && no != setIncomplete, wordsOf(no));
}

void UpgradeDescDialog::raise() {
  if (request_) return;
  const int star = starOf(user().player(), set_);
  request_ = requests().send("tank_set.raise", {{"set", set_}}, [this, star](const Reply&) {
    const SetStar* before = tables().of<SetStar>().find(SetStar::key(set_, star));
    const SetStar& now = tables().of<SetStar>().at(SetStar::key(set_, star + 1));
    for (size_t i = 0; i < now.bonuses.size(); ++i) {
      const int64_t gain = now.bonuses[i].amount - (before ? before->bonuses[i].amount : 0);
      if (gain > 0) toastBonus(now.bonuses[i].type, gain);
    }
  });
}
