#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Acts.h"
#include "rules/AwardEntry.h"
#include "rules/ModuleType.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

struct Progress {
  int64_t have = 0;
  int64_t need = 1;
  bool isReached() const { return have >= need; }
};

constexpr Refusal awardNotEarned{2801};
constexpr Refusal awardClaimed{2802};

// A row as a player finds it.
struct Rung {
  int id = 0;
  Progress progress;
  bool claimed = false;
  ModuleType way = ModuleType::None;  // the screen where the player makes progress
  bool isReady() const { return !claimed && progress.isReached(); }
};

// How often a row can be claimed. In an event it is once in each run.
enum class Claimable { Once, Daily };

// A ladder without its row type: awards that are each claimed once a condition is met. The request
// "award.claim" claims any row of any ladder.
class AnyLadder {
 public:
  // What a ladder may set besides its rows.
  struct Terms {
    const char* name = "";
    const char* table = "";  // only for a row type that several tables share
    Claimable claimable = Claimable::Once;
    int hour = 0;                       // when a new day begins
    const TimedEvent* event = nullptr;  // its awards can be claimed anew in each run
    int mail = 6012;  // brings what wasn't claimed in the event, a row of `langmail`
    Refusal notEarned = awardNotEarned;
    const char* redDot = "";      // a spot (model/RedDotModel.h), lit while an award waits
    std::optional<Act> act = {};  // announced when a row is claimed, with the row as `what`
    bool ranked = false;  // its event also ranks players, which goes on once all rows are claimed
  };

  virtual ~AnyLadder() = default;
  AnyLadder(const AnyLadder&) = delete;

  const Terms& terms() const { return terms_; }

  // The rows meant for this player, in the order in which they are shown.
  virtual std::vector<Rung> rungs(const Tables& tables, const Player& player, Time now) const = 0;
  // None if there is no such row for this player.
  virtual std::optional<Rung> rung(const Tables& tables, const Player& player, int row,
                                   Time now) const = 0;
  // What a row gives this player.
  virtual AwardList awardOf(const Tables& tables, const Player& player, int row) const = 0;
  // What a row asks for, in words; may be empty.
  virtual std::string titleOf(const Tables& tables, int row) const = 0;

  static const AnyLadder* find(std::string_view name);
  static const std::vector<const AnyLadder*>& all();

 protected:
  explicit AnyLadder(const Terms& terms);
  bool isClaimed(const Tables& tables, const Player& player, int row, Time now) const;

 private:
  Terms terms_;
};

// Each is declared in a file of its feature's rules. The server, the screens and the red dots find
// it by its name:
//
//   const Ladder<LoginGift> loginGifts{
//       {.name = "login_gift", .event = &loginGift},
//       [](const Tables&, const Player& player, const LoginGift& row, Time now) {
//         return Progress{loginDays(player, now), row.day};
//       }};
//
// A row type may have
//   AwardList award;                              what it gives; or
//   AwardList awardFor(const Player&) const;      if players get different things
//   std::string title;  or  std::string titleIn(const Tables&) const;
//   ModuleType way;                               the screen where the player makes progress
//   bool isFor(const Player&) const;              false hides the row from this player
template <class Row>
class Ladder : public AnyLadder {
 public:
  using Measure = std::function<Progress(const Tables&, const Player&, const Row&, Time)>;
  Ladder(const Terms& terms, Measure measure) : AnyLadder(terms), measure_(std::move(measure)) {
    if constexpr (!requires { Row::table; }) Tables::Shared<Row>{terms.table};
  }

  std::vector<Rung> rungs(const Tables& tables, const Player& player, Time now) const override {
    std::vector<Rung> rungs;
    for (const Row& row : rows(tables)) {
      if (isFor(player, row)) rungs.push_back(rungOf(tables, player, row, now));
    }
    return rungs;
  }
  std::optional<Rung> rung(const Tables& tables, const Player& player, int id,
                           Time now) const override {
    const Row* row = rows(tables).find(static_cast<typename Table<Row>::Key>(id));
    if (!row || !isFor(player, *row)) return std::nullopt;
    return rungOf(tables, player, *row, now);
  }

  AwardList awardOf(const Tables& tables, const Player& player, int id) const override {
    const Row& row = rowOf(tables, id);
    if constexpr (requires { row.awardFor(player); }) {
      return row.awardFor(player);
    } else {
      return row.award;
    }
  }

  std::string titleOf(const Tables& tables, int id) const override {
    [[maybe_unused]] const Row& row = rowOf(tables, id);
    if constexpr (requires { row.titleIn(tables); }) {
      return row.titleIn(tables);
    } else if constexpr (requires { row.title; }) {
      return row.title;
    } else {
      return "";
    }
  }

 private:
  static bool isFor([[maybe_unused]] const Player& player, [[maybe_unused]] const Row& row) {
    if constexpr (requires { row.isFor(player); }) return row.isFor(player);
    return true;
  }
  Rung rungOf(const Tables& tables, const Player& player, const Row& row, Time now) const {
    const int id = static_cast<int>(row.id);
    Rung rung{id, measure_(tables, player, row, now), isClaimed(tables, player, id, now)};
    if constexpr (requires { row.way; }) rung.way = row.way;
    return rung;
  }
  const Table<Row>& rows(const Tables& tables) const {
    if constexpr (requires { Row::table; }) {
      return tables.of<Row>();
    } else {
      return tables.of<Row>(terms().table);
    }
  }
  const Row& rowOf(const Tables& tables, int id) const {
    return rows(tables).at(static_cast<typename Table<Row>::Key>(id));
  }

  Measure measure_;
};

std::optional<Refusal> whyNotClaim(const Tables& tables, const Player& player,
                                   const AnyLadder& ladder, int row, Time now);
template <class Row>
std::optional<Refusal> whyNotClaim(const Tables& tables, const Player& player,
                                   const Ladder<Row>& ladder, const Row& row, Time now) {
  return whyNotClaim(tables, player, ladder, static_cast<int>(row.id), now);
}

// Whether an award can be claimed: on this ladder, on any of the event, on any with this red dot.
bool awardWaits(const Tables& tables, const Player& player, const AnyLadder& ladder, Time now);
bool awardWaits(const Tables& tables, const Player& player, const TimedEvent& event, Time now);
bool awardWaits(const Tables& tables, const Player& player, std::string_view redDot, Time now);

// The rows that a player has claimed.
struct Claims {
  static constexpr const char* section = "claims";

  struct OfLadder {
    Period run = 0;  // of daily ladders, the day in games of earlier versions
    Time last = 0;   // of daily ladders
    std::set<int> rows;
    void fields(auto& f) { f("since", run), f("last", last), f("rows", rows); }
  };
  std::map<std::string, EachRun<OfLadder>> ladders;
  DayNumber settled;  // the last day on which ended events were settled

  void fields(auto& f) { f("ladders", ladders), f("settled", settled); }
};
extern template struct SectionOf<Claims>;

void markClaimed(const Tables& tables, Player& player, const AnyLadder& ladder, int row, Time now);
