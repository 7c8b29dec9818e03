/*
 * Prices a draw from the two recruitment cards, decides whether it is allowed, and picks what it
 * brings. A caller asks whyNotDraw first, takes priceOf, and then calls pickFrom for each pick,
 * handing in the counter that guards against long rows of common tanks. The firing line costs
 * diamonds; the field costs orders or silver, and only silver has a daily limit.
 */
#include "rules/shop/Recruitment.h"

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/data/Tables.h"

template struct SectionOf<Recruitment>;

namespace {

// Ten at once are a little cheaper.
constexpr int64_t diamondsOfOne = 288, diamondsOfTen = 2700;
constexpr int64_t leastSilver = 5000, silverPerLevel = 1000;

const TextValue recruitTexts[] = {
    {"field_draw_hours", freeDrawWait(RecruitCard::Field) / hours(1)},
    {"line_draw_hours", freeDrawWait(RecruitCard::FiringLine) / hours(1)},
    {"silver_draws", silverDrawsPerDay}};

// Both tables have rows of one type, which names no table itself, so a lookup must say which of
// the two it wants.
const Tables::Shared<RecruitChance> pools{"recruit_one", "recruit_two"};

}  // namespace

RecruitChance RecruitChance::read(const Record& r) {
  return {.id = r.id(),
          .weight = r.integer("weight"),
          .award = r.awards("award"),
          .longestRow = r.integer("seed_max")};
}

RecruitMilestone RecruitMilestone::read(const Record& r) {
  return {.id = r.id(), .times = r.integer("times"), .award = r.awards("award")};
}

int64_t ordersOf(const Player& player) {
  return amountOf(player, AwardType::Item, static_cast<int>(recruitOrder), 0);
}

AwardEntry priceOf(const Player& player, RecruitCard card, Draw draw) {
  if (draw == Draw::Free) return {};
  const int picks = picksOf(draw);
  if (card == RecruitCard::FiringLine) {
    return {draw == Draw::Ten ? diamondsOfTen : diamondsOfOne, AwardType::Diamond, 0};
  }
  // Orders and silver are never mixed: with nine orders, ten draws cost silver alone. At level 20
  // that is 10 * (5000 + 1000 * 20) = 250000.
  if (ordersOf(player) >= picks) return {picks, AwardType::Item, static_cast<int>(recruitOrder)};
  const int level = player.get<Commander>().level;
  return {picks * (leastSilver + silverPerLevel * level), AwardType::Silver, 0};
}

int silverDrawsLeft(const Player& player, Time now) {
  return silverDrawsPerDay - player.get<Recruitment>().silverDraws.today(now);
}

std::optional<Refusal> whyNotDraw(const Player& player, RecruitCard card, Draw draw, Time now) {
  if (draw == Draw::Free) {
    if (player.get<Recruitment>().freeFrom(card) > now) return noFreeDraw;
    return std::nullopt;
  }
  const AwardEntry price = priceOf(player, card, draw);
  // Ten draws need ten left, so a single silver draw rules them out for the rest of the day.
  if (price.type == AwardType::Silver && silverDrawsLeft(player, now) < picksOf(draw)) {
    return noSilverDraws;
  }
  return whyNotPay(player, {price}, now);
}

const Ladder<RecruitMilestone> recruitMilestones{
    {.name = "recruitment", .redDot = "mv_ext_card"},
    [](const Tables&, const Player& player, const RecruitMilestone& milestone, Time) {
      return Progress{player.get<Recruitment>().lineDraws, milestone.times};
    }};

AwardList pickFrom(const Tables& tables, RecruitCard card, int& commonInRow, Random& random) {
  const bool inField = card == RecruitCard::Field;
  const auto& pool = tables.of<RecruitChance>(inField ? "recruit_one" : "recruit_two").rows();
  const RecruitChance& came = random.pick(pool, [&](const RecruitChance& chance) {
    // With a longestRow of 9 a common tank may come while the counter is 0 to 8; at 9 its weight
    // is 0. The pool therefore needs a row without a bound that has some weight.
    return chance.longestRow == 0 || commonInRow < chance.longestRow ? chance.weight : 0;
  });
  // Draws in the field leave the counter as it was.
  if (!inField) commonInRow = came.longestRow == 0 ? 0 : commonInRow + 1;
  return came.award;
}
