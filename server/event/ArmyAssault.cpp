#include "rules/event/ArmyAssault.h"

#include "rules/daily/Supply.h"
#include "server/Mail.h"
#include "server/Ranking.h"

namespace {

// Pays a bonus on the silver of the day's supplies, depending on the place.
void payEarnings(Request& request, Contender contender, int64_t place, int64_t taken) {
  const int more = earningsOfPlace(request.tables(), place) - 100;
  const int level = request.player(PlayerId{contender.id}).get<Commander>().level;
  const int64_t silver = taken * silverOfSupply(level) * more / 100;
  if (silver == 0) return;
  post(request, PlayerId{contender.id}, 6071, {std::to_string(taken), std::to_string(place)},
       {{silver, AwardType::Silver, 0}});
}

const Ranking supplies{{.name = "army_assault",
                        .closing = Closing::Daily,
                        .hour = assaultHour,
                        .pay = payEarnings,
                        .competitors = {.count = 60, .highest = 100, .score = [](int level) {
                                          return int64_t{4 + level / 2};
                                        }}}};

const ActListener counting{[](Request& request, const Deed& deed) {
  if (deed.act != Act::TookSupply) return;
  if (armyAssault.run(request.tables(), request.player(deed.player), request.now())) {
    supplies.add(request, deed.player, deed.count);
  }
}};

}  // namespace
