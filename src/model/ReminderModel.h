#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/Subscription.h"
#include "rules/Player.h"
#include "rules/Time.h"

class Tables;

// Something that the player waits for, told when it is there. Each can be switched off in the
// settings. A feature makes one in its own file:
//
//   const Reminder training{"training", "坦克训练", "有坦克完成了训练", trainingEnd};
class Reminder {
 public:
  // When the event happens; empty if none is coming.
  using Due = std::optional<Time> (*)(const Player& player, Time now);
  Reminder(const char* key, const char* title, const char* message, Due due);

  static const std::vector<Reminder>& all();

  const char* key;
  const char* title;
  const char* message;
  Due due;
};

// Shows reminders when they are due, while the game runs.
class ReminderModel {
 public:
  ReminderModel();

 private:
  void look();

  std::map<std::string, Time> awaited_;
  Subscription switched_, changed_, clock_;
};
