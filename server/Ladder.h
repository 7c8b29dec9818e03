#pragma once

#include <set>

#include "rules/Ladder.h"
#include "server/Request.h"

// Mails what a player earned in events that have ended since they last played. Whatever may begin
// the next run's counts calls it first.
void settleEvents(Request& request, PlayerId player);

// Claims that a feature once kept itself.
template <class Id>
void takeOverClaims(Request& request, const AnyLadder& ladder, std::set<Id>& old) {
  auto& claims = request.player().edit<Claims>().ladders[ladder.terms().name];
  for (const Id row : old) claims.rows.insert(static_cast<int>(row));
  old.clear();
}
