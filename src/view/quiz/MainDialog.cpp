#include "view/quiz/MainDialog.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/daily/Quiz.h"
#include "view/Entrance.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Quiz, [] { openView<QuizDialog>(); }};
const RedDotRule waits{"quiz", [] { return !user().get<QuizState>().isOver(user().now()); }};

constexpr Color kRight{120, 230, 100}, kWrong{240, 110, 90}, kGold{255, 226, 140};
constexpr float kPause = 1.4f;  // seconds to read the right answer

std::string answerNode(int answer) {
  return "answer" + std::to_string(answer);
}

}  // namespace

QuizDialog::QuizDialog() : BaseDialog("view/quiz/MainDialog") {
  useFrame(1, "Resources/quiz/title.png");
  for (int number = 1; number <= 3; ++number) {
    find<ImageView>(answerNode(number)).onClick([this, number] { answer(number); });
  }
  for (const char* text :
       {"progress", "question", "verdict", "answer1/text", "answer2/text", "answer3/text"})
    find<Text>(text).setText("");
  changed_ = user().onTime([this] {
    if (!request_ && !isJudged_) goOn();
  });
  begin();
}

void QuizDialog::begin() {
  request_ = requests().send("quiz.begin", {}, [this](const Reply&) { show(); });
}

void QuizDialog::goOn() {
  if (user().get<QuizState>().isOfToday(user().now()))
    show();
  else
    begin();  // the day has turned
}

void QuizDialog::show() {
  isJudged_ = false;
  const auto& quiz = user().get<QuizState>();
  if (!quiz.next()) return showResult();
  const auto& question = tables().of<QuizQuestion>().at(quiz.next());
  find<Text>("progress")
      .setText("第" + std::to_string(quiz.answered + 1) + "题 / 共" +
               std::to_string(questionsPerDay) + "题");
  find<Text>("question").setText(question.question);
  find<Text>("verdict").setText("");
  for (int number = 1; number <= 3; ++number) {
    Node& answer = find(answerNode(number));
    answer.setVisible(true);
    answer.setColor({});
    auto& text = answer.find<Text>("text");
    text.setText(question.answers[size_t(number - 1)]);
    text.setTextColor({});
    text.setMaxWidth(530);
  }
}

void QuizDialog::showResult() {
  const auto& quiz = user().get<QuizState>();
  find<Text>("progress").setText("今日问答已完成");
  find<Text>("question")
      .setText("答对 " + std::to_string(quiz.right) + " / " + std::to_string(questionsPerDay));
  auto& verdict = find<Text>("verdict");
  verdict.setTextColor(kGold);
  verdict.setText(quiz.right == questionsPerDay ? "可以。" : "明天还有五道新题");
  for (int number = 1; number <= 3; ++number) find(answerNode(number)).setVisible(false);
}

void QuizDialog::answer(int chosen) {
  const auto& quiz = user().get<QuizState>();
  if (request_ || isJudged_ || !quiz.next()) return;
  const auto& question = tables().of<QuizQuestion>().at(quiz.next());
  request_ = requests().send(
      "quiz.answer", {{"question", question.id}, {"answer", chosen}},
      [this, chosen, &question](const Reply& reply) {
        isJudged_ = true;
        const bool isRight = reply.get<bool>("right");
        find(answerNode(question.correct)).find<Text>("text").setTextColor(kRight);
        if (!isRight) find(answerNode(chosen)).find<Text>("text").setTextColor(kWrong);
        auto& verdict = find<Text>("verdict");
        verdict.setTextColor(isRight ? kRight : kWrong);
        const AwardList awards = reply.awards();
        verdict.setText(isRight ? "答对了！银币 +" + std::to_string(awards.front().num)
                                : "答错了，正确答案是“" +
                                      question.answers[size_t(question.correct - 1)] + "”");
        next_ = ticker().after(kPause, [this] { goOn(); });
      },
      [this](Refusal) { begin(); });
}
