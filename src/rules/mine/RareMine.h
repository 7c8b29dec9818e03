#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/mine/Mine.h"

// Rare mines: six in each area. An owner of the game's own holds each but the last, until a player
// drives him off.

constexpr int minesInArea = 6;
constexpr Time longestHold = hours(2);
constexpr int64_t minutesToFull = 90;
constexpr int64_t attackEnergy = 5;
constexpr int rareMinesPerDay = 2;

// An owner whom the game provides, a row of `mining_checkpoint`.
struct MineOwner {
  static constexpr const char* table = "mining_checkpoint";

  int id = 0;
  std::string name;
  int level = 0;
  int band = 0;  // the lowest level of the area in which he stands
  int grade = 1;
  int head = 1;
  EnemySlots defenders{};

  static MineOwner read(const Record& record);
};

// Areas are numbered from 1, and so are the mines of all areas together.
struct MineArea {
  int number = 0;
  int band = 0;
  std::vector<const MineOwner*> owners;
};
std::vector<MineArea> mineAreas(const Tables& tables);
// The area of the commander's own level band.
int areaFor(const Tables& tables, int commanderLevel);

constexpr int areaOf(int mine) {
  return (mine - 1) / minesInArea + 1;
}
constexpr int placeOf(int mine) {  // in its area, from 1
  return (mine - 1) % minesInArea + 1;
}
constexpr int mineAt(int area, int place) {
  return (area - 1) * minesInArea + place;
}

bool isRich(int mine);                               // yields a quarter more
int64_t rareOutput(const Tables& tables, int mine);  // a minute
int64_t rareCap(const Tables& tables, int mine);
int64_t rareEarnings(const Tables& tables, int mine, Time since, Time now);

// What may happen when a player brings in a full rare mine, a row of `raremining_event`.
struct MineEvent {
  static constexpr const char* table = "raremining_event";

  int id = 0;
  std::string name;
  int weight = 0;
  double silver = 0;  // extra, as a multiple of what was brought in; 0 if it gives awards instead
  AwardList award;
  std::string holderText, raiderText;

  // It comes on top of what the mine had earned.
  AwardList gain(int64_t earned) const;

  static MineEvent read(const Record& record);
};

// A rare mine as its area's screen shows it.
struct RareMineState {
  int mine = 0;
  PlayerId player{};  // the holder, 0 for none
  int owner = 0;      // the game's own owner who holds it, 0 for none
  std::string name;
  int level = 0;
  int64_t power = 0;
  std::string legion;
  Time since = 0;

  bool isFree() const { return player == PlayerId{} && owner == 0; }
  void fields(auto& f) {
    f("mine", mine), f("player", player), f("owner", owner), f("name", name), f("level", level);
    f("power", power), f("legion", legion), f("since", since);
  }
};

constexpr Refusal holdsRareMine{2308};
constexpr Refusal noRareMinesToday{2309};
constexpr Refusal holderChanged{2311};
constexpr Refusal lastMineArea{2314};
constexpr Refusal notYourRareMine{2315};

std::optional<Refusal> whyNotOccupy(const Player& player, Time now);
