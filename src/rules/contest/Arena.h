#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/Offer.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/Monster.h"
#include "rules/campaign/Checkpoint.h"

class Random;

// The arena: everybody has a place, and a player who beats the holder of a better one takes it.
// Places that no commander holds are held by the formations of `arena_checkpoint`.

struct ArenaStage {
  static constexpr const char* table = "arena_checkpoint";

  CheckpointId id{};
  int64_t best = 0, worst = 0;  // the places that it holds
  EnemySlots enemies{};

  static ArenaStage read(const Record& record);
};
const ArenaStage& arenaStageAt(const Tables& tables, int64_t place);

// A card that five wins may turn up.
struct ArenaCard {
  static constexpr const char* table = "arena_five_win_award";

  int id = 0;
  int weight = 0;
  bool isNews = false;  // announced to the whole district
  AwardList award;

  static ArenaCard read(const Record& record);
};

// Sells for prestige.
extern const Shop arenaShop;

constexpr int rivalHour = 4;  // when the nights are over in which others attack

struct Arena {
  static constexpr const char* section = "arena";

  int64_t place = 0;  // 0 before the player has joined
  int64_t best = 0;
  int wins = 0;  // since the last card
  Attempts attempts;
  std::vector<int64_t> offered;    // places that the player may challenge now
  DayNumberFrom<rivalHour> night;  // the last night whose attacks by others have been fought
  int64_t evening = 0;             // the last one that an earlier version has paid
  int64_t lost = 0;                // the place that another took last; 0 once it is won back

  void fields(auto& f) {
    f("place", place), f("best", best), f("wins", wins), f("attempts", attempts),
        f("offered", offered), f("night", night), f("evening", evening), f("lost", lost);
  }
};
extern template struct SectionOf<Arena>;

// An opponent whom the player may challenge.
struct ArenaOpponent {
  int64_t place = 0;
  PlayerId player{};  // 0 for a formation of the table
  std::string name;
  int64_t power = 0;
  int odds = 0;  // how many of a hundred such fights the player wins
  std::vector<TankId> tanks;
  void fields(auto& f) {
    f("place", place), f("player", player), f("name", name), f("power", power), f("odds", odds);
    f("tanks", tanks);
  }
};

constexpr int64_t lastArenaPlace = 20'000;  // where newcomers begin
std::optional<Refusal> whyNotEnterArena(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms arenaTerms{.free = 10, .price = 5, .whyNotNow = whyNotEnterArena};
constexpr int arenaAwardHour = 22;
constexpr int winsForCard = 5;
constexpr int arenaCards = 5;

// The places that a player on this one may challenge, the best first: some within reach, some
// further up, and one below for a sure win. The place that the player has lost is among them.
std::vector<int64_t> drawArenaPlaces(int64_t own, int64_t lost, Random& random);

// All diamonds that a commander has earned by reaching this place for the first time.
int64_t arenaClimbAward(const Tables& tables, int64_t best);

inline int arenaFightsLeft(const Player& player, Time now) {
  return player.get<Arena>().attempts.left(arenaTerms, now);
}

constexpr Refusal arenaPlaceChanged{4001};
constexpr Refusal noArenaCard{4002};

std::optional<Refusal> whyNotChallenge(const Tables& tables, const Player& player, Time now);
std::optional<Refusal> whyNotDrawArenaCard(const Player& player);
