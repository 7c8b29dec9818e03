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
  player_ = Player();
  player_.apply(state);
  changed_();
}

void UserInfoModel::apply(const Json& changes) {
  const Commander before = commander();
  player_.apply(changes);
  changed_();
  if (commander().level > before.level) rose_(before);
}
