#pragma once

#include <optional>
#include <string>

#include "engine/Subscription.h"
#include "rules/Ids.h"
#include "rules/ModuleType.h"

// The way into a feature, wherever the player comes from: the city, a task, the advice after a
// defeat. The feature's view makes one in its own file, and nothing else needs to know of it:
//
//   const Entrance arena{ModuleType::Arena, [] { openView<ArenaView>(); }};
class Entrance {
 public:
  using Open = void (*)();
  using Status = std::string (*)();
  using Attempts = int (*)();

  // `status` is the line that the city shows beside the entry, such as the place in a ranking.
  // `attempts` tells how many are left today, for the card in the battle room.
  Entrance(ModuleType module, Open open, Status status = nullptr, Attempts attempts = nullptr);
};

// A sentence on when the feature opens; empty once it has, or if it never does.
std::string whenOpened(ModuleType module);

// Whether the feature can be opened. If not, the player has been told why.
bool mayEnter(ModuleType module);

// Opens a feature over the current screen, or tells the player why it can't be. What is about a
// tank names it, and the feature selects that one.
void openModule(ModuleType module, TankId tank = {});

// Called whenever a feature is opened, from wherever.
Signal<ModuleType>& moduleOpened();

// Leaves the current screens for that feature, as a "go to" button does. They stay if it is closed.
void goToModule(ModuleType module, TankId tank = {});

// The feature's line beside its entry; for a closed one, when it opens.
std::string statusOf(ModuleType module);

// Whether the game has that feature at all.
bool hasEntrance(ModuleType module);

// Attempts left today. Empty if the feature doesn't count them, or is closed.
std::optional<int> attemptsLeft(ModuleType module);
