#pragma once

#include <deque>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>

#include "engine/Subscription.h"
#include "model/UserInfoModel.h"
#include "rules/AwardEntry.h"
#include "rules/Refusal.h"
#include "rules/data/Argument.h"
#include "service/Door.h"

// The server's answer to a request. The player's state is up to date by then.
class Reply {
 public:
  explicit Reply(Json json) : json_(std::move(json)) {}

  // A value from the answer, by the name that the request's handler gave it.
  template <class T>
  T get(const char* name) const {
    T value{};
    if (const Json part = json_[name]; part.exists()) Fields::read(part, value);
    return value;
  }
  bool has(const char* name) const { return json_[name].exists(); }
  // Awards to show to the player.
  AwardList awards() const { return get<AwardList>("awards"); }

 private:
  Json json_;
};

// A pending answer. Keep it in a member of the screen: when the screen is destroyed its callbacks
// are dropped, but the server still carries out the request.
class [[nodiscard]] PendingReply {
 public:
  PendingReply() = default;
  explicit operator bool() const { return callbacks_ && callbacks_->waiting; }

 private:
  friend class Requests;
  struct Callbacks {
    std::function<void(const Reply&)> done;
    std::function<void(Refusal)> refused;
    bool waiting = true;
    bool quiet = false;
  };
  explicit PendingReply(std::shared_ptr<Callbacks> callbacks) : callbacks_(std::move(callbacks)) {}

  std::shared_ptr<Callbacks> callbacks_;
};

// Sends the player's requests to the server, one after the other:
//
//   fight_ = requests().send("campaign.fight", {{"checkpoint", id}},
//                            [this](const Reply& reply) { show(reply.get<FightReport>("fight"));
//                            });
//
// Refusals are shown by the listener of onRefusal(); pass a second callback only if the screen has
// more to do then.
//
// Repeating a request while its answer is pending (an impatient finger) doesn't send it again; the
// last caller gets the answer.
class Requests {
 public:
  using Arguments = std::initializer_list<Argument>;
  using Done = std::function<void(const Reply&)>;
  using Refused = std::function<void(Refusal)>;

  // The edition of the game's rules and tables (`Tables`): a server of another one refuses to play.
  // 0 isn't told.
  Requests(std::unique_ptr<Door> door, std::function<Time()> clock, int64_t edition = 0);

  PendingReply send(const std::string& name, Arguments arguments, Done done = {},
                    Refused refused = {});
  // The same for what the player hasn't asked for: screens take touches meanwhile, and no refusal
  // is shown by itself.
  PendingReply sendQuietly(const std::string& name, Arguments arguments, Done done,
                           Refused refused = {});
  // What the player has just agreed to, knowing its price, is sent without another question.
  static void agreed(const std::function<void()>& act);
  // The same for an act after which no screen has more to do than to show the new state.
  void order(const std::string& name, Arguments arguments = {});
  // Sends what the player hasn't asked for, without waiting for the answer.
  void tell(const std::string& name, Arguments arguments = {});

  // Processes received messages. Called in every frame.
  void poll();
  bool pending() const { return !unanswered_.empty(); }
  int awaited() const;  // number of answers that the player waits for
  // Continues the same session on another server of the same game.
  void moveTo(const std::string& address);
  // Drops all pending requests and returns to the first server. The player has to log in again.
  void giveUp();
  // The player is to log in again: what was asked before concerns nobody any more.
  void endLogin();

  UserInfoModel& user() { return user_; }

  [[nodiscard]] Subscription onRefusal(std::function<void(Refusal)> listener) {
    return refused_.listen(std::move(listener));
  }
  // A request costs much, and the player hasn't been asked: `pay` sends it again. It may fail: its
  // chance is given in thousandths.
  using Pay = std::function<void()>;
  [[nodiscard]] Subscription onLargePrice(
      std::function<void(const AwardList& price, int chance, Pay pay)> listener) {
    return priced_.listen(std::move(listener));
  }
  // The login isn't valid any more: the game returns to the login scene. The listener is told
  // whether another device plays the role now.
  [[nodiscard]] Subscription onLoginRejected(std::function<void(bool)> listener) {
    return loginRejected_.listen(std::move(listener));
  }
  // A connection is there on which no role plays: before the login, or because the server has
  // ended it meanwhile.
  [[nodiscard]] Subscription onVacancy(std::function<void()> listener) {
    return vacant_.listen(std::move(listener));
  }
  // The connection has failed for good, for this reason: the game must stop.
  [[nodiscard]] Subscription onFailure(std::function<void(const std::string& why)> listener) {
    return failed_.listen(std::move(listener));
  }
  // The server has another edition of the game, and answers nothing.
  [[nodiscard]] Subscription onOtherEdition(std::function<void()> listener) {
    return otherEdition_.listen(std::move(listener));
  }
  // Something that the player has asked for, and waited for, has changed their state.
  [[nodiscard]] Subscription onDeed(std::function<void()> listener) {
    return done_.listen(std::move(listener));
  }
  // A lost connection is back. The player's state is up to date by then, but other messages that
  // the server has sent meanwhile are lost: whatever follows them asks anew.
  [[nodiscard]] Subscription onReturn(std::function<void()> listener) {
    return returned_.listen(std::move(listener));
  }
  // Called for each answer, before the request's own callback. The player's state is up to date.
  [[nodiscard]] Subscription onAnswer(
      std::function<void(const std::string& request, const Reply& answer)> listener) {
    return answered_.listen(std::move(listener));
  }
  // Messages that the server sends by itself, such as "chat.line".
  template <class T>
  [[nodiscard]] Subscription onPush(const std::string& name,
                                    std::function<void(const T&)> listener) {
    return pushed_.listen(
        [name, listener = std::move(listener)](const std::string& pushed, const Json& json) {
          if (pushed != name) return;
          T content{};
          Fields::read(json, content);
          listener(content);
        });
  }

 private:
  struct Sent {
    int64_t id;
    std::string text;
    std::weak_ptr<PendingReply::Callbacks> callbacks = {};
    bool isSingle = false;  // a request equal to it joins it; not so for order() and tell()
    bool isOrder = false;
    bool isAwaited() const;
  };
  bool openSession();
  bool sendNext();
  void receive(const std::string& text);
  void answer(const Json& message);
  void ask(const Reply& question, const Sent& request);
  void dropAll();

  std::unique_ptr<Door> door_;
  UserInfoModel user_;
  const int64_t edition_;
  std::string sessionKey_;
  int64_t lastId_ = 0;
  std::deque<Sent> unanswered_;  // the first is in flight, the others are queued
  static inline bool isAgreed_ = false;
  bool sessionOpen_ = false;
  bool onItsWay_ = false;
  int64_t endedAt_ = 0;  // the last request of an earlier login
  bool lost_ = true;
  bool hasFailed_ = false;
  bool playsElsewhere_ = false;  // another device has taken the role over
  int64_t refresh_ = 0;          // asks for the state after the latest return
  Signal<> returned_, otherEdition_, done_, vacant_;
  Signal<const std::string&, const Reply&> answered_;
  Signal<Refusal> refused_;
  Signal<const AwardList&, int, Pay> priced_;
  Signal<bool> loginRejected_;
  Signal<const std::string&> failed_;
  Signal<const std::string&, const Json&> pushed_;
};

// Long and random: the key of a session, or the token that a device keeps in place of a password.
std::string makeSecret();
