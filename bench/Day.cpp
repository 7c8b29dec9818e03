// What each request and each job of a day costs in a district where 100,000 have played.
#include <benchmark/benchmark.h>

#include <iostream>

#include "Waits.h"
#include "server/Store.h"
#include "tests/server/TestPostgres.h"
#include "tools/balance/Life.h"

namespace {

// The code of the last answer that any client got.
int64_t lastCode = 0;
void note(const Json& message) {
  if (message["id"].exists()) lastCode = message["code"].integer();
}

// All that a request may want to know, with such numbers.
std::vector<Argument> argumentsOf(const std::function<int64_t()>& number, int64_t somebody) {
  std::vector<Argument> arguments = {
      {"name", number() % 2 ? "arena" : "bench" + std::to_string(somebody)},
      {"text", "你好"},
      {"to", "战士7"},
      {"token", std::string(40, 't')},
      {"password", "secret"},
      {"code", "bench"},
      {"open", true},
      {"accept", true},
      {"best", true}};
  for (const char* name : {"player", "target", "partner"}) arguments.emplace_back(name, somebody);
  for (const char* name :
       {"answer",     "area",     "battle", "boost",     "card",   "cards",        "channel",
        "checkpoint", "chest",    "choice", "contender", "count",  "crew",         "district",
        "emblem",     "equip",    "family", "fight",     "from",   "gift",         "head",
        "held",       "instead",  "item",   "kind",      "legion", "level",        "line",
        "mail",       "member",   "mine",   "mission",   "mode",   "mobilisation", "notice",
        "offer",      "opponent", "option", "owner",     "party",  "picture",      "piece",
        "place",      "plan",     "pool",   "post",      "price",  "question",     "review",
        "rounds",     "row",      "scene",  "scrap",     "set",    "skill",        "slot",
        "soul",       "stage",    "step",   "stop",      "tank",   "task",         "technology",
        "times",      "troop",    "what"}) {
    arguments.emplace_back(name, number());
  }
  return arguments;
}

// A model player, who does each day what there is to do.
class Resident : public Life {
 public:
  using Life::Life;

  // Tries a request that model players have no use for, with numbers that they have seen.
  void tryOut(const std::string& name, Random& random) {
    std::vector<int64_t> seen;
    player().eachWhole([&](const std::string&, const std::string& json) {
      for (size_t at = 0; (at = json.find_first_of("0123456789", at)) != std::string::npos;) {
        const size_t end = std::min(json.find_first_not_of("0123456789", at), json.size());
        if (end - at < 12) seen.push_back(std::stoll(json.substr(at, end - at)));
        at = end;
      }
    });
    for (int turn = 0;
         turn < 20 &&
         !request(name,
                  argumentsOf(
                      [&] { return random.chance(.5) ? random.between(0, 5) : random.pick(seen); },
                      random.pick(seen)));
         ++turn) {
    }
  }

 private:
  void send(const std::string& text) override {
    note(Json::parse(text));
    Life::send(text);
  }
};

// Somebody who sends single requests.
class Visitor : public GameServer::Client {
 public:
  Visitor(GameServer& server, int number) : Client(server, {"bench"}) {
    receive(R"({"id":0,"do":"session.open","key":")" + std::to_string(number) +
            std::string(32, 'k') + "\"}");
  }
  Json ask(const std::string& name, const std::vector<Argument>& arguments) {
    std::string text = "{\"id\":" + std::to_string(++id_) + ",\"do\":\"" + name + '"';
    for (const auto& [argument, json] : arguments) text += ",\"" + argument + "\":" + json;
    receive(text + '}');
    return answer_;
  }

 private:
  void send(const std::string& text) override {
    const Json message = Json::parse(text);
    note(message);
    if (message["id"].exists()) answer_ = message;
  }
  int64_t id_ = 0;
  Json answer_;
};

