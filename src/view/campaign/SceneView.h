#pragma once

#include "engine/ScrollView.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"
#include "service/Requests.h"
#include "view/BaseView.h"
#include "view/campaign/Checkpoint.h"

// One scene of the campaign: its checkpoints, each with the letter that tells of it, and its
// reward.
class SceneView : public BaseView {
 public:
  explicit SceneView(SceneId scene);

  void choose(const Checkpoint* checkpoint);  // null for the scene's reward

  // Whether it's the first chapter's latest scene, with nothing left to do: the next one waits on
  // the map.
  bool isBehind() const;

  void setTop(bool top) override;
  std::optional<SoundType> music() const override { return SoundType::Campaign; }

 private:
  void buildList();
  void bindButtons();
  void chooseNext();
  void leadOn();
  void showProgress();
  void showLetter();
  void showMoreSign();
  void showAward();
  void fight();

  const Scene& scene_;
  const Checkpoint* chosen_ = nullptr;
  CheckpointId shownCleared_{};  // progress when the screen was last on top
  ScrollView* list_ = nullptr;
  ScrollView* story_ = nullptr;
  float letterEnd_ = 0;                 // offset at which the closing words begin
  std::vector<CheckpointCell*> cells_;  // one for each checkpoint, then the reward's
  PendingReply request_;
  std::optional<ChapterId> opened_;  // to be announced
  Subscription changed_, scrolled_, announcing_;
};
