#include "rules/daily/Quiz.h"

#include "server/Request.h"

namespace {

// Draws the day's questions, each a different one.
Outcome begin(Request& request) {
  if (request.player().get<QuizState>().isOfToday(request.now())) return done;
  std::vector<int> left;
  const int level = request.player().get<Commander>().level;
  for (const QuizQuestion& question : request.tables().of<QuizQuestion>()) {
    if (question.level <= level) left.push_back(question.id);
  }
  auto& quiz = request.player().edit<QuizState>();
  quiz = {.day = dayOf(request.now())};
  while (quiz.questions.size() < questionsPerDay) {
    quiz.questions.push_back(request.random().pick(left));
    std::erase(left, quiz.questions.back());
  }
  return done;
}

Outcome answer(Request& request) {
  auto& quiz = request.player().edit<QuizState>();
  const int id = request.arg<int>("question");
  if (!quiz.isOfToday(request.now()) || id == 0 || quiz.next() != id) return notThisQuestion;
  const bool isRight =
      request.tables().of<QuizQuestion>().at(id).correct == request.arg<int>("answer");
  ++quiz.answered;
  quiz.right += isRight;
  if (isRight) {
    const int level = request.player().get<Commander>().level;
    request.grant({{silverOfAnswer(level), AwardType::Silver, 0}});
  }
  request.answer("right", isRight);
  request.announce(Act::AnsweredQuiz);
  return done;
}

const Feature quiz{{"quiz.begin", begin}, {"quiz.answer", answer}};

}  // namespace
