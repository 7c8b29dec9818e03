#pragma once

#include <array>
#include <map>
#include <set>

#include "rules/AwardEntry.h"
#include "rules/Commander.h"
#include "rules/Ids.h"
#include "rules/data/Sections.h"

// What players own besides resources, in sections. A feature that gives a thing more properties
// adds them to its struct here.

struct OwnedTank {
  int level = 1;
  int64_t exp = 0;  // gained within this level
  int advance = 0;
  int reforms = 0;
  int spare = 0;  // further copies of the same tank, for decomposition
  void fields(auto& f) {
    f("level", level), f("exp", exp), f("advance", advance), f("reforms", reforms);
    f("spare", spare);
  }
};

// The tank on each place of the formation, 0 for none.
using TankPlaces = std::array<TankId, 6>;

struct Garage {
  static constexpr const char* section = "garage";
  std::map<TankId, OwnedTank> tanks;
  TankPlaces formation{};
  void fields(auto& f) { f("tanks", tanks), f("formation", formation); }
};
extern template struct SectionOf<Garage>;

struct Depot {
  static constexpr const char* section = "depot";
  std::map<ItemId, int64_t> items;
  void fields(auto& f) { f("items", items); }
};
extern template struct SectionOf<Depot>;

// Equipment and crew are single pieces: two of a kind may differ.
enum class PieceId : int {};

struct OwnedEquip {
  EquipId kind{};
  int level = 0;
  TankId tank{};                // the carrier, 0 in store
  std::array<int, 3> alloys{};  // the levels of its attack, defence and hit point alloy, 0 for none
  void fields(auto& f) { f("kind", kind), f("level", level), f("tank", tank), f("alloys", alloys); }
};

struct Armoury {
  static constexpr const char* section = "armoury";
  std::map<PieceId, OwnedEquip> pieces;
  int lastPiece = 0;
  std::map<EquipId, int64_t> fragments;
  std::map<AwardType, std::map<int, int64_t>> alloys;  // by kind and level
  void fields(auto& f) {
    f("pieces", pieces), f("lastPiece", lastPiece), f("fragments", fragments), f("alloys", alloys);
  }
};
extern template struct SectionOf<Armoury>;

struct OwnedCrew {
  CrewId kind{};
  int64_t exp = 0;
  TankId tank{};  // where they serve, 0 for none
  void fields(auto& f) { f("kind", kind), f("exp", exp), f("tank", tank); }
};

struct Barracks {
  static constexpr const char* section = "barracks";
  std::map<PieceId, OwnedCrew> crew;
  int lastMember = 0;
  std::set<CrewId> known;  // every kind ever owned
  void fields(auto& f) { f("crew", crew), f("lastMember", lastMember), f("known", known); }
};
extern template struct SectionOf<Barracks>;

// A war soul in a tank. Its fragments come back when it leaves.
struct MountedSoul {
  int kind = 0;  // a row of `soul`, 0 for an empty slot
  int level = 0;
  void fields(auto& f) { f("kind", kind), f("level", level); }
};
using SoulSlots = std::array<MountedSoul, 8>;

struct WarSouls {
  static constexpr const char* section = "warSouls";
  std::map<int, int64_t> souls;  // those in store, by row of `soul`
  std::map<TankId, SoulSlots> mounted;
  void fields(auto& f) { f("souls", souls), f("mounted", mounted); }
};
extern template struct SectionOf<WarSouls>;

constexpr Refusal tankNotOwned{1311};

// How much the player has of a resource or of any single kind of thing that can be a price.
int64_t amountOf(const Player& player, AwardType type, int id, Time now);
// Counts single pieces too, such as tanks and equipment.
int64_t countOf(const Player& player, const AwardEntry& thing, Time now);
std::optional<Refusal> whyNotPay(const Player& player, const AwardList& price, Time now);
