#include "rules/shop/Recruitment.h"

#include "server/Request.h"

namespace {

Outcome draw(Request& request) {
  const auto card = request.arg<RecruitCard>("card");
  const auto draw = request.arg<Draw>("draw");
  if (card != RecruitCard::Field && card != RecruitCard::FiringLine) return notUnderstood;
  if (draw != Draw::Free && draw != Draw::Single && draw != Draw::Ten) return notUnderstood;
  const Time now = request.now();
  if (const Outcome no = whyNotDraw(request.player(), card, draw, now)) return no;
  const AwardEntry price = priceOf(request.player(), card, draw);
  AwardList parts{price};
  if (price.type == AwardType::Item) parts.push_back({0, AwardType::Silver});  // orders save it
  if (const Outcome no = request.pay(parts)) return no;

  const int picks = picksOf(draw);
  auto& state = request.player().edit<Recruitment>();
  if (draw == Draw::Free) {
    (card == RecruitCard::Field ? state.fieldFree : state.lineFree) =
        Deadline{now + freeDrawWait(card), now};
  }
  if (card == RecruitCard::FiringLine) state.lineDraws += picks;
  if (price.type == AwardType::Silver) state.silverDraws.add(now, picks);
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

const Feature recruitment{{"recruit.draw", draw}};

}  // namespace
