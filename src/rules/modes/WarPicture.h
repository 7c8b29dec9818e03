#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "rules/Attempts.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"
#include "rules/data/Sections.h"

class Random;

// Eight war pictures, each harder than the one before. An open one shows six enemy troops, each
// with its supplies: the more stars, the stronger and the richer. A refresh draws others, but for
// those that the player holds fast; then all six are fought at once. A victory brings all their
// supplies, giving up nothing.
struct PictureTroop {
  static constexpr const char* table = "war_picture_checkpoint";

  int id = 0;
  int picture = 0;  // 1 to 8
  std::string pictureName;
  int stars = 0;
  std::string name;
  int weight = 0;
  int level = 0;
  EnemySlots enemies{};  // the unit by the place in which the troop stands
  AwardList award;

  static PictureTroop read(const Record& record);
};

constexpr int warPictures = 8;
using PictureTroops = std::array<int, formationSlots>;

struct WarPicture {
  static constexpr const char* section = "warPicture";
  Attempts attempts;
  int completed = 0;  // number of pictures
  int open = 0;       // the picture in play, 0 for none
  PictureTroops troops{};
  std::array<bool, formationSlots> held{};  // the troops that a refresh keeps
  DailyCount refreshes, locks;

  void fields(auto& f) {
    f("attempts", attempts), f("completed", completed), f("open", open), f("troops", troops);
    f("held", held);
    f("refreshes", refreshes), f("locks", locks);
  }
};
extern template struct SectionOf<WarPicture>;

std::optional<Refusal> whyNotOpenAnyPicture(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms pictureTerms{.free = 1, .price = 50, .whyNotNow = whyNotOpenAnyPicture};
constexpr int freeRefreshes = 5, freeLocks = 15;
constexpr int refreshPrice = 10, lockPrice = 3;  // diamonds, beyond those

inline int refreshesLeft(const Player& player, Time now) {
  return std::max(0, freeRefreshes - player.get<WarPicture>().refreshes.today(now));
}
inline int locksLeft(const Player& player, Time now) {
  return std::max(0, freeLocks - player.get<WarPicture>().locks.today(now));
}
int heldTroops(const Player& player);
// The price is in diamonds.
int64_t priceOfRefresh(const Player& player, Time now);

// A new draw for all places that aren't held.
PictureTroops drawTroops(const Tables& tables, int picture, PictureTroops troops,
                         const std::array<bool, formationSlots>& held, Random& random);
FightSide enemySide(const Tables& tables, const PictureTroops& troops);
AwardList awardOf(const Tables& tables, const PictureTroops& troops);

constexpr Refusal pictureClosed{2651};
constexpr Refusal pictureIsOpen{2652};
constexpr Refusal noPicture{2653};
constexpr Refusal allHeld{2654};
constexpr Refusal refreshPriceChanged{2655};

std::optional<Refusal> whyNotOpenPicture(const Tables& tables, const Player& player, int picture,
                                         Time now);
std::optional<Refusal> whyNotRefresh(const Player& player, Time now);
std::optional<Refusal> whyNotFightPicture(const Player& player);
