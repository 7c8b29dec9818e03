#include "view/mine/RareMineCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/mine/RareMine.h"
#include "view/common/RedDot.h"
#include "view/template/Parts.h"

RareMineCell::RareMineCell(const RareMineState& mine, Time now, std::function<void()> tapped)
    : BaseItem("view/mine/RareMineCell") {
  auto& picture = find<ImageView>("mineBg");
  picture.setPicture(pictureOfRareMine(mine.mine));
  picture.onClick(std::move(tapped));
  auto& name = find<Text>("name");
  name.setMaxWidth(164);
  name.setText(mine.isFree() ? "无人占领" : mine.name);
  const bool isOwn = mine.player == user().commander().id;
  name.setTextColor(isOwn ? ink::kGreen : mine.isFree() ? ink::kGold : ink::kWhite);
  const int64_t earned = mine.isFree() ? 0 : rareEarnings(tables(), mine.mine, mine.since, now);
  const int64_t cap = rareCap(tables(), mine.mine);
  find<LoadingBar>("bar").setPercent(float(earned * 100 / cap));
  setRedDot(find("info"), isOwn && earned >= cap);
}

const char* pictureOfRareMine(int mine) {
  if (isRich(mine)) return "Resources/mine/lead_mine.png";
  return placeOf(mine) % 3 ? "Resources/mine/general_mine.png" : "Resources/mine/open_mine.png";
}
