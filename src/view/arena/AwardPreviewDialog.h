#pragma once

#include <vector>

#include "rules/Ranking.h"
#include "view/BaseView.h"
#include "widget/ListView.h"

// What the places of the arena bring every night.
class AwardPreviewDialog : public BaseDialog {
 public:
  AwardPreviewDialog();

 private:
  const std::vector<RankBandAward>& bands_;
  ListView list_;
};
