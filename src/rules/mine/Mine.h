#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"

class Random;

// The mine. A player's own one fills with silver by the hour until it is harvested; others raid
// what lies in it. Rare mines stand in areas, one for each band of levels: their holders gain
// silver by the minute, for two hours at most, and may be attacked.

// What a level of productivity or of plundering is worth, a row of `mining_level`.
struct MineLevel {
  static constexpr const char* table = "mining_level";

  int id = 0;
  int commanderLevel = 0;
  int64_t price = 0;  // silver
  int bonus = 0;      // productivity: more silver, in per cent
  int choice = 0;     // plundering: each target is the richest of this many mines

  static MineLevel read(const Record& record);
};

// Raids that a player may still make: four at most, one comes back each hour.
constexpr int fullDrums = 4;
constexpr Time drumRecovery = hours(1);

struct Mine {
  static constexpr const char* section = "mine";

  // The silver in it at the time `settled`; before the first harvest it is full.
  int64_t stock = 0;
  Time settled = 0;
  int64_t spared = 0;  // of the stock, what a raid has left: nobody is robbed twice of the same

  int productivity = 1, plundering = 1;
  int raids = 0;  // drums still missing at `raidTime`
  Time raidTime = 0;
  std::vector<PlayerId> targets;
  std::map<PlayerId, Time> robbers;  // when they raided this mine: the player may take revenge
  Time raidedUntil = 0;  // raids by computer commanders have been fought up to this time

  int rareMine = 0;  // the one held now
  Time rareSince = 0;
  DailyCount rareTaken;

  void fields(auto& f) {
    f("stock", stock), f("settled", settled), f("spared", spared), f("productivity", productivity);
    f("plundering", plundering), f("raids", raids), f("raidTime", raidTime), f("targets", targets);
    f("robbers", robbers), f("raidedUntil", raidedUntil), f("rareMine", rareMine);
    f("rareSince", rareSince), f("rareTaken", rareTaken);
  }
};
extern template struct SectionOf<Mine>;

// A player whose mine can be raided.
struct MineTarget {
  PlayerId id{};
  std::string name;
  int head = 1, level = 1;
  int64_t stock = 0;  // open to a raid
  int64_t power = 0;
  int odds = 0;  // how many of a hundred such raids the player wins
  bool revenge = false;
  bool sameLegion = false;

  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("level", level), f("stock", stock);
    f("power", power), f("odds", odds), f("revenge", revenge), f("sameLegion", sameLegion);
  }
};

// One raid, as one of both sides remembers it.
struct RaidNews {
  Time time = 0;
  int64_t fight = 0;
  PlayerId other{};
  std::string name;        // of the other
  bool isOwn = false;      // the player raided; else was raided
  bool succeeded = false;  // from the raider's point of view
  int64_t silver = 0;
  int rareMine = 0;  // 0 for an ordinary one

  void fields(auto& f) {
    f("time", time), f("fight", fight), f("other", other), f("name", name), f("isOwn", isOwn);
    f("succeeded", succeeded), f("silver", silver), f("rareMine", rareMine);
  }
};

struct MineNews {
  static constexpr const char* section = "mineNews";
  static constexpr size_t kept = 30;
  std::vector<RaidNews> raids;  // the newest first
  void fields(auto& f) { f("raids", raids); }
};
extern template struct SectionOf<MineNews>;

bool hasMine(const Tables& tables, const Player& player);
int64_t mineOutput(const Tables& tables, const Player& player);  // an hour
int64_t mineCap(const Tables& tables, const Player& player);
int64_t mineStock(const Tables& tables, const Player& player, Time now);
Time mineFullAt(const Tables& tables, const Player& player);
// What lies open to a raid, and what one takes of it.
int64_t openStock(const Tables& tables, const Player& player, Time now);
constexpr int64_t plunderOf(int64_t open) {
  return open * 70 / 100;
}
void settleMine(const Tables& tables, Player& player, Time now);

int drumsLeft(const Mine& mine, Time now);
std::optional<Time> nextDrum(const Mine& mine, Time now);  // none while all four are there
void spendDrum(Mine& mine, Time now);

constexpr int64_t targetEnergy = 5;  // price of new targets
constexpr Time revengeTime = days(1);
bool mayTakeRevenge(const Player& player, PlayerId on, Time now);

constexpr Refusal productivityComplete{2302};
constexpr Refusal nothingToHarvest{2303};
constexpr Refusal noDrumsLeft{2304};
constexpr Refusal nothingToPlunder{2305};
constexpr Refusal plunderingComplete{2306};
constexpr Refusal mineLevelTooHigh{2307};  // for the commander
constexpr Refusal ownMine{2310};
constexpr Refusal noSuchMine{2312};

enum class MineUpgrade : int { Productivity = 1, Plundering };
int levelOf(const Mine& mine, MineUpgrade which);
// The level after the present one, null after the last.
const MineLevel* nextLevel(const Tables& tables, const Mine& mine, MineUpgrade which);
std::optional<Refusal> whyNotUpgrade(const Tables& tables, const Player& player, MineUpgrade which,
                                     Time now);
std::optional<Refusal> whyNotHarvest(const Tables& tables, const Player& player, Time now);
// Checks the raider only: what the target has, only the server knows.
std::optional<Refusal> whyNotRaid(const Player& player, PlayerId target, Time now);
