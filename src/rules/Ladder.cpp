/*
 * Keeps the constructed ladders in one list sorted by name, and decides for a player whether a row
 * was claimed, can be claimed or waits. These questions go through periodOf, which tells which
 * claims count now, and are answered from the player's Claims section. markClaimed writes to that
 * section and doesn't ask whether the row is earned or already claimed, so whyNotClaim has to come
 * first.
 */
#include "rules/Ladder.h"

#include <algorithm>
#include <stdexcept>

#include "rules/Registration.h"

template struct SectionOf<Claims>;

namespace {

// A static inside a function is built at its first use, so ladders that are globals of other files
// can register in whatever order those files are initialised.
auto& ladders() {
  static std::vector<const AnyLadder*> all;
  return all;
}

// The run whose claims count now; 0 for those that count for good or for a day, none while the
// event doesn't run.
std::optional<Period> periodOf(const Tables& tables, const Player& player, const AnyLadder& ladder,
                               Time now) {
  const auto& terms = ladder.terms();
  if (!terms.event) return 0;
  const auto run = terms.event->run(tables, player, now);
  if (!run) return std::nullopt;
  return terms.claimable == Claimable::Daily ? 0 : Period{run->start};
}

// The later of the two stamps decides, so an entry that has only `run` set still counts for its
// day.
bool isOfToday(const Claims::OfLadder& claims, const AnyLadder::Terms& terms, Time now) {
  return wasToday(std::max<Time>(claims.last, claims.run), now, terms.hour);
}

}  // namespace

AnyLadder::AnyLadder(const Terms& terms) : terms_(terms) {
  // The name is also the key under which claims are saved, so two ladders of one name would share
  // them.
  if (find(terms.name)) {
    throw std::logic_error(std::string("two ladders are called ") + terms.name);
  }
  if (terms.event && terms.claimable == Claimable::Daily && terms.hour != 0) {
    throw std::logic_error(std::string(terms.name) + ": the days of events turn at midnight");
  }
  insertSorted(ladders(), this,
               [](auto* ladder) { return std::string_view(ladder->terms().name); });
}

const std::vector<const AnyLadder*>& AnyLadder::all() {
  return ladders();
}

const AnyLadder* AnyLadder::find(std::string_view name) {
  const auto ladder = std::find_if(ladders().begin(), ladders().end(),
                                   [&](auto* ladder) { return ladder->terms().name == name; });
  return ladder == ladders().end() ? nullptr : *ladder;
}

bool AnyLadder::isClaimed(const Tables& tables, const Player& player, int row, Time now) const {
  const auto period = periodOf(tables, player, *this, now);
  const auto& claims = player.get<Claims>().ladders;
  const auto own = claims.find(terms_.name);
  if (!period || own == claims.end()) return false;
  if (terms_.claimable != Claimable::Daily) return own->second.in(*period).rows.contains(row);
  return isOfToday(own->second, terms_, now) && own->second.rows.contains(row);
}

void markClaimed(const Tables& tables, Player& player, const AnyLadder& ladder, int row, Time now) {
  const auto& terms = ladder.terms();
  // Throws std::bad_optional_access when the event isn't running.
  const Period period = periodOf(tables, player, ladder, now).value();
  auto& claims = player.edit<Claims>().ladders[terms.name];
  if (terms.claimable == Claimable::Daily) {
    // Rows of an earlier day have to go before `last` is renewed, or they would count as claimed
    // today: with rows 1 and 2 from yesterday, claiming 3 leaves only 3.
    if (!isOfToday(claims, terms, now)) claims = {};
    claims.last = now;
    claims.rows.insert(row);
  } else {
    claims.edit(period).rows.insert(row);
  }
}

std::optional<Refusal> whyNotClaim(const Tables& tables, const Player& player,
                                   const AnyLadder& ladder, int row, Time now) {
  if (!periodOf(tables, player, ladder, now)) return eventOver;
  const auto rung = ladder.rung(tables, player, row, now);
  if (!rung) return notUnderstood;
  if (rung->claimed) return awardClaimed;
  if (!rung->progress.isReached()) return ladder.terms().notEarned;
  return std::nullopt;
}

bool awardWaits(const Tables& tables, const Player& player, const AnyLadder& ladder, Time now) {
  // Outside a run isClaimed says false for each row, so without this line a reached row would look
  // ready after its event.
  if (!periodOf(tables, player, ladder, now)) return false;
  const auto rungs = ladder.rungs(tables, player, now);
  return std::any_of(rungs.begin(), rungs.end(), [](const Rung& rung) { return rung.isReady(); });
}

bool awardWaits(const Tables& tables, const Player& player, const TimedEvent& event, Time now) {
  return std::any_of(ladders().begin(), ladders().end(), [&](const AnyLadder* ladder) {
    // Events are told apart by address, not by name.
    return ladder->terms().event == &event && awardWaits(tables, player, *ladder, now);
  });
}

bool awardWaits(const Tables& tables, const Player& player, std::string_view redDot, Time now) {
  return std::any_of(ladders().begin(), ladders().end(), [&](const AnyLadder* ladder) {
    return ladder->terms().redDot == redDot && awardWaits(tables, player, *ladder, now);
  });
}
