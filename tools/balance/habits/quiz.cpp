/*
 * Plays the quiz from the first unanswered question to the end, mixing right and wrong answers by
 * position.
 */
#include "rules/daily/Quiz.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// Careful players know two answers in three, the others one in three.
void answer(Life& life) {
  if (life.player().get<QuizState>().isOver(life.now()) || !life.spend(40)) return;
  if (!life.request("quiz.begin")) return;
  const auto questions = life.player().get<QuizState>().questions;
  for (size_t i = size_t(life.player().get<QuizState>().answered); i < questions.size(); ++i) {
    const int correct = life.tables().of<QuizQuestion>().at(questions[i]).correct;
    // Careless players are right at positions 0, 3 and 6, the others everywhere else.
    const bool knows = life.style().care == Care::Careless ? i % 3 == 0 : i % 3 != 0;
    // The wrong answer is the next of three: 1 gives 2, 2 gives 3, 3 gives 1.
    life.request("quiz.answer",
                 {{"question", questions[i]}, {"answer", knows ? correct : correct % 3 + 1}});
  }
}

const Habit quiz{"quiz", When::Play, answer};

}  // namespace
