#include "model/ReminderModel.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Registration.h"
#include "rules/garage/Training.h"
#include "rules/shop/Recruitment.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

std::vector<Reminder>& reminders() {
  static std::vector<Reminder> all;
  return all;
}

std::optional<Time> later(Time time, Time now) {
  return time > now ? std::optional(time) : std::nullopt;
}

std::optional<Time> sooner(std::optional<Time> a, std::optional<Time> b) {
  return a && b ? std::min(a, b) : a ? a : b;
}

const Reminder energy{"energy", "体力回满", "体力已回满，指挥官可以继续作战了",
                      [](const Player& player, Time now) -> std::optional<Time> {
                        const auto& commander = player.get<Commander>();
                        const auto next = nextEnergy(commander, now);
                        if (!next) return std::nullopt;
                        const int64_t missing =
                            energyCap(commander.level) - energyOf(commander, now) - 1;
                        return *next + missing * energyRecovery;
                      }};

const Reminder training{"training", "训练完成", "训练场有坦克完成了训练",
                        [](const Player& player, Time now) -> std::optional<Time> {
                          std::optional<Time> first;
                          for (const TrainingSlot& slot : player.get<TrainingGround>().slots) {
                            if (slot.tank != TankId{}) first = sooner(first, later(slot.end, now));
                          }
                          return first;
                        }};

const Reminder recruitment{"recruitment", "免费招募", "军资基地可以免费招募了",
                           [](const Player& player, Time now) {
                             const auto& state = player.get<Recruitment>();
                             return sooner(later(state.fieldFree, now), later(state.lineFree, now));
                           }};

}  // namespace

Reminder::Reminder(const char* key, const char* title, const char* message, Due due)
    : key(key), title(title), message(message), due(due) {
  insertSorted(reminders(), *this, [](auto& reminder) { return std::string_view(reminder.key); });
}

const std::vector<Reminder>& Reminder::all() {
  return reminders();
}

ReminderModel::ReminderModel()
    : switched_(user().onSwitch([this] { awaited_.clear(); })),
      changed_(user().onChange([this] { look(); })),
      clock_(ticker().every(1, [this] { look(); })) {}

void ReminderModel::look() {
  if (user().commander().id == PlayerId{}) return;
  const Time now = user().now();
  for (const Reminder& reminder : Reminder::all()) {
    const auto awaited = awaited_.find(reminder.key);
    const bool isDue =
        awaited != awaited_.end() && awaited->second <= now && settings().wants(reminder.key);
    if (isDue && !views().interruptible()) continue;  // told after the battle
    if (isDue) toast(reminder.message);
    awaited_.erase(reminder.key);  // the player may have collected it early
    if (const auto due = reminder.due(user().player(), now)) awaited_[reminder.key] = *due;
  }
}
