#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseItem.h"

// The formation: one of its tanks with its equipment, and all of them to choose from.
class ExamineFormation : public BaseItem {
 public:
  explicit ExamineFormation(const Profile& profile);

 private:
  void choose(size_t tank);

  std::vector<Profile::Tank> tanks_;
  Node& shown_;
  Node& places_;
};
