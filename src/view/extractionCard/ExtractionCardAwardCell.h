#pragma once

#include <functional>

#include "rules/shop/Recruitment.h"
#include "view/BaseItem.h"

// The award for so many draws.
class ExtractionCardAwardCell : public BaseItem {
 public:
  static constexpr Size size{306, 508};

  ExtractionCardAwardCell(const RecruitMilestone& milestone, std::function<void()> claim);

  void showState();

 private:
  const RecruitMilestone& milestone_;
};
