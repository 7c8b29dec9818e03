#include "rules/daily/Quiz.h"

#include "rules/TimedEvent.h"

namespace {
// Always open, and found in the list of events.
const TimedEvent quizzes{"quiz"};
}  // namespace

QuizQuestion QuizQuestion::read(const Record& r) {
  QuizQuestion question{.id = r.id(),
                        .question = r.text("question"),
                        .answers = {r.text("answer1"), r.text("answer2"), r.text("answer3")},
                        .level = r.integer("level")};
  const std::string correct = r.text("correct");
  for (int answer = 1; answer <= 3; ++answer) {
    if (correct == "answer" + std::to_string(answer)) question.correct = answer;
  }
  if (!question.correct) throw DataError("quiz " + std::to_string(question.id) + " has no answer");
  return question;
}
