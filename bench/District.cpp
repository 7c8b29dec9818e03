// What each request and each job of a day costs in a district where 100,000 have played.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <map>
#include <numeric>
#include <set>
#include <sstream>

#include "rules/Mail.h"
#include "rules/contest/Arena.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/legion/LegionWar.h"
#include "server/Ranking.h"
#include "server/legion/Legion.h"
#include "tests/server/TestPostgres.h"

namespace {

// Those who play at each of these levels, of ten.
struct Kind {
  int level;
  Care care;
  int count;
  int mails;
};
constexpr Kind kinds[] = {
    {150, Care::Thorough, 2, 60}, {60, Care::Steady, 3, 10}, {8, Care::Careless, 5, 2}};
constexpr int64_t soldiers = 5;  // of ten, who are in a legion: fifty in each, which fills it

// They stand in the states' texts in place of what differs.
constexpr int64_t idMark = 777000111, placeMark = 777000222, legionMark = 777000333,
                  postMark = 777000444;

std::string stateOf(const Tables& tables, const Kind& kind, Time now) {
  Player player;
  becomeModel(tables, player, kind.level, kind.care);
  auto& commander = player.edit<Commander>();
  commander.id = PlayerId{idMark};
  commander.name = "@name";
  commander.created = commander.districtOpened = now - days(100);
  commander.lastLogin = now - hours(20);
  for (const AwardType type : {AwardType::Silver, AwardType::Diamond}) {
    commander.resources[type] = 1'000'000'000;
  }
  for (int i = 1; i <= kind.mails; ++i) {
    player.edit<Mailbox>().mails[MailId{++player.edit<Mailbox>().lastMail}] = {
        .time = now - hours(i),
        .body = 6003,
        .parameters = {"12345"},
        .awards = {{50, AwardType::Diamond, 0}, {60000, AwardType::Silver, 0}}};
  }
  if (kind.level > 20) {
    auto& arena = player.edit<Arena>();
    arena.place = arena.best = placeMark;
    arena.night = dayOf(now);
    auto& member = player.edit<Membership>();
    member.legion = LegionId{legionMark};
    member.post = postMark;
  }
  std::string text;
  player.eachWhole([&](const std::string& section, const std::string& json) {
    text += (text.empty() ? "{\"" : ",\"") + section + "\":" + json;
  });
  return text + '}';
}

void addLegions(Request& request, int64_t first, int64_t last) {
  Storage& storage = request.storage();
  for (int64_t block = first / 100; block <= last / 100; ++block) {
    const std::string name = "军团" + std::to_string(block);
    const LegionId id{storage.add("INSERT INTO legion (district, name, exp) VALUES (1, ?, ?)",
                                  {name, 2'000'000 + block})};
    Legion& legion = editLegion(request, id);
    legion = {.id = id, .name = name, .exp = 2'000'000 + block};
    legion.lived = request.now() / hours(1) * hours(1);
    for (int post = 1; post <= 10 * soldiers; ++post) {
      const int64_t player = 100 * block + (post - 1) / soldiers * 10 + (post - 1) % soldiers;
      if (player < first || player > last) continue;
      legion.members[PlayerId{player}] = {.name = "战士" + std::to_string(player), .post = post};
    }
  }
}

Outcome fill(Request& request) {
  Storage& storage = request.storage();
  const auto count = request.arg<int64_t>("count");
  const int64_t before = storage.find("SELECT max(id) FROM account", {}).value_or(0);
  storage.write(
      "INSERT INTO account (created) WITH RECURSIVE number(i) AS (SELECT CAST(1 AS BIGINT) UNION "
      "ALL SELECT i + 1 FROM number WHERE i < ?) SELECT ? FROM number",
      {count, request.now()});
  storage.write(
      "INSERT INTO player (account, district, name) SELECT id, 1, '战士' || id FROM account "
      "WHERE id > ? ORDER BY id",
      {before});
  const int64_t first =
      storage.find("SELECT min(id) FROM player WHERE account > ?", {before}).value();
  const int64_t legions = storage.find("SELECT max(id) FROM legion", {}).value_or(0) + 1;
  int64_t from = 0;
  for (const Kind& kind : kinds) {
    const std::string state = stateOf(request.tables(), kind, request.now());
    storage.write(
        "INSERT INTO state SELECT id, replace(replace(replace(replace(replace(?1, '@name', name), "
        "'777000111', '' || id), '777000222', '' || (20000 + id)), "
        "'777000333', '' || (?2 + id / 100 - ?3 / 100)), "
        "'777000444', '' || (id % 100 / 10 * 5 + id % 10 + 1)) "
        "FROM player WHERE id >= ?3 AND id % 10 >= ?4 AND id % 10 < ?5",
        {state, legions, first, from, from + kind.count});
    from += kind.count;
  }
  addLegions(request, first, first + count - 1);
  request.answer("first", first);
  return done;
}

// Puts everybody into all rankings that are open.
Outcome rank(Request& request) {
  const PlayerId id = request.playerId();
  for (const Ranking* ranking : Ranking::all()) {
    if (ranking->terms().byPlace)
      ranking->enter(request, id, lastArenaPlace);
    else
      ranking->add(request, id, 1000);
  }
  request.storage().write(
      "INSERT INTO standing (ranking, pool, run, owner, district, score) "
      "SELECT ranking, pool, run, player.id, 1, "
      "CASE run WHEN 0 THEN 20000 + player.id ELSE 1000 + player.id % 977 END "
      "FROM standing JOIN player ON player.district = 1 AND player.account > 0 "
      "WHERE owner = ? AND paid = 0 ON CONFLICT DO NOTHING",
      {static_cast<int64_t>(id)});
  return done;
}

Outcome playAs(Request& request) {
  request.session().account = 1;
  request.enter(request.arg<PlayerId>("player"));
  return done;
}

const Feature district{{"bench.fill", fill}, {"bench.rank", rank}, {"bench.play_as", playAs}};

// How long each of these has kept the others waiting, in milliseconds.
class Waits {
 public:
  // From now on, what comes counts.
  void begin() { delayed_ = delay(); }
  void add(std::string_view what, std::chrono::nanoseconds time) {
    const double before = std::exchange(delayed_, delay());
    all_[std::string(what)].push_back(1e-6 * static_cast<double>(time.count()) -
                                      (delayed_ - before));
  }
  void clear() { all_.clear(); }

