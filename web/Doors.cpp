#include <emscripten/websocket.h>

#include <deque>

#include "engine/Display.h"
#include "service/EmbeddedDoor.h"
#include "service/RemoteDoor.h"

namespace {

constexpr double firstPause = 250, laterPause = 2000, longestPause = 15'000;  // ms

class RemoteDoor : public Door {
 public:
  explicit RemoteDoor(RemoteSettings settings)
      : home_(std::move(settings)), place_(home_), settings_(home_) {
    connect();
  }
  ~RemoteDoor() override { leave(); }

  void send(const std::string& text) override {
    if (open_) emscripten_websocket_send_utf8_text(socket_, text.c_str());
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
    if (!socket_ && emscripten_get_now() >= retry_) connect();
    // The client must learn of a loss, even if the next connection is there already.
    if (std::exchange(lost_, false) || !open_) return State::Lost;
    for (const auto& text : std::exchange(received_, {})) receive(text);
    return State::Open;
  }

 private:
  void connect() {
    const std::string url = "wss://" + settings_.host + ':' + std::to_string(settings_.port);
    EmscriptenWebSocketCreateAttributes attributes{url.c_str(), nullptr, true};
    socket_ = emscripten_websocket_new(&attributes);
    emscripten_websocket_set_onopen_callback(
        socket_, this, [](int, const EmscriptenWebSocketOpenEvent*, void* door) {
          static_cast<RemoteDoor*>(door)->open_ = true;
          static_cast<RemoteDoor*>(door)->pause_ = firstPause;
          return true;
        });
    emscripten_websocket_set_onmessage_callback(
        socket_, this, [](int, const EmscriptenWebSocketMessageEvent* message, void* door) {
          static_cast<RemoteDoor*>(door)->received_.emplace_back(
              reinterpret_cast<const char*>(message->data), message->numBytes - message->isText);
          return true;
        });
    emscripten_websocket_set_onclose_callback(
        socket_, this, [](int, const EmscriptenWebSocketCloseEvent*, void* door) {
          static_cast<RemoteDoor*>(door)->reconnect();
          return true;
        });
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
  std::deque<std::string> received_;
};

}  // namespace

std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings) {
  return std::make_unique<RemoteDoor>(std::move(settings));
}

std::unique_ptr<Door> openEmbeddedDoor(const Tables&, EmbeddedSettings) {
  throw std::runtime_error("A page plays on the server that it came from");
}
