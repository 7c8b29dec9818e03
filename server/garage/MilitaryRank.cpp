#include "rules/garage/MilitaryRank.h"

#include "rules/garage/Missions.h"
#include "server/Request.h"

namespace {

bool succeeds(Request& request, int chance) {
  return request.random().between(1, 1000) <= chance;
}

Outcome study(Request& request) {
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotStudy(tables, request.player(), request.now())) return no;
  const RankStudy& study = tables.of<RankStudy>().at(request.player().get<Career>().rank);
  if (const Outcome no = request.pay(AwardType::Silver, study.silver, study.chance)) return no;
  request.player().edit<Exploits>().held -= study.exploits;
  const int64_t exp = studyExp(tables, request.player(), request.now());
  const bool passed = succeeds(request, study.chance);
  auto& career = request.player().edit<Career>();
  career.passed += passed;
  career.studies.add(request.now());
  request.answer("passed", passed);
  request.answer("exp", request.gainExp(request.playerId(), exp));
  request.announce(Act::Studied);
  return done;
}

Outcome promote(Request& request) {
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotPromote(tables, request.player(), request.now())) return no;
  const MilitaryRank& rank = rankOf(tables, request.player());
  if (const Outcome no = request.pay({rank.letters}, rank.chance)) return no;
  request.player().edit<Exploits>().held -= rank.exploits;
  const bool passed = succeeds(request, rank.chance);
  request.answer("passed", passed);
  if (!passed) return done;
  auto& career = request.player().edit<Career>();
  career.rank = rank.id + 1;
  career.passed = 0;
  request.announce(Act::Promoted, career.rank);
  return done;
}

Outcome takeAward(Request& request) {
  if (const Outcome no = whyNotTakeRankAward(request.tables(), request.player(), request.now())) {
    return no;
  }
  request.player().edit<Career>().awards.add(request.now());
  request.grant(rankOf(request.tables(), request.player()).award);
  return done;
}

const Feature ranks{
    {"rank.study", study}, {"rank.promote", promote}, {"rank.claim_award", takeAward}};

}  // namespace
