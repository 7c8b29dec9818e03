#include "server/GameServer.h"

#include <algorithm>
#include <chrono>
#include <concepts>
#include <random>
#include <thread>

#include "rules/Account.h"
#include "rules/Commander.h"
#include "rules/Expense.h"
#include "rules/battle/FightRecord.h"
#include "server/DistrictRow.h"
#include "server/GiftCode.h"
#include "server/Log.h"
#include "server/Outline.h"
#include "server/Password.h"
#include "server/Request.h"
#include "server/upgrade/EarlierVersions.h"

namespace {

constexpr Time sessionLife = days(8);
constexpr int64_t rowsPerCleaning = 500;
constexpr size_t longestWaiting = 1024;  // a message that needs slow work, such as a login

// When what is old was last thrown away.
struct Cleaning {
  static constexpr const char* section = "_cleaning";
  Time last = 0;
  void fields(auto& f) { f("last", last); }
};

// What is known of the game's clock. These times tell of the clock itself, and aren't mended.
struct Clock {
  static constexpr const char* section = "_clock";
  int64_t latest = 0;  // the game has come so far, up to the minute
  int64_t lead = 0;    // and was ahead of the machine by this
  struct Back {
    int64_t at = 0, by = 0;
    void fields(auto& f) { f("at", at), f("by", by); }
  };
  std::map<int64_t, Back> setBacks;  // the last ones, by number
  void fields(auto& f) { f("latest", latest), f("lead", lead), f("setBacks", setBacks); }

  void noteSetBack(Time at, Time by) {
    constexpr size_t kept = 20;
    const int64_t last = setBacks.empty() ? 0 : setBacks.rbegin()->first;
    setBacks[last + 1] = {at, by};
    if (setBacks.size() > kept) setBacks.erase(setBacks.begin());
  }
};
static_assert(!std::same_as<Time, int64_t>, "times couldn't be told from amounts");

std::string refused(int64_t id, Refusal refusal) {
  return "{\"id\":" + std::to_string(id) +
         ",\"code\":" + std::to_string(static_cast<int>(refusal)) + '}';
}

constexpr const char* sessionReplaced = "{\"do\":\"session.replaced\"}";

// Tells how long a message has kept the others waiting.
class Stopwatch {
 public:
  using Clock = std::chrono::steady_clock;
  Stopwatch(const decltype(GameServer::Settings::took)& tell, const Json& message)
      : tell_(tell), message_(message) {}
  ~Stopwatch() {
    if (tell_) tell_(nameOf(message_), Clock::now() - start_);
  }
  Stopwatch(const Stopwatch&) = delete;

 private:
  static std::string nameOf(const Json& message) {
    try {
      const std::string name = message["do"].text();
      if (name == "session.open" || Feature::find(name)) return name;
    } catch (const JsonError&) {
    }
    return "an unknown message";  // its name may be anything
  }

  const decltype(GameServer::Settings::took)& tell_;
  const Json& message_;
  const Clock::time_point start_ = Clock::now();
};

}  // namespace

void GameServer::reportFault(const std::string& what, const std::exception& fault) {
  serverLog().write("Fault in " + what + ": " + fault.what());
}

GameServer::GameServer(const Tables& tables, Settings settings)
    : tables_(tables),
      settings_(std::move(settings)),
      storage_(openStorage(settings_.storage, settings_.forMany)),
      clock_(settings_.clock
                 ? GameClock(settings_.clock, settings_.passed)
                 : GameClock([this] { return storage_->time(); }, GameClock::passedOnMachine)) {
  claimDistricts();
  takeNames(*storage_);
  if (settings_.seed) seeds_.emplace(*settings_.seed);
  const std::filesystem::path beside =
      isPostgres(settings_.storage) ? "" : std::filesystem::path(settings_.storage).parent_path();
  readGiftCodes(*storage_, tables_, beside / "gift_codes.txt");
  tick();
}

GameServer::~GameServer() {
  for (Client* client : clients_) client->server_ = nullptr;
}

GameServer::Client::Client(GameServer& server, Origin origin)
    : server_(&server), origin_(std::move(origin)) {
  server_->clients_.push_back(this);
}

GameServer::Client::~Client() {
  if (!server_) return;
  become({});
  std::erase(server_->clients_, this);
}

void GameServer::Client::become(Session session) {
  if (session.player == session_.player && session.group == session_.group) {
    session_ = std::move(session);
    return;
  }
  const auto old = server_->players_.find(session_.player);
  if (old != server_->players_.end() && old->second == this) server_->players_.erase(old);
  if (session_.group) server_->followers_.erase({session_.group, session_.player});
  session_ = std::move(session);
  if (session_.group) server_->followers_.emplace(session_.group, session_.player);
  if (session_.player != PlayerId{}) server_->players_[session_.player] = this;
}

