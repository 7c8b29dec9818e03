#pragma once

#include "view/BaseItem.h"
#include "view/campaign/chapterMap/ChapterMap.h"

// One chapter's page: its title, its chest and its map.
class ChapterSingleView : public BaseItem {
 public:
  explicit ChapterSingleView(ChapterId chapter);

  ChapterMap& map() { return map_; }
  void showProgress();
  void fit(Size stage);

 private:
  ChapterId chapter_;
  ChapterMap& map_;
};
