#include "rules/legion/LegionEscort.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/garage/TankStrength.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/battle/Fights.h"
#include "server/legion/Legion.h"

namespace {

constexpr size_t convoysShown = 6;
constexpr int road = 3;
constexpr double robberyChance = .35;  // that a computer commander attacks a convoy

// The players of a district whose convoys may be robbed.
struct ConvoysOnRoad {
  static constexpr const char* section = "_convoys";
  std::map<PlayerId, Deadline> arrivals;
  void fields(auto& f) { f("arrivals", arrivals); }
};

const EscortGoods& drawGoods(Request& request) {
  return request.random().pick(request.tables().of<EscortGoods>().rows(), &EscortGoods::weight);
}

const EscortGoods& loadedGoods(Request& request) {
  auto& escort = request.player().edit<Escort>();
  if (escort.goods == 0) escort.goods = drawGoods(request).id;
  return request.tables().of<EscortGoods>().at(escort.goods);
}

// The six strongest tanks of the owner and the partner.
FightSide guardOf(Request& request, PlayerId owner, PlayerId partner) {
  FightSide guard = sideOf(request, owner);
  if (partner == PlayerId{}) return guard;
  std::vector<Fighter> tanks;
  for (const Formation& formation :
       {guard.formation, formationOf(request.tables(), request.player(partner))}) {
    for (const auto& fighter : formation) {
      if (fighter) tanks.push_back(*fighter);
    }
  }
  std::stable_sort(tanks.begin(), tanks.end(), [](const Fighter& a, const Fighter& b) {
    return fightPower(a.attributes) > fightPower(b.attributes);
  });
  guard.formation = {};
  for (size_t slot = 0; slot < std::min(tanks.size(), formationSlots); ++slot) {
    guard.formation[slot] = tanks[slot];
  }
  return guard;
}

FightRecord robberyOf(Request& request, PlayerId robber, PlayerId owner, PlayerId partner) {
  return {.type = BattleType::LegionEscort,
          .place = request.player(owner).get<Commander>().name,
          .background = road,
          .attacker = sideOf(request, robber),
          .defender = guardOf(request, owner, partner)};
}

// Returns the robber's loot. The owner loses it and gets a mail.
int64_t settleRobbery(Request& request, PlayerId robber, PlayerId owner, bool won, FightId fight) {
  const std::string name = request.player(robber).get<Commander>().name;
  auto& escort = request.player(owner).edit<Escort>();
  if (!won) {
    if (escort.partner != PlayerId{})
      post(request, owner, 6210, {name, escort.partnerName}, {}, fight);
    return 0;
  }
  const int64_t loot = lootOf(escort.silver);
  escort.lost += loot;
  escort.robbers.insert(robber);
  if (++escort.robbed == mostRobberies) {
    request.district().edit<ConvoysOnRoad>().arrivals.erase(owner);
  }
  post(request, owner, 6209, {name, std::to_string(loot)}, {}, fight);
  return loot;
}

void meetRobber(Request& request, PlayerId owner) {
  const auto& escort = request.player(owner).get<Escort>();
  if (escort.robbed || !request.random().chance(robberyChance)) return;
  const auto near = computersNear(request, request.player(owner).get<Commander>().level, 1);
  if (near.empty()) return;
  FightRecord record = robberyOf(request, near.front(), owner, escort.partner);
  record.seed = request.random().next() >> 1;
  const bool won = fight(request.tables(), record).winner == Side::Attacker;
  settleRobbery(request, near.front(), owner, won, request.keepFight(record));
}

// Pays for a convoy that has arrived, even if its owner has left the legion.
void arrive(Request& request, PlayerId owner) {
  const auto& on = request.player(owner).get<Escort>();
  if (!on.isOnRoad() || request.now() < on.arrival) return;
  meetRobber(request, owner);
  auto& escort = request.player(owner).edit<Escort>();
  const int64_t silver = escort.silver - escort.lost;
  escort.arrival = {};
  escort.silver = escort.lost = 0;
  escort.robbed = 0;
  escort.robbers.clear();
  escort.partner = PlayerId{};
  escort.partnerName.clear();
  escort.goods = drawGoods(request).id;  // of the next convoy
  request.credit(owner, {{silver, AwardType::Silver, 0}});
  post(request, owner, 6207, {std::to_string(silver)});
}

// Computer commanders' convoys. The selection changes every hour; each can be robbed once.
std::vector<PlayerId> computersOnRoad(Request& request) {
  const Time hour = request.now() / hours(1);
  std::vector<PlayerId> near = computerCommanders(request);
  const int level = request.player().get<Commander>().level;
  // The list is sorted by level: a binary search finds the nearest.
  const auto higher = std::partition_point(
      near.begin(), near.end(), [&](PlayerId id) { return levelOfComputer(request, id) > level; });
  const auto middle = higher - near.begin();
  const auto from = std::max<std::ptrdiff_t>(0, middle - 15);
  const auto to = std::min<std::ptrdiff_t>(std::ssize(near), middle + 15);
  near = {near.begin() + from, near.begin() + to};
  Random random(static_cast<uint64_t>(hour) + static_cast<uint64_t>(request.playerId()) * 131);
  std::vector<PlayerId> drawn;
  while (drawn.size() < convoysShown && !near.empty()) {
    drawn.push_back(random.pick(near));
    std::erase(near, drawn.back());
  }
  return drawn;
}

Convoy convoyOf(Request& request, PlayerId owner, int64_t silver, int goods, PlayerId partner,
                Time arrival) {
  const auto& commander = request.player(owner).get<Commander>();
  const Formation guard = guardOf(request, owner, partner).formation;
  return {.owner = owner,
          .name = commander.name,
          .legion = legionNameOf(request, owner),
          .partner = partner == PlayerId{} ? "" : request.player(partner).get<Commander>().name,
          .head = commander.head,
          .level = commander.level,
          .goods = goods,
          .loot = lootOf(silver),
          .power = fightPower(guard),
          .odds = oddsAgainst(request, guard),
          .arrival = arrival};
}

// Each robber begins elsewhere on the road.
std::vector<PlayerId> playersOnRoad(Request& request) {
  const auto& arrivals = request.district().get<ConvoysOnRoad>().arrivals;
  std::vector<PlayerId> players;
  for (const auto& [player, arrival] : arrivals) {
    if (arrival > request.now() && player != request.playerId()) players.push_back(player);
  }
  std::rotate(players.begin(), std::ranges::upper_bound(players, request.playerId()),
              players.end());
  return players;
}

// A player's convoy, if the requesting one may rob it.
std::optional<Convoy> playersConvoy(Request& request, PlayerId id) {
  const auto own = legionOf(request, request.playerId());
  if (own && legionState(request, *own).members.contains(id)) return std::nullopt;
  const auto& other = request.player(id).get<Escort>();
  if (other.robbers.contains(request.playerId()) || other.partner == request.playerId())
    return std::nullopt;
  return convoyOf(request, id, other.silver, other.goods, other.partner, other.arrival);
}

std::optional<Convoy> computersConvoy(Request& request, PlayerId id) {
  const auto own = legionOf(request, request.playerId());
  const auto& escort = request.player().get<Escort>();
  const Time hour = request.now() / hours(1);
  if (own && legionOf(request, id) == own) return std::nullopt;
  if (escort.robbedHour == hour && escort.victims.contains(id)) return std::nullopt;
  Random random(static_cast<uint64_t>(id) * 7919 + static_cast<uint64_t>(hour));
  const EscortGoods& goods =
      random.pick(request.tables().of<EscortGoods>().rows(), &EscortGoods::weight);
  const int64_t silver = goods.award.front().num * request.player(id).get<Commander>().level;
  return convoyOf(request, id, silver, goods.id, PlayerId{}, (hour + 1) * hours(1));
}

std::vector<Convoy> convoysOf(Request& request) {
  std::vector<Convoy> convoys;
  const auto show = [&](const std::vector<PlayerId>& owners, auto convoyOf) {
    for (const PlayerId id : owners) {
      if (convoys.size() >= convoysShown) break;
      if (auto convoy = convoyOf(request, id)) convoys.push_back(std::move(*convoy));
    }
  };
  show(playersOnRoad(request), playersConvoy);
  show(computersOnRoad(request), computersConvoy);
  return convoys;
}

// Also one that is no longer shown because others have set out since.
std::optional<Convoy> convoyToRob(Request& request, PlayerId owner) {
  const auto isIn = [owner](const std::vector<PlayerId>& owners) {
    return std::ranges::find(owners, owner) != owners.end();
  };
  if (isIn(playersOnRoad(request))) return playersConvoy(request, owner);
  return isIn(computersOnRoad(request)) ? computersConvoy(request, owner) : std::nullopt;
}

Outcome viewRoad(Request& request) {
  ownLegion(request, LegionPart::Escort);
  loadedGoods(request);
  request.answer("convoys", convoysOf(request));
  return done;
}

Outcome load(Request& request) {
  ownLegion(request, LegionPart::Escort);
  const bool best = request.arg<bool>("best", false);
  const int before = loadedGoods(request).id;
  if (const Outcome no = whyNotLoad(request.tables(), request.player(), best, request.now())) {
    return no;
  }
  if (const Outcome no = request.pay(AwardType::Diamond, best ? bestGoodsPrice : newGoodsPrice)) {
    return no;
  }
  int drawn = best ? bestGoods(request.tables()).id : before;
  while (drawn == before) drawn = drawGoods(request).id;
  request.player().edit<Escort>().goods = drawn;
  return done;
}

Outcome start(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Escort);
  const auto partner = request.arg<PlayerId>("partner", PlayerId{});
  if (const Outcome no = whyNotSendConvoy(request.player(), request.now())) return no;
  const auto& members = legionState(request, id).members;
  if (partner == request.playerId()) return notUnderstood;
  if (partner != PlayerId{} && !members.contains(partner)) return notAMember;
  const EscortGoods& goods = loadedGoods(request);
  auto& escort = request.player().edit<Escort>();
  escort.sent.add(request.now());
  escort.arrival = {request.now() + escortTime, request.now()};
  escort.silver = goods.award.front().num * request.player().get<Commander>().level;
  auto& arrivals = request.district().edit<ConvoysOnRoad>().arrivals;
  std::erase_if(arrivals, [&](const auto& other) { return other.second <= request.now(); });
  arrivals[request.playerId()] = escort.arrival;
  escort.partner = partner;
  if (partner != PlayerId{}) escort.partnerName = members.at(partner).name;
  request.announce(Act::EscortedLegion);
  return done;
}

