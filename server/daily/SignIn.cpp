#include "rules/daily/SignIn.h"

#include "server/Request.h"

namespace {

Outcome sign(Request& request) {
  const Time now = request.now();
  auto& signIns = request.player().edit<SignIns>();
  if (signIns.isDone(now)) return signedInAlready;
  signIns = {.month = startOfMonth(now, 0), .count = signIns.thisMonth(now) + 1, .day = dayOf(now)};
  request.grant(request.tables().of<SignInAward>().at(signIns.count).award);
  request.announce(Act::SignedIn);
  return done;
}

const Feature signIn{{"sign.sign", sign}};

}  // namespace
