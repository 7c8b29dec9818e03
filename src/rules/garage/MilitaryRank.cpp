/*
 * Reads the tables of the military career and answers from them what a player may do next and what
 * the rank is worth. Career holds the two numbers that matter: rank, which is the row id in both
 * militaryrank and militaryrank_level, and passed, which counts studies at that rank alone. The
 * whyNot functions change nothing and give the first obstacle they meet, so the order of their
 * checks decides which refusal the player sees. Bonuses are summed anew from the tables on each
 * call.
 */
#include "rules/garage/MilitaryRank.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"
#include "rules/garage/Missions.h"

template struct SectionOf<Career>;

namespace {

const TextValue studyTexts[] = {{"rank_studies", studiesOfRank},
                                {"studies_a_day", studiesADay},
                                {"studies_in_words", inWords(studiesADay)}};

// While this is false, the whyNot functions refuse and the bonus and perk are 0. rankOf and
// studyExp don't ask it.
bool isCareerOpen(const Tables& tables, const Player& player) {
  return isOpen(tables, "military_rank", player.get<Commander>().level);
}

}  // namespace

MilitaryRank MilitaryRank::read(const Record& r) {
  return {.id = r.id(),
          .title = r.text("nickname"),
          .level = r.integer("level"),
          .total = {r.integer<int64_t>("total_attack"), r.integer<int64_t>("total_defense"),
                    r.integer<int64_t>("total_blood")},
          .perk = r.integer<Perk>("type"),
          .perkSize = r.integer("val"),
          .perkMarkup = r.text("desc"),
          .award = r.awards("award"),
          .exploits = r.integer<int64_t>("consume"),
          .letters = {r.integer<int64_t>("consume1"), AwardType::Item, r.integer("props_id")},
          .chance = r.integer("weight")};
}

RankStudy RankStudy::read(const Record& r) {
  return {.id = r.id(),
          .gain = {r.integer<int64_t>("attack"), r.integer<int64_t>("defense"),
                   r.integer<int64_t>("blood")},
          .silver = r.integer<int64_t>("consume"),
          .exploits = r.integer<int64_t>("consume1"),
          .chance = r.integer("weight")};
}

StudyExp StudyExp::read(const Record& r) {
  return {
      .id = r.id(),
      .lowest = r.integer("min_level"),
      .highest = r.integer("max_level"),
      .exp = {r.integer<int64_t>("exp1"), r.integer<int64_t>("exp2"), r.integer<int64_t>("exp3")}};
}

const MilitaryRank& rankOf(const Tables& tables, const Player& player) {
  return tables.of<MilitaryRank>().at(player.get<Career>().rank);
}

std::optional<Refusal> whyNotStudy(const Tables& tables, const Player& player, Time now) {
  if (!isCareerOpen(tables, player)) return featureClosed;
  const Career& career = player.get<Career>();
  if (career.passed >= studiesOfRank) return studiesComplete;
  if (career.studies.today(now) >= studiesADay) return studiedEnough;
  const RankStudy& study = tables.of<RankStudy>().at(career.rank);
  if (player.get<Exploits>().held < study.exploits) return tooFewExploits;
  return whyNotPay(player, AwardType::Silver, study.silver, now);
}

std::optional<Refusal> whyNotPromote(const Tables& tables, const Player& player, Time now) {
  if (!isCareerOpen(tables, player)) return featureClosed;
  const MilitaryRank& rank = rankOf(tables, player);
  // The null check has to come before next->level is read. The level needed is the next rank's,
  // but the exploits and letters are priced in the row of the present one.
  const MilitaryRank* next = tables.of<MilitaryRank>().find(rank.id + 1);
  if (!next) return highestRankReached;
  if (player.get<Career>().passed < studiesOfRank) return studiesIncomplete;
  if (player.get<Commander>().level < next->level) return levelTooLowForRank;
  if (player.get<Exploits>().held < rank.exploits) return tooFewExploits;
  return whyNotPay(player, {rank.letters}, now);
}

std::optional<Refusal> whyNotTakeRankAward(const Tables& tables, const Player& player, Time now) {
  if (!isCareerOpen(tables, player)) return featureClosed;
  return player.get<Career>().awards.today(now) ? std::optional(rankAwardTaken) : std::nullopt;
}

int64_t studyExp(const Tables& tables, const Player& player, Time now) {
  const Career& career = player.get<Career>();
  // Studies already made today, so ask before counting the new one: the first reads exp[0], the
  // third exp[2], and the index stays there for higher counts.
  const auto today = static_cast<size_t>(career.studies.today(now));
  for (const StudyExp& band : tables.of<StudyExp>()) {
    // The lower bound isn't tested, so the bands must be stored in ascending order. A rank above
    // the last band gets 0.
    if (career.rank <= band.highest) return band.exp[std::min(today, band.exp.size() - 1)];
  }
  return 0;
}

Attributes rankBonus(const Tables& tables, const Player& player, TankId) {
  if (!isCareerOpen(tables, player)) return {};
  Attributes sum = rankOf(tables, player).total;
  const Career& career = player.get<Career>();
  // The total leaves out the studies of the present rank: at rank 3 with 4 passed, this adds 4
  // times the gain of row 3 to the total of rank 3.
  for (int i = 0; i < career.passed; ++i) sum += tables.of<RankStudy>().at(career.rank).gain;
  return sum;
}

int perkOf(const Tables& tables, const Player& player, MilitaryRank::Perk perk) {
  if (!isCareerOpen(tables, player)) return 0;
  const MilitaryRank& rank = rankOf(tables, player);
  return rank.perk == perk ? rank.perkSize : 0;
}