// "arrival" tells the convoy that the client shows from the owner's next one.
Outcome rob(Request& request) {
  ownLegion(request, LegionPart::Escort);
  const auto owner = request.arg<PlayerId>("owner");
  if (const Outcome no = whyNotRob(request.player(), request.now())) return no;
  const auto convoy = convoyToRob(request, owner);
  if (!convoy || request.arg("arrival", convoy->arrival) != convoy->arrival) return convoyGone;
  needAsShown(request, convoy->power);
  auto& escort = request.player().edit<Escort>();
  escort.robberies.add(request.now());
  const bool isPerson = !isComputer(request, owner);
  FightRecord record =
      robberyOf(request, request.playerId(), owner,
                isPerson ? request.player(owner).get<Escort>().partner : PlayerId{});
  FightId number{};
  const bool won = fightOut(request, record, &number).winner == Side::Attacker;
  int64_t loot = won ? convoy->loot : 0;
  if (isPerson) {
    loot = settleRobbery(request, request.playerId(), owner, won, number);
  } else if (won) {
    const int64_t hour = request.now() / hours(1);
    if (escort.robbedHour != hour) escort.victims.clear();
    escort.robbedHour = hour;
    escort.victims.insert(owner);
  }
  if (loot > 0) request.grant({{loot, AwardType::Silver, 0}});
  if (won) request.announce(Act::EscortPlundered);
  return done;
}

const Upkeep arrivals{[](Request& request) { arrive(request, request.playerId()); }};

const Feature escorts{
    {"escort.view", viewRoad}, {"escort.load", load}, {"escort.start", start}, {"escort.rob", rob}};

}  // namespace
