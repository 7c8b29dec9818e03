#include "view/fightJapan/ExChestCell.h"

#include "engine/Sprite.h"
#include "view/common/RedDot.h"

ExChestCell::ExChestCell(State state, std::function<void()> tapped)
    : BaseItem("view/fightJapan/ExChestCell") {
  auto& chest = find<ImageView>("chestBtn");
  if (state == State::Opened) chest.setPicture("Resources/fight_japan/D_5.png");
  chest.onClick(std::move(tapped));
  find("light").setVisible(state == State::Reached);
  setRedDot(chest, state == State::Reached);
}
