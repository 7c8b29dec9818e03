#include "rules/garage/Training.h"

#include <algorithm>

#include "server/Request.h"

namespace {

TrainingSlot& slotWith(Request& request, TankId tank) {
  auto& slots = request.player().edit<TrainingGround>().slots;
  const auto slot = std::find_if(slots.begin(), slots.end(),
                                 [tank](const TrainingSlot& slot) { return slot.tank == tank; });
  if (slot == slots.end() || tank == TankId{}) throw Refused{notTraining};
  return *slot;
}

void credit(Request& request) {
  Player& player = request.player();
  if (!trainingIsDue(player, request.now())) return;
  for (TrainingSlot& slot : player.edit<TrainingGround>().slots) {
    if (slot.tank == TankId{}) continue;
    const bool gone = !player.get<Garage>().tanks.contains(slot.tank);
    if (!gone) creditLesson(player, slot, request.now());
    if (gone || slot.end <= request.now()) slot = {.quality = slot.quality};
  }
}

Outcome start(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  const auto number = request.arg<size_t>("option");  // from 1
  if (number < 1 || number > trainingOptions.size()) return notUnderstood;
  const TrainingOption& option = trainingOptions[number - 1];
  const Time now = request.now();
  if (const Outcome no = whyNotTrain(request.player(), tank, option, now)) return no;
  if (const Outcome no = request.pay(option.currency, option.price)) return no;

  auto& ground = request.player().edit<TrainingGround>();
  TrainingSlot& slot = ground.slots[nextSlot(ground)];
  slot.tank = tank;
  slot.since = now;
  slot.end = {now + option.length, now};
  slot.intensive = option.currency == AwardType::Diamond;
  request.announce(Act::Trained, 1, static_cast<int>(tank));
  return done;
}

Outcome stop(Request& request) {
  TrainingSlot& slot = slotWith(request, request.arg<TankId>("tank"));
  creditLesson(request.player(), slot, request.now());
  slot = {.quality = slot.quality};
  return done;
}

Outcome trainRapidly(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  Player& player = request.player();
  if (const Outcome no = whyNotTrainRapidly(player, tank, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, rapidPrice(player, request.now()))) {
    return no;
  }
  player.edit<TrainingGround>().rapid.add(request.now());
  const int64_t exp = expOf(slotWith(request, tank), rapidLength);
  request.answer("exp", learn(player, tank, exp, request.now()));
  request.announce(Act::TrainedRapidly, 1, static_cast<int>(tank));
  return done;
}

int slotNumber(const Request& request) {
  const auto slot = request.arg<int>("slot");
  if (slot < 1 || slot > mostSlots) throw Refused{notUnderstood};
  return slot - 1;
}

Outcome openSlot(Request& request) {
  const int slot = slotNumber(request);
  auto& slots = request.player().edit<TrainingGround>().slots;
  if (slot < static_cast<int>(slots.size())) return done;  // already open
  if (const Outcome no = whyNotOpenSlot(request.player(), slot, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Silver, slotPrices[slot])) return no;
  slots.emplace_back();
  return done;
}

Outcome upgradeSlot(Request& request) {
  const int number = slotNumber(request);
  if (const Outcome no = whyNotUpgradeSlot(request.player(), number, request.now())) return no;
  TrainingSlot& slot = request.player().edit<TrainingGround>().slots[number];
  if (const Outcome no = request.pay(AwardType::Diamond, upgradePrices[slot.quality])) return no;
  // Up to now, the old quality counts.
  if (slot.tank != TankId{}) creditLesson(request.player(), slot, request.now());
  ++slot.quality;
  return done;
}

Outcome useCards(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  const auto cards = request.arg<int>("cards");
  if (std::find(cardBatches.begin(), cardBatches.end(), cards) == cardBatches.end()) {
    return notUnderstood;
  }
  if (const Outcome no = whyNotUseCards(request.player(), tank, cards, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::TankExpCard, cards)) return no;
  request.answer("exp", learn(request.player(), tank, cards * expPerCard, request.now()));
  return done;
}

Outcome reform(Request& request) {
  const auto id = request.arg<TankId>("tank");
  if (const Outcome no = whyNotReform(request.player(), id, request.now())) return no;
  OwnedTank& tank = request.player().edit<Garage>().tanks.at(id);
  if (const Outcome no = request.pay(AwardType::Silver, reformPrice(tank.reforms))) return no;
  request.grant({{cardsFromReform(tank), AwardType::TankExpCard, 0}});
  tank.level = 1;
  tank.exp = 0;
  ++tank.reforms;
  request.announce(Act::ReformedTank, 1, static_cast<int>(id));
  return done;
}

const Feature training{{"training.start", start},
                       {"training.stop", stop},
                       {"training.rapid", trainRapidly},
                       {"training.open_slot", openSlot},
                       {"training.upgrade_slot", upgradeSlot},
                       {"training.use_cards", useCards},
                       {"training.reform", reform}};
const Upkeep upkeep{credit};

}  // namespace
