#include "rules/Recruitment.h"

#include "server/Request.h"

namespace {

Outcome draw(Request& request) {
  const auto card = request.arg<RecruitCard>("card");
  const auto draw = request.arg<Draw>("draw");
  if (card != RecruitCard::Field && card != RecruitCard::FiringLine) return notUnderstood;
  if (draw != Draw::Free && draw != Draw::Single && draw != Draw::Ten) return notUnderstood;
  const Time now = request.now();
  if (const Outcome no = whyNotDraw(request.player(), card, draw, now)) return no;
  if (const Outcome no = request.pay({priceOf(request.player(), card, draw)})) return no;

  const int picks = picksOf(draw);
  auto& state = request.player().edit<Recruitment>();
  if (draw == Draw::Free) {
    (card == RecruitCard::Field ? state.fieldFree : state.lineFree) = now + freeDrawWait(card);
  }
  if (card == RecruitCard::FiringLine) state.lineDraws += picks;
  int commonInRow = state.commonInRow;
  for (int i = 0; i < picks; ++i) {
    const AwardList award = pickFrom(request.tables(), card, commonInRow, request.random());
    request.grant(award);
    for (const AwardEntry& entry : award) {
      if (entry.type == AwardType::Tank) request.announce(Act::RecruitedTank, 1, entry.id);
    }
  }
  request.player().edit<Recruitment>().commonInRow = commonInRow;
  request.announce(card == RecruitCard::Field ? Act::RecruitedInField : Act::RecruitedOnLine,
                   picks);
  return done;
}

Outcome claim(Request& request) {
  const auto* milestone = request.tables().of<RecruitMilestone>().find(request.arg<int>("award"));
  if (!milestone) return notUnderstood;
  if (const Outcome no = whyNotClaim(request.player(), *milestone)) return no;
  request.player().edit<Recruitment>().claimed.insert(milestone->id);
  request.grant(milestone->award);
  return done;
}

const Feature recruitment{{"recruit.draw", draw}, {"recruit.claim", claim}};

}  // namespace
