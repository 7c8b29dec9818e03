/*
 * Lets players and computer commanders work and play for their legion, and gathers the results in
 * one Club per legion. Requests check for refusals first, then pay, then record the result; the
 * hourly hooks do similar work for computer commanders without paying. On its first use in a new
 * day editClub clears points, givers and dice, so settleDay has to pay them out before that.
 * Parties outlast the day: celebrate holds them when they are full, when the host pays to start or
 * after a day's wait, and closeClub refunds those still open. What has to follow a player to
 * another legion is kept in Membership.
 */
#include "rules/legion/LegionClub.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "server/ComputerCommanders.h"
#include "server/legion/Legion.h"

// The legion's farm, treasury, parties, dice and skills.

namespace {

constexpr double gloryHarvestShare = .15;  // of the harvests of computer commanders

// The legion's shared results of one day, and the parties that haven't begun.
struct Club {
  static constexpr const char* section = "club";
  DayNumber day;
  int giftPoints = 0;
  std::map<PlayerId, std::vector<int>> givers;  // with the treasury's chests that they have opened
  int lastParty = 0;
  std::vector<OpenParty> parties;
  std::vector<LegionScore> dice;  // best first; of equals, the earlier one
  void fields(auto& f) {
    f("day", day), f("points", giftPoints), f("givers", givers);
    f("lastParty", lastParty), f("parties", parties), f("dice", dice);
  }
};

// Begins a new day if needed. The day before has been settled by then.
Club& editClub(Request& request, LegionId id, Time time) {
  Club& club = editLegion<Club>(request, id);
  // Parties and lastParty aren't reset: a party may wait past midnight, and its number must stay
  // unique.
  if (!isToday(club.day, time)) {
    club.day = dayOf(time);
    club.giftPoints = 0;
    club.givers.clear();
    club.dice.clear();
  }
  return club;
}

Outcome harvest(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Farm);
  const LegionHarvest* kind = request.tables().of<LegionHarvest>().find(request.arg<int>("kind"));
  if (!kind) return notUnderstood;
  if (const Outcome no = whyNotHarvest(request.player(), *kind, request.now())) return no;
  // Payment comes after the other refusals and before the first change, so a refused harvest costs
  // nothing and isn't counted.
  if (const Outcome no = request.pay({kind->price})) return no;
  request.player().edit<Membership>().harvest.add(request.now());
  addLegionExp(request, id, kind->legionExp, request.playerId());
  request.grant({{kind->contribution, AwardType::Contribution, 0}});
  tellLegion(request, id, LegionPart::Farm,
             request.player().get<Commander>().name + "完成" + kind->name + "，军团经验+" +
                 std::to_string(kind->legionExp));
  request.announce(Act::HarvestedFarm);
  answerLegion(request);
  return done;
}

// The treasury's chests that the player has opened today, some perhaps in another legion.
std::vector<int>& chestsToday(Request& request, PlayerId player) {
  auto& member = request.player(player).edit<Membership>();
  if (!isToday(member.chestDay, request.now())) {
    member.chestDay = dayOf(request.now());
    member.chests.clear();
  }
  return member.chests;
}

Outcome give(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Treasury);
  const LegionGift* gift = request.tables().of<LegionGift>().find(request.arg<int>("gift"));
  if (!gift) return notUnderstood;
  if (const Outcome no = whyNotGive(request.player(), *gift, request.now())) return no;
  if (const Outcome no = request.pay(priceOf(request.player(), *gift))) return no;
  request.player().edit<Membership>().gifts.add(request.now());
  Club& club = editClub(request, id, request.now());
  club.giftPoints += gift->points;
  // Marks the player as a giver, whom payChests will serve, and takes along the chests opened
  // earlier today in another legion. Who opened chest 1 there and gives here doesn't get chest 1
  // again at the day's end.
  club.givers[request.playerId()] = chestsToday(request, request.playerId());
  request.grant({{gift->contribution, AwardType::Contribution, 0}});
  answerLegion(request);
  return done;
}

// Writes the opening to both lists. The player's own list goes along to another legion. The club's
// copy is what payChests reads once the day has ended, when chestsToday would already begin an
// empty list.
void noteOpened(Request& request, Club& club, PlayerId player, const LegionChest& chest) {
  auto& opened = chestsToday(request, player);
  opened.push_back(chest.id);
  club.givers[player] = opened;
}

Outcome openChest(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Treasury);
  const LegionChest* chest = request.tables().of<LegionChest>().find(request.arg<int>("chest"));
  if (!chest) return notUnderstood;
  Club& club = editClub(request, id, request.now());
  if (const Outcome no =
          whyNotOpenChest(request.player(), *chest, club.giftPoints, request.now())) {
    return no;
  }
  noteOpened(request, club, request.playerId(), *chest);
  request.grant(chest->award);
  request.announce(Act::DrewFromTreasury);
  return done;
}

