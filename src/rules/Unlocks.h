#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "rules/ModuleType.h"
#include "rules/Refusal.h"

class Player;
class Record;
class Tables;

// A feature that opens at a commander level, a row of `gongneng_open`.
struct Unlock {
  static constexpr const char* table = "gongneng_open";

  int id;
  std::string feature;  // its key: "arena", "legion"...
  std::string name;
  std::string introduction;
  std::string introduction2;  // ColorMarkup
  int level;
  std::optional<int> approach1, approach2;  // levels on the way there
  std::optional<int> rank;  // place among the features to come; none: never announced
  ModuleType view;
  bool offered;

  static constexpr auto order = &Unlock::rank;
  static Unlock read(const Record& record);

  bool isOpen(int commanderLevel) const { return offered && commanderLevel >= level; }
  // How many of its two approach levels are reached.
  int approach(int commanderLevel) const;
  std::string picture() const { return "Resources/activity/" + feature + ".png"; }
};

constexpr Refusal featureClosed{2910};

const Unlock& unlockOf(const Tables& tables, std::string_view feature);
bool isOpen(const Tables& tables, std::string_view feature, int commanderLevel);
std::optional<Refusal> whyClosed(const Tables& tables, std::string_view feature,
                                 const Player& player);
// What opens a screen; null for one that is open from the start.
const Unlock* unlockOf(const Tables& tables, ModuleType module);

// The features still closed, the next one first.
std::vector<const Unlock*> unlocksToCome(const Tables& tables, int commanderLevel);
// What a rise of the commander's level opened, in the order in which it is announced.
std::vector<const Unlock*> unlockedBetween(const Tables& tables, int oldLevel, int newLevel);
