#include "service/RemoteDoor.h"

#include <emscripten/websocket.h>

#include <deque>

namespace {

// In ms
constexpr double firstPause = 250, laterPause = 2000, longestPause = 15'000;
constexpr double longestWait = 15'000;  // for the line to open, or for an answer

class RemoteDoor : public Door {
 public:
  explicit RemoteDoor(RemoteSettings settings)
      : home_(std::move(settings)), place_(home_), settings_(home_) {
    instance = this;
    connect();
  }
  ~RemoteDoor() override {
    leave();
    instance = nullptr;
  }
  static inline RemoteDoor* instance = nullptr;  // a page has one

  void send(const std::string& text) override {
    if (!open_) return;
    emscripten_websocket_send_utf8_text(socket_, text.c_str());
    if (!waiting_) waiting_ = emscripten_get_now();
  }

  // At once, whatever the browser believes.
  void connectAnew() {
    pause_ = firstPause;
    if (socket_) return reconnect();
    retry_ = 0;
  }

  void moveTo(const std::string& address) override {
    RemoteSettings place = home_;
    try {
      place.setAddress(address);
    } catch (const std::runtime_error&) {
      return tryLater();
    }
    go(place);
  }

  void moveHome() override { go(home_); }

  void tryLater() override {
    pause_ = std::max(pause_, laterPause);
    reconnect();
  }

  State poll(const std::function<void(const std::string&)>& receive) override {
    const double now = emscripten_get_now();
    if (socket_ && waiting_ && now > waiting_ + longestWait) reconnect();
    if (!socket_ && now >= retry_) connect();
    // The client must learn of a loss, even if the next connection is there already.
    if (std::exchange(lost_, false) || !open_) return State::Lost;
    for (const auto& text : std::exchange(received_, {})) receive(text);
    return State::Open;
  }

 private:
  void connect() {
    waiting_ = emscripten_get_now();
    const std::string url = "wss://" + settings_.host + ':' + std::to_string(settings_.port);
    EmscriptenWebSocketCreateAttributes attributes{url.c_str(), nullptr, true};
    socket_ = emscripten_websocket_new(&attributes);
    emscripten_websocket_set_onopen_callback(
        socket_, this, [](int, const EmscriptenWebSocketOpenEvent*, void* door) {
          static_cast<RemoteDoor*>(door)->opened();
          return true;
        });
    emscripten_websocket_set_onmessage_callback(
        socket_, this, [](int, const EmscriptenWebSocketMessageEvent* message, void* door) {
          static_cast<RemoteDoor*>(door)->received(
              {reinterpret_cast<const char*>(message->data), message->numBytes - message->isText});
          return true;
        });
    emscripten_websocket_set_onclose_callback(
        socket_, this, [](int, const EmscriptenWebSocketCloseEvent*, void* door) {
          static_cast<RemoteDoor*>(door)->reconnect();
          return true;
        });
  }

  void opened() {
    open_ = true;
    pause_ = firstPause;
    waiting_ = 0;
  }

  void received(std::string_view text) {
    received_.emplace_back(text);
    waiting_ = 0;
  }

  void go(const RemoteSettings& place) {
    leave();
    settings_ = place_ = place;
    atHome_ = false;
    pause_ = firstPause;
    retry_ = 0;
  }

  void reconnect() {
    leave();
    retry_ = emscripten_get_now() + pause_;
    pause_ = std::min(pause_ * 2, longestPause);
    atHome_ = !atHome_;
    settings_ = atHome_ ? home_ : place_;
  }

  void leave() {
    if (const int socket = std::exchange(socket_, 0)) {
      emscripten_websocket_close(socket, 1000, nullptr);
      emscripten_websocket_delete(socket);
    }
    if (std::exchange(open_, false)) lost_ = true;
    received_.clear();
  }

  const RemoteSettings home_;
  RemoteSettings place_;     // where it was led to
  RemoteSettings settings_;  // the one of both that is tried
  bool atHome_ = true;
  int socket_ = 0;
  bool open_ = false, lost_ = false;
  double pause_ = firstPause, retry_ = 0;
  double waiting_ = 0;  // since when; 0 if for nothing
  std::deque<std::string> received_;
};

}  // namespace

extern "C" EMSCRIPTEN_KEEPALIVE void connectAnew() {
  if (RemoteDoor::instance) RemoteDoor::instance->connectAnew();
}

std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings) {
  return std::make_unique<RemoteDoor>(std::move(settings));
}
