#include "model/LegionModel.h"

#include "manager/Game.h"
#include "rules/data/Tables.h"

const LegionState& LegionModel::state() const {
  static const LegionState blank;
  return state_.card.id == membership().legion ? state_ : blank;
}

int LegionModel::level() const {
  return legionLevelAt(tables(), state().card.exp).id;
}

bool LegionModel::isOpen(LegionPart part) const {
  return ::isOpen(tables(), part, state().card.exp);
}

std::string LegionModel::whenOpen(LegionPart part) const {
  return "军团" + std::to_string(tables().of<LegionPartRow>().at(part).openLevel) + "级开启";
}

PendingReply LegionModel::ask(const std::string& request, Requests::Arguments arguments,
                              Requests::Done done, Requests::Refused refused) {
  return requests().send(
      request, arguments,
      [this, done](const Reply& reply) {
        if (reply.has("legion")) {
          state_ = reply.get<LegionState>("legion");
          changed_();
        }
        if (done) done(reply);
      },
      [this, refused](Refusal why) {
        follow();
        if (refused) refused(why);
      });
}

Subscription LegionModel::onChange(std::function<void()> listener) {
  // Subscribed anew each time: after a restart the game has other signals.
  told_ = requests().onPush<int64_t>("group.changed", [this](int64_t) { follow(); });
  returned_ = requests().onReturn([this] { follow(); });
  timePassed_ = user().onTime([this] { follow(); });
  return changed_.listen(std::move(listener));
}

void LegionModel::learn() {
  const bool isFresh = asked_ == membership().legion && user().now() < askedAt_ + minutes(10);
  if (inLegion(user().player()) && !isFresh) load();
}

void LegionModel::follow() {
  if (changed_.isHeard() && inLegion(user().player())) load();
}

void LegionModel::load() {
  asked_ = membership().legion;
  askedAt_ = user().now();
  following_ = requests().sendQuietly("legion.view", {}, [this](const Reply& reply) {
    state_ = reply.get<LegionState>("legion");
    changed_();
  });
}

LegionModel& legionModel() {
  static LegionModel model;
  return model;
}

const Membership& membership() {
  return user().get<Membership>();
}

std::string emblemPicture(int emblem) {
  return "Resources/legion/emblem_" + std::to_string(emblem) + ".png";
}

std::string postName(int post) {
  return tables().of<LegionPost>().at(post).name;
}
