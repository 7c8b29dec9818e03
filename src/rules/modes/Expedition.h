#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/battle/Monster.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/garage/Embattle.h"

class Random;

// The expedition: one road with sixteen stops, ten enemies and six chests, taken in order. What a
// tank loses stays lost for the whole run, and so does what an enemy loses. A new run starts
// without damage and boosts.

// A chest on the road.
struct ExpeditionChest {
  static constexpr const char* table = "expedition_chest";
  struct Candidate {
    AwardList award;
    int weight = 0;
  };

  int id = 0;
  int wins = 0;  // stands on the road after this many enemies
  AwardList coins;
  std::vector<Candidate> mystery;  // one of them is given too

  static ExpeditionChest read(const Record& record);
};

// An enemy formation of the two tables, `expedition_checkpoint` and `expedition_boss`.
struct ExpeditionStage {
  static constexpr const char* table = "expedition_checkpoint";
  static constexpr const char* bosses = "expedition_boss";
  static constexpr const char* otherTables = bosses;

  CheckpointId id{};
  std::string name;
  int level = 0;
  EnemySlots enemies{};

  static ExpeditionStage read(const Record& record);
};

// How strong one of the ordinary enemies is, compared with the player.
struct ExpeditionBand {
  static constexpr const char* table = "expedition_extracting";

  int id = 0;
  int low = 0, high = 0;  // in thousandths of the player's power

  static ExpeditionBand read(const Record& record);
};

// What stands at a stop.
struct RoadStop {
  int enemy = 0;  // from 1; 0 is a chest
  const ExpeditionChest* chest = nullptr;
};
std::vector<RoadStop> roadOf(const Tables& tables);
int enemiesAhead(const Tables& tables, int passed);  // on the road beyond so many stops

constexpr int wholeTank = 10'000;  // a tank's hit points, in the unit of `lost`

struct RoadEnemy {
  CheckpointId stage{};
  bool isBoss = false;
  int strength = 1000;  // thousandths of what its table says
  std::array<int, formationSlots> lost{};

  void fields(auto& f) {
    f("stage", stage), f("isBoss", isBoss), f("strength", strength), f("lost", lost);
  }
};

enum class Boost : int { Attack, Defence, Repair, Critical, Hp, Morale };
constexpr int boostCount = 6;

struct Expedition {
  static constexpr const char* section = "expedition";

  Attempts attempts;
  int64_t power = 0;                     // the player's highest at the start of any run
  int passed = 0;                        // number of stops
  std::vector<RoadEnemy> enemies;        // none before the first run
  std::map<TankId, int> lost;            // losses of the player's tanks
  std::array<int, boostCount> boosts{};  // number bought of each
  int revivals = 0;
  TankPlaces team{};  // the formation of the last fight

  void fields(auto& f) {
    f("attempts", attempts), f("power", power), f("passed", passed), f("enemies", enemies);
    f("lost", lost), f("boosts", boosts), f("revivals", revivals), f("team", team);
  }
};
extern template struct SectionOf<Expedition>;

std::optional<Refusal> whyNotBeOnExpedition(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms expeditionTerms{.free = 1, .price = 200, .whyNotNow = whyNotBeOnExpedition};
inline int expeditionsLeft(const Player& player, Time now) {
  return player.get<Expedition>().attempts.left(expeditionTerms, now);
}

const ExpeditionStage& stageOf(const Tables& tables, const RoadEnemy& enemy);
Formation formationOf(const Tables& tables, const RoadEnemy& enemy);

// By the tanks that the player has, wherever they stand: nobody meets a weak enemy by leaving the
// good ones at home.
int64_t expeditionPower(const Tables& tables, const Player& player);
std::vector<RoadEnemy> drawRoad(const Tables& tables, int64_t power, int level, Random& random);

// The player's tanks as they go into the next fight.
int lostBy(const Expedition& run, TankId tank);
inline bool hasFallen(const Expedition& run, TankId tank) {
  return lostBy(run, tank) >= wholeTank;
}
Formation expeditionFormation(const Tables& tables, const Player& player, const TankPlaces& places);
// The tanks that fought last, without the fallen; at first the player's usual formation.
TankPlaces expeditionTeam(const Player& player);
TankPlaces withoutFallen(const Player& player, TankPlaces places);
// The strongest of the others that can still fight take the empty places.
TankPlaces withReserves(const Tables& tables, const Player& player, TankPlaces places);

// Keeps what a fight has left of both sides.
void takeLosses(Expedition& run, const TankPlaces& places, const Formation& own, RoadEnemy& enemy,
                const Formation& other, const BattleReport& report);

// Boosts, for whisky. Each further one of a kind costs its first price more.
constexpr int boostsOfAKind = 4;
int boostStep(Boost boost);  // per cent
int boostOf(const Expedition& run, Boost boost);
int64_t boostPrice(const Expedition& run, Boost boost);
int64_t revivalPrice(const Expedition& run);

constexpr Refusal notTheNextStop{2402};
constexpr Refusal tankHasFallen{2403};
constexpr Refusal tankStillFights{2404};
constexpr Refusal boostComplete{2405};
constexpr Refusal noExpedition{2406};
constexpr Refusal nobodyLeftToFight{2407};

std::optional<Refusal> whyNotSetOut(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotFight(const Tables& tables, const Player& player, int stop,
                                   const TankPlaces& places);
std::optional<Refusal> whyNotOpenChest(const Tables& tables, const Player& player, int stop);
std::optional<Refusal> whyNotRevive(const Player& player, TankId tank, Time now);
std::optional<Refusal> whyNotBoost(const Player& player, Boost boost, Time now);
