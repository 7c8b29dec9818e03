#include "view/fightJapan/ExUserCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"

ExUserCell::ExUserCell(int head, const std::string& name, int level, const std::string& count)
    : BaseItem("view/fightJapan/ExUserCell") {
  find<ImageView>("roleIcon")
      .setPicture(head > 0 ? "Resources/user/icon_head_" + std::to_string(head) + ".png"
                           : "Resources/battle/enemy_officer.png");
  find<Text>("lvTxt").setText("LV. " + std::to_string(level));
  find<Text>("nameTxt").setMaxWidth(280);
  find<Text>("nameTxt").setText(name);
  find<Text>("idxTxt").setText(count);
}
