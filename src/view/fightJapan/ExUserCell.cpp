#include "view/fightJapan/ExUserCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "utils/HeadPicture.h"

ExUserCell::ExUserCell(int head, const std::string& name, int level, const std::string& count)
    : BaseItem("view/fightJapan/ExUserCell") {
  find<ImageView>("roleIcon")
      .setPicture(head > 0 ? headPicture(head) : "Resources/battle/enemy_officer.png");
  find<Text>("lvTxt").setText("LV. " + std::to_string(level));
  find<Text>("nameTxt").setMaxWidth(280);
  find<Text>("nameTxt").setText(name);
  find<Text>("idxTxt").setText(count);
}
