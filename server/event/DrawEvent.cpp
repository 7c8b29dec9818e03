#include "rules/event/DrawEvent.h"
#include "rules/EquipKind.h"
#include "rules/Tally.h"
#include "server/Ranking.h"
#include "server/talk/Broadcast.h"

namespace {

constexpr int placeMail = 6082;

// Typical points at this level: most players only take the free draw each day.
template <int64_t atTheTop>
int64_t usualPoints(int level) {
  return 3 + atTheTop * level * level / (120 * 120);
}

template <int64_t atTheTop>
Ranking::Terms rankingOf(const char* name, const DrawEvent& event, const char* awards) {
  return {
      .name = name,
      .closing = Closing::WithEvent,
      .event = &event,
      .awards = awards,
      .mail = placeMail,
      .competitors = {.count = 100, .lowest = 10, .highest = 120, .score = usualPoints<atTheTop>}};
}

const Ranking hunters{rankingOf<60>("search_treasure", searchTreasure, "search_treasure_rank")};
const Ranking souls{rankingOf<300>("earth_soul", earthSoul, "earth_soul_rank")};
const Ranking guests{rankingOf<80>("pub", pubDraw, "pub_rank")};
const Ranking fighters{rankingOf<500>("beat_enemy", beatEnemy, "beat_enemy_rank")};

void tellCity(Request& request, const DrawPrize& prize) {
  const AwardEntry& award = prize.award.front();
  if (award.type != AwardType::Equip) return;
  broadcast(request, BroadcastModel::Event::FoundTreasure, award.id,
            {request.player().get<Commander>().name,
             request.tables().of<EquipKind>().at(EquipId{award.id}).name});
}

Outcome draw(Request& request) {
  const DrawEvent* event = DrawEvent::find(request.arg<std::string>("event"));
  const auto pool = request.arg<int>("pool", 1);
  if (!event || pool < 1 || pool > int(event->terms().pools.size())) return notUnderstood;
  const int count = int(request.count(event->terms().many));
  Player& player = request.player();
  const Time now = request.now();
  const auto run = event->run(request.tables(), player, now);
  if (!run) return eventOver;
  const int free = std::min(count, event->freeDraws(player, *run, pool, now));
  if (const Outcome no =
          request.pay(AwardType::Diamond, event->price(player, *run, pool, count, now))) {
    return no;
  }
  auto prizes = event->prizes(request.tables(), pool);
  std::vector<int> drawn;
  AwardList awards;
  int64_t points = 0;
  for (int i = 0; i < count; ++i) {
    const DrawPrize& prize =
        *request.random().pick(prizes, [](const DrawPrize* prize) { return prize->weight; });
    drawn.push_back(prize.id);
    points += request.random().between(prize.fewest, prize.most);
    add(awards, prize.award);
    if (prize.announced) tellCity(request, prize);
  }
  request.grant(awards);
  auto& own = player.edit<EventDraws>().events[event->terms().name].edit(run->start);
  own.points += points;
  if (free > 0) own.free.add(now, free);
  if (const Ranking* ranking = Ranking::find(event->terms().name)) {
    ranking->add(request, request.playerId(), points);
  }
  request.answer("drawn", drawn);
  request.answer("points", points);
  return done;
}

const Feature draws{{"event.draw", draw}};

}  // namespace
