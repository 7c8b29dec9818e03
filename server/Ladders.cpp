#include "rules/Ladder.h"

#include "server/Request.h"

namespace {

void markClaimed(Request& request, const AnyLadder& ladder, int row) {
  const Time since = claimsSince(request.tables(), request.player(), ladder, request.now()).value();
  auto& claims = request.player().edit<Claims>().ladders[ladder.terms().name];
  if (claims.since != since) claims = {.since = since};
  claims.rows.insert(row);
}

Outcome claim(Request& request) {
  const AnyLadder* ladder = AnyLadder::find(request.arg<std::string>("ladder"));
  if (!ladder) return notUnderstood;
  const int row = request.arg<int>("row");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotClaim(tables, request.player(), *ladder, row, request.now())) {
    return no;
  }
  AwardList award = ladder->awardOf(tables, request.player(), row);
  if (ladder->terms().oneOf) {
    const auto choice = request.arg<size_t>("choice");  // from 0
    if (choice >= award.size()) return notUnderstood;
    award = {award[choice]};
  }
  markClaimed(request, *ladder, row);
  request.grant(award);
  if (const auto act = ladder->terms().act) request.announce(*act, 1, row);
  return done;
}

const Feature ladders{{"award.claim", claim}};

}  // namespace
