#include "rules/garage/Training.h"

#include <algorithm>

#include "rules/TextValues.h"
template struct SectionOf<TrainingGround>;

namespace {

constexpr int levelsPerReform = 5;  // raise of the level cap

const TextValue reformTexts[] = {{"first_reform", reformLevel(0)},
                                 {"levels_to_reform", reformLevel(1) - reformLevel(0)}};

const OwnedTank* findTank(const Player& player, TankId tank) {
  const auto& tanks = player.get<Garage>().tanks;
  const auto owned = tanks.find(tank);
  return owned == tanks.end() ? nullptr : &owned->second;
}

}  // namespace

int levelCapOf(const Player& player, const OwnedTank& tank) {
  return tankLevelCap(player.get<Commander>().level) + levelsPerReform * tank.reforms;
}

int64_t expRoom(const Player& player, const OwnedTank& tank) {
  int64_t room = -tank.exp;
  for (int level = tank.level; level <= levelCapOf(player, tank); ++level) room += expToNext(level);
  return std::max<int64_t>(0, room);
}

int64_t gainExp(const Player& player, OwnedTank& tank, int64_t exp) {
  const int64_t gained = std::min(exp, expRoom(player, tank));
  const int cap = levelCapOf(player, tank);
  tank.exp += exp;
  while (tank.level < cap && tank.exp >= expToNext(tank.level)) {
    tank.exp -= expToNext(tank.level);
    ++tank.level;
  }
  tank.exp = std::min(tank.exp, expToNext(tank.level));
  return gained;
}

size_t nextSlot(const TrainingGround& ground) {
  const auto worth = [](const TrainingSlot& slot) {
    return slot.tank == TankId{} ? slot.quality : 0;
  };
  return size_t(std::ranges::max_element(ground.slots, {}, worth) - ground.slots.begin());
}

int64_t expOf(const TrainingSlot& slot, Time length) {
  return (slot.intensive ? 3 : 2) * length * slotYield(slot.quality) / 100;
}

const TrainingSlot* slotOf(const Player& player, TankId tank) {
  const auto& slots = player.get<TrainingGround>().slots;
  const auto slot = std::find_if(slots.begin(), slots.end(),
                                 [tank](const TrainingSlot& slot) { return slot.tank == tank; });
  return slot == slots.end() || tank == TankId{} ? nullptr : &*slot;
}

OwnedTank trainedTank(const Player& player, TankId id, Time now) {
  OwnedTank tank = player.get<Garage>().tanks.at(id);
  if (const TrainingSlot* slot = slotOf(player, id)) {
    gainExp(player, tank,
            expOf(*slot, std::max<Time>(0, std::min<Time>(now, slot->end) - slot->since)));
  }
  return tank;
}

void creditLesson(Player& player, TrainingSlot& slot, Time now) {
  player.edit<Garage>().tanks.at(slot.tank) = trainedTank(player, slot.tank, now);
  slot.since = std::max(slot.since, std::min<Time>(now, slot.end));
}

int64_t learn(Player& player, TankId tank, int64_t exp, Time now) {
  for (TrainingSlot& slot : player.edit<TrainingGround>().slots) {
    if (slot.tank == tank) creditLesson(player, slot, now);
  }
  return gainExp(player, player.edit<Garage>().tanks.at(tank), exp);
}

bool trainingIsDue(const Player& player, Time now) {
  const auto& slots = player.get<TrainingGround>().slots;
  return std::any_of(slots.begin(), slots.end(), [&](const TrainingSlot& slot) {
    if (slot.tank == TankId{}) return false;
    const OwnedTank* tank = findTank(player, slot.tank);
    return !tank || slot.end <= now || trainedTank(player, slot.tank, now).level > tank->level;
  });
}

int64_t rapidPrice(const Player& player, Time now) {
  return 1 + player.get<TrainingGround>().rapid.today(now) / 2;
}

int64_t cardsFromReform(const OwnedTank& tank) {
  int64_t learned = tank.exp;
  for (int level = 1; level < tank.level; ++level) learned += expToNext(level);
  return learned * 4 / 5 / expPerCard;
}

std::optional<Refusal> whyNotTrain(const Player& player, TankId id, const TrainingOption& option,
                                   Time now) {
  const OwnedTank* tank = findTank(player, id);
  if (!tank) return tankNotOwned;
  if (slotOf(player, id)) return alreadyTraining;
  if (expRoom(player, *tank) == 0) return tankFull;
  const auto& slots = player.get<TrainingGround>().slots;
  if (std::none_of(slots.begin(), slots.end(),
                   [](const TrainingSlot& slot) { return slot.tank == TankId{}; })) {
    return noSlotFree;
  }
  return whyNotPay(player, option.currency, option.price, now);
}

std::optional<Refusal> whyNotTrainRapidly(const Player& player, TankId id, Time now) {
  if (!slotOf(player, id)) return notTraining;
  if (expRoom(player, trainedTank(player, id, now)) == 0) return tankFull;
  return whyNotPay(player, AwardType::Diamond, rapidPrice(player, now), now);
}

std::optional<Refusal> whyNotOpenSlot(const Player& player, int slot, Time now) {
  if (slot > static_cast<int>(player.get<TrainingGround>().slots.size())) return previousSlotClosed;
  return whyNotPay(player, AwardType::Silver, slotPrices.at(slot), now);
}

std::optional<Refusal> whyNotUpgradeSlot(const Player& player, int slot, Time now) {
  const auto& slots = player.get<TrainingGround>().slots;
  if (slot >= static_cast<int>(slots.size())) return slotClosed;
  if (slots[slot].quality == highestSlotQuality) return slotAtBest;
  return whyNotPay(player, AwardType::Diamond, upgradePrices[slots[slot].quality], now);
}

std::optional<Refusal> whyNotUseCards(const Player& player, TankId id, int cards, Time now) {
  if (!findTank(player, id)) return tankNotOwned;
  if (amountOf(player, AwardType::TankExpCard, now) < cards) return cardsShort;
  const int64_t room = expRoom(player, trainedTank(player, id, now));
  if (room == 0) return tankFull;
  // The last card may give more than fits, further ones would be lost.
  if ((cards - 1) * expPerCard >= room) return tooManyCards;
  return std::nullopt;
}

std::optional<Refusal> whyNotReform(const Player& player, TankId id, Time now) {
  const OwnedTank* tank = findTank(player, id);
  if (!tank) return tankNotOwned;
  if (tank->reforms >= mostReforms) return fullyReformed;
  if (tank->level < reformLevel(tank->reforms)) return reformLevelTooLow;
  if (const auto no = whyNotPay(player, AwardType::Silver, reformPrice(tank->reforms), now)) {
    return no;
  }
  if (slotOf(player, id)) return alreadyTraining;  // last, as it costs the lesson to change that
  return std::nullopt;
}
