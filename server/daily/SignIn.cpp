#include "rules/daily/SignIn.h"

#include "server/Request.h"

namespace {

Outcome sign(Request& request) {
  const Time now = request.now();
  auto& signIns = request.player().edit<SignIns>();
  if (signIns.isDone(now)) return signedInAlready;
  signIns.day = dayOf(now);
  const int count = ++signIns.months.edit(startOfMonth(now)).count;
  request.grant(request.tables().of<SignInAward>().at(count).award);
  request.announce(Act::SignedIn);
  return done;
}

const Feature signIn{{"sign.sign", sign}};

}  // namespace
