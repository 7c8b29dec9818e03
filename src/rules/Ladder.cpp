#include "rules/Ladder.h"

#include <algorithm>
#include <stdexcept>

#include "rules/Registration.h"

template struct SectionOf<Claims>;

namespace {

auto& ladders() {
  static std::vector<const AnyLadder*> all;
  return all;
}

}  // namespace

AnyLadder::AnyLadder(const Terms& terms) : terms_(terms) {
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

std::optional<Time> claimsSince(const Tables& tables, const Player& player, const AnyLadder& ladder,
                                Time now) {
  const auto& terms = ladder.terms();
  std::optional<EventRun> run;
  if (terms.event && !(run = terms.event->run(tables, player, now))) return std::nullopt;
  if (terms.claimable == Claimable::Daily) {
    const auto& claims = player.get<Claims>().ladders;
    const auto own = claims.find(terms.name);
    return startOfToday(own == claims.end() ? 0 : own->second.since, now, terms.hour);
  }
  return run ? run->start : 0;
}

bool AnyLadder::isClaimed(const Tables& tables, const Player& player, int row, Time now) const {
  const auto& claims = player.get<Claims>().ladders;
  const auto own = claims.find(terms_.name);
  return own != claims.end() && own->second.rows.contains(row) &&
         own->second.since == claimsSince(tables, player, *this, now);
}

std::optional<Refusal> whyNotClaim(const Tables& tables, const Player& player,
                                   const AnyLadder& ladder, int row, Time now) {
  if (!claimsSince(tables, player, ladder, now)) return eventOver;
  const auto rung = ladder.rung(tables, player, row, now);
  if (!rung) return notUnderstood;
  if (rung->claimed) return awardClaimed;
  if (!rung->progress.isReached()) return ladder.terms().notEarned;
  return std::nullopt;
}

bool awardWaits(const Tables& tables, const Player& player, const AnyLadder& ladder, Time now) {
  if (!claimsSince(tables, player, ladder, now)) return false;
  const auto rungs = ladder.rungs(tables, player, now);
  return std::any_of(rungs.begin(), rungs.end(), [](const Rung& rung) { return rung.isReady(); });
}

bool awardWaits(const Tables& tables, const Player& player, const TimedEvent& event, Time now) {
  return std::any_of(ladders().begin(), ladders().end(), [&](const AnyLadder* ladder) {
    return ladder->terms().event == &event && awardWaits(tables, player, *ladder, now);
  });
}

bool awardWaits(const Tables& tables, const Player& player, std::string_view redDot, Time now) {
  return std::any_of(ladders().begin(), ladders().end(), [&](const AnyLadder* ladder) {
    return ladder->terms().redDot == redDot && awardWaits(tables, player, *ladder, now);
  });
}
