#include "rules/event/MilitarySupply.h"

#include "server/Request.h"

namespace {

// Campaign fights may drop supply points.
const ActListener drops{[](Request& request, const Deed& deed) {
  if (deed.act != Act::FoughtCheckpoint ||
      !militarySupply.run(request.tables(), request.player(deed.player), request.now())) {
    return;
  }
  for (const SupplyDrop& drop : request.tables().of<SupplyDrop>()) {
    if (deed.what < drop.first || deed.what > drop.last) continue;
    int64_t points = 0;
    for (int64_t fight = 0; fight < deed.count; ++fight) {
      if (request.random().between(1, 100) <= drop.percent) points += drop.points;
    }
    request.grant({{points, AwardType::SupplyPoint, 0}});
  }
}};

}  // namespace
