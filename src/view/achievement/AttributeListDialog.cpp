#include "view/achievement/AttributeListDialog.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/garage/TankSet.h"
#include "utils/AwardUtils.h"

namespace {

constexpr float kCoin = 0.42f;  // between its label and the amount

class AttributeItem : public BaseItem {
 public:
  AttributeItem(SetId set, int star) : BaseItem("view/achievement/AttributeItem") {
    std::string line = std::string(nameOfStar(star)) + "：";
    for (const auto& bonus : tables().of<SetStar>().at(SetStar::key(set, star)).bonuses) {
      if (bonus.type != AttributeType::None) line += gainText(bonus.type, bonus.amount) + " ";
    }
    auto& info = find<Text>("Info1");
    info.setMaxWidth(750);
    info.setText(line + "（全体战车）");
    find("Price").setVisible(star > 1);
    find("Price_Num").setVisible(star > 1);
    if (star == 1) {
      find<Text>("Text_1_0").setText("所需：集齐该组战车");
      return;
    }
    const AwardEntry price = tables().of<SetStar>().at(SetStar::key(set, star - 1)).next;
    auto& coin = find<Sprite>("Price");
    coin.setPicture(coinPicture(price.type));
    coin.setScale(kCoin);
    find<Text>("Price_Num").setText(std::to_string(price.num));
  }
};

}  // namespace

AttributeListDialog::AttributeListDialog(SetId set)
    : BaseDialog("view/achievement/AttributeListDialog"),
      list_(find("Panel_1"), {0, 4, 820, 342}, {.size = {818, 79}},
            [set](int row) { return std::make_unique<AttributeItem>(set, row + 1); }) {
  find<Text>("Name").setText(tables().of<TankSet>().at(set).name);
  list_.show(highestSetStar);
  useFrame(1, "Resources/achievement/list.png");
  closeOutside();
}