  double longest(double rank) const { return sorted(rank).front().first; }
  std::string show(double rank) const {
    std::ostringstream text;
    text << std::fixed << std::setprecision(1);
    size_t shown = 0;
    for (const auto& [wait, what] : sorted(rank)) {
      if (++shown > 20) break;
      const auto& waits = all_.at(what);
      text << "\n  " << std::setw(8) << wait << " ms  " << what;
      if (waits.size() > 50) {
        text << ", " << waits.size() << " times, "
             << std::accumulate(waits.begin(), waits.end(), 0.) / 1000 << " s in all";
      }
    }
    return text.str();
  }

 private:
  // What this thread has waited for a processor: the machine may have other things to do.
  static double delay() {
    double used = 0, waited = 0;
    std::ifstream("/proc/thread-self/schedstat") >> used >> waited;
    return 1e-6 * waited;
  }
  // By the time that so large a share of each have kept.
  std::vector<std::pair<double, std::string>> sorted(double rank) const {
    std::vector<std::pair<double, std::string>> sorted;
    for (auto [what, waits] : all_) {
      std::sort(waits.begin(), waits.end());
      const auto place = static_cast<size_t>(rank * static_cast<double>(waits.size()));
      sorted.emplace_back(waits[std::min(place, waits.size() - 1)], what);
    }
    std::sort(sorted.rbegin(), sorted.rend());
    return sorted;
  }
  std::map<std::string, std::vector<double>, std::less<>> all_;
  double delayed_ = 0;
};

class Visitor : public GameServer::Client {
 public:
  Visitor(GameServer& server, int number) : Client(server, "bench") {
    receive(R"({"id":0,"do":"session.open","key":")" + std::to_string(number) +
            std::string(32, 'k') + "\"}");
  }
  Json ask(const std::string& name, const std::string& arguments) {
    receive("{\"id\":" + std::to_string(++id_) + ",\"do\":\"" + name + "\"" + arguments + '}');
    return answer_;
  }

 private:
  void send(const std::string& text) override {
    const Json message = Json::parse(text);
    if (message["id"].exists()) answer_ = message;
  }
  int64_t id_ = 0;
  Json answer_;
};

