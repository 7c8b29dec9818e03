#pragma once

#include "rules/Help.h"
#include "view/template/ListDialog.h"

// The game help: its questions, by category.
class GameHelpDialog : public ListDialog {
 public:
  GameHelpDialog();

 private:
  std::vector<HelpCategory> help_;
};

// The answer to one of them, a line for each way.
class HelpAnswerDialog : public ListDialog {
 public:
  explicit HelpAnswerDialog(HelpQuestion question);

 private:
  HelpQuestion question_;
};
