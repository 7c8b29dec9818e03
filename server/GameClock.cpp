#include "server/GameClock.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <utility>

namespace {

constexpr Time timeToBelieve = minutes(10);
// A machine may start in the past and learn the time hours later: what players have paid for would
// be over. But a night must be enough, or who plays an hour now and then would wait for weeks.
constexpr Time timeToBeSure = hours(6);
constexpr Time longestLead = hours(1);
constexpr Time anyZone = hours(15);  // a machine may begin in another time zone

// How long a clock must say the same before a game follows it that was surely ahead by so much.
Time doubtOf(Time lead) {
  return lead > anyZone ? timeToBeSure : timeToBelieve;
}

}  // namespace

Time GameClock::passedOnMachine() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec;
}

void GameClock::start(Time latest, Time lead) {
  if (!passed_) return;
  const Time clock = clock_(), passed = passed_();
  // One that had been doubted before the game ended may have said the same ever since.
  const bool isBelieved = clock >= std::min(latest, latest - lead + doubtOf(lead));
  time_ = latest;
  last_ = passed - 1;
  followed_ = (isBelieved ? clock : latest) - passed;
  said_ = clock - passed;
  since_ = passed;
  sure_ = std::min(latest - passed, followed_);
}

Time GameClock::now() {
  if (!passed_) return clock_();
  const Time passed = passed_();
  if (passed == last_) return time_;
  const Time says = clock_() - passed;
  if (std::abs(says - said_) > smallCorrection) said_ = says, since_ = passed;
  const Time lasted = passed - since_;
  isSure_ = isSure_ || lasted >= timeToBelieve;
  if (lasted >= doubtOf(sure_ - says) || (!isSure_ && says > followed_)) followed_ = says;
  if (lasted >= timeToBeSure) sure_ = says;
  const Time right = passed + followed_;
  const Time slow = time_ + passed / 2 - std::exchange(last_, passed) / 2;
  return time_ = time_ > right + longestLead ? right : std::max(right, slow);
}
