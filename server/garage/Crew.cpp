#include "rules/garage/Crew.h"

#include <algorithm>

#include "server/Request.h"

namespace {

template <class Draw>
AwardList drawFrom(Request& request, int count) {
  AwardList drawn;
  for (int i = 0; i < count; ++i) {
    const auto& award =
        request.random().pick(request.tables().of<Draw>().rows(), &Draw::weight).award;
    drawn.insert(drawn.end(), award.begin(), award.end());
  }
  return drawn;
}

Outcome draw(Request& request) {
  const auto pool = request.arg<CrewPool>("pool");
  const int count = request.arg<int>("count");
  const bool isOffered = std::ranges::find(crewDrawCounts, count) != crewDrawCounts.end();
  if (!isOffered || (pool != CrewPool::Recruits && pool != CrewPool::Veterans)) {
    return notUnderstood;
  }
  if (const Outcome no =
          whyNotDrawCrew(request.tables(), request.player(), pool, count, request.now())) {
    return no;
  }
  if (const Outcome no = request.pay({crewPrice(pool, count)})) return no;
  request.grant(pool == CrewPool::Recruits ? drawFrom<RecruitDraw>(request, count)
                                           : drawFrom<VeteranDraw>(request, count));
  request.announce(Act::DrewCrew, count);
  return done;
}

TankId tankIn(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  if (!request.player().get<Garage>().tanks.contains(tank)) throw Refused{tankNotOwned};
  return tank;
}

Outcome serve(Request& request) {
  const auto member = request.arg<PieceId>("member");
  const TankId tank = tankIn(request);
  if (const Outcome no = whyNotServe(request.tables(), request.player(), member)) return no;
  seat(request.tables(), request.player().edit<Barracks>(), member, tank);
  return done;
}

Outcome serveBest(Request& request) {
  const TankId tank = tankIn(request);
  for (const PieceId member : bestCrew(request.tables(), request.player(), tank)) {
    if (member == PieceId{}) continue;
    if (const Outcome no = whyNotServe(request.tables(), request.player(), member)) return no;
    seat(request.tables(), request.player().edit<Barracks>(), member, tank);
  }
  return done;
}

Outcome dismiss(Request& request) {
  const auto id = request.arg<PieceId>("member");
  if (const Outcome no = whyNotServe(request.tables(), request.player(), id)) return no;
  request.player().edit<Barracks>().crew.at(id).tank = {};
  return done;
}

Outcome raise(Request& request) {
  const auto id = request.arg<PieceId>("member");
  const auto spent = request.arg<std::set<PieceId>>("spent");
  if (const Outcome no = whyNotRaiseCrew(request.tables(), request.player(), id, spent)) return no;
  auto& crew = request.player().edit<Barracks>().crew;
  for (const PieceId other : spent) {
    crew.at(id).exp += expOf(request.tables(), crew.at(other));
    crew.erase(other);
  }
  return done;
}

const Feature crew{{"crew.draw", draw},
                   {"crew.serve", serve},
                   {"crew.serve_best", serveBest},
                   {"crew.dismiss", dismiss},
                   {"crew.raise", raise}};

}  // namespace
