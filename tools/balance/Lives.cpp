/*
 * Lets model players live through a number of days and records what became of them. live builds a
 * server in a temporary folder and sets one clock, which the server and the player share, to each
 * hour of the style's day before a visit. Along the way it notes standings, attack and each day's
 * progress, and at the end it copies the rest out of the life. The styles are shared objects whose
 * addresses serve to group the lives.
 */
#include "tools/balance/Lives.h"

#include <algorithm>
#include <stdexcept>

#include "rules/Tally.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/TankStrength.h"
#include "server/Store.h"
#include "tests/server/TestFolder.h"

const std::vector<Style>& styles() {
  // Must stay in place: biographies keep pointers to these elements, and byStyle groups by
  // pointer, not by name.
  static const std::vector<Style> all = {
      {"casual", {12, 21}, 20, Care::Careless},
      {"steady", {8, 12, 18, 21}, 60, Care::Steady},
      {"thorough", {7, 10, 12, 15, 18, 20, 22}, 120, Care::Thorough},
      {"subscribing", {8, 12, 18, 21}, 60, Care::Steady, Spending::Cards},
      {"paying", {8, 12, 18, 21}, 60, Care::Steady, Spending::CardsAndPacks},
  };
  return all;
}

const Style& styleOf(const std::string& name) {
  for (const Style& style : styles()) {
    if (style.name == name) return style;
  }
  throw std::runtime_error("nobody lives like \"" + name + "\"");
}

std::map<const Style*, std::vector<const Biography*>> byStyle(const std::vector<Biography>& lives) {
  std::map<const Style*, std::vector<const Biography*>> all;
  // The result points into the list it was given, which has to outlive it.
  for (const Biography& life : lives) all[life.style].push_back(&life);
  return all;
}

namespace {

std::map<std::string, int64_t> attackOf(const Tables& tables, const Player& player) {
  std::map<std::string, int64_t> attack;
  const auto& formation = player.get<Garage>().formation;
  const int64_t fielded =
      std::ranges::count_if(formation, [](TankId id) { return id != TankId{}; });
  for (const TankId tank : formation) {
    if (tank == TankId{}) continue;
    for (const auto& [name, gain] : sourcesOf(tables, player, tank)) {
      // Divided tank by tank, so each addition drops its fraction: 10 and 11 on two tanks give 5 +
      // 5 = 10. With nobody fielded the loop never gets here.
      attack[name] += gain[AttributeType::Attack] / fielded;
    }
  }
  return attack;
}

}  // namespace

Biography live(const Tables& tables, const Style& style, int days, uint64_t seed) {
  constexpr int64_t firstDay = dayOf(1'767'600'000);  // a Monday
  Time now = startOfDay(firstDay) + hours(7);
  // Declared before the server, so that it is destroyed after it.
  const TestFolder folder;
  GameServer server(tables, {.storage = folder / "game.sqlite",
                             .clock = [&now] { return now; },
                             .seed = seed,
                             .store = std::make_shared<TestStore>()});
  Life life(server, tables, now, style);
  Biography biography{.style = &style, .standings = {{.id = 1, .tanks = firstTanks}}};
  // Players go on growing at the highest level: so many days count as another one.
  constexpr int daysOfLevel = 3;
  const int highest = highestLevel(tables);
  int lastRise = 0;
  const CheckpointId last = tables.of<Checkpoint>().rows().back().id;
  for (int day = 1; day <= days; ++day) {
    for (const int hour : style.hours) {
      // Sets the clock anew, whatever time the last visit took.
      now = startOfDay(firstDay + day - 1) + hours(hour);
      life.visit();
      if (life.level() < highest) lastRise = day;
      // Below the highest level lastRise is today, which adds nothing. If day 40 was the last one
      // below it, day 46 counts as two levels more.
      const int reached = life.level() + (day - lastRise) / daysOfLevel;
      if (reached > biography.standings.back().id) {
        biography.standings.push_back(standingOf(tables, life.player()));
        biography.standings.back().id = reached;
      }
      // Taken after the first visit that ends at or above each level. The model player gets the
      // level really reached, which may be higher than the one it is filed under.
      for (const int level : {30, 45, 60, 85, 110, 155}) {
        if (life.level() >= level && !biography.attack.contains(level)) {
          Player model;
          becomeModel(tables, model, life.level(), style.care);
          biography.attack[level] = attackOf(tables, life.player());
          biography.modelAttack[level] = attackOf(tables, model);
        }
      }
    }
    const auto& progress = life.player().get<CampaignProgress>();
    if (progress.cleared == last && biography.lastWin == 0) {
      // Set once, which also freezes the ledger's copy on that day.
      biography.lastWin = day;
      biography.ledger = life.ledger;  // what comes later is beyond all budgets
    }
    biography.points[day] = {life.level(), static_cast<int>(currentScene(tables, progress).id),
                             life.power()};
  }
  if (biography.lastWin == 0) {
    // Closes the wait for the stage that was never won, so that the time spent stuck there shows
    // as well.
    life.ledger.end(now);
    biography.ledger = life.ledger;
  }
  biography.arrivals = life.arrivals;
  biography.bouts = life.bouts;
  biography.refusals = life.refusals;
  for (int act = 0; act < int(Act::End); ++act) {
    if (tallyOf(life.player()).total(Act(act)) == 0) biography.undone.push_back(Act(act));
  }
  return biography;
}
