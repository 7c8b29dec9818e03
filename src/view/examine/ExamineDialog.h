#pragma once

#include "rules/talk/Profile.h"
#include "view/BaseView.h"
#include "widget/TabButtonGroup.h"

// Another player's profile: a header and one of four pages.
class ExamineDialog : public BaseDialog {
 public:
  explicit ExamineDialog(Profile profile);

 private:
  void showPage(int tab);

  Profile profile_;
  Node& page_;
  TabButtonGroup tabs_{[this](int tab) { showPage(tab); }};
};

// Asks the server for that player and shows them.
void examine(PlayerId player);
