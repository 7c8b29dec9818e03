/*
 * Turns rows of the legion tables into structs and decides whether a player may take part in the
 * legion's daily and weekly activities. The refusal functions return the first reason that
 * applies, or nothing if the way is free. They only read the player, so whoever carries out the
 * act must also count it and take the price. Where a price is checked, it comes last, so a player
 * hears about membership or a used-up day before a lack of means. Counts belong to a day or week,
 * and stale ones are ignored rather than cleared here.
 */
#include "rules/legion/LegionClub.h"

#include <algorithm>

#include "rules/Holdings.h"
#include "rules/data/Tables.h"

LegionHarvest LegionHarvest::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .color = r.integer<QualityType>("color"),
          .price = {r.integer<int64_t>("cost_num"), r.integer<AwardType>("cost_type"), 0},
          .legionExp = r.integer<int64_t>("legion_exp"),
          .contribution = r.integer<int64_t>("contribution")};
}

// A single harvest today is enough to refuse, whichever row it was, since the count isn't kept by
// row.
std::optional<Refusal> whyNotHarvest(const Player& player, const LegionHarvest& harvest, Time now) {
  if (!inLegion(player)) return notInLegion;
  if (player.get<Membership>().harvest.today(now)) return harvested;
  return whyNotPay(player, {harvest.price}, now);
}

LegionGift LegionGift::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .price = r.awards("cost"),
          .contribution = r.integer<int64_t>("contribution"),
          .points = r.integer("points")};
}

LegionChest LegionChest::read(const Record& r) {
  return {r.id(), r.integer("points"), r.awards("award")};
}

// Silver is asked for each level of the commander.
AwardList priceOf(const Player& player, const LegionGift& gift) {
  AwardList price = gift.price;
  for (AwardEntry& part : price) {
    // An id of 1 marks silver that is multiplied by the level; silver with another id stays a flat
    // price. The id goes back to 0 so that plain silver is charged. At level 30, {1000, Silver, 1}
    // becomes {30000, Silver, 0}.
    if (part.type == AwardType::Silver && part.id == 1) {
      part = {part.num * player.get<Commander>().level, AwardType::Silver, 0};
    }
  }
  return price;
}

// Checks the price after scaling by level, so charge what `priceOf` returns and not `gift.price`,
// or the check and the payment would differ.
std::optional<Refusal> whyNotGive(const Player& player, const LegionGift& gift, Time now) {
  if (!inLegion(player)) return notInLegion;
  if (player.get<Membership>().gifts.today(now) >= giftsADay) return noGiftsLeft;
  return whyNotPay(player, priceOf(player, gift), now);
}

// `points` is the day's total of the legion, passed in by the caller, while the gifts and opened
// chests are the player's own. Reaching the points isn't enough: the player must also have given
// something today.
std::optional<Refusal> whyNotOpenChest(const Player& player, const LegionChest& chest, int points,
                                       Time now) {
  const auto& member = player.get<Membership>();
  if (!inLegion(player)) return notInLegion;
  if (points < chest.points) return chestClosed;
  if (!member.gifts.today(now)) return nothingGiven;
  const auto& opened = member.chests;
  const bool isOpened = std::find(opened.begin(), opened.end(), chest.id) != opened.end();
  // The list of opened chests counts only together with its day. A chest opened yesterday is still
  // in the list but doesn't block today, so whoever records an opening must drop the old list when
  // the day changes.
  if (isToday(member.chestDay, now) && isOpened) return takenToday;
  return std::nullopt;
}

LegionParty LegionParty::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .color = r.integer<QualityType>("color"),
          .price = r.integer<int64_t>("cost_num"),
          .guests = r.integer("need_num"),
          .startPrice = r.integer<int64_t>("forced_num"),
          .silver = r.integer<int64_t>("money"),
          .legionExp = r.integer<int64_t>("legion_exp"),
          .hostTimes = r.integer("master_ratio"),
          .commanderTimes = r.integer("boss_ratio")};
}

// Also true for the host, who is the first of the guests.
bool isGuest(const OpenParty& party, PlayerId player) {
  return std::ranges::find(party.guests, player, &PartyGuest::id) != party.guests.end();
}

// Joins the day's limit with a search through the given parties: sitting in one of them, as host
// or guest, rules out another.
std::optional<Refusal> whyNotFeast(const Player& player, const std::vector<OpenParty>& parties,
                                   Time now) {
  if (player.get<Membership>().parties.today(now) >= partiesADay) return noPartiesLeft;
  const PlayerId own = player.get<Commander>().id;
  const auto isThere = [own](const OpenParty& party) { return isGuest(party, own); };
  return std::ranges::any_of(parties, isThere) ? std::optional(atAParty) : std::nullopt;
}

DicePlace DicePlace::read(const Record& r) {
  return {r.id(), r.integer<int64_t>("num")};
}

// `throws` holds good only for `diceDay`. With 2 throws made today 1 is left; with 2 made
// yesterday all 3 are back, though the stored number hasn't changed.
int throwsLeft(const Player& player, Time now) {
  const auto& member = player.get<Membership>();
  return isToday(member.diceDay, now) ? throwsADay - member.throws : throwsADay;
}

std::optional<Refusal> whyNotThrow(const Player& player, Time now) {
  const auto& member = player.get<Membership>();
  if (!inLegion(player)) return notInLegion;
  if (throwsLeft(player, now) <= 0) return noThrowsLeft;
  // Today's throws are tied to the legion they were made for. A player who changes the legion
  // after throwing can't go on for the new one until the next day, even with throws left.
  if (isToday(member.diceDay, now) && member.diceLegion != member.legion) {
    return diceThrownElsewhere;
  }
  return std::nullopt;
}

