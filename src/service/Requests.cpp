#include "service/Requests.h"

#include <algorithm>
#include <random>

#include "rules/Expense.h"

namespace {
// The player is to be asked before a large price is paid.
constexpr std::string_view kAsks = ",\"asks\":true";
}  // namespace

std::string makeSecret() {
  std::random_device device;  // the system's secure source, which browsers have as well
  std::string secret;
  for (int i = 0; i < 64; ++i) secret += "0123456789abcdef"[device() % 16];
  return secret;
}

Requests::Requests(std::unique_ptr<Door> door, std::function<Time()> clock, int64_t edition)
    : door_(std::move(door)),
      user_(std::move(clock)),
      edition_(edition),
      sessionKey_(makeSecret()) {}

PendingReply Requests::send(const std::string& name, Arguments arguments, Done done,
                            Refused refused) {
  auto callbacks = std::make_shared<PendingReply::Callbacks>(
      PendingReply::Callbacks{std::move(done), std::move(refused)});
  tell(name, arguments);
  const auto wish = [](const Sent& sent) {
    return std::string_view(sent.text).substr(sent.text.find(','));
  };
  Sent& sent = unanswered_.back();
  sent.isSingle = true;
  const auto same = std::find_if(unanswered_.begin(), unanswered_.end(), [&](const Sent& other) {
    return other.isSingle && wish(other) == wish(sent);
  });
  if (const auto before = same->callbacks.lock()) before->waiting = false;
  same->callbacks = callbacks;
  if (&*same != &sent) unanswered_.pop_back();
  return PendingReply(std::move(callbacks));
}

PendingReply Requests::sendQuietly(const std::string& name, Arguments arguments, Done done,
                                   Refused refused) {
  PendingReply reply = send(name, arguments, std::move(done), std::move(refused));
  reply.callbacks_->quiet = true;
  return reply;
}

void Requests::order(const std::string& name, Arguments arguments) {
  tell(name, arguments);
  unanswered_.back().isOrder = true;
}

void Requests::dropAll() {
  for (const Sent& sent : unanswered_) {
    if (const auto callbacks = sent.callbacks.lock()) callbacks->waiting = false;
  }
  unanswered_.clear();
}

void Requests::giveUp() {
  dropAll();
  // The session may be at a server that is gone, and no other takes it.
  sessionKey_ = makeSecret();
  sessionOpen_ = false;
  lost_ = true;
  door_->moveHome();
}

void Requests::endLogin() {
  endedAt_ = lastId_;
  playsElsewhere_ = false;
  const bool flies = onItsWay_ && !unanswered_.empty();
  const Sent first = flies ? Sent{unanswered_.front().id, unanswered_.front().text} : Sent{};
  dropAll();
  if (flies) unanswered_.push_back(first);  // the line is free once it is answered
}

void Requests::moveTo(const std::string& address) {
  door_->moveTo(address);
  sessionOpen_ = false;
  lost_ = true;
}

void Requests::tell(const std::string& name, Arguments arguments) {
  std::string text = "{\"id\":" + std::to_string(++lastId_) + ",\"do\":";
  appendQuoted(text, name);
  for (const Argument& argument : arguments) {
    if (argument.name == "id" || argument.name == "do") {
      throw std::logic_error(name + " names an argument as the message's own fields");
    }
    text += ',';
    appendQuoted(text, argument.name);
    text += ':' + argument.json;
  }
  if (!isAgreed_) text += kAsks;
  unanswered_.push_back({lastId_, text + '}'});
}

void Requests::agreed(const std::function<void()>& act) {
  struct Agreed {
    const bool before = std::exchange(isAgreed_, true);
    ~Agreed() { isAgreed_ = before; }
  } whileItActs;
  act();
}

