/*
 * Holds the calendar of the legion war, its awards and scores, and the check for entering.
 * Everything follows from the weekday of a time: `roundOn` names the round, `nextWar` looks for
 * the next beginning, and entries are compared with that time.
 */
#include "rules/legion/LegionWar.h"

#include "rules/Ranking.h"
#include "rules/TextValues.h"
#include "rules/Texts.h"
#include "rules/data/Tables.h"

namespace {

struct EveningScore {
  static constexpr const char* table = "legion_war_score";
  int id = 0;
  int64_t first = 0, last = 0, early = 0, semi = 0;
  static EveningScore read(const Record& r) {
    return {r.id(), r.integer<int64_t>("front_rank"), r.integer<int64_t>("post_rank"),
            r.integer<int64_t>("one_score"), r.integer<int64_t>("two_score")};
  }
};

struct FinalScore {
  static constexpr const char* table = "legion_war_final_score";
  int id = 0;
  int64_t score = 0;
  static FinalScore read(const Record& r) { return {r.id(), r.integer<int64_t>("score")}; }
};

// Read from the first row, so the streak table must begin with its lowest band.
std::string leastStreak(const Tables& tables) {
  return std::to_string(tables.of<RankBandAward>(warStreakTable).rows().front().first);
}

const TextValue warTexts[] = {
    {"war_hour", warHour}, {"war_finalists", finalists}, {"war_streak", leastStreak}};

// Tuesday, Thursday and Saturday; day 0 was a Thursday.
WarRound roundOn(int64_t day) {
  // Adding 3 makes Monday 0: day 5, a Tuesday, gives 8 % 7 = 1, the early round.
  switch ((day + 3) % 7) {
    case 1:
      return WarRound::Early;
    case 3:
      return WarRound::Semi;
    case 5:
      return WarRound::Final;
    default:
      return WarRound::None;
  }
}

const Tables::Shared<RankBandAward> awards{"legion_war_early_award", "legion_war_semi_award",
                                           "legion_war_final_award", warStreakTable};

}  // namespace

WarDate nextWar(Time now) {
  // At the very moment an evening begins it no longer counts as next, so the search goes on to the
  // following one.
  int64_t day = dayOf(now);
  while (roundOn(day) == WarRound::None || startOfDay(day, warHour) <= now) ++day;
  return {roundOn(day), startOfDay(day, warHour)};
}

WarRound warRoundAt(Time time) {
  return roundOn(dayOf(time));
}

std::string nameOf(const Tables& tables, WarRound round) {
  return mailText(tables, round == WarRound::Early ? 6030 : round == WarRound::Semi ? 6031 : 6032);
}

const char* awardTableOf(WarRound round) {
  return round == WarRound::Early  ? "legion_war_early_award"
         : round == WarRound::Semi ? "legion_war_semi_award"
                                   : "legion_war_final_award";
}

// The final gives 50 diamonds instead of 20 and another kind of chest; silver and the number of
// chests stay the same.
AwardList entryAward(WarRound round) {
  constexpr int warChest = 28, finalChest = 30;
  const bool isFinal = round == WarRound::Final;
  return {{800000, AwardType::Silver, 0},
          {isFinal ? 50 : 20, AwardType::Diamond, 0},
          {5, AwardType::Item, isFinal ? finalChest : warChest}};
}

// The final has a row for each place, the other rounds have bands. A place without either scores
// 0.
int64_t warScoreOf(const Tables& tables, WarRound round, int64_t place) {
  if (round == WarRound::Final) {
    const FinalScore* row = tables.of<FinalScore>().find(static_cast<int>(place));
    return row ? row->score : 0;
  }
  for (const EveningScore& band : tables.of<EveningScore>()) {
    // A `last` of -1 leaves the band open at the end.
    if (band.first <= place && (band.last == -1 || place <= band.last)) {
      return round == WarRound::Early ? band.early : band.semi;
    }
  }
  return 0;
}

std::optional<Refusal> whyNotEnter(const Player& player, Time now) {
  if (!inLegion(player)) return notInLegion;
  // An old entry needs no clearing: once its evening begins, `nextWar` moves on and the times
  // differ.
  if (player.get<WarEntry>().evening == nextWar(now).time) return alreadyEntered;
  return std::nullopt;
}
