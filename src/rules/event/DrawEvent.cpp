#include "rules/event/DrawEvent.h"

#include <algorithm>

#include "rules/Registration.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/Milestone.h"

template struct SectionOf<EventDraws>;

namespace {

std::vector<const DrawEvent*>& registry() {
  static std::vector<const DrawEvent*> all;
  return all;
}

auto pointsIn(const DrawEvent& event) {
  return [&event](const Tables& tables, const Player& player, const Milestone& row, Time now) {
    const auto run = event.run(tables, player, now);
    return Progress{run ? event.points(player, *run) : 0, row.need};
  };
}

}  // namespace

DrawPrize DrawPrize::read(const Record& r) {
  return {.id = r.id(),
          .pool = r.integer("type", 1),
          .weight = r.integer("weight"),
          .fewest = r.integer("point_min", 1),
          .most = r.integer("point_max", 1),
          .announced = r.integer<bool>("is_send"),
          .award = r.awards("award")};
}

DrawEvent::DrawEvent(Terms terms) : TimedEvent(terms.name), terms_(std::move(terms)) {
  insertSorted(registry(), this, &DrawEvent::name);
  Tables::Shared<DrawPrize>{terms_.table};
}

const std::vector<const DrawEvent*>& DrawEvent::all() {
  return registry();
}

const DrawEvent* DrawEvent::find(std::string_view name) {
  for (const DrawEvent* event : all()) {
    if (event->terms_.name == name) return event;
  }
  return nullptr;
}

std::vector<const DrawPrize*> DrawEvent::prizes(const Tables& tables, int pool) const {
  std::vector<const DrawPrize*> prizes;
  for (const DrawPrize& prize : tables.of<DrawPrize>(terms_.table)) {
    if (prize.pool == pool) prizes.push_back(&prize);
  }
  return prizes;
}

int64_t DrawEvent::points(const Player& player, const EventRun& run) const {
  const auto& events = player.get<EventDraws>().events;
  const auto own = events.find(terms_.name);
  return own == events.end() ? 0 : own->second.in(run.start).points;
}

int DrawEvent::freeDraws(const Player& player, const EventRun& run, int pool, Time now) const {
  if (pool != 1) return 0;
  const auto& events = player.get<EventDraws>().events;
  const auto own = events.find(terms_.name);
  const int used = own == events.end() ? 0 : own->second.in(run.start).free.today(now);
  return std::max(0, terms_.free - used);
}

int64_t DrawEvent::price(const Player& player, const EventRun& run, int pool, int count,
                         Time now) const {
  const int paid = std::max(0, count - freeDraws(player, run, pool, now));
  return paid * terms_.pools[size_t(pool) - 1].price;
}

// A draw costs two thirds of what it brings on average.
const DrawEvent searchTreasure{
    {.name = "search_treasure", .table = "search_treasure", .pools = {{"宝藏", 230}}}};
const DrawEvent earthSoul{
    {.name = "earth_soul", .table = "earth_soul_award", .pools = {{"地魂", 30}}, .many = 50}};
const DrawEvent headTreasure{{.name = "head_treasure",
                              .table = "head_treasure",
                              .pools = {{"铁血宝库", 50}, {"坚盾宝库", 75}, {"烈炮宝库", 75}}}};
const DrawEvent pubDraw{{.name = "pub", .table = "pub", .pools = {{"小酌", 100}, {"豪饮", 120}}}};
const DrawEvent beatEnemy{
    {.name = "beat_enemy", .table = "beat_enemy", .pools = {{"突袭", 55}, {"总攻", 200}}}};

const Ladder<Milestone> searchTreasureTimes{{.name = "search_treasure_times",
                                             .table = "search_treasure_times",
                                             .event = &searchTreasure,
                                             .notEarned = goalNotReached},
                                            pointsIn(searchTreasure)};
const Ladder<Milestone> earthSoulAchieve{{.name = "earth_soul_achieve",
                                          .table = "earth_soul_achieve",
                                          .event = &earthSoul,
                                          .notEarned = goalNotReached},
                                         pointsIn(earthSoul)};
const Ladder<Milestone> pubAchieve{
    {.name = "pub_achieve", .table = "pub_achieve", .event = &pubDraw, .notEarned = goalNotReached},
    pointsIn(pubDraw)};
const Ladder<Milestone> beatEnemyChest{{.name = "beat_enemy_chest",
                                        .table = "beat_enemy_chest",
                                        .event = &beatEnemy,
                                        .notEarned = goalNotReached},
                                       pointsIn(beatEnemy)};
