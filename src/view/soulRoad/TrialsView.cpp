#include "view/soulRoad/TrialsView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "model/StrongModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/showFight.h"

namespace {

std::string numberText(int stage) {
  return "第" + std::to_string(stage) + "关";
}

}  // namespace

TrialsView::TrialsView(Mode mode, const Trials& (*trials)())
    : RoadView(mode.pictures + "title.png", mode.pictures + "bg.jpg",
               [this](int card) { return contentOf(card); }),
      mode_(std::move(mode)),
      trials_(trials),
      challenge_(act("挑战",
                     [this] {
                       useAttempt(trials_().attempts, mode_.terms, mode_.requests + ".buy_attempt",
                                  [this] { challenge(chosen() + 1); });
                     })),
      changed_(user().onChange([this] { show(); })) {
  letWindBlow();
}

RoadCard::Content TrialsView::contentOf(int card) {
  const SideStage& stage = mode_.stages.at(card + 1);
  const int next = trials_().cleared + 1;
  RoadCard::Content content{.picture = mode_.pictures + std::to_string(stage.background) + ".jpg",
                            .number = numberText(stage.id),
                            .name = stage.name,
                            .state = "通过上一关开启",
                            .closed = stage.id > next};
  if (!content.closed) {
    const bool isReady = hasAttempt(trials_().attempts, mode_.terms);
    content.state = (stage.id < next ? isReady ? "可再战 " : "已通过 "
                     : isReady       ? "可挑战 "
                                     : "未通过 ") +
                    shortNumber(fightPower(enemiesOf(stage)));
    content.odds = colorOf(stage);
  }
  return content;
}

Formation TrialsView::enemiesOf(const SideStage& stage) const {
  return formationOf(tables().of<Monster>(mode_.monsters), stage.enemies);
}

void TrialsView::muster() {
  const TankPlaces team = this->team();
  own_ = formationOf(tables(), user().player(), team);
  const int64_t power = fightPower(own_);
  if (team == team_ && power == ownPower_) return;
  team_ = team;
  ownPower_ = power;
  colors_.clear();
}

Color TrialsView::colorOf(const SideStage& stage) {
  const auto [color, isNew] = colors_.try_emplace(stage.id);
  if (isNew) color->second = colorOfOdds(own_, enemiesOf(stage));
  return color->second;
}

void TrialsView::show() {
  muster();
  const Trials& trials = trials_();
  const Time now = user().now();
  line(attemptsLine(trials.attempts, mode_.terms));
  note("再胜" + std::to_string(winsToSoul - trials.wins % winsToSoul) + "场获得军魂");
  auto& daily = above(2, "每日奖励", [this] {
    request_ = requests().send(mode_.requests + ".take_daily", {},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  const auto no = whyNotTakeDaily(trials, now);
  daily.setEnabled(!no, wordsOf(no));
  daily.setRedDot(!no);
  if (trials.cleared == shown_) return refresh();
  shown_ = trials.cleared;
  offerStage();
}

void TrialsView::offerStage() {
  muster();
  const int count = int(mode_.stages.rows().size());
  int first = std::min(shown_, count - 1);
  // The hardest one that will probably be won: a defeat brings nothing.
  while (first > 0 && colorOf(mode_.stages.at(first + 1)) != ink::kGreen) --first;
  showCards(count, first);
}

void TrialsView::showChosen() {
  const SideStage& stage = mode_.stages.at(chosen() + 1);
  const Formation enemies = enemiesOf(stage);
  const Color color = colorOf(stage);
  // Against less power it would be a riddle why a fight is lost.
  const std::string chance = riskText(own_, enemies);
  AwardList awards = stage.award;
  if (stage.id > shown_) ::add(awards, stage.firstAward);
  tell({.name = numberText(stage.id) + " " + stage.name,
        .power = "敌方战力 " + shortNumber(fightPower(enemies)),
        .advice = "我方战力 " + shortNumber(ownPower_) + (chance.empty() ? "" : "  " + chance),
        .color = color,
        .awards = awards});
  const bool isOpen = stage.id <= shown_ + 1;
  challenge_.setEnabled(
      isOpen && mayPlay(trials_().attempts, mode_.terms),
      isOpen ? whyNotPlay(trials_().attempts, mode_.terms) : wordsOf(stageClosed));
  setRedDot(challenge_, isOpen && hasAttempt(trials_().attempts, mode_.terms));
}

void TrialsView::send(Requests::Arguments arguments) {
  request_ = requests().send(mode_.requests + ".challenge", arguments, [this](const Reply& reply) {
    FightEnding ending;
    const int next = chosen() + 1;
    if (trials_().attempts.left(mode_.terms, user().now()) > 0) {
      ending.next = {(next > trials_().cleared ? "挑战" : "再战") + numberText(next),
                     [this, next] { challenge(next); }};
    }
    showFight(reply, std::move(ending));
  });
}
