#include "view/main/BroadcastView.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "utils/ColorMapUtil.h"
#include "view/style/Type.h"

namespace {

constexpr size_t kMostWaiting = 10;
constexpr float kSpeed = 110;  // a second

}  // namespace

BroadcastView::BroadcastView()
    : BaseItem("view/main/BroadcastView"),
      window_(find("Panel_1")),
      text_(window_.make<Text>()),
      arriving_(requests().onPush<Broadcast>(Broadcast::channel,
                                             [this](const Broadcast& news) { take(news); })) {
  setName("BroadcastView");
  setVisible(false);
  text_.setName("news");
  text_.setStyle(type::text());
  text_.setAnchor({0, 0.5f});
}

void BroadcastView::setInSight(bool inSight) {
  inSight_ = inSight;
  running_.end();
  if (busy_ && inSight_) running_ = ticker().everyFrame([this](float seconds) { run(seconds); });
}

void BroadcastView::take(const Broadcast& news) {
  if (!tables().of<BroadcastModel>().find(news.id)) return;  // news of a newer server
  if (waiting_.size() == kMostWaiting) waiting_.pop_front();
  waiting_.push_back(news);
  if (!busy_) next();
}

void BroadcastView::next() {
  busy_ = !waiting_.empty();
  setVisible(busy_);
  if (busy_) {
    const Broadcast news = waiting_.front();
    waiting_.pop_front();
    showMarkup(text_, tables().of<BroadcastModel>().at(news.id).content, news.parameters);
    text_.setPosition({window_.size().width, window_.size().height / 2});
  }
  setInSight(inSight_);
}

void BroadcastView::run(float seconds) {
  text_.setPosition(text_.position() - Vec2{kSpeed * seconds, 0});
  if (text_.position().x < -text_.size().width) next();
}
