/*
 * Turns a table row into a checkpoint and finds the table that holds one scene's checkpoints by
 * the scene's number. `read` takes some texts apart, so their format matters.
 */
#include "rules/campaign/Checkpoint.h"

template class Table<Checkpoint>;

Checkpoint Checkpoint::read(const Record& record) {
  constexpr int finalType = 2;
  Checkpoint stage;
  stage.id = record.id<CheckpointId>();
  stage.scene = record.integer<SceneId>("scene_id");
  const std::string place = record.text("show_no");  // "3_10"
  // Takes what follows the underscore: "3_10" gives 10. Without an underscore `npos + 1` wraps to
  // 0 and the whole text is parsed; without a number `stoi` throws.
  stage.position = std::stoi(place.substr(place.find('_') + 1));
  stage.isFinal = record.integer("type") == finalType;
  stage.name = record.text("name");
  stage.story = record.text("desc");
  // "Text|Name" becomes the story "Text" and the signature "Name", which must be copied before the
  // story is cut.
  if (const auto end = stage.story.find('|'); end != std::string::npos) {
    stage.signature = stage.story.substr(end + 1);
    stage.story.resize(end);
  }
  stage.picture = record.integer("icon");
  stage.background = record.integer("bg_icon_id");
  stage.level = record.integer("level");
  stage.exp = record.integer<int64_t>("exp");
  stage.firstExp = record.integer<int64_t>("first_exp");
  stage.award = record.awards("award");
  stage.firstAward = record.awards("first_award");
  AwardList drop = record.awards("drop_award");
  // Without awards the optional stays empty and the rate isn't read.
  if (!drop.empty()) stage.drop = {std::move(drop), record.integer("drop_rate")};
  stage.next = record.integer<CheckpointId>("next_checkpoint_id");
  stage.enemies = readEnemySlots(record);
  return stage;
}

std::string Checkpoint::number() const {
  return std::to_string(static_cast<int>(scene)) + "-" + std::to_string(position);
}

const Table<Checkpoint>& checkpointsOf(const Tables& tables, SceneId scene) {
  return tables.of<Checkpoint>("checkpoint/checkpoint_" + std::to_string(static_cast<int>(scene)));
}