Json GameServer::Client::read(std::string_view text) {
  try {
    return Json::parse(text);
  } catch (const JsonError&) {
    return {};
  }
}

void GameServer::Client::receive(const Json& message) {
  std::function<std::string()> slowWork;
  {
    const Stopwatch watch(server_->settings_.took, message);
    int64_t id = 0;
    std::string answer;
    try {
      server_->tick();
      id = message["id"].integer();
      answer = server_->answer(*this, id, message);
    } catch (const JsonError&) {
      answer = refused(id, notUnderstood);
    } catch (Request::Slow& slow) {
      slowWork = std::move(slow.work);
    }
    if (!slowWork) {
      send(answer);
      return server_->sendPushes();
    }
  }
  // Many may wait, so their messages do as texts: a parsed one is fifty times as large.
  std::string text = message.dump();
  if (text.size() > longestWaiting) return send(refused(message["id"].integer(), notUnderstood));
  const auto work = std::make_shared<std::packaged_task<std::string()>>(std::move(slowWork));
  runElsewhere([work] { (*work)(); },
               [this, work, text = std::move(text)] {
                 workResult_ = work->get_future();
                 receive(text);
                 workResult_ = {};
               });
}

std::string GameServer::answer(Client& client, int64_t id, const Json& message) {
  const std::string name = message["do"].text();
  if (name == "session.open") return openSession(client, id, message);
  const Session& session = client.session_;
  if (session.key.empty()) return refused(id, loginRejected);
  if (id < 1) return refused(id, notUnderstood);
  if (id == session.lastRequest) return session.lastAnswer;
  if (id < session.lastRequest) return refused(id, outOfDate);
  try {
    return handle(client, id, message);
  } catch (const AsksFirst& question) {
    undo();
    std::string price;
    Fields::append(price, question.price);
    std::string answer = refused(id, asksFirst);
    answer.insert(answer.size() - 1,
                  ",\"price\":" + price + ",\"chance\":" + std::to_string(question.chance));
    return answer;
  } catch (const Refused& no) {
    undo();
    return refused(id, no.refusal);
  } catch (const std::exception& fault) {
    undo();
    if (dynamic_cast<const StorageError*>(&fault)) throw;
    reportFault(name + " of player " + std::to_string(static_cast<int64_t>(session.player)) +
                    " (account " + std::to_string(session.account) + ", from " +
                    client.origin_.address + ')',
                fault);
    return refused(id, serverFault);
  } catch (...) {
    undo();
    throw;
  }
}

// The client makes up the session's key, and opens the same one again after a lost connection.
std::string GameServer::openSession(Client& client, int64_t id, const Json& message) {
  const std::string key = message["key"].text();
  if (key.size() < 32 || key.size() > 128) return refused(id, notUnderstood);
  if (const Json edition = message["edition"]; edition.exists() && !isOurs(edition.integer())) {
    return refused(id, otherEdition);
  }
  Session session{.key = hashToken(key)};
  storage_->read(
      // Without a role, the district is where the account played last, or will have its first one.
      "SELECT session.account, player, request, answer, "
      "coalesce(player.district, account.district, 0) FROM session "
      "LEFT JOIN player ON player.id = player "
      "LEFT JOIN account ON account.id = session.account WHERE key = ?",
      {session.key}, [&](auto& row) {
        session.account = row.integer(0);
        session.player = PlayerId{row.integer(1)};
        session.lastRequest = row.integer(2);
        session.lastAnswer = row.text(3);
        session.district = static_cast<int>(row.integer(4));
      });
  for (Client* other : clients_) {
    if (other->session_.key == session.key) other->become({});
  }
  if (session.player < PlayerId{}) {
    client.become({.key = session.key});
    storage_->write("DELETE FROM session WHERE key = ?", {session.key});
    storage_->commit();
    client.send(sessionReplaced);
    return "{\"id\":" + std::to_string(id) + ",\"code\":0}";
  }
  if (session.player != PlayerId{} && !serves(session.district)) {
    client.become({});
    const auto addresses = storage_->addresses();
    const auto other = addresses.find(session.district);
    if (other == addresses.end()) return refused(id, unknownDistrict);
    std::string answer = "{\"id\":" + std::to_string(id) + ",\"code\":0,\"address\":";
    appendQuoted(answer, other->second);
    return answer + '}';
  }
  const bool plays = session.player != PlayerId{};
  client.become(std::move(session));
  return "{\"id\":" + std::to_string(id) + (plays ? ",\"code\":0,\"plays\":true}" : ",\"code\":0}");
}