// All that a request may want to know, as far as it can be guessed.
std::string argumentsOf(int number, int64_t somebody) {
  const std::string small = std::to_string(number), player = std::to_string(somebody);
  std::string text = R"(,"name":"arena","text":"你好","to":"战士7","token":")" +
                     std::string(40, 't') + R"(","password":"secret","code":"bench","open":true)";
  for (const char* name : {"player", "target", "partner"}) {
    text += ",\"" + std::string(name) + "\":" + player;
  }
  for (const char* name :
       {"answer",     "area",     "battle",       "boost",  "card",  "cards",    "channel",
        "checkpoint", "chest",    "choice",       "count",  "crew",  "district", "emblem",
        "equip",      "family",   "fight",        "from",   "gift",  "head",     "held",
        "item",       "kind",     "legion",       "level",  "mail",  "member",   "mine",
        "mission",    "mode",     "mobilisation", "notice", "offer", "opponent", "option",
        "owner",      "party",    "picture",      "piece",  "place", "plan",     "pool",
        "post",       "question", "review",       "rounds", "row",   "scene",    "scrap",
        "set",        "skill",    "slot",         "soul",   "stage", "step",     "stop",
        "tank",       "task",     "technology",   "times",  "troop", "what"}) {
    text += ",\"" + std::string(name) + "\":" + small;
  }
  return text;
}

void askAndWork(benchmark::State& state, const std::string& storage) {
  static const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
  static const Tables tables({home / "res/data", home / "data"});
  tables.loadAll();
  // At noon before an evening of the legion war.
  Time now = startOfDay(20'004) + hours(12);
  Waits waits;
  GameServer server(tables, {.storage = storage,
                             .clock = [&] { return now; },
                             .forMany = true,
                             .took = [&](auto what, auto time) { waits.add(what, time); }});
  const auto settle = [&] {  // as another thread does
    server.storage().commitGroup();
    server.storage().flush();
    server.storage().checkpoint();
    waits.begin();
  };
  Visitor first(server, 0);
  first.ask("account.create_guest", argumentsOf(1, 0));
  first.ask("district.enter", R"(,"district":1)");
  first.ask("role.create", R"(,"head":1,"name":"first")");
  const auto players = state.range(0);
  const int64_t from =
      first.ask("bench.fill", ",\"count\":" + std::to_string(players))["first"].integer() / 100 + 1;
  const int64_t legions = players / 100 - 1;
  settle();

  for (auto _ : state) {
    int number = 0;
    std::string refused;
    const auto visit = [&](const std::string& name, int turn) {
      Visitor leader(server, ++number);
      const int64_t player = (from + number % legions) * 100;
      leader.ask("bench.play_as", ",\"player\":" + std::to_string(player));
      settle();
      return leader.ask(name, argumentsOf(turn, player + 1))["code"].integer();
    };
    waits.clear();
    for (const std::string& name : Feature::names()) {
      if (name.starts_with("bench.")) continue;
      std::set<int64_t> codes;
      for (int turn = 1; turn <= 5; ++turn) codes.insert(visit(name, turn));
      if (!codes.contains(0)) refused += ' ' + name + ' ' + std::to_string(*codes.begin());
    }
    state.counters["request_ms"] = waits.longest(.5);
    std::cout << "Requests:" << waits.show(.5) << "\nThe longest of each:" << waits.show(1)
              << "\n  never accepted:" << refused << '\n';

    visit("bench.rank", 1);
    for (int64_t legion = 0; legion < legions; ++legion) {
      for (const int64_t member : {0, 1, 2, 10, 11}) {
        Visitor soldier(server, ++number);
        soldier.ask("bench.play_as",
                    ",\"player\":" + std::to_string((from + legion) * 100 + member));
        soldier.ask("legion_war.enter", "");
      }
      settle();
    }
    waits.clear();
    for (int hour = 0; hour < 24; ++hour) {
      now += hours(1);
      settle();
      server.tick();
      for (bool more = true; more;) more = server.work(), settle();
    }
    state.counters["job_ms"] = waits.longest(1);
    std::cout << "Jobs of a day:" << waits.show(1) << std::endl;
  }
}

void dayOnSqlite(benchmark::State& state) {
  TestFolder folder;
  askAndWork(state, folder / "game.sqlite");
}
BENCHMARK(dayOnSqlite)->Arg(1000)->Arg(100'000)->Iterations(1)->Unit(benchmark::kSecond);

void dayOnPostgres(benchmark::State& state) {
  TestPostgres postgres;
  askAndWork(state, postgres.newDatabase());
}
BENCHMARK(dayOnPostgres)->Arg(1000)->Arg(100'000)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