// A district in which so many have played.
class District {
 public:
  District(const std::string& storage, int64_t players) : server_(tables(), settings(storage)) {
    tables().loadAll();
    if (server_.storage().isShared()) {
      waits.waitFor(server_.storage().find("SELECT pg_backend_pid()", {}).value());
    }
    settle();
    Visitor first(server_, 0);
    first.ask("account.create_guest", {{"token", std::string(32, 'f')}});
    first.ask("district.enter", {{"district", 1}});
    first.ask("role.create", {{"head", 1}, {"name", "first"}});
    // Their legions need no nights until the day that counts: most of the time would go there.
    const Time lived = startOfDay(firstDay + weeks * 7);
    const Json filled = first.ask("bench.fill", {{"count", players}, {"lived", lived}});
    firstLegion_ = filled["first"].integer() / 100 + 1;
    legions_ = players / 100 - 1;
    for (const std::string& name : Feature::names()) {
      if (!name.starts_with("bench.")) names_.push_back(name);
    }
  }

  // Two model players play each day of a week, then one day a week until all events have run.
  void live() {
    const Style newcomer{"newcomer", {12, 21}, 60, Care::Steady, Spending::CardsAndPacks};
    const Style veteran{"veteran", {12, 21}, 600, Care::Thorough, Spending::CardsAndPacks};
    Resident residents[] = {{server_, tables(), now_, newcomer},
                            {server_, tables(), now_, veteran}};
    residents[1].request("bench.become", {{"level", 150}});
    residents[1].request("alloy.mount", {{"piece", 1}, {"slot", 1}, {"level", 1}});
    residents[1].request("alloy.raise_mounted", {{"piece", 1}, {"slot", 1}});
    Random random(1);
    for (int day = 0; day < weeks * 7; day += day < 7 ? 1 : 7) {
      for (const int hour : veteran.hours) {
        now_ = std::max(now_, startOfDay(firstDay + day, hour));
        work();
        for (Resident& resident : residents) {
          for (const std::string& name : names_) {
            if (!waits.knows(name) && !name.starts_with("account.")) resident.tryOut(name, random);
          }
          resident.visit();
        }
      }
    }
    now_ = startOfDay(firstDay + weeks * 7, 12);
    work();
  }

  // The commanders of full legions send each request a few times. Gives those that nobody has ever
  // sent with success, and why the last one was refused.
  std::string askAll() {
    meet();
    disappoint();
    std::string never;
    for (const std::string& name : names_) {
      int64_t code = 0;
      for (int turn = 1; turn <= 5; ++turn) {
        Visitor commander(server_, ++visitors_);
        const int64_t player = playerOf(visitors_ % std::max<int64_t>(1, legions_ / 20), 0);
        commander.ask("bench.play_as", {{"player", player}});
        code = commander.ask(name, argumentsOf([&] { return turn; }, player + 1))["code"].integer();
      }
      if (!waits.knows(name)) never += ' ' + name + ' ' + std::to_string(code);
    }
    return never;
  }

  // Everybody is in all rankings, and all legions are in the war.
  void compete() {
    for (int64_t legion = 0; legion < legions_; ++legion) {
      for (const int member : {0, 1, 2, 10, 11}) {
        Visitor soldier(server_, ++visitors_);
        soldier.ask("bench.play_as", {{"player", playerOf(legion, member)}});
        if (legion + member == 0) soldier.ask("bench.rank", {});
        soldier.ask("legion_war.enter", {});
      }
    }
  }

  void passDay() {
    for (int hour = 0; hour < 24; ++hour) {
      now_ += hours(1);
      work();
    }
  }

  Waits waits;

