#pragma once

#include "engine/Sprite.h"
#include "view/BaseView.h"
#include "view/campaign/ChapterSingleView.h"

// The way home from the campaign's screens, whose designs make it narrower than its picture.
void leadHome(ImageView& button);

// The campaign, a chapter a page.
class ChapterView : public BaseView {
 public:
  ChapterView();  // opens the page of the next fight
  explicit ChapterView(ChapterId chapter);
  void fit() override;
  std::optional<SoundType> music() const override { return SoundType::Campaign; }

 private:
  void show(ChapterId chapter);
  void showArrows();
  void turn(int pages);

  ChapterId chapter_{};
  ChapterSingleView* page_ = nullptr;
  ChapterSingleView* left_ = nullptr;  // while the page turns
  Subscription changed_, turning_;
};
