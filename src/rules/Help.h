#pragma once

#include <string>
#include <vector>

class Record;
class Tables;

// The rules that a screen's help button shows, a row of `module_rules`.
struct ModuleRules {
  static constexpr const char* table = "module_rules";

  int id;
  std::string title;
  std::string content;  // numbered lines

  static ModuleRules read(const Record& record);
};

struct HelpAnswer {
  std::string text;
  int icon;  // the feature it points to
};
struct HelpQuestion {
  std::string title;
  std::vector<HelpAnswer> answers;
};
struct HelpCategory {
  std::string title;
  std::vector<HelpQuestion> questions;
};

// The game help that the settings open, grouped from `help`.
std::vector<HelpCategory> gameHelp(const Tables& tables);
