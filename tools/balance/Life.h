#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "rules/Player.h"
#include "rules/battle/FightRecord.h"
#include "rules/data/Argument.h"
#include "rules/data/Tables.h"
#include "rules/garage/ModelPlayer.h"
#include "server/GameServer.h"
#include "tools/balance/Ledger.h"

// What somebody buys for real money: both month cards all the time, and the largest pack each
// month.
enum class Spending { None, Cards, CardsAndPacks };

// How somebody plays.
struct Style {
  const char* name;
  std::vector<int> hours;  // of a day's visits
  int minutes;             // a day
  Care care;               // how much they make of what they have
  Spending buys = Spending::None;

  bool pays() const { return buys != Spending::None; }
};

// How somebody stood when they first fought for a stage of the campaign.
struct Arrival {
  Time when = 0;
  int level = 0;
  Formation own;
  bool isBeaten = false;  // lost the last fight there
};

// A fight in any mode that somebody began.
struct Bout {
  Time when = 0;
  BattleType mode{};
  std::string enemy;
  bool won = false;
};

// A model player on a real server. It knows what a client knows, and does what a client can do.
class Life : GameServer::Client {
 public:
  Life(GameServer& server, const Tables& tables, Time& clock, const Style& style);

  const Tables& tables() const { return tables_; }
  const Player& player() const { return player_; }
  const Style& style() const { return style_; }
  std::string key() const;  // of its session and its account
  Time now() const { return clock_; }
  int level() const;
  int64_t power() const;
  bool isOpen(const char* feature) const;  // a key of `gongneng_open`
  int64_t has(AwardType type, int id = 0) const;

  // Sends a request, which takes a second of the visit. False if it was refused: ask the rule
  // first.
  bool request(const std::string& name, const std::vector<Argument>& arguments = {});
  // What the last request's handler answered under this name.
  template <class T>
  T answer(const char* name) const {
    T value{};
    if (const Json part = answer_[name]; part.exists()) Fields::read(part, value);
    return value;
  }

  // Takes time for something to watch or to read. False if the visit is over before.
  bool spend(int seconds);

  // What a habit has to remember; 0 at first.
  double& memory(const std::string& what) { return memory_[what]; }

  // Goes through all habits, one after the other.
  void visit();
  // After a defeat: spends what strengthens, one feature after the other, until that is enough.
  // Takes no time from the fights.
  void strengthen(const std::function<bool()>& isEnough);

  // Fights for a stage of the campaign. False if the request was refused.
  bool fightFor(CheckpointId stage);

  Ledger ledger;
  std::map<CheckpointId, Arrival> arrivals;
  std::vector<Bout> bouts;
  std::map<std::string, int> refusals;  // by request and code

 protected:
  void send(const std::string& text) override;

 private:
  void follow(const Json& changes, const std::string& source);
  std::string sourceOf(const std::string& request, const std::vector<Argument>& arguments);
  void followItems(const std::map<ItemId, int64_t>& before, const std::string& source);

  const Tables& tables_;
  Time& clock_;
  const Style& style_;
  Player player_;
  Json answer_;
  int64_t lastId_ = 0;
  int secondsLeft_ = 0;
  std::map<std::string, double> memory_;
  // Where the items in the depot came from, those that came first in front.
  std::map<ItemId, std::deque<std::pair<std::string, int64_t>>> origins_;
  std::string lastSource_;
};
