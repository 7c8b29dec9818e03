#include "view/fightJapan/ChestInfoDialog1.h"

#include "engine/Text.h"
#include "rules/modes/Expedition.h"

ChestInfoDialog1::ChestInfoDialog1(const ExpeditionChest& chest)
    : BaseDialog("view/fightJapan/ChestInfoDialog1") {
  find<Text>("coinTxt").setText(std::to_string(chest.coins.at(0).num));
  useFrame(5);
  closeOutside();
}