void Requests::ask(const Reply& question, const Sent& request) {
  priced_(question.get<AwardList>("price"), question.get<int>("chance"), [this, request] {
    const auto callbacks = request.callbacks.lock();
    if (request.isSingle && !callbacks) return;  // its screen has gone
    if (callbacks) callbacks->waiting = true;
    std::string text = request.text;
    text.erase(text.rfind(kAsks), kAsks.size());
    text = "{\"id\":" + std::to_string(++lastId_) + text.substr(text.find(','));
    unanswered_.push_back(
        {lastId_, std::move(text), request.callbacks, request.isSingle, request.isOrder});
  });
}

void Requests::poll() {
  // A server within the game answers at once: the callback may have sent the next request.
  for (int round = 0; round < 100 && !hasFailed_; ++round) {
    const auto state = door_->poll([this](const std::string& text) { receive(text); });
    if (state == Door::State::Failed) {
      hasFailed_ = true;
      unanswered_.clear();
      return failed_(door_->failure());
    }
    if (state == Door::State::Lost) {
      lost_ = true;
      return;
    }
    const bool sent = std::exchange(lost_, false) ? openSession() : sendNext();
    if (!sent) return;
  }
}

bool Requests::Sent::isAwaited() const {
  const auto waiting = callbacks.lock();
  return isOrder || (waiting && !waiting->quiet);
}

int Requests::awaited() const {
  return int(std::ranges::count_if(unanswered_, &Sent::isAwaited));
}

// Resumes the session after a lost connection: the server knows which request it has answered.
bool Requests::openSession() {
  sessionOpen_ = false;
  onItsWay_ = false;
  const std::string edition = edition_ ? ",\"edition\":" + std::to_string(edition_) : "";
  door_->send("{\"id\":0,\"do\":\"session.open\",\"key\":\"" + sessionKey_ + '"' + edition + '}');
  return true;
}

bool Requests::sendNext() {
  if (!sessionOpen_ || onItsWay_ || unanswered_.empty()) return false;
  onItsWay_ = true;
  door_->send(unanswered_.front().text);
  return true;
}

void Requests::receive(const std::string& text) {
  const Json message = Json::parse(text);
  if (message["id"].exists()) return answer(message);
  const std::string name = message["do"].text();
  if (name == "changes")
    user_.apply(message["content"]);
  else if (name == "session.replaced")
    loginRejected_(playsElsewhere_ = true);
  else
    pushed_(name, message["content"]);
}

void Requests::answer(const Json& message) {
  const int64_t id = message["id"].integer();
  if (id == 0) {
    if (message["address"].exists()) return moveTo(message["address"].text());
    if (message["code"].integer() == int64_t{static_cast<int>(otherEdition)}) {
      dropAll();
      return otherEdition_();
    }
    if (message["code"].integer() != 0) return door_->tryLater();
    sessionOpen_ = true;
    if (message["plays"].exists()) {
      // send() would join one from an earlier return, whose answer may be older than this loss.
      tell("state.refresh", {{"whole", true}});
      refresh_ = lastId_;
    } else if (unanswered_.empty()) {  // else their answers tell
      vacant_();
    }
    return;
  }
  if (unanswered_.empty() || id != unanswered_.front().id) return;
  const Sent sent = std::move(unanswered_.front());
  unanswered_.pop_front();
  const auto callbacks = sent.callbacks.lock();
  onItsWay_ = false;
  if (callbacks) callbacks->waiting = false;

  if (message["time"].exists()) user_.setTime(message["time"].integer());
  if (message["state"].exists()) {
    playsElsewhere_ = false;
    user_.replace(message["state"]);
  }
  if (message["changes"].exists()) user_.apply(message["changes"]);

  if (id <= endedAt_) return;
  if (sent.isAwaited() && message["changes"].exists()) done_();
  const Refusal code{static_cast<int>(message["code"].integer())};
  if (code == asksFirst) return ask(Reply(message), sent);
  answered_(sent.text, Reply(message));
  if (id == refresh_) returned_();
  if (code == Refusal{}) {
    if (callbacks && callbacks->done) callbacks->done(Reply(message));
    return;
  }
  if (code == loginRejected)
    loginRejected_(playsElsewhere_);
  else if (!callbacks || !callbacks->quiet)
    refused_(code);
  if (callbacks && callbacks->refused) callbacks->refused(code);
}
