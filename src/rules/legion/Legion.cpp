#include "rules/legion/Legion.h"

#include <algorithm>
#include <cmath>

#include "rules/Account.h"
#include "rules/Commander.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

template struct SectionOf<Membership>;

namespace {
const TextValue legionTexts[] = {{"legion_applications", mostApplications},
                                 {"legion_members", mostMembers},
                                 {"hours_to_rejoin", rejoinAfter / hours(1)}};
}  // namespace

LegionLevel LegionLevel::read(const Record& r) {
  return {.id = r.id(),
          .exp = r.integer<int64_t>("exp"),
          .expSum = r.integer<int64_t>("exp_sum"),
          .salary = {{r.integer<int64_t>("money_base"), AwardType::Silver, 1},
                     {r.integer<int64_t>("tech_base"), AwardType::TechBook, 0},
                     {r.integer<int64_t>("exp_card_base"), AwardType::TankExpCard, 0}}};
}

LegionPartRow LegionPartRow::read(const Record& r) {
  return {r.id<LegionPart>(), r.text("introduce"), r.integer("open_level"),
          r.integer("index_club")};
}

LegionPost LegionPost::read(const Record& r) {
  return {r.id(), r.text("name"), static_cast<int>(std::lround(100 * r.real("ratio"))),
          r.integer<bool>("is_can_pk")};
}

const LegionLevel& legionLevelAt(const Tables& tables, int64_t exp) {
  const auto& levels = tables.of<LegionLevel>().rows();
  const auto above = std::find_if(levels.begin() + 1, levels.end(),
                                  [exp](const LegionLevel& level) { return level.expSum > exp; });
  return *(above - 1);
}

bool isOpen(const Tables& tables, LegionPart part, int64_t legionExp) {
  return legionLevelAt(tables, legionExp).id >= tables.of<LegionPartRow>().at(part).openLevel;
}

std::optional<Refusal> whyNotJoin(const Tables& tables, const Player& player, Time now) {
  if (!isOpen(tables, "legion", player.get<Commander>().level)) return featureClosed;
  if (inLegion(player)) return alreadyInLegion;
  if (now < player.get<Membership>().left + rejoinAfter) return leftLately;
  return std::nullopt;
}

std::optional<Refusal> whyNotFound(const Tables& tables, const Player& player,
                                   const std::string& name, Time now) {
  if (const auto no = whyNotJoin(tables, player, now)) return no;
  if (whyNotRoleName(name)) return badLegionName;
  return whyNotPay(player, AwardType::Diamond, foundingPrice, now);
}

std::optional<Refusal> whyNotChallengePost(const Tables& tables, const Player& player, int post,
                                           Time now) {
  const auto& member = player.get<Membership>();
  if (!inLegion(player)) return notInLegion;
  const LegionPost* row = tables.of<LegionPost>().find(post);
  if (!row || !row->isContested) return postNotContested;
  if (post >= member.post) return postNotHigher;
  if (member.postFights.today(now) >= postFightsADay) return noPostFightsLeft;
  return std::nullopt;
}

int paidPost(const Membership& member, Time now) {
  return isToday(member.postDay, now) ? std::max(member.lowestPost, member.post) : member.post;
}

void changePost(Membership& member, int post, Time now) {
  member.lowestPost = std::max(paidPost(member, now), post);
  if (!isToday(member.postDay, now)) member.postDay = dayOf(now);
  member.post = post;
}

AwardList salaryOf(const Tables& tables, int64_t legionExp, int post) {
  AwardList salary = legionLevelAt(tables, legionExp).salary;
  const int percent = tables.of<LegionPost>().at(post).percent;
  for (AwardEntry& part : salary) part.num = part.num * percent / 100;
  return salary;
}

std::optional<Refusal> whyNotTakeSalary(const Player& player, Time now) {
  if (!inLegion(player)) return notInLegion;
  if (player.get<Membership>().salary.today(now)) return takenToday;
  return std::nullopt;
}
