// The server with many clients. The times are in milliseconds; those of two runs can be compared
// only if the machine had nothing else to do.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <future>
#include <regex>
#include <thread>

#include "Crowd.h"
#include "rules/data/Tables.h"
#include "server/GameServer.h"
#include "server/Password.h"
#include "server/network/NetworkDoor.h"
#include "tests/client/TestCertificate.h"
#include "tests/server/TestPostgres.h"

namespace {

// Runs a game server inside the benchmark and lets crowds of clients talk to it over TLS. Served
// fills the storage, opens the door and plays on its own thread, whose processor time can be read
// apart from that of the process. A crowd first sends its greetings, which log each client in, and
// then its message. Processor time is noted once the greetings are through and again at the end,
// and the difference is divided by messages or players to give the counters.
constexpr int networkThreads = 2;

// The # stands for what differs between clients. The order matters, as each step builds on the one
// before, and the ids count up from 0, so a greeting added at the end goes on with 4.
const std::vector<std::string> greetings = {
    R"({"id":0,"do":"session.open","key":"client-#-012345678901234567890123456789"})",
    R"({"id":1,"do":"account.create_guest","token":"client-#-012345678901234567890123456789"})",
    R"({"id":2,"do":"district.enter","district":1})",
    R"({"id":3,"do":"role.create","name":"load#","head":1})"};
const std::string change = R"({"id":#,"do":"bench.fight","checkpoint":1})";

// Joins whole seconds and nanoseconds: 2 and 500000000 give 2.5.
double secondsOf(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// A server on a thread of its own.
class Served {
 public:
  explicit Served(int accounts = 0, const std::string& storage = {}) {
    const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
    // Static, so the tables are read once and shared by all servers of the process, which they
    // outlive.
    static const Tables tables({home / "res/data", home / "data"});
    server_ = std::make_unique<GameServer>(
        tables, GameServer::Settings{
                    .storage = storage.empty() ? (folder_ / "game.sqlite").string() : storage,
                    .forMany = true});
    // Done before the door and the thread exist, so nobody else uses the storage yet.
    addAccounts(accounts);
    door_ = std::make_unique<NetworkDoor>(
        *server_, NetworkDoor::Settings{.certificate = certificate_.certificate(),
                                        .key = certificate_.key(),
                                        .threads = networkThreads});
    thread_ = std::thread([this] { door_->run(); });
  }
  // The thread has to be joined before its object is destroyed, or the program would terminate,
  // and run returns only after the stop.
  ~Served() {
    door_->stop();
    thread_.join();
  }
  uint16_t port() const { return door_->port(); }
  const TestCertificate& certificate() const { return certificate_; }
  // Seconds of a processor that the thread that plays has taken.
  double used() {
    clockid_t clock;
    pthread_getcpuclockid(thread_.native_handle(), &clock);
    return secondsOf(clock);
  }

 private:
  // Who have played in these days and aren't there.
  void addAccounts(int count) {
    Storage& storage = server_->storage();
    const std::string answer(2000, 'a');
    const Time now = std::time(nullptr);
    for (int64_t i = 1; i <= count; ++i) {
      const std::string name = "stored" + std::to_string(i);
      // The same hash is the key of both the token and the session, which ties the two rows to one
      // login.
      const std::string key = hashToken(name + std::string(32, 'k'));
      const int64_t account = storage.add("INSERT INTO account (created) VALUES (?)", {now});
      const int64_t player = storage.add(
          "INSERT INTO player (account, district, name) VALUES (?, 1, ?)", {account, name});
      storage.write("INSERT INTO token VALUES (?, ?, ?)", {key, account, now});
      storage.write("INSERT INTO session VALUES (?, ?, ?, 9, ?, ?)",
                    {key, account, player, answer, now});
    }
    // Brings the rows to the storage now, so that this work doesn't fall into the measured time.
    storage.commit();
    storage.commitGroup();
    storage.checkpoint();
  }

  // Members are destroyed from the last to the first: the door goes before the server it refers
  // to, and the folder with the database after both.
  TestFolder folder_;
  TestCertificate certificate_;
  std::unique_ptr<GameServer> server_;
  std::unique_ptr<NetworkDoor> door_;
  std::thread thread_;
};

void show(benchmark::State& state, const std::string& name, const Crowd::Times& times) {
  state.counters[name + "/s"] = times.perSecond;
  state.counters[name + "_median"] = times.median;
  state.counters[name + "_99%"] = times.most;
}

// Stored changes beside a bare echo over TLS on one thread, in turns. On a machine with other work
// the time that processors take for each tells more: of all threads, the clients' too, and of the
// one that plays.
void storedChanges(benchmark::State& state) {
  Served served;
  Echo echo(served.certificate().certificate(), served.certificate().key());
  const int clients = static_cast<int>(state.range(0));
  for (auto _ : state) {
    double all = 0, playing = 0;
    // Passed to the crowds as the call for when they are greeted, so logging in isn't counted.
    const auto begin = [&] { all = secondsOf(CLOCK_PROCESS_CPUTIME_ID), playing = served.used(); };
    // The 4 has to equal the seconds given to the crowds. At 10000 messages a second, 2 seconds of
    // processor time make 1e6 * 2 / 40000 = 50 microseconds each.
    const auto each = [](double seconds, const Crowd::Times& times) {
      return 1e6 * seconds / (4 * times.perSecond);
    };
    const auto bare = Crowd{echo.port(), clients, 4, 0, {}, change, begin}.run();
    state.counters["echo_us"] = each(secondsOf(CLOCK_PROCESS_CPUTIME_ID) - all, bare);
    const auto stored = Crowd{served.port(), clients, 4, 0, greetings, change, begin}.run();
    state.counters["stored_us"] = each(secondsOf(CLOCK_PROCESS_CPUTIME_ID) - all, stored);
    state.counters["playing_us"] = each(served.used() - playing, stored);
    const auto again = Crowd{echo.port(), clients, 4, 0, {}, change}.run();
    show(state, "stored", stored);
    show(state, "echo", bare);
    // Compares with the mean of the echoes before and after, which evens out a drift of the
    // machine: 20000 between 48000 and 52000 gives 0.4.
    state.counters["share"] = 2 * stored.perSecond / (bare.perSecond + again.perSecond);
  }
}
BENCHMARK(storedChanges)->Arg(100)->Arg(1000)->Iterations(1)->Unit(benchmark::kSecond);

void storedOnPostgres(benchmark::State& state) {
  // Declared before the server, so that the database outlives it.
  TestPostgres postgres;
  Served served(0, postgres.newDatabase());
  for (auto _ : state) {
    const int clients = static_cast<int>(state.range(0));
    show(state, "stored", Crowd{served.port(), clients, 4, 0, greetings, change}.run());
  }
}
BENCHMARK(storedOnPostgres)->Arg(100)->Arg(1000)->Iterations(1)->Unit(benchmark::kSecond);

// What the thread that plays does for each player online when there is news for all.
void announcements(benchmark::State& state) {
  Served served;
  constexpr int online = 1000, seconds = 4;
  for (auto _ : state) {
    std::promise<void> ready;
    std::thread listening([&] {
      // The listeners stay for 12 seconds, so that they are still there during the speaker's 4.
      Crowd{served.port(),
            online,
            3 * seconds,
            3 * seconds,
            greetings,
            change,
            [&] { ready.set_value(); }}
          .run();
    });
    ready.get_future().wait();
    auto speaker = greetings;
    // Gives the speaker a key, token and name that no numbered listener has: load# becomes load-s.
    for (auto& greeting : speaker) greeting = std::regex_replace(greeting, std::regex("#"), "-s");
    double used = 0;
    const auto told = Crowd{
        served.port(), 1, seconds, 0, speaker, R"({"id":#,"do":"bench.tell"})", [&] {
          used = served.used();
        }}.run();
    // Each announcement goes to everybody online. At 50 a second for 4 seconds, 1000 players get
    // 200000 in all, so 1 second of processor time is 5 microseconds each.
    state.counters["us_each"] = 1e6 * (served.used() - used) / (seconds * told.perSecond * online);
    show(state, "told", told);
    listening.join();
  }
}
BENCHMARK(announcements)->Iterations(1)->Unit(benchmark::kSecond);

// Bytes of this process in memory.
double memory() {
  // The first two numbers in statm are the whole size and the resident part, both in pages. Only
  // the second is used.
  double all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE));
}

// What each player costs who is there and does nothing. The clients are a process of their own.
void idlePlayers(benchmark::State& state) {
  const int players = static_cast<int>(state.range(0));
  int port[2], ready[2];
  if (pipe(port) != 0 || pipe(ready) != 0) throw std::runtime_error("no pipe");
  // The fork comes before the server, because a child takes over only the thread that forks and
  // would lack the server's others.
  const pid_t clients = fork();
  if (clients == 0) {
    // The clients begin with account 2: the single client that asks for the filling makes account
    // 1 in the fresh database, and the filled ones follow. Once greeted, the child writes one byte
    // as a sign and then pauses, so its clients stay connected and silent.
    Crowd crowd{.clients = players,
                .greetings = {greetings[0], R"({"id":1,"do":"bench.play_as","account":#})"},
                .greeted =
                    [&] {
                      while (write(ready[1], "", 1) == 1) pause();
                    },
                .first = 2};
    // Lets the system kill the child if the parent dies early, since it would otherwise pause
    // forever.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (read(port[0], &crowd.port, sizeof crowd.port) > 0) crowd.run();
    // Leaves without running the destructors and exit handlers that were copied from the parent.
    _exit(1);
  }
  // With the parent's own writing end closed, the read below ends if the child dies, instead of
  // waiting forever.
  close(ready[1]);
  Served served;
  auto filling = greetings;
  filling.push_back(R"({"id":4,"do":"bench.fill","lived":)" + std::to_string(std::time(nullptr)) +
                    ",\"count\":" + std::to_string(players) + '}');
  Crowd{.port = served.port(), .clients = 1, .seconds = .1, .greetings = filling, .message = change}
      .run();
  for (auto _ : state) {
    // Gives freed memory back to the system first. Otherwise the players could fill pages that are
    // already counted, and would seem to cost less.
    malloc_trim(0);
    const double before = memory();
    const uint16_t number = served.port();
    char sign = 0;
    // Sending the port lets the clients start; the read waits until they have all been greeted.
    if (write(port[1], &number, sizeof number) < 0 || read(ready[0], &sign, 1) != 1) {
      throw std::runtime_error("the players don't come");
    }
    state.counters["KB_each"] = (memory() - before) / 1024 / players;
    constexpr int seconds = 5;
    const double all = secondsOf(CLOCK_PROCESS_CPUTIME_ID), playing = served.used();
    std::this_thread::sleep_for(std::chrono::seconds(seconds));
    // Per second and player: 0.1 seconds of processor time within 5 seconds for 2000 players are
    // 10 microseconds.
    state.counters["us_each"] =
        1e6 * (secondsOf(CLOCK_PROCESS_CPUTIME_ID) - all) / seconds / players;
    state.counters["playing_us"] = 1e6 * (served.used() - playing) / seconds / players;
  }
  kill(clients, SIGKILL);
  // Collects the killed child, so that no dead process is left behind.
  waitpid(clients, nullptr, 0);
}
// There can be only one iteration: the child takes the port and gives its sign once, so a second
// would wait for it in vain.
BENCHMARK(idlePlayers)->Arg(2000)->Iterations(1)->Unit(benchmark::kSecond);

// 300 players who do something each second, beside ten logins a second; by how many accounts are
// stored.
void playersBesideLogins(benchmark::State& state) {
  Served served(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    Crowd::Times players;
    std::thread playing(
        [&] { players = Crowd{served.port(), 300, 8, 1, greetings, change}.run(); });
    // Each enters again and again with all that a login does.
    auto logins = greetings;
    // Replaces the first letter, so that client-# becomes xlient-# and load# becomes xoad#.
    // Without this the ten would share keys, tokens and names with the first of the 300 players.
    for (auto& greeting : logins) {
      for (const char* word : {"client-#", "load#"}) {
        if (const auto at = greeting.find(word); at != std::string::npos) {
          greeting.replace(at, 1, "x");
        }
      }
    }
    const std::string login = R"({"id":#,"do":"district.enter","district":1})";
    const auto entering = Crowd{served.port(), 10, 8, 1, logins, login}.run();
    // The other thread writes players, so it has to be joined before they are shown.
    playing.join();
    show(state, "players", players);
    show(state, "logins", entering);
  }
}
BENCHMARK(playersBesideLogins)->Arg(100)->Arg(100'000)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
