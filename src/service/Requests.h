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
#include "service/Door.h"

// What the server did on a request. The player's state has already followed.
class Reply {
 public:
  explicit Reply(Json json) : json_(std::move(json)) {}

  // A result that the request's handler answered under this name.
  template <class T>
  T get(const char* name) const {
    T value{};
    if (const Json part = json_[name]; part.exists()) Fields::read(part, value);
    return value;
  }
  bool has(const char* name) const { return json_[name].exists(); }
  // What was gained, to be shown.
  AwardList awards() const { return get<AwardList>("awards"); }

 private:
  Json json_;
};

// An answer that is awaited. Held by a member of the screen, which is no longer told once it goes;
// the server does what was asked all the same.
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
// A refusal is shown by whoever listens to onRefusal(); a screen takes a second callback only if it
// has more to do then.
//
// The same request again while its answer is awaited is an impatient finger: it is sent, and paid,
// once, and whoever asked last gets the answer.
class Requests {
 public:
  class Argument {
   public:
    template <class T>
    Argument(const char* name, const T& value) : name(name) {
      Fields::append(json, value);
    }
    Argument(const char* name, const char* value) : Argument(name, std::string(value)) {}

    std::string name, json;
  };
  using Arguments = std::initializer_list<Argument>;
  using Done = std::function<void(const Reply&)>;
  using Refused = std::function<void(Refusal)>;

  Requests(std::unique_ptr<Door> door, std::function<Time()> clock);

  PendingReply send(const std::string& name, Arguments arguments, Done done = {},
                    Refused refused = {});
  // The same for a request whose answer nobody awaits.
  void tell(const std::string& name, Arguments arguments = {});

  // Takes in what the server sent. Called in every frame.
  void poll();
  bool pending() const { return !unanswered_.empty(); }
  int awaited() const;  // answers that a screen waits for
  // Goes on at another server of the same game, with the same session.
  void moveTo(const std::string& address);
  // Nobody waits any longer, and what wasn't sent never will be. The player has to log in anew,
  // which works wherever the first server is there.
  void giveUp();

  UserInfoModel& user() { return user_; }

  [[nodiscard]] Subscription onRefusal(std::function<void(Refusal)> listener) {
    return refused_.listen(std::move(listener));
  }
  // The login isn't valid any more: the game returns to the login scene.
  [[nodiscard]] Subscription onLoginRejected(std::function<void()> listener) {
    return loginRejected_.listen(std::move(listener));
  }
  // The server can't go on, for this reason: the game must stop.
  [[nodiscard]] Subscription onFailure(std::function<void(const std::string& why)> listener) {
    return failed_.listen(std::move(listener));
  }
  // What the server tells unasked, such as "chat.line".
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
    bool isSingle = false;  // what is told unasked may come several times
  };
  bool openSession();
  bool sendNext();
  void receive(const std::string& text);
  void answer(const Json& message);

  std::unique_ptr<Door> door_;
  UserInfoModel user_;
  std::string sessionKey_;
  int64_t lastId_ = 0;
  std::deque<Sent> unanswered_;  // the first is on its way, the others wait for it
  bool sessionOpen_ = false;
  bool onItsWay_ = false;
  bool lost_ = true;
  bool hasFailed_ = false;
  Signal<Refusal> refused_;
  Signal<> loginRejected_;
  Signal<const std::string&> failed_;
  Signal<const std::string&, const Json&> pushed_;
};

// Long and random: the key of a session, or the token that a device keeps in place of a password.
std::string makeSecret();