const LegionParty& kindOf(Request& request, const OpenParty& party) {
  return request.tables().of<LegionParty>().at(party.kind);
}

// The player must be a member, or at() throws. Name and head are copied, so the guest list stays
// complete when someone leaves.
PartyGuest guestOf(const Legion& legion, PlayerId player) {
  const LegionMember& member = legion.members.at(player);
  return {player, member.name, member.head};
}

// Pays all guests, including those who have left the legion since.
void celebrate(Request& request, LegionId id, const OpenParty& party) {
  const LegionParty& kind = kindOf(request, party);
  const auto commander = holderOf(legionState(request, id), legionCommander);
  const auto isPaidAsCommander = [&](PlayerId guest) {
    if (guest != commander || isComputer(request, guest)) return false;
    return paidPost(request.player(guest).get<Membership>(), request.now()) == legionCommander;
  };
  for (const PartyGuest& guest : party.guests) {
    int64_t silver = kind.silver;
    // The first guest is the host, so the order of guests matters. Both factors can apply: with
    // 100 silver, hostTimes 2 and commanderTimes 3, a commander who hosts gets 600.
    if (guest.id == party.guests.front().id) silver *= kind.hostTimes;
    if (isPaidAsCommander(guest.id)) silver *= kind.commanderTimes;
    earn(request, guest.id, kind.name, {{silver, AwardType::Silver, 1}});
    addLegionExp(request, id, kind.legionExp, guest.id);
  }
  tellLegion(request, id, LegionPart::Party,
             party.guests.front().name + "的" + kind.name + "圆满举行，" +
                 std::to_string(party.guests.size()) + "人参加");
  // `party` must not be an element of this list: erasing moves elements while the lambda still
  // reads party.number. That is why callers pass a copy, such as OpenParty(*party).
  std::erase_if(editLegion<Club>(request, id).parties,
                [&](const OpenParty& other) { return other.number == party.number; });
}

// The pointer leads into the vector and holds until parties are added or removed. It is null once
// the party has been held.
OpenParty* find(Club& club, int number) {
  const auto party = std::find_if(club.parties.begin(), club.parties.end(),
                                  [&](const OpenParty& party) { return party.number == number; });
  return party == club.parties.end() ? nullptr : &*party;
}

void sitDown(Request& request, LegionId id, OpenParty& party) {
  party.guests.push_back(guestOf(legionState(request, id), request.playerId()));
  request.player().edit<Membership>().parties.add(request.now());
  request.announce(Act::JoinedParty);
  // The party is held as soon as the last seat is taken, and leaves the list. After celebrate the
  // reference `party` is no longer valid, so nothing may use it from there on.
  if (static_cast<int>(party.guests.size()) >= kindOf(request, party).guests) {
    celebrate(request, id, OpenParty(party));
  }
}

Outcome holdParty(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Party);
  const LegionParty* kind = request.tables().of<LegionParty>().find(request.arg<int>("kind"));
  if (!kind) return notUnderstood;
  Club& club = editClub(request, id, request.now());
  if (const Outcome no = whyNotFeast(request.player(), club.parties, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, kind->price)) return no;
  // The party is added only after payment, and without guests. sitDown must follow at once, as
  // other methods take guests.front() for the host.
  club.parties.push_back({.number = ++club.lastParty, .kind = kind->id, .time = request.now()});
  sitDown(request, id, club.parties.back());
  answerLegion(request);
  return done;
}

Outcome joinParty(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Party);
  Club& club = editClub(request, id, request.now());
  OpenParty* party = find(club, request.arg<int>("party"));
  if (!party) return partyOver;
  if (const Outcome no = whyNotFeast(request.player(), club.parties, request.now())) return no;
  sitDown(request, id, *party);
  answerLegion(request);
  return done;
}

// The host pays to begin before all seats are taken.
Outcome startParty(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Party);
  OpenParty* party = find(editClub(request, id, request.now()), request.arg<int>("party"));
  if (!party) return partyOver;
  if (party->guests.front().id != request.playerId()) return notYourParty;
  if (const Outcome no = request.pay(AwardType::Diamond, kindOf(request, *party).startPrice)) {
    return no;
  }
  celebrate(request, id, OpenParty(*party));
  answerLegion(request);
  return done;
}

// Keeps one entry per player, with their best throw. If a player has 14, a 12 changes nothing,
// while an 18 replaces it and goes behind others who already have 18, since the search for the
// place stops only at a lower score.
void score(std::vector<LegionScore>& scores, const LegionScore& thrown) {
  const auto own = std::find_if(scores.begin(), scores.end(),
                                [&](const LegionScore& other) { return other.id == thrown.id; });
  if (own != scores.end()) {
    if (own->score >= thrown.score) return;
    scores.erase(own);
  }
  const auto place = std::find_if(scores.begin(), scores.end(), [&](const LegionScore& other) {
    return other.score < thrown.score;
  });
  scores.insert(place, thrown);
}

