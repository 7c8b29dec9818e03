/*
 * Turns the flat rows of the help table into a tree of categories, questions and answers. gameHelp
 * first sorts the rows into nested maps by their two numbers, then walks these to build the lists
 * that it returns.
 */
#include "rules/Help.h"

#include <map>

#include "rules/data/Tables.h"

namespace {

// One line of an answer. A question is known by its category and its number there.
struct HelpLine {
  static constexpr const char* table = "help";
  int id;
  int category, question;
  std::string categoryTitle, questionTitle;
  HelpAnswer answer;
  static HelpLine read(const Record& r) {
    return {.id = r.id(),
            .category = r.integer("id1"),
            .question = r.integer("id2"),
            .categoryTitle = r.text("title1"),
            .questionTitle = r.text("title2"),
            .answer = {r.text("title3"), r.integer("icon")}};
  }
};

}  // namespace

ModuleRules ModuleRules::read(const Record& r) {
  return {.id = r.id(), .title = r.text("title"), .content = r.text("content")};
}

std::vector<HelpCategory> gameHelp(const Tables& tables) {
  // The maps put categories and questions in the order of their numbers, wherever their rows
  // stand; answers keep the order of the table.
  std::map<int, std::map<int, std::vector<const HelpLine*>>> lines;
  for (const HelpLine& line : tables.of<HelpLine>()) {
    lines[line.category][line.question].push_back(&line);
  }
  std::vector<HelpCategory> help;
  for (const auto& [category, questions] : lines) {
    help.emplace_back();
    for (const auto& [question, answers] : questions) {
      // Each row repeats the titles, so the first answer's will do. The list has at least one, as
      // it came into being with a row.
      help.back().title = answers.front()->categoryTitle;
      help.back().questions.push_back({answers.front()->questionTitle, {}});
      for (const HelpLine* line : answers) {
        help.back().questions.back().answers.push_back(line->answer);
      }
    }
  }
  return help;
}
