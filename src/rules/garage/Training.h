#pragma once

#include <array>
#include <optional>
#include <vector>

#include "rules/Commander.h"
#include "rules/Holdings.h"

// A place in which one tank after the other gains experience.
struct TrainingSlot {
  int quality = 1;
  TankId tank{};   // 0 while it is free
  Time since = 0;  // experience has been credited up to this time
  Deadline end;
  bool intensive = false;  // paid in diamonds

  void fields(auto& f) {
    f("quality", quality), f("tank", tank), f("since", since), f("end", end);
    f("intensive", intensive);
  }
};

struct TrainingGround {
  static constexpr const char* section = "training";

  std::vector<TrainingSlot> slots = std::vector<TrainingSlot>(2);  // the open ones
  DailyCount rapid;

  void fields(auto& f) { f("slots", slots), f("rapid", rapid); }
};
extern template struct SectionOf<TrainingGround>;

struct TrainingOption {
  Time length;
  AwardType currency;
  int64_t price;
};
constexpr std::array<TrainingOption, 4> trainingOptions = {{
    {hours(8), AwardType::Silver, 1600},
    {hours(24), AwardType::Silver, 4080},
    {hours(8), AwardType::Diamond, 6},
    {hours(24), AwardType::Diamond, 16},
}};

// Levels

constexpr int64_t expToNext(int tankLevel) {
  return int64_t{60} * tankLevel * tankLevel;
}
int levelCapOf(const Player& player, const OwnedTank& tank);
// The experience that the tank can still gain. At its highest level the bar stays full.
int64_t expRoom(const Player& player, const OwnedTank& tank);
// Gives how much of it the tank had room for.
int64_t gainExp(const Player& player, OwnedTank& tank, int64_t exp);

// Slots

constexpr int mostSlots = 6, highestSlotQuality = 5;
constexpr std::array<int64_t, mostSlots> slotPrices = {0, 0, 20'000, 100'000, 300'000, 800'000};
constexpr std::array<int64_t, highestSlotQuality> upgradePrices = {0, 50, 150, 300, 500};

// What a slot of this quality gives, in per cent of the lowest.
constexpr int slotYield(int quality) {
  return 75 + 25 * quality;
}
// Which slot the next tank gets: the best free one, or the first if none is free.
size_t nextSlot(const TrainingGround& ground);
// The experience that a slot gives in that time.
int64_t expOf(const TrainingSlot& slot, Time length);

// Training

const TrainingSlot* slotOf(const Player& player, TankId tank);  // null if it isn't in training
// The tank with what it has gained since the last credit.
OwnedTank trainedTank(const Player& player, TankId tank, Time now);
// Gives the slot's tank what it has gained since then.
void creditLesson(Player& player, TrainingSlot& slot, Time now);
// The same, on top of what the tank has gained in a lesson until now.
int64_t learn(Player& player, TankId tank, int64_t exp, Time now);
// Whether a training has ended or a tank has risen.
bool trainingIsDue(const Player& player, Time now);

constexpr Time rapidLength = hours(1);  // training time that a rapid training stands for
int64_t rapidPrice(const Player& player, Time now);

constexpr int64_t expPerCard = 500;
constexpr std::array<int, 4> cardBatches = {1, 5, 50, 500};

// Reform

constexpr int mostReforms = 12;
constexpr int reformLevel(int reforms) {  // tank level needed for the next one
  return 50 + 5 * reforms;
}
constexpr int64_t reformPrice(int reforms) {  // in silver
  return 200'000 * (reforms + 1);
}
// Most of what the tank has learned comes back in cards.
int64_t cardsFromReform(const OwnedTank& tank);

constexpr Refusal previousSlotClosed{1702};
constexpr Refusal slotClosed{1703};
constexpr Refusal slotAtBest{1704};
constexpr Refusal alreadyTraining{1705};
constexpr Refusal notTraining{1706};
constexpr Refusal noSlotFree{1707};
constexpr Refusal cardsShort{1708};
constexpr Refusal tankFull{1709};
constexpr Refusal tooManyCards{1710};
constexpr Refusal reformLevelTooLow{1711};
constexpr Refusal fullyReformed{1712};

std::optional<Refusal> whyNotTrain(const Player& player, TankId tank, const TrainingOption& option,
                                   Time now);
std::optional<Refusal> whyNotTrainRapidly(const Player& player, TankId tank, Time now);
std::optional<Refusal> whyNotOpenSlot(const Player& player, int slot, Time now);     // from 0
std::optional<Refusal> whyNotUpgradeSlot(const Player& player, int slot, Time now);  // from 0
std::optional<Refusal> whyNotUseCards(const Player& player, TankId tank, int cards, Time now);
std::optional<Refusal> whyNotReform(const Player& player, TankId tank, Time now);
