/*
 * Works out who holds an arena place, which places a player may challenge, what a climb is worth
 * and why an action is refused. A smaller number is a better place throughout, so `best` is the
 * lower end of a range and `worst` the upper. The functions only compute from the tables, the
 * player and the random source passed in; storing places, wins and awards is left to the caller.
 */
#include "rules/contest/Arena.h"

#include <algorithm>
#include <map>

#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"

template struct SectionOf<Arena>;

namespace {

// The names stand for the constants themselves, so a new value needs no second change here.
const TextValue arenaTexts[] = {{"arena_card_wins", winsForCard},
                                {"arena_award_hour", arenaAwardHour}};

// The diamonds that climbing brings: within a band so many for so many places.
struct ClimbBand {
  static constexpr const char* table = "arena_once_award";

  int id = 0;
  // Both ends belong to the band.
  int64_t best = 0, worst = 0;
  int64_t step = 1, diamonds = 0;

  static ClimbBand read(const Record& record) {
    return {.id = record.id(),
            .best = record.integer<int64_t>("min_rank"),
            .worst = record.integer<int64_t>("max_rank"),
            .step = record.integer<int64_t>("promote"),
            .diamonds = record.integer<int64_t>("diamond")};
  }
};

struct ArenaGoods {
  static constexpr const char* table = "arena_shop";

  int id = 0;
  int sort = 0;
  std::string name;
  AwardList award;
  int64_t price = 0;
  int most = 0;

  // A pointer to the member by which the rows are sorted.
  static constexpr auto order = &ArenaGoods::sort;

  static ArenaGoods read(const Record& record) {
    return {.id = record.id(),
            .sort = record.integer("sort"),
            .name = record.text("name"),
            .award = record.awards("award"),
            .price = record.integer<int64_t>("cost"),
            .most = record.integer("arg")};
  }
};

}  // namespace

const Shop arenaShop{{.name = "arena_shop", .title = "威望商店"}, [](const ShopVisit& visit) {
                       std::vector<Offer> offers;
                       for (const ArenaGoods& row : visit.tables.of<ArenaGoods>()) {
                         offers.push_back({.id = row.id,
                                           .award = row.award,
                                           .price = {{row.price, AwardType::Prestige, 0}},
                                           .name = row.name,
                                           .most = row.most});
                       }
                       return offers;
                     }};

ArenaStage ArenaStage::read(const Record& record) {
  // In this table the larger number stands in `min_level`.
  return {.id = record.id<CheckpointId>(),
          .best = record.integer<int64_t>("max_level"),
          .worst = record.integer<int64_t>("min_level"),
          .enemies = readEnemySlots(record)};
}

// Finds the bands that hold the place, groups their stages by strength and picks one from the
// group that fits the place's position in the band.
const ArenaStage& arenaStageAt(const Tables& tables, int64_t place) {
  const auto& units = tables.of<Monster>("arena_monster");
  std::map<int64_t, std::vector<const ArenaStage*>> stages;  // by strength
  int64_t best = 0, width = 0;
  // Places beyond the last one share its band, but still count with their own number in the pick
  // below.
  const int64_t band = std::min(place, lastArenaPlace);
  for (const ArenaStage& stage : tables.of<ArenaStage>()) {
    if (band < stage.best || stage.worst < band) continue;
    best = stage.best, width = stage.worst - best + 1;
    // The attack of the unit in the first slot stands for the strength of the whole stage. The map
    // keeps its keys ascending, so the weakest group comes first.
    stages[units.at(stage.enemies[0]).fighter.attributes[AttributeType::Attack]].push_back(&stage);
  }
  if (stages.empty()) throw DataError("arena_checkpoint has nobody for a place");
  // Within their band too the better places are held by the stronger ones. Many places share a
  // strength: their holders field different tanks.
  const auto number = std::ssize(stages);
  // With 4 strengths in a band of the places 101 to 200, place 101 gives index 3 - 0 = 3, the
  // strongest, and place 200 gives 3 - 99 * 4 / 100 = 0, the weakest.
  const auto alike = std::next(stages.begin(), number - 1 - (band - best) * number / width);
  // Seeded with the place alone, so a place keeps its holder from call to call as long as the
  // tables stay the same.
  return *Random(static_cast<uint64_t>(place)).pick(alike->second);
}

ArenaCard ArenaCard::read(const Record& record) {
  return {.id = record.id(),
          .weight = record.integer("weight"),
          .isNews = record.integer<bool>("is_broad"),
          .award = record.awards("award")};
}

std::vector<int64_t> drawArenaPlaces(int64_t own, int64_t lost, Random& random) {
  std::vector<int64_t> places;
  for (const int share : {55, 70, 83, 94}) {  // per cent of the own place
    // From place 1000 the first share gives something from 510 to 590, the last from 900 to 980.
    places.push_back(std::max<int64_t>(1, own * (share + random.between(-4, 4)) / 100));
  }
  // Near the top they would fall together.
  for (size_t i = places.size(); i-- > 0;) {
    // Goes from the worst place to the best, so that each one ends at least one below its
    // neighbour and the last one below the own place. This may push the first ones under 1; they
    // are dropped next. From place 3, only 1 and 2 remain.
    const int64_t below = i + 1 < places.size() ? places[i + 1] : own;
    places[i] = std::min(places[i], below - 1);
  }
  std::erase_if(places, [](int64_t place) { return place < 1; });
  // The place to win back stands in for the nearest of them.
  if (lost > 0 && lost < own && !places.empty()) {
    *std::ranges::min_element(places, {}, [&](int64_t place) { return std::abs(place - lost); }) =
        lost;
  }
  // The leader has no better places to challenge, only worse ones.
  for (int64_t next = own; places.size() < 5;) {
    places.push_back(next += 1 + random.between(0, next / 20));
  }
  return places;
}

// Gives the total for a best place, not the gain of a single fight.
int64_t arenaClimbAward(const Tables& tables, int64_t best) {
  int64_t diamonds = 0;
  for (const ClimbBand& band : tables.of<ClimbBand>()) {
    if (best > band.worst) continue;
    // In a band from 101 to 200 that pays 5 diamonds for 10 places, a best place of 151 has
    // climbed 50 and earns 25. A place better than the band counts all 100 and earns 50.
    const int64_t climbed = band.worst - std::max(best, band.best) + 1;
    // The division comes first: an unfinished step pays nothing, and remainders don't carry over
    // to the next band.
    diamonds += climbed / band.step * band.diamonds;
  }
  return diamonds;
}

// The time isn't used, but `arenaTerms` takes this function as its `whyNotNow`.
std::optional<Refusal> whyNotEnterArena(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "arena", player);
}

std::optional<Refusal> whyNotChallenge(const Tables& tables, const Player& player, Time now) {
  return whyNotUseAttempt(tables, player, player.get<Arena>().attempts, arenaTerms, now);
}

std::optional<Refusal> whyNotDrawArenaCard(const Player& player) {
  // Wins beyond the fifth don't spoil the claim.
  const bool earned = player.get<Arena>().wins >= winsForCard;
  return earned ? std::nullopt : std::optional(noArenaCard);
}
