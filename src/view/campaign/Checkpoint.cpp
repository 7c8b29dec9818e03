#include "view/campaign/Checkpoint.h"

#include "engine/Pictures.h"

namespace {

// Some letters name a picture that was never drawn.
std::string pictureOf(const Checkpoint& checkpoint) {
  const std::string path = "Resources/campaign/" + std::to_string(checkpoint.picture) + ".jpg";
  return pictures().has(path) ? path : "Resources/campaign/20.jpg";
}

}  // namespace

CheckpointCell::CheckpointCell(const Checkpoint* checkpoint)
    : BaseItem("view/campaign/Checkpoint"), area_(make<Panel>()) {
  layout().setPosition({1, 15});  // its frame begins below and left of its origin
  setSize(size);
  area_.setSize(size);
  find("image").setVisible(checkpoint != nullptr);
  find("award").setVisible(checkpoint == nullptr);
  setName("sceneAward");
  if (!checkpoint) return;
  setName("checkpoint" + std::to_string(static_cast<int>(checkpoint->id)));
  find<ImageView>("image").setPicture(pictureOf(*checkpoint));
  find<Text>("numTxt").setText(checkpoint->number());
  find<Text>("nameTxt").setText(checkpoint->name);
  find("bossSign").setVisible(checkpoint->isFinal);
}

void CheckpointCell::show(bool chosen, bool locked) {
  find("checkpointLight").setVisible(chosen);
  find("awardLight").setVisible(chosen);
  find("lockNode").setVisible(locked);
}
