#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/data/Fields.h"
#include "rules/data/Tables.h"
#include "server/GameServer.h"

enum class FightId : int64_t {};

// Thrown for a price that the player must agree to first.
struct AsksFirst {
  AwardList price;
  int chance;  // that it brings what it is for, in thousandths
};

// One request while it is being handled. All that the handler changes through it is stored and
// answered together or, if it refuses or throws, not at all.
class Request {
 public:
  const Tables& tables() const { return server_.tables_; }
  Time now() const { return now_; }
  Random& random();

  // An argument. The request is refused if it is missing or of another kind.
  template <class T>
  T arg(const char* name) const {
    const Json json = message_[name];
    if (!json.exists()) throw Refused{notUnderstood};
    T value{};
    try {
      Fields::read(json, value);
    } catch (const JsonError&) {
      throw Refused{notUnderstood};
    }
    return value;
  }
  template <class T>
  T arg(const char* name, T otherwise) const {
    return message_[name].exists() ? arg<T>(name) : otherwise;
  }

  // Puts a result into the answer. The player's changed sections go into it by themselves.
  template <class T>
  void answer(std::string_view name, const T& value) {
    Fields::append(answerField(name), value);
  }

  // Answers all that the player's client may know, not just the changes.
  void answerWhole() { isWholeAsked_ = true; }

  // The player who sent the request. Refuses it if no district has been entered yet.
  PlayerId playerId() const;
  Player& player();

  // The others in the district, and what they all share.
  Player& player(PlayerId id);
  // Loads the states of many who are needed next in one round trip to the database.
  void prepare(std::span<const PlayerId> players) { server_.states_.prepare(players); }
  // Anybody may be among them. Nothing goes through all players: there may be 100,000.
  std::vector<PlayerId> drawPlayers(size_t count);
  std::vector<PlayerId> playersOnline() const;  // by id
  bool isOnline(PlayerId player) const { return server_.players_.contains(player); }
  bool isLoaded(PlayerId player) const {
    return isOnline(player) || server_.states_.isLoaded(player);
  }
  std::optional<PlayerId> findPlayer(std::string_view name) const;
  bool isOfferedToOther(std::string_view name) const;  // to a newcomer who hasn't decided yet
  bool exists(PlayerId id) const;
  // Whether it is played here: another one may have a process of its own.
  bool serves(int district) const { return server_.serves(district); }
  int districtNumber() const { return session_.district; }
  Sections& district() { return district(districtNumber()); }
  // District 0 holds what all districts share.
  Sections& district(int number) { return server_.states_.district(number); }
  // The members of a legion share the group with the legion's number.
  Sections& group(int64_t number) { return server_.states_.group(number); }
  // From now on "group.changed" tells the client when others have changed the group.
  void follow(int64_t group) { session_.group = group; }

  // The argument "count", from 1 to this many.
  int64_t count(int64_t most) const;

  // Takes the price, or tells what is short. Players are asked before a large one is taken, and
  // before diamonds are taken for what was free the last time: they may just go on tapping.
  [[nodiscard]] Outcome pay(AwardType resource, int64_t amount, int chance = 1000) {
    return pay({{amount, resource, 0}}, chance);
  }
  // What may fail names its chance, in thousandths: the question does too.
  [[nodiscard]] Outcome pay(const AwardList& price, int chance = 1000);
  // Where chance decides how much is taken, players are asked about the most, before it is drawn.
  void askIfLarge(const AwardList& most, int chance = 1000);
  // Credits awards and names them in the answer's "awards", for the client to show.
  void grant(const AwardList& awards);
  // Credits awards to anybody, unnamed. Gives what they came to: silver by the commander's level,
  // the content of items that open by themselves.
  AwardList credit(PlayerId id, const AwardList& awards);
  // Lets a commander gain experience, and rise. Gives what counted: the highest level's bar can
  // be full.
  int64_t gainExp(PlayerId id, int64_t exp);

  // Tells the listeners of Feature.h what a player has done.
  void announce(Act act, int64_t count = 1, int what = 0) {
    announce(Deed{playerId(), act, count, what});
  }
  void announce(const Deed& deed);

  // Sends a message to a player, or to all in the district, once the request has been committed.
  // Players who are offline don't get it.
  template <class T>
  void push(PlayerId to, std::string_view name, const T& content) {
    std::string text;
    Fields::append(text, content);
    pushText(to, name, text);
  }
  template <class T>
  void pushToAll(std::string_view name, const T& content) {
    push(PlayerId{}, name, content);
  }

  // Keeps a fight for a month or for good. Replays, reports and unclaimed supplies refer to it by
  // its number.
  template <class T>
  FightId keepFight(const T& fight, bool forGood = false) {
    if (!fight.winner) throw std::logic_error("a fight is kept that hasn't been fought");
    std::string text;
    Fields::append(text, fight);
    return keepFightText(text, forGood);
  }
  template <class T>
  std::optional<T> findFight(FightId id) const {
    const Json json = fightJson(id);
    if (!json.exists()) return std::nullopt;
    T fight{};
    Fields::read(json, fight);
    return fight;
  }

  // Runs slow work, such as checking a password, on another thread. The handler is then run again
  // from its start, and gets the result here: call this once, before anything is changed.
  std::string slowly(std::function<std::string()> work);

  // What accounts and roles need.
  Storage& storage() { return *server_.storage_; }
  Session& session() { return session_; }
  RateLimits& rateLimits() { return server_.rateLimits_; }
  const Store* store() const { return server_.settings_.store.get(); }
  const Origin& origin() const { return client_->origin_; }
  // Plays as this player from now on, and logs out any other device that did.
  void enter(PlayerId player);
  // Whether it has just done so: the device shows nothing of what was asked before.
  bool hasEntered() const { return entered_; }

 private:
  friend class GameServer;
  Request(GameServer& server, GameServer::Client& client, const Json& message);
  Request(GameServer& server, int district, Time now);  // a daily job, without a player

  struct Slow {
    std::function<std::string()> work;
  };

  // A person plays, who hasn't agreed to a price yet.
  bool isUnasked() const { return message_["asks"].exists(); }
  bool isFreeNoMore(const AwardList& price);
  std::string& answerField(std::string_view name);
  void pushText(PlayerId to, std::string_view name, const std::string& content);
  FightId keepFightText(const std::string& text, bool forGood);
  Json fightJson(FightId id) const;

  GameServer& server_;
  GameServer::Client* client_;
  Session session_;
  std::pair<PlayerId, Player*> own_{};  // once asked for
  Json message_;
  Time now_;
  std::optional<Random> random_;
  AwardList awards_;
  std::string answer_;
  bool entered_ = false;
  bool isWholeAsked_ = false;
};
