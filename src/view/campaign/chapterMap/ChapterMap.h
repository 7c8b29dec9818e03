#pragma once

#include "rules/campaign/Scene.h"
#include "view/BaseItem.h"

// The land of one chapter, with its scenes joined in the order of play.
class ChapterMap : public BaseItem {
 public:
  explicit ChapterMap(ChapterId chapter);

  // A drag to either side turns the page by that many chapters.
  void onSwipe(std::function<void(int)> turn);

  void showProgress();
  void fit(Size stage);

 private:
  void showScene(const Scene& scene);

  ChapterId chapter_;
  ImageView& land_;
};
