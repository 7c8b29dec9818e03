// Fills a district with as many players as a benchmark wants.
#include <limits>

#include "rules/Holdings.h"
#include "rules/Items.h"
#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/Recharge.h"
#include "rules/Tally.h"
#include "rules/Vip.h"
#include "rules/contest/Arena.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "rules/legion/LegionWar.h"
#include "rules/mine/Mine.h"
#include "server/PlaceRanking.h"
#include "server/legion/Legion.h"

namespace {

// Those who play at each of these levels, of ten.
struct Kind {
  int level;
  Care care;
  int count;
  int memories;  // mails, and of the rest as many as there may be
};
// The counts add up to ten because fill hands them out as last digits of the player ids: 0 and 1
// are level 150, 2 to 4 level 60, 5 to 9 level 8. The kinds above level 20 have to come first and
// fill exactly the digits below soldiers, since only those get a membership.
constexpr Kind kinds[] = {
    {150, Care::Thorough, 2, 60}, {60, Care::Steady, 3, 10}, {8, Care::Careless, 5, 2}};
constexpr int64_t soldiers = 5;  // of ten, who are in a legion: fifty in each, which fills it
// The first legions, one in twenty, consist of players who have done everything for months.
constexpr Kind veteran{150, Care::Thorough, soldiers, mostGameMails};
// A block is a hundred ids and makes one legion, so 2000 players per block of veterans is the one
// in twenty.
constexpr int64_t playersPerVeterans = 2000;
constexpr int changesSinceWhole = 60;

// They stand in the states' texts in place of what differs.
constexpr int64_t idMark = 777000111, placeMark = 777000222, legionMark = 777000333,
                  postMark = 777000444;

// Joins the sections into one JSON object: a with 1 and b with 2 become {"a":1,"b":2}. The opening
// brace comes with the first section, so there has to be at least one.
std::string textOf(const auto& eachSection) {
  std::string text;
  eachSection([&](const std::string& section, const std::string& json) {
    text += (text.empty() ? "{\"" : ",\"") + section + "\":" + json;
  });
  return text + '}';
}

// What gathers while somebody plays.
void remember(Player& player, int memories, Time now) {
  auto& box = player.edit<Mailbox>();
  for (int i = 1; i <= memories; ++i) {
    // The ids rise while the times go back an hour each. The sixty latest mails still hold their
    // awards, so a kind with 60 memories has none that is collected.
    box.mails[MailId{++box.lastMail}] = {
        .time = now - hours(i),
        .body = 6003,
        .parameters = {"12345"},
        .awards = {{50, AwardType::Diamond, 0}, {60000, AwardType::Silver, 0}},
        .collected = i > 60};
  }
  for (int i = 1; i <= std::min<int>(memories, mostNotices); ++i) {
    player.edit<Notices>().unseen[++player.edit<Notices>().last] = {
        NoticeKind::Plunder, now - hours(i), 6320, {"赤焰老兵塞缪尔", "390340"}, ModuleType::Mine};
  }
  for (int i = 1; i <= std::min<int>(memories, MineNews::kept); ++i) {
    player.edit<MineNews>().raids.push_back(
        {.time = now - hours(i), .fight = i, .other = PlayerId{1}, .name = "蔷薇少校薇拉"});
  }
}

Player playerOf(const Tables& tables, const Kind& kind, Time now) {
  Player player;
  // This goes first, so that what is set below stands whatever the model brought.
  becomeModel(tables, player, kind.level, kind.care);
  auto& commander = player.edit<Commander>();
  // The marks are replaced as plain text, wherever their digits occur in the state. The same
  // digits are written out in fill's SQL and have to be changed together with the constants.
  commander.id = PlayerId{idMark};
  commander.name = "@name";
  commander.created = commander.districtOpened = now - days(100);
  commander.lastLogin = now - hours(20);
  for (const AwardType type : {AwardType::Silver, AwardType::Diamond}) {
    commander.resources[type] = 1'000'000'000;
  }
  remember(player, kind.memories, now);
  // Of the kinds these are levels 150 and 60, the ones with last digits 0 to 4. In the state of a
  // level 8 player the marks for place, legion and post aren't set here.
  if (kind.level > 20) {
    auto& arena = player.edit<Arena>();
    arena.place = arena.best = placeMark;
    arena.night = dayOf(now);
    auto& member = player.edit<Membership>();
    member.legion = LegionId{legionMark};
    member.post = postMark;
  }
  return player;
}

// As if the state had last been written as a whole so many requests ago.
std::string nextChange(const Tables& tables, Player& player, int number, Time now) {
  // The edits have to lie between this and eachChange. They pile up in the same player from call
  // to call: after sixty calls the silver has grown by 60 * 12345 = 740700.
  player.keep();
  player.edit<Commander>().resources[AwardType::Silver] += 12345;
  player.edit<Commander>().energyTime = now + number;
  for (const Act act : {Act::FoughtCheckpoint, Act::WonArena, Act::Chatted}) {
    player.edit<Tally>().count(tables, player, act, 1, number, now - hours(number % 24));
  }
  auto& tanks = player.edit<Garage>().tanks;
  // Goes round the tanks by number: with five of them, number 7 raises the one at index 2. There
  // has to be at least one tank, or the remainder would divide by zero.
  std::next(tanks.begin(), number % std::ssize(tanks))->second.level += 1;
  return textOf([&](const auto& add) { player.eachChange(add); });
}

// Makes one legion for each block of a hundred ids. The states already name their legions, counted
// on from the highest id there was, so the rows have to be inserted in the order of the blocks and
// get consecutive ids.
void addLegions(Request& request, int64_t first, int64_t last, Time lived) {
  Storage& storage = request.storage();
  for (int64_t block = first / 100; block <= last / 100; ++block) {
    const std::string name = "军团" + std::to_string(block);
    const LegionId id{storage.add("INSERT INTO legion (district, name, exp) VALUES (1, ?, ?)",
                                  {name, 2'000'000 + block})};
    Legion& legion = editLegion(request, id);
    legion = {.id = id, .name = name, .exp = 2'000'000 + block};
    legion.lived = lived;
    for (int post = 1; post <= 10 * soldiers; ++post) {
      // The reverse of the post in fill's SQL. Post 20 in block 2 gives 200 + 19 / 5 * 10 + 19 % 5
      // = 234, and there 234 gives 34 / 10 * 5 + 4 + 1 = 20.
      const int64_t player = 100 * block + (post - 1) / soldiers * 10 + (post - 1) % soldiers;
      // The first and last blocks may be filled in part. If the first id is 1, block 0 has no
      // player 0 and its post 1 stays vacant.
      if (player < first || player > last) continue;
      legion.members[PlayerId{player}] = {.name = "战士" + std::to_string(player), .post = post};
    }
  }
}

// Only four players are built here, one for the veterans and one for each kind. The database
// copies their texts to as many rows as wanted and puts in what differs, so the work in this
// process hardly grows with the count, except for the legions.
Outcome fill(Request& request) {
  Storage& storage = request.storage();
  const auto count = request.arg<int64_t>("count");
  const int64_t before = storage.find("SELECT max(id) FROM account", {}).value_or(0);
  // The recursion counts from 1 up to the count, which therefore has to be at least 1.
  storage.write(
      "INSERT INTO account (created) WITH RECURSIVE number(i) AS (SELECT CAST(1 AS BIGINT) UNION "
      "ALL SELECT i + 1 FROM number WHERE i < ?) SELECT ? FROM number",
      {count, request.now()});
  // Only accounts above the former highest get a player, so a further call leaves earlier ones
  // alone. The order makes player ids rise with account ids.
  storage.write(
      "INSERT INTO player (account, district, name) SELECT id, 1, '战士' || id FROM account "
      "WHERE id > ? ORDER BY id",
      {before});
  const int64_t first =
      storage.find("SELECT min(id) FROM player WHERE account > ?", {before}).value();
  // The id that the first new legion is expected to get from addLegions.
  const int64_t legions = storage.find("SELECT max(id) FROM legion", {}).value_or(0) + 1;
  const auto add = [&](const Kind& kind, int64_t from, int64_t lastBlock) {
    Player player = playerOf(request.tables(), kind, request.now());
    const std::string state = textOf([&](const auto& add) { player.eachWhole(add); });
    // With first = 1 and no legion before, player 234 gets place 20234, legion 1 + 2 - 0 = 3 and
    // post 20. A player who already has a state keeps it, which is why the veterans are added
    // before the kinds.
    storage.write(
        "INSERT INTO state SELECT id, replace(replace(replace(replace(replace(?1, '@name', name), "
        "'777000111', '' || id), '777000222', '' || (20000 + id)), "
        "'777000333', '' || (?2 + id / 100 - ?3 / 100)), "
        "'777000444', '' || (id % 100 / 10 * 5 + id % 10 + 1)) "
        "FROM player WHERE id >= ?3 AND id % 10 >= ?4 AND id % 10 < ?5 AND id / 100 <= ?6 "
        "ON CONFLICT DO NOTHING",
        {state, legions, first, from, from + kind.count, lastBlock});
    // Computed once from the pattern, so all players of a kind show the same power.
    const int64_t power = fightPower(formationOf(request.tables(), player));
    storage.write(
        "INSERT INTO outline SELECT id, '{\"id\":' || id || ',\"name\":\"' || name || "
        "'\",\"level\":' || ?1 || ',\"power\":' || ?2 || '}' FROM player "
        "WHERE id >= ?3 AND id % 10 >= ?4 AND id % 10 < ?5 AND id / 100 <= ?6 "
        "ON CONFLICT DO NOTHING",
        {int64_t{kind.level}, power, first, from, from + kind.count, lastBlock});
    return player;
  };
  // The last block is included, so even a small count has veterans: 20000 players from id 1 on
  // have them in blocks 0 to 10.
  const int64_t lastVeterans = first / 100 + count / playersPerVeterans;
  Player old = add(veteran, 0, lastVeterans);
  for (int number = 1; number <= changesSinceWhole; ++number) {
    // Each text is made once and stored for all veterans under the same number. It goes in as it
    // is, without marks being replaced.
    storage.write(
        "INSERT INTO change SELECT id, ?1, ?2 FROM player "
        "WHERE id >= ?3 AND id % 10 < ?4 AND id / 100 <= ?5",
        {int64_t{number}, nextChange(request.tables(), old, number, request.now()), first, soldiers,
         lastVeterans});
  }
  int64_t from = 0;
  for (const Kind& kind : kinds) {
    // There is no last block here. The veterans' ids match again, but the conflict clause passes
    // over them.
    add(kind, from, std::numeric_limits<int64_t>::max());
    from += kind.count;
  }
  // Takes the new player ids to be consecutive from first on.
  addLegions(request, first, first + count - 1, request.arg<Time>("lived"));
  storage.write("INSERT INTO gift_code VALUES ('bench', '[]', 1000, ?) ON CONFLICT DO NOTHING",
                {request.now() + days(1000)});
  request.answer("first", first);
  return done;
}

// Puts everybody into all rankings that are open.
Outcome rank(Request& request) {
  const PlayerId id = request.playerId();
  // The caller enters first, because the rows this makes are the pattern that the SQL below copies
  // for everybody else.
  for (const Ranking* ranking : Ranking::all()) ranking->add(request, id, 1000);
  dynamic_cast<const PlaceRanking&>(*RankedList::find("arena")).enter(request, id, lastArenaPlace);
  // Run 0 gets the arena places that fill wrote into the states, 20000 + id. Other runs get scores
  // from 1000 to 1976: player 2000 has 1000 + 2000 % 977 = 1046. The caller's own rows conflict
  // and stay.
  request.storage().write(
      "INSERT INTO standing (ranking, pool, run, owner, district, score) "
      "SELECT ranking, pool, run, player.id, 1, "
      "CASE run WHEN 0 THEN 20000 + player.id ELSE 1000 + player.id % 977 END "
      "FROM standing JOIN player ON player.district = 1 AND player.account > 0 "
      "WHERE owner = ? AND paid = 0 ON CONFLICT DO NOTHING",
      {static_cast<int64_t>(id)});
  return done;
}

// Enters the game as the player of the given account, or, if that account has none, as the player
// named in the request.
Outcome playAs(Request& request) {
  request.session().account = 1;
  const auto account = request.arg<int64_t>("account", 0);
  const auto id = request.storage().find("SELECT id FROM player WHERE account = ?", {account});
  request.enter(id ? PlayerId{*id} : request.arg<PlayerId>("player"));
  return done;
}

// Makes a player who can do everything, and has something of everything to spend.
Outcome become(Request& request) {
  const Tables& tables = request.tables();
  becomeModel(tables, request.player(), request.arg<int>("level"), Care::Thorough);
  // Takes the last row of the table as the highest level and sets what it asks for.
  request.player().edit<Recharges>().diamonds = tables.of<VipLevel>().rows().back().recharged;
  AwardList gifts;
  // Resource types beyond Contribution in the enumeration would be missed; those before it that
  // are no resources are passed over.
  for (int type = 1; type <= static_cast<int>(AwardType::Contribution); ++type) {
    if (isResource(AwardType{type})) gifts.push_back({100'000, AwardType{type}, 0});
  }
  for (const ItemModel& item : tables.of<ItemModel>()) {
    gifts.push_back({100, AwardType::Item, static_cast<int>(item.id)});
  }
  for (const size_t slot : {0, 1, 2}) gifts.push_back({100, alloyOf(slot), 1});
  request.credit(request.playerId(), gifts);
  return done;
}

// All but its officers leave the player's legion, and apply to it and the next two.
Outcome startAnew(Request& request) {
  const LegionId own = request.player().get<Membership>().legion;
  // This has to be a copy, since the loop erases from the legion's own members.
  const auto members = legionState(request, own).members;
  const int64_t id = static_cast<int64_t>(own);
  // For legion 7 the applications are 7, 8 and 9. They have to agree with the applicants entered
  // in the loop, as player and legion each keep their side.
  const std::string apart = "{\"legion\":{\"legion\":0,\"post\":0,\"applications\":[" +
                            std::to_string(id) + ',' + std::to_string(id + 1) + ',' +
                            std::to_string(id + 2) + "]}}";
  for (const auto& [player, member] : members) {
    if (member.post <= lastTrustedPost) continue;
    // Number 1000 lies beyond the 1 to 60 that fill gives to the veterans' changes, so it can't
    // meet one of them.
    request.storage().write("INSERT INTO change VALUES (?, 1000, ?)",
                            {static_cast<int64_t>(player), apart});
    editLegion(request, own).members.erase(player);
    for (int64_t legion = id; legion < id + 3; ++legion) {
      editLegion(request, LegionId{legion}).applicants[player] = request.now();
    }
  }
  editLegion(request, own).isOpen = false;
  return done;
}

// Network.cpp sends bench.fill and bench.play_as by these names, so they have to change in both
// places.
const Feature district{{"bench.fill", fill},
                       {"bench.start_anew", startAnew},
                       {"bench.rank", rank},
                       {"bench.play_as", playAs},
                       {"bench.become", become}};

}  // namespace
