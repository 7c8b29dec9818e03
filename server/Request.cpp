#include "server/Request.h"

#include <algorithm>
#include <set>

#include "rules/Holdings.h"
#include "rules/Name.h"
#include "server/ComputerCommanders.h"
#include "server/storage/Compression.h"

Request::Request(GameServer& server, GameServer::Client& client, const Json& message)
    : server_(server),
      client_(&client),
      session_(client.session_),
      message_(message),
      now_(server.now_) {
  answer_.reserve(500);
}

Request::Request(GameServer& server, int district, Time now)
    : server_(server), client_(nullptr), now_(now) {
  session_.district = district;
}

Random& Request::random() {
  if (!random_) random_.emplace(server_.newSeed());
  return *random_;
}

std::string Request::slowly(std::function<std::string()> work) {
  if (!client_->workResult_.valid()) throw Slow{std::move(work)};
  return client_->workResult_.get();
}

int64_t Request::count(int64_t most) const {
  const auto count = arg<int64_t>("count");
  if (count < 1 || count > most) throw Refused{notUnderstood};
  return count;
}

std::string& Request::answerField(std::string_view name) {
  if (name == "id" || name == "code" || name == "time") {
    throw std::logic_error("an answer has its own field " + std::string(name));
  }
  answer_ += ',';
  appendQuoted(answer_, name);
  answer_ += ':';
  return answer_;
}

PlayerId Request::playerId() const {
  if (session_.player == PlayerId{}) throw Refused{loginRejected};
  return session_.player;
}

Player& Request::player() {
  if (!own_.second || own_.first != session_.player) own_ = {playerId(), &player(playerId())};
  return *own_.second;
}

Player& Request::player(PlayerId id) {
  Player& player = server_.states_.player(id);
  if (id != session_.player && !server_.states_.isElsewhere(id)) growIfComputer(*this, id, player);
  return player;
}

std::vector<PlayerId> Request::drawPlayers(size_t count) {
  constexpr int64_t together = 6;  // whose accounts were made one after the other
  const int64_t district = districtNumber();
  const auto account = [&](const char* sql) { return storage().find(sql, {district}).value_or(0); };
  const int64_t first = account(
      "SELECT account FROM player WHERE district = ? AND account > 0 ORDER BY account LIMIT 1");
  const int64_t last =
      account("SELECT account FROM player WHERE district = ? ORDER BY account DESC LIMIT 1");
  std::set<PlayerId> drawn;
  for (size_t i = 0; i < count; i += together) {
    storage().read(
        "SELECT id FROM player WHERE district = ? AND account >= ? ORDER BY account LIMIT ?",
        {district, random().between(first, last), together},
        [&](auto& row) { drawn.insert(PlayerId{row.integer(0)}); });
  }
  return {drawn.begin(), drawn.end()};
}

std::vector<PlayerId> Request::playersOnline() const {
  std::vector<PlayerId> players;
  for (const auto& [player, client] : server_.players_) {
    if (client->session_.district == districtNumber()) players.push_back(player);
  }
  std::sort(players.begin(), players.end());
  return players;
}

std::optional<PlayerId> Request::findPlayer(std::string_view name) const {
  if (name.find('\0') != name.npos) return std::nullopt;  // PostgreSQL takes no such text
  // Earlier versions let names differ in their case alone: then the one that is written so.
  const auto id = server_.storage_->find(
      "SELECT id FROM player WHERE district = ?1 AND name = ?2 COLLATE NOCASE "
      "ORDER BY name = ?2 DESC",
      {int64_t{districtNumber()}, name});
  return id ? std::optional(PlayerId{*id}) : std::nullopt;
}

bool Request::isOfferedToOther(std::string_view name) const {
  const std::string look = lookOf(name);
  return std::any_of(server_.clients_.begin(), server_.clients_.end(), [&](const auto* client) {
    return client != client_ && client->session_.district == districtNumber() &&
           client->session_.offeredLook == look;
  });
}

bool Request::exists(PlayerId id) const {
  return server_.storage_
      ->find("SELECT id FROM player WHERE id = ? AND district = ?",
             {static_cast<int64_t>(id), int64_t{districtNumber()}})
      .has_value();
}

void Request::enter(PlayerId player) {
  session_.player = player;
  session_.district = static_cast<int>(
      storage()
          .find("SELECT district FROM player WHERE id = ?", {static_cast<int64_t>(player)})
          .value());
  // Below 0: another device has entered the role since, and this one is still to be told.
  storage().write("UPDATE session SET player = -player WHERE player = ? AND key <> ?",
                  {static_cast<int64_t>(player), session_.key});
  entered_ = true;
  answerWhole();
  if (!server_.districts_.contains(session_.district)) server_.nextJobs_ = 0;
  Upkeep::runAll(*this);
}

void Request::announce(const Deed& deed) {
  ActListener::tell(*this, deed);
}

void Request::pushText(PlayerId to, std::string_view name, const std::string& content) {
  std::string text = "{\"do\":";
  appendQuoted(text, name);
  text += ",\"content\":" + content + '}';
  server_.pushes_.push_back({to, districtNumber(), std::move(text)});
}

FightId Request::keepFightText(const std::string& text, bool forGood) {
  const std::string json = compress(text);
  const int64_t id = storage().nextId("fight");
  storage().writeLater("INSERT INTO fight (id, time, kept, json) VALUES (?, ?, ?, ?)",
                       {id, now_, int64_t{forGood}, Storage::Bytes{json}});
  return FightId{id};
}

Json Request::fightJson(FightId id) const {
  Json json;
  server_.storage_->read("SELECT json FROM fight WHERE id = ?", {static_cast<int64_t>(id)},
                         [&](auto& row) { json = Json::parse(decompress(row.text(0))); });
  return json;
}
