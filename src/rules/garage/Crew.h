#pragma once

#include <array>
#include <optional>
#include <set>
#include <vector>

#include "rules/Attributes.h"
#include "rules/AwardEntry.h"
#include "rules/Holdings.h"
#include "rules/data/Record.h"
#include "rules/garage/CrewKind.h"

class Player;
class Tables;

// Crew members serve in tanks, one for each position, and are raised by spending others.

constexpr size_t crewSeats = 5;  // one for each position but trainees
// Who sits on each seat of a tank, 0 for nobody.
using CrewSeats = std::array<PieceId, crewSeats>;
constexpr size_t seatOf(CrewPosition position) {
  return static_cast<size_t>(position) - 1;
}

// A row of `passenger_low` or `passenger_high`.
template <char pool>
struct CrewDraw {
  static constexpr const char* table = pool == 'l' ? "passenger_low" : "passenger_high";
  int id;
  int weight;
  AwardList award;
  static CrewDraw read(const Record& r) { return {r.id(), r.integer("weight"), r.awards("award")}; }
};
using RecruitDraw = CrewDraw<'l'>;
using VeteranDraw = CrewDraw<'h'>;

enum class CrewPool : int { Recruits = 1, Veterans };  // for silver, for diamonds
inline constexpr std::array crewDrawCounts = {1, 10};
AwardEntry crewPrice(CrewPool pool, int count);

constexpr int barracksRoom = 200;  // draws are refused beyond it; awards may exceed it

constexpr Refusal barracksFull{3301};
constexpr Refusal crewNotOwned{3302};
constexpr Refusal crewAtTheCap{3303};
constexpr Refusal traineesDontServe{3304};
constexpr Refusal crewOnDuty{3305};

std::optional<Refusal> whyNotDrawCrew(const Tables& tables, const Player& player, CrewPool pool,
                                      int count, Time now);

int levelOf(const Tables& tables, const OwnedCrew& member);  // as high as the experience reaches
Attributes attributesOf(const Tables& tables, const OwnedCrew& member);
Attributes attributesAt(const CrewKind& kind, int level);

CrewSeats crewOf(const Tables& tables, const Player& player, TankId tank);
Attributes crewBonus(const Tables& tables, const Player& player, TankId tank);

// The strongest that the tank could have without taking from others in the formation.
CrewSeats bestCrew(const Tables& tables, const Player& player, TankId tank);

std::optional<Refusal> whyNotServe(const Tables& tables, const Player& player, PieceId member);
// Puts a member into a tank. The tank that they leave gets the one whose seat they take.
void seat(const Tables& tables, Barracks& barracks, PieceId member, TankId tank);

// The experience that another member gains by spending this one, with all that was spent on them.
int64_t expOf(const Tables& tables, const OwnedCrew& member);
std::optional<Refusal> whyNotRaiseCrew(const Tables& tables, const Player& player, PieceId member,
                                       const std::set<PieceId>& spent);
// Members that can be spent safely: no tank of the formation would gain by them.
std::vector<PieceId> spareCrew(const Tables& tables, const Player& player, PieceId without = {});