// Tools that show no fight don't tell theirs.
bool GameServer::isOurs(int64_t edition) {
  constexpr size_t mostTold = 20;
  if (edition == tables_.edition()) return true;
  if (otherEditions_.size() < mostTold && otherEditions_.insert(edition).second) {
    serverLog().write("A client has the rules and tables " + std::to_string(edition) +
                      ", this server " + std::to_string(tables_.edition()) +
                      ": one of them is to be updated");
  }
  return false;
}

bool GameServer::serves(int district) const {
  return settings_.districts.empty() || settings_.districts.contains(district);
}

void GameServer::claimDistricts() {
  if (!storage_->isShared()) return;
  std::set<int> districts = settings_.districts;
  for (const auto& row : tables_.of<DistrictRow>()) {
    if (serves(row.id)) districts.insert(row.id);
  }
  // A process that was killed has them for a moment longer.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
  const auto await = [&](const auto& isFree, const std::string& what) {
    while (!isFree()) {
      if (std::chrono::steady_clock::now() > end) throw StorageError(what + " another server");
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  };
  for (const int district : districts) {
    await([&] { return storage_->claim(district, settings_.address); },
          "district " + std::to_string(district) + " is played by");
  }
  // Players would be sent in circles.
  await(
      [&] {
        return std::ranges::all_of(storage_->addresses(), [&](const auto& served) {
          return served.second != settings_.address || districts.contains(served.first);
        });
      },
      settings_.address + " is the address of");
}

std::string GameServer::handle(Client& client, int64_t id, const Json& message) {
  const auto handler = Feature::find(message["do"].text());
  if (!handler) return refused(id, notUnderstood);
  Request request(*this, client, message);
  const auto level = [&] {
    const bool plays = request.session_.player != PlayerId{};
    return plays ? request.player().get<Commander>().level : 0;
  };
  if (request.session_.player != PlayerId{}) Upkeep::runAll(request);
  const int before = level();
  if (const Outcome no = handler(request)) throw Refused{*no};
  if (before > 0 && level() > before) Upkeep::runAll(request);  // prepares what has just opened

  Session& session = request.session_;
  const auto changes = store(request);
  if (!request.awards_.empty()) request.answer("awards", request.awards_);
  const bool plays = session.player != PlayerId{};
  if (request.isWholeAsked_ || (plays && std::exchange(client.isOutdated_, false))) {
    request.answerField("state") += states_.whole(session.player);
  } else if (const auto own = changes.find(session.player); own != changes.end()) {
    request.answerField("changes") += own->second;
  }
  std::string answer = "{\"id\":" + std::to_string(id) +
                       ",\"code\":0,\"time\":" + std::to_string(request.now()) + request.answer_ +
                       '}';
  if (storage_->hasUncommitted()) {
    session.lastRequest = id;
    session.lastAnswer = answer;
    // Requests without a login may be repeated safely: they need no stored answer.
    if (session.account) keepSession(session, request.now());
    storage_->commit();
  }
  states_.keep();
  if (request.entered_) {
    const auto other = players_.find(session.player);
    if (other != players_.end() && other->second != &client) {
      Client& replaced = *other->second;
      replaced.become({.key = replaced.session_.key});
      replaced.send(sessionReplaced);  // a device that sleeps loses it, and is told as it returns
    }
  }
  client.become(std::move(session));
  return answer;
}

// Most of the time only the answer is new, which touches no index.
void GameServer::keepSession(const Session& session, Time now) {
  storage_->writeLater(
      "INSERT INTO session VALUES (?, ?, ?, 0, '', ?) ON CONFLICT (key) DO UPDATE SET "
      "account = excluded.account, player = excluded.player, used = excluded.used "
      "WHERE session.account <> excluded.account OR session.player <> excluded.player "
      "OR session.used <> excluded.used",
      {session.key, session.account, static_cast<int64_t>(session.player), startOfDay(dayOf(now))},
      Storage::Repeated::LastCounts);
  storage_->writeLater("UPDATE session SET request = ?2, answer = ?3 WHERE key = ?1",
                       {session.key, session.lastRequest, session.lastAnswer},
                       Storage::Repeated::LastCounts);
}

// Writes what the request has changed, and sends their own changes to the other players.
std::map<PlayerId, std::string> GameServer::store(Request& request) {
  auto changes = states_.store();
  for (const auto& [player, patches] : changes) {
    dropOutline(*storage_, player, patches);
    if (player == request.session_.player) continue;
    pushes_.push_back({player, 0, "{\"do\":\"changes\",\"content\":" + patches + '}'});
  }
  for (const int64_t group : states_.changedGroups()) {
    for (auto follower = followers_.lower_bound({group, PlayerId{}});
         follower != followers_.end() && follower->first == group; ++follower) {
      if (follower->second != request.session_.player)
        request.push(follower->second, "group.changed", group);
    }
  }
  return changes;
}

void GameServer::undo() {
  states_.revert();
  storage_->rollback();
  pushes_.clear();
}

void GameServer::tick() {
  followClock();
  if (now_ >= nextCleaning_) clean(now_);
  if (now_ >= nextJobs_) findJobs(now_);
  while (!settings_.forMany && work()) {
  }
}

// Notes how far the game has come, for the next start.
void GameServer::followClock() {
  // Each district has a note of its own: another process may take it over.
  static const std::set<int> all{0};
  const auto& districts = settings_.districts.empty() ? all : settings_.districts;
  const bool isStart = now_ == 0;
  if (isStart) {
    Clock noted;
    for (const int district : districts) {
      const Clock& own = states_.district(district).get<Clock>();
      if (own.latest > noted.latest) noted = own;
    }
    clock_.start(noted.latest, noted.lead);
    now_ = noted.latest;
  }
  const Time before = std::exchange(now_, clock_.now());
  const bool isSetBack = now_ < before;
  if (isSetBack || now_ / minutes(1) > before / minutes(1)) {
    for (const int district : districts) {
      Clock& clock = states_.district(district).edit<Clock>();
      clock.latest = now_;
      clock.lead = clock_.lead();
      if (!isSetBack) continue;
      clock.noteSetBack(now_, before - now_);
      // Runs of rankings that haven't begun; others may play on in theirs.
      storage_->write("DELETE FROM standing WHERE run > ?1 AND (district = ?2 OR ?2 = 0)",
                      {now_, int64_t{district}});
    }
    // An account's latest logins are kept.
    if (isSetBack) storage_->write("UPDATE token SET created = ?1 WHERE created > ?1", {now_});
    states_.store();
    storage_->commit();
  }
  if (isSetBack || isStart) mendTimes(districts);
  states_.keep();
  if (!isSetBack) return;
  rateLimits_ = {};
  nextJobs_ = nextCleaning_ = 0;
  for (Client* client : clients_) client->isOutdated_ = true;
}

// After a clock was ahead, nobody has to wait until it has caught up with what it had noted.
void GameServer::mendTimes(const std::set<int>& districts) {
  std::map<int, SetBacks> setBacks;
  for (const int district : districts) {
    for (const auto& [number, back] : states_.district(district).get<Clock>().setBacks) {
      setBacks[district][number] = {back.at, back.by};
    }
  }
  states_.keep();
  states_.mendTimes(std::move(setBacks));
}

// Deletes expired rows in small batches, so that requests don't wait. They must have been expired
// at the last cleaning too: a clock that was ahead at the start must not log players out.
void GameServer::clean(Time now) {
  if (!cleans_ && !(cleans_ = storage_->claim(0, settings_.address))) {
    nextCleaning_ = now + hours(1);
    return;
  }
  const Time last = states_.district(0).get<Cleaning>().last;
  if (last <= now && now < last + hours(1)) {
    nextCleaning_ = last + hours(1);
    return;
  }
  const Time sure = std::min(last, now);
  storage_->lock("session");  // whoever logs in deletes some as well, in another order
  storage_->write(
      "DELETE FROM session WHERE key IN (SELECT key FROM session WHERE used < ? LIMIT ?)",
      {sure - sessionLife, rowsPerCleaning});
  bool isDone = storage_->changed() < rowsPerCleaning;
  storage_->commit();
  storage_->write(
      "DELETE FROM fight WHERE id IN (SELECT id FROM fight WHERE kept = 0 AND time < ? LIMIT ?)",
      {sure - fightLife, rowsPerCleaning});
  isDone = isDone && storage_->changed() < rowsPerCleaning;
  if (isDone) states_.district(0).edit<Cleaning>().last = now;
  states_.store();
  storage_->commit();
  states_.keep();
  nextCleaning_ = now + (isDone ? hours(1) : 1);
}

void GameServer::sendPushes() {
  for (const auto& push : std::exchange(pushes_, {})) {
    if (push.to != PlayerId{}) {
      const auto client = players_.find(push.to);
      if (client != players_.end()) client->second->send(push.text);
      continue;
    }
    for (const auto& [player, client] : players_) {
      if (client->session_.district == push.district) client->send(push.text);
    }
  }
}

// Clients get the seed of a fight to show it, and could compute all random numbers of that request.
// So each request has a seed of its own, which doesn't follow from earlier ones.
uint64_t GameServer::newSeed() {
  if (seeds_) return seeds_->next();
  static std::random_device device;
  return uint64_t{device()} << 32 | device();
}