std::vector<int> throwDice(Request& request) {
  std::vector<int> dice(diceInAThrow);
  for (int& die : dice) die = static_cast<int>(request.random().between(1, 6));
  return dice;
}

Outcome throwDiceOnce(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Dice);
  const Time now = request.now();
  if (const Outcome no = whyNotThrow(request.player(), now)) return no;
  auto& member = request.player().edit<Membership>();
  if (!isToday(member.diceDay, now)) {
    member.diceDay = dayOf(now);
    member.throws = 0;
  }
  member.diceLegion = id;
  ++member.throws;
  const std::vector<int> dice = throwDice(request);
  score(editClub(request, id, now).dice, scoreOf(legionState(request, id), request.playerId(),
                                                 std::accumulate(dice.begin(), dice.end(), 0)));
  request.answer("dice", dice);
  answerLegion(request);
  return done;
}

Outcome raiseSkill(Request& request) {
  // Called for its refusals. The id isn't needed, as skills are stored with the player and not in
  // the legion.
  ownLegion(request, LegionPart::Skills);
  const int skill = request.arg<int>("skill");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotRaiseSkill(tables, request.player(), skill, request.now())) {
    return no;
  }
  // The price is that of the present level: going from 4 to 5 costs skillPrice for 4.
  const int level = skillLevelOf(request.player(), skill);
  if (const Outcome no = request.pay(skillPrice(tables, skill, level))) return no;
  request.player().edit<Membership>().skills[skill] = level + 1;
  return done;
}

// What computer commanders do in the club.
void workAndPlay(Request& request, LegionId id, Time time) {
  const Tables& tables = request.tables();
  const Legion& legion = legionState(request, id);
  const auto isOpenPart = [&](LegionPart part) { return isOpen(tables, part, legion.exp); };
  const auto members = legion.members;
  for (const auto& [player, member] : members) {
    if (!member.isComputer) continue;
    // The last argument tells a commander's daily tasks apart: here 1 is the harvest, 2 the gift,
    // 3 the dice and 4 the party, while the boss fight uses 7 and 10.
    if (isHourOf(player, time, 1)) {
      const auto& kind =
          tables.of<LegionHarvest>().at(request.random().chance(gloryHarvestShare) ? 2 : 1);
      addLegionExp(request, id, kind.legionExp, player);
      if (kind.id > 1) {
        tellLegion(
            request, id, LegionPart::Farm,
            member.name + "完成" + kind.name + "，军团经验+" + std::to_string(kind.legionExp));
      }
    }
    // Adds a point without an entry in givers, so payChests passes over computer commanders.
    if (isHourOf(player, time, 2)) editClub(request, id, time).giftPoints += 1;
    if (isOpenPart(LegionPart::Dice) && isHourOf(player, time, 3)) {
      const std::vector<int> dice = throwDice(request);
      score(editClub(request, id, time).dice,
            scoreOf(legion, player, std::accumulate(dice.begin(), dice.end(), 0)));
    }
    // This ends the member's turn, so a further daily task belongs above it.
    if (!isOpenPart(LegionPart::Party) || !isHourOf(player, time, 4)) continue;
    // They join an open party, or invite to a small one if there is none.
    Club& club = editClub(request, id, time);
    const auto open = std::find_if(
        club.parties.begin(), club.parties.end(),
        [&, player = player](const OpenParty& party) { return !isGuest(party, player); });
    if (open != club.parties.end()) {
      open->guests.push_back(guestOf(legion, player));
      if (static_cast<int>(open->guests.size()) >= kindOf(request, *open).guests) {
        celebrate(request, id, OpenParty(*open));
      }
    } else {
      // Nothing is paid for this party. If closeClub later names its host for a refund, earn does
      // nothing for a computer commander.
      club.parties.push_back({++club.lastParty, 1, time, {guestOf(legion, player)}});
    }
  }
}

// Computer commanders join the parties of players, which fill up within hours.
void comeToPeople(Request& request, LegionId id, Time time) {
  constexpr int guestsAnHour = 3;
  const auto members = legionState(request, id).members;
  std::vector<PlayerId> free;
  for (const auto& [player, member] : members) {
    if (member.isComputer) free.push_back(player);
  }
  if (free.empty() || hourOf(time) < 7) return;
  // A copy, since celebrate removes parties from the stored list during the loop.
  const auto parties = legionState<Club>(request, id).parties;
  for (const OpenParty& open : parties) {
    const auto host = members.find(open.guests.front().id);
    if (host == members.end() || host->second.isComputer) continue;
    for (int coming = 0; coming < guestsAnHour; ++coming) {
      // Looked up anew in each turn, as the party may have been held in the one before: with two
      // seats left, two visitors fill it and the third turn finds null. Picking someone who
      // already sits there uses up a turn, so fewer than three may come.
      OpenParty* party = find(editLegion<Club>(request, id), open.number);
      const PlayerId guest = request.random().pick(free);
      if (!party || isGuest(*party, guest)) continue;
      party->guests.push_back(guestOf(legionState(request, id), guest));
      if (static_cast<int>(party->guests.size()) >= kindOf(request, *party).guests) {
        celebrate(request, id, OpenParty(*party));
      }
    }
  }
}

