#include "service/RemoteDoor.h"

#include <emscripten/websocket.h>

#include <deque>

#include "service/Route.h"

namespace {

constexpr double longestWait = 15'000;  // in ms; for the line to open, or for an answer

class RemoteDoor : public Door {
 public:
  explicit RemoteDoor(RemoteSettings settings) : route_(std::move(settings)) {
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

  bool awaits() const { return waiting_; }

  // At once, whatever the browser believes.
  void connectAnew() {
    route_.arrived();
    if (socket_) return reconnect();
    retry_ = 0;
  }

  void moveTo(const std::string& address) override {
    if (!route_.leadTo(address)) return tryLater();
    leave();
    retry_ = 0;
  }

  void moveHome() override {
    route_.leadHome();
    leave();
    retry_ = 0;
  }

  void tryLater() override {
    route_.slowDown();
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
    const std::string url =
        "wss://" + route_.goal().host + ':' + std::to_string(route_.goal().port);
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
    route_.arrived();
    waiting_ = 0;
  }

  void received(std::string_view text) {
    received_.emplace_back(text);
    waiting_ = 0;
  }

  void reconnect() {
    leave();
    retry_ = emscripten_get_now() + double(route_.turn().count());
  }

  void leave() {
    if (const int socket = std::exchange(socket_, 0)) {
      emscripten_websocket_close(socket, 1000, nullptr);
      emscripten_websocket_delete(socket);
    }
    if (std::exchange(open_, false)) lost_ = true;
    received_.clear();
  }

  Route route_;
  int socket_ = 0;
  bool open_ = false, lost_ = false;
  double retry_ = 0;
  double waiting_ = 0;  // since when; 0 if for nothing
  std::deque<std::string> received_;
};

}  // namespace

// Whether the player waits for an answer: pictures of later screens would hold it up.
extern "C" EMSCRIPTEN_KEEPALIVE bool awaiting() {
  return RemoteDoor::instance && RemoteDoor::instance->awaits();
}

extern "C" EMSCRIPTEN_KEEPALIVE void connectAnew() {
  if (RemoteDoor::instance) RemoteDoor::instance->connectAnew();
}

std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings) {
  return std::make_unique<RemoteDoor>(std::move(settings));
}