 private:
  // What takes several members of a legion. A full one takes nobody in before somebody has gone.
  void meet() {
    const int64_t member = playerOf(0, 11);
    Visitor commander(server_, ++visitors_), soldier(server_, ++visitors_);
    commander.ask("bench.play_as", {{"player", playerOf(0, 0)}});
    soldier.ask("bench.play_as", {{"player", member}});
    const Json legion = soldier.ask("legion.view", {})["legion"]["card"]["id"];
    commander.ask("legion.set_open", {{"open", false}});
    commander.ask("legion.dismiss", {{"player", member}});
    soldier.ask("legion.apply", {{"legion", legion.integer()}});
    commander.ask("legion.review", {{"player", member}, {"accept", true}});

    commander.ask("legion.hold_party", {{"kind", 1}});
    soldier.ask("legion.join_party", {{"party", 1}});
    for (int gift = 0; gift < 3; ++gift) {
      for (Visitor* giver : {&commander, &soldier}) giver->ask("legion.give", {{"gift", 3}});
    }
    soldier.ask("legion.open_chest", {{"chest", 1}});

    const auto call = [&](const std::string&, const Json& offer) {
      commander.ask("mobilise.create", {{"mobilisation", offer.integer()}});
      soldier.ask("mobilise.join", {{"mobilisation", offer.integer()}});
    };
    commander.ask("mobilise.offer", {})["changes"]["legion"]["offers"].each(call);
  }

  // Many wait for a legion when it opens to everybody, or ends.
  void disappoint() {
    for (const bool opens : {true, false}) {
      const int64_t legion = legions_ / 20 + !opens;
      Visitor commander(server_, ++visitors_);
      commander.ask("bench.play_as", {{"player", playerOf(legion, 0)}});
      commander.ask("bench.start_anew", {});
      if (opens) {
        commander.ask("legion.set_open", {{"open", true}});
      } else {
        for (const int officer : {1, 2}) {
          commander.ask("legion.dismiss", {{"player", playerOf(legion, officer)}});
        }
        commander.ask("legion.leave", {});
      }
    }
  }

  static constexpr int64_t firstDay = 20'046;  // the legion war is in the evening
  static constexpr int weeks = 12;

  static const Tables& tables() {
    static const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
    static const Tables tables({home / "res/data", home / "data"});
    return tables;
  }
  GameServer::Settings settings(const std::string& storage) {
    return {.storage = storage,
            .clock =
                [this] {
                  if (!std::exchange(busy_, true)) waits.begin();
                  return now_;
                },
            .seed = 1,
            .store = std::make_shared<TestStore>(),
            .forMany = true,
            .took =
                [this](std::string_view name, std::chrono::nanoseconds time) {
                  const bool accepted = std::exchange(lastCode, 0) == 0;
                  waits.add(std::string(name) + (accepted ? "" : ", refused"), time);
                  if (++messages_ % 10 == 0) settle();
                  busy_ = false;
                }};
  }
  // As another thread does.
  void settle() {
    server_.storage().commitGroup();
    server_.storage().flush();
    server_.storage().checkpoint();
    waits.begin();
  }
  void work() {
    server_.tick();
    while (server_.work()) {
    }
  }
  int64_t playerOf(int64_t legion, int member) const {
    return (firstLegion_ + legion) * 100 + member;
  }

  Time now_ = startOfDay(firstDay, 12);
  GameServer server_;
  std::vector<std::string> names_;
  int64_t firstLegion_ = 0, legions_ = 0;
  int64_t messages_ = 0;
  bool busy_ = false;  // with a message; its first question is for the time
  int visitors_ = 0;
};

void askAndWork(benchmark::State& state, const std::string& storage) {
  District district(storage, state.range(0));
  for (auto _ : state) {
    district.waits.clear();
    district.live();
    const std::string never = district.askAll();
    state.counters["request_ms"] = district.waits.longest(.5);
    std::cout << "Requests:" << district.waits.show(.5)
              << "\nThe longest of each:" << district.waits.show(1)
              << "\n  never accepted:" << (never.empty() ? " none" : never) << '\n';
    district.compete();
    district.waits.clear();
    district.passDay();
    state.counters["job_ms"] = district.waits.longest(1);
    std::cout << "Jobs of a day:" << district.waits.show(1) << std::endl;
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
