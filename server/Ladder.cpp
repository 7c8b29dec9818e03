#include "server/Ladder.h"

#include <vector>

#include "rules/Ladder.h"
#include "server/Mail.h"

namespace {

auto& leftovers() {
  static std::vector<std::pair<const TimedEvent*, Leftover::Find>> all;
  return all;
}

Outcome claim(Request& request) {
  const AnyLadder* ladder = AnyLadder::find(request.arg<std::string>("ladder"));
  if (!ladder) return notUnderstood;
  const int row = request.arg<int>("row");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotClaim(tables, request.player(), *ladder, row, request.now())) {
    return no;
  }
  const AwardList award = ladder->awardOf(tables, request.player(), row);
  markClaimed(tables, request.player(), *ladder, row, request.now());
  request.grant(award);
  if (const auto act = ladder->terms().act) request.announce(*act, 1, row);
  return done;
}

// Claims what a player could still have claimed on a ladder a moment before this.
AwardList takeLeft(const Tables& tables, Player& player, const AnyLadder& ladder, Time end) {
  AwardList left;
  for (const Rung& rung : ladder.rungs(tables, player, end - 1)) {
    if (!rung.isReady()) continue;
    add(left, ladder.awardOf(tables, player, rung.id));
    // A clock that was ahead may have ended an event that still runs.
    markClaimed(tables, player, ladder, rung.id, end - 1);
  }
  return left;
}

const Feature ladders{{"award.claim", claim}};
// Before anything counts for a run that has begun since.
const Upkeep endedEvents{[](Request& request) { settleEvents(request, request.playerId()); },
                         Turn::Early};

}  // namespace

Leftover::Leftover(const TimedEvent& event, Find find) {
  leftovers().emplace_back(&event, find);
}

// A run that the player took part in was running on their last day of play.
void settleEvents(Request& request, PlayerId id) {
  const Tables& tables = request.tables();
  Player& player = request.player(id);
  const DayNumber lastDay = player.get<Claims>().settled;
  if (isToday(lastDay, request.now())) return;
  player.edit<Claims>().settled = dayOf(request.now());
  for (const AnyLadder* ladder : AnyLadder::all()) {
    const auto& terms = ladder->terms();
    if (!terms.event) continue;
    const auto run = terms.event->run(tables, player, startOfDay(lastDay));
    if (!run) continue;
    const Time end = terms.claimable == Claimable::Daily ? startOfDay(lastDay + 1) : run->end;
    if (request.now() < end) continue;
    const AwardList left = takeLeft(tables, player, *ladder, end);
    if (!left.empty()) post(request, id, terms.mail, {}, left);
  }
  for (const auto& [event, find] : leftovers()) {
    const auto run = event->run(tables, player, startOfDay(lastDay));
    if (!run || request.now() < run->end) continue;
    const AwardList left = find(request, player, *run);
    if (!left.empty()) post(request, id, AnyLadder::Terms{}.mail, {}, left);
  }
}
