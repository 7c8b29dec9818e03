#include "model/UserInfoModel.h"

#include "engine/Ticker.h"

const Commander& UserInfoModel::commander() const {
  return player_.get<Commander>();
}

Time UserInfoModel::clock() const {
  if (frame_ != ticker().frame()) {
    frame_ = ticker().frame();
    time_ = clock_();
  }
  return time_;
}

void UserInfoModel::replace(const Json& state) {
  const PlayerId before = commander().id;
  player_ = Player();
  player_.apply(state);
  tellChange(before);
}

void UserInfoModel::apply(const Json& changes) {
  const Commander before = commander();
  player_.apply(changes);
  tellChange(before.id);
  if (commander().level > before.level) rose_(before);
}

void UserInfoModel::tellChange(PlayerId before) {
  if (commander().id != before) switched_();
  changed_();
}