// After a day a party begins with those who have come: nobody waits for a host who has gone.
void beginLate(Request& request, LegionId id, Time time) {
  const auto parties = legionState<Club>(request, id).parties;
  for (const OpenParty& party : parties) {
    // `time` is a full hour: a party opened at 10:30 isn't due at 10:00 the next day, but at
    // 11:00.
    if (party.time + days(1) <= time) celebrate(request, id, party);
  }
}

void payDice(Request& request, LegionId id) {
  // Empties the list, so a legion that ends after settleDay doesn't pay the same places again.
  const auto scores = std::exchange(editLegion<Club>(request, id).dice, {});
  for (size_t place = 0; place < scores.size(); ++place) {
    const auto* award = request.tables().of<DicePlace>().find(static_cast<int>(place) + 1);
    if (!award) break;
    earn(request, scores[place].id, "军团骰子第" + std::to_string(place + 1) + "名",
         {{award->contribution, AwardType::Contribution, 0}});
  }
}

// Who gave something gets the chests that they haven't opened.
void payChests(Request& request, LegionId id) {
  // Unlike the dice, the givers stay in place until editClub clears them, so this must run only
  // once for a day.
  const Club club = legionState<Club>(request, id);
  for (const auto& [player, opened] : club.givers) {
    // Those who have left were served by payLeaver.
    if (!legionState(request, id).members.contains(player)) continue;
    AwardList left;
    for (const LegionChest& chest : request.tables().of<LegionChest>()) {
      const bool isOpened = std::ranges::find(opened, chest.id) != opened.end();
      // With 50 points and chests at 20, 40 and 60, a giver who opened the first gets the second.
      if (chest.points <= club.giftPoints && !isOpened) add(left, chest.award);
    }
    if (!left.empty()) earn(request, player, "军团金库宝箱", left);
  }
}

// A member who leaves during the day gets those that could be opened by then.
void payLeaver(Request& request, LegionId id, PlayerId player) {
  Club& club = editClub(request, id, request.now());
  if (!club.givers.contains(player)) return;
  AwardList left;
  for (const LegionChest& chest : request.tables().of<LegionChest>()) {
    if (whyNotOpenChest(request.player(player), chest, club.giftPoints, request.now())) continue;
    // Noting the chest in the player's own list lets give() carry it into the next legion, so it
    // isn't paid out there again today.
    noteOpened(request, club, player, chest);
    add(left, chest.award);
  }
  if (!left.empty()) earn(request, player, "军团金库宝箱", left);
}

void settleDay(Request& request, LegionId id, int64_t day) {
  // legionState leaves the day as it is, where editClub could clear the results that are due. If
  // the days differ, the club holds no results of this one.
  if (legionState<Club>(request, id).day != day) return;
  payChests(request, id);
  payDice(request, id);
}

void showClub(Request& request, LegionId id, LegionState& state) {
  const Club& club = editClub(request, id, request.now());
  state.points = club.giftPoints;
  state.parties = club.parties;
  state.dice = club.dice;
}

// The legion ends: pay the dice as they stand, and give back what open parties cost.
void closeClub(Request& request, LegionId id) {
  payDice(request, id);
  for (const OpenParty& party : std::exchange(editLegion<Club>(request, id).parties, {})) {
    const int64_t price = kindOf(request, party).price;
    if (price == 0) continue;
    earn(request, party.guests.front().id, "退还宴会费用", {{price, AwardType::Diamond, 0}});
  }
}

// A LegionLife takes one hour hook, so visits and late parties have objects of their own. Their
// other hooks stay null.
const LegionLife visits{{.hour = comeToPeople}};
const LegionLife lateParties{{.hour = beginLate}};
const LegionLife club{{.hour = workAndPlay,
                       .day = settleDay,
                       .show = showClub,
                       .leave = payLeaver,
                       .end = closeClub}};

const Feature features{{"legion.harvest", harvest},          {"legion.give", give},
                       {"legion.open_chest", openChest},     {"legion.hold_party", holdParty},
                       {"legion.join_party", joinParty},     {"legion.start_party", startParty},
                       {"legion.throw_dice", throwDiceOnce}, {"legion.raise_skill", raiseSkill}};

}  // namespace