LegionSkill LegionSkill::read(const Record& r) {
  return {r.id(), r.text("name"), r.integer<AttributeType>("type"), r.integer("val")};
}

LegionSkillLevel LegionSkillLevel::read(const Record& r) {
  LegionSkillLevel level{.id = r.id()};
  // Columns are numbered from 1 and the arrays from 0: index 0 takes "contribution_1" and
  // "silver_1", index 3 takes those ending in 4.
  for (size_t skill = 0; skill < skills; ++skill) {
    const std::string number = std::to_string(skill + 1);
    level.contribution[skill] = r.integer<int64_t>("contribution_" + number);
    level.silver[skill] = r.integer<int64_t>("silver_" + number);
  }
  return level;
}

// A skill that was never learned has no entry and counts as level 0.
int skillLevelOf(const Player& player, int skill) {
  const auto& skills = player.get<Membership>().skills;
  const auto known = skills.find(skill);
  return known == skills.end() ? 0 : known->second;
}

// `level` is the one already reached, as its row holds the price of the step to the next. `skill`
// counts from 1 and must stay within 1 to 4, because it picks the column: skill 3 reads index 2.
AwardList skillPrice(const Tables& tables, int skill, int level) {
  const auto& row = tables.of<LegionSkillLevel>().at(level);
  const auto column = static_cast<size_t>(skill - 1);
  return {{row.contribution[column], AwardType::Contribution, 0},
          {row.silver[column], AwardType::Silver, 0}};
}

std::optional<Refusal> whyNotRaiseSkill(const Tables& tables, const Player& player, int skill,
                                        Time now) {
  if (!inLegion(player)) return notInLegion;
  if (!tables.of<LegionSkill>().find(skill)) return notUnderstood;
  const int level = skillLevelOf(player, skill);
  // The next level needs a row of its own, or the skill is complete, yet the price stands in the
  // row of the present level. Going from 4 to 5 requires row 5 and pays by row 4.
  if (!tables.of<LegionSkillLevel>().find(level + 1)) return skillComplete;
  return whyNotPay(player, skillPrice(tables, skill, level), now);
}

// The tank is ignored, so the bonus is the same for whichever one is asked about. Skills of the
// same type add up: 5 a level at level 4 gives 20. The amount is widened before multiplying, so
// the product can't overflow an int.
Attributes legionBonus(const Tables& tables, const Player& player, TankId) {
  Attributes bonus;
  for (const auto& [id, level] : player.get<Membership>().skills) {
    const LegionSkill& skill = tables.of<LegionSkill>().at(id);
    bonus[skill.type] += int64_t{skill.amount} * level;
  }
  return bonus;
}

Mobilisation Mobilisation::read(const Record& r) {
  return {.id = r.id(),
          .title = r.text("title"),
          .description = r.text("describe"),
          .kind = r.integer("type"),
          .count = r.integer("params"),
          .quality = r.integer<QualityType>("quality"),
          .weight = r.integer("weight"),
          .price = r.integer<int64_t>("create_cost_diamond"),
          .callerExp = r.integer<int64_t>("create_legion_exp"),
          .callerSilver = r.integer<int64_t>("create_money"),
          .exp = r.integer<int64_t>("join_legion_exp"),
          .silver = r.integer<int64_t>("join_money")};
}

// Having answered this call is checked before the day's limit, so a member who has used up all
// responses still learns that this one is already theirs.
std::optional<Refusal> whyNotAnswer(const Player& player, const RunningMobilisation& call,
                                    Time now) {
  if (call.members.contains(player.get<Commander>().id)) return alreadyMobilised;
  if (player.get<Membership>().responses.today(now) >= responsesADay) return noResponsesLeft;
  return std::nullopt;
}

// These numbers are matched with the "type" column of the mobilisation table, so changing one here
// without the table would count the wrong acts. An act not listed gives 0, which is no kind in the
// table.
int mobilisedKind(Act act) {
  switch (act) {
    case Act::TookSupply:
      return 1;
    case Act::FoughtCheckpoint:
      return 2;
    case Act::StrengthenedEquip:
      return 3;
    case Act::PlunderedMine:
      return 4;
    case Act::EscortedLegion:
      return 5;
    case Act::TrainedRapidly:
      return 6;
    case Act::FinishedBunkerRun:
      return 7;
    case Act::ChallengedArena:
      return 8;
    default:
      return 0;
  }
}

LegionBossAward LegionBossAward::read(const Record& r) {
  LegionBossAward row{.id = r.id(), .award = {}, .fallenAward = {}};
  // Bosses are counted from 1 in the column names, so the first loop reads "award1" to "award3"
  // and the second "die_award1" to "die_award3".
  for (size_t boss = 0; boss < row.award.size(); ++boss) {
    row.award[boss] = r.awards("award" + std::to_string(boss + 1));
  }
  for (size_t boss = 0; boss < row.award.size(); ++boss) {
    row.fallenAward[boss] = r.awards("die_award" + std::to_string(boss + 1));
  }
  return row;
}

std::optional<Refusal> whyNotFightBoss(const Player& player, Time now) {
  const auto& member = player.get<Membership>();
  if (!inLegion(player)) return notInLegion;
  // A fight binds the player to that legion until the week ends on Sunday. Weeks turn on Monday:
  // day 3, a Sunday, gives (3 + 3) / 7 = 0, and day 4 gives 1. This comes before the daily limit,
  // as waiting for tomorrow wouldn't help.
  if (weekOf(member.bossFought) == weekOf(now) && member.bossLegion != member.legion) {
    return bossFoughtElsewhere;
  }
  if (member.bossFights.today(now) >= bossFightsADay) return noBossFightsLeft;
  return std::nullopt;
}
