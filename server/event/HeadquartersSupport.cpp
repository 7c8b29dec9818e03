#include "rules/event/HeadquartersSupport.h"

#include "server/Request.h"

namespace {

Outcome claim(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotTakeSupport(request.tables(), player, request.now())) return no;
  player.edit<HeadquartersSupport>().taken = request.now();
  request.grant(consignmentFor(request.tables(), player.get<Commander>().level).award);
  return done;
}

const Feature support{{"headquarters_support.claim", claim}};

}  // namespace
