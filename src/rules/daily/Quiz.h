#pragma once

#include <array>
#include <string>
#include <vector>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

struct QuizQuestion {
  static constexpr const char* table = "quiz";
  int id = 0;
  std::string question;
  std::array<std::string, 3> answers;
  int correct = 0;  // from 1
  int level = 0;    // of the commander who can know it
  static QuizQuestion read(const Record& record);
};

constexpr int questionsPerDay = 5;
constexpr int64_t silverOfAnswer(int commanderLevel) {
  return 400 * commanderLevel;
}

struct QuizState {
  static constexpr const char* section = "quiz";
  DayNumber day;
  std::vector<int> questions;  // drawn for `day`
  int answered = 0;
  int right = 0;
  void fields(auto& f) {
    f("day", day), f("questions", questions), f("answered", answered), f("right", right);
  }
  bool isOfToday(Time now) const { return isToday(day, now); }
  bool isOver(Time now) const { return isOfToday(now) && !next(); }
  // The question to be answered next; 0 after the last one.
  int next() const { return size_t(answered) < questions.size() ? questions[size_t(answered)] : 0; }
};

constexpr Refusal notThisQuestion{2707};
