/*
 * Draws the enemy troops of a war picture, prices a new draw, and turns the drawn ids into the
 * side to fight and its award. Nothing here changes the player: the functions read the WarPicture
 * section and return a value or a refusal, so the caller has to store what drawTroops returns.
 * Refreshing and fighting both need an open picture, while opening one needs that none is open.
 */
#include "rules/modes/WarPicture.h"

#include <algorithm>
#include <vector>

#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/garage/Embattle.h"

template struct SectionOf<WarPicture>;

namespace {
const TextValue pictureTexts[] = {
    {"war_pictures", warPictures}, {"free_refreshes", freeRefreshes}, {"free_locks", freeLocks}};
}

PictureTroop PictureTroop::read(const Record& r) {
  return {.id = r.id(),
          .picture = r.integer("picture"),
          .pictureName = r.text("picture_name"),
          .stars = r.integer("stars"),
          .name = r.text("name"),
          .weight = r.integer("weight"),
          .level = r.integer("level"),
          .enemies = readEnemySlots(r),
          .award = r.awards("award")};
}

int heldTroops(const Player& player) {
  const auto& held = player.get<WarPicture>().held;
  return int(std::count(held.begin(), held.end(), true));
}

// Spare free locks must not make a refresh cheaper, hence the bound at 0. With no free refresh
// left, four troops held and two free locks, the price is 10 + 3 * 2 = 16.
int64_t priceOfRefresh(const Player& player, Time now) {
  const int64_t refresh = refreshesLeft(player, now) > 0 ? 0 : refreshPrice;
  return refresh + int64_t{lockPrice} * std::max(0, heldTroops(player) - locksLeft(player, now));
}

PictureTroops drawTroops(const Tables& tables, int picture, PictureTroops troops,
                         const std::array<bool, formationSlots>& held, Random& random) {
  std::vector<const PictureTroop*> all;
  for (const PictureTroop& troop : tables.of<PictureTroop>()) {
    if (troop.picture == picture) all.push_back(&troop);
  }
  // Nothing leaves the pool after a pick, so one troop may come to stand in several places.
  for (size_t slot = 0; slot < troops.size(); ++slot) {
    if (held[slot]) continue;
    troops[slot] = random.pick(all, [](const PictureTroop* troop) { return troop->weight; })->id;
  }
  return troops;
}

FightSide enemySide(const Tables& tables, const PictureTroops& troops) {
  EnemySlots enemies{};
  for (size_t slot = 0; slot < troops.size(); ++slot) {
    // A troop gives only the unit of the place it was drawn for, so each place must hold an id of
    // the table by now.
    enemies[slot] = tables.of<PictureTroop>().at(troops[slot]).enemies[slot];
  }
  const PictureTroop& first = tables.of<PictureTroop>().at(troops.front());
  return {first.pictureName, first.level, 0,
          formationOf(tables.of<Monster>("war_picture_monster"), enemies)};
}

AwardList awardOf(const Tables& tables, const PictureTroops& troops) {
  AwardList awards;
  for (const int troop : troops) add(awards, tables.of<PictureTroop>().at(troop).award);
  return awards;
}

std::optional<Refusal> whyNotOpenAnyPicture(const Tables& tables, const Player& player, Time) {
  if (const auto no = whyClosed(tables, "warfarejigsaws", player)) return no;
  return player.get<WarPicture>().open ? std::optional(pictureIsOpen) : std::nullopt;
}

std::optional<Refusal> whyNotOpenPicture(const Tables& tables, const Player& player, int picture,
                                         Time now) {
  const auto& state = player.get<WarPicture>();
  // With two completed, pictures 1 to 3 may be opened; warPictures still stops a ninth after all
  // eight.
  if (picture < 1 || picture > warPictures || picture > state.completed + 1) return pictureClosed;
  return whyNotUseAttempt(tables, player, state.attempts, pictureTerms, now);
}

std::optional<Refusal> whyNotRefresh(const Player& player, Time now) {
  if (!player.get<WarPicture>().open) return noPicture;
  // With all places held a refresh would change nothing, so it is refused before its price is
  // looked at.
  if (heldTroops(player) >= int(formationSlots)) return allHeld;
  return whyNotPay(player, AwardType::Diamond, priceOfRefresh(player, now), now);
}

std::optional<Refusal> whyNotFightPicture(const Player& player) {
  if (!player.get<WarPicture>().open) return noPicture;
  return whyNotEmbattle(player, player.get<Garage>().formation);
}
