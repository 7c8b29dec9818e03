#include "service/RemoteDoor.h"

#include <boost/asio/steady_timer.hpp>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/Display.h"
#include "network/WebSocket.h"
#include "service/Route.h"

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

constexpr std::chrono::seconds timeToOpen{15};
constexpr WebSocket::Limits lineLimits{16 * 1024 * 1024, std::chrono::seconds(20), true};

// The network has its own thread; both sides meet in the members behind the mutex.
class RemoteDoor : public Door {
 public:
  explicit RemoteDoor(const RemoteSettings& settings) : route_(settings) {
    if (settings.authority.empty())
      tls_.set_default_verify_paths();
    else
      tls_.load_verify_file(settings.authority);
    tls_.set_verify_mode(asio::ssl::verify_peer);
    connect();
    thread_ = std::thread([this] { io_.run(); });
  }

  ~RemoteDoor() override {
    io_.stop();
    thread_.join();
  }

  void send(const std::string& text) override {
    asio::post(io_, [this, text, meant = polled_] {
      if (link_->number != meant) return;  // the connection that it was meant for is lost
      link_->outgoing.push_back(text);
      if (link_->outgoing.size() == 1) write();
    });
  }

  void moveTo(const std::string& address) override {
    leave([this, address] { route_.leadTo(address) ? setOut() : putOff(); });
  }

  void moveHome() override {
    leave([this] {
      route_.leadHome();
      setOut();
    });
  }

  void tryLater() override {
    leave([this] { putOff(); });
  }

  State poll(const std::function<void(const std::string&)>& receive) override {
    std::deque<std::string> received;
    {
      const std::lock_guard lock(mutex_);
      // The client must learn of a loss, even if the next connection is there already.
      if (std::exchange(polled_, open_) != open_ || !open_) return State::Lost;
      received.swap(received_);
    }
    for (const auto& text : received) receive(text);
    return State::Open;
  }

 private:
  // One connection. What is under way on it keeps it.
  struct Link {
    Link(asio::io_context& io, asio::ssl::context& tls, int number)
        : line(WebSocket::Socket(io), tls, lineLimits), number(number) {}
    WebSocket line;
    const int number;
    std::deque<std::string> outgoing;
  };

  // Goes on after a step of this connection, or with a new one if it failed.
  template <class Next>
  auto then(Next next) {
    return [ this, next, link =
             link_ ](error_code error,
                     auto&&... result) requires std::invocable<const Next&, decltype(result)&...> {
      if (link != link_) return;
      if (error)
        reconnect();
      else
        next(result...);
    };
  }

  void connect() {
    link_ = std::make_shared<Link>(io_, tls_, ++lastLink_);
    resolver_.async_resolve(route_.goal().host, std::to_string(route_.goal().port),
                            then([this](auto& addresses) { reach(addresses); }));
  }

  void reach(const WebSocket::Addresses& addresses) {
    link_->line.openWithin(timeToOpen);
    link_->line.connect(addresses, route_.goal().host, then([this] {
                          route_.arrived();
                          {
                            const std::lock_guard lock(mutex_);
                            open_ = link_->number;
                            received_.clear();
                          }
                          Display::wake();
                          read();
                        }));
  }

  void read() {
    link_->line.read(then([this](std::string_view text) {
      {
        const std::lock_guard lock(mutex_);
        received_.emplace_back(text);
      }
      Display::wake();
      read();
    }));
  }

  void write() {
    link_->line.write(link_->outgoing.front(), then([this] {
                        link_->outgoing.pop_front();
                        if (!link_->outgoing.empty()) write();
                      }));
  }

  void setOut() {
    timer_.cancel();
    link_->line.close();
    connect();
  }

  void putOff() {
    route_.slowDown();
    reconnect();
  }

  // Nothing more is sent or taken from here.
  void leave(std::function<void()> goOn) {
    {
      const std::lock_guard lock(mutex_);
      open_ = polled_ = 0;
    }
    asio::post(io_, std::move(goOn));
  }

  void reconnect() {
    {
      const std::lock_guard lock(mutex_);
      open_ = 0;
    }
    Display::wake();
    link_->line.close();
    link_ = std::make_shared<Link>(io_, tls_, 0);
    timer_.expires_after(route_.turn());
    timer_.async_wait([this](error_code error) {
      if (!error) connect();
    });
  }

  Route route_;
  asio::ssl::context tls_{asio::ssl::context::tls_client};
  asio::io_context io_{1};
  tcp::resolver resolver_{io_};
  asio::steady_timer timer_{io_};
  std::shared_ptr<Link> link_;
  int lastLink_ = 0;

  std::mutex mutex_;
  int open_ = 0;  // the number of the open connection
  std::deque<std::string> received_;

  int polled_ = 0;  // the connection that the client knows of
  std::thread thread_;
};

}  // namespace

std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings) {
  return std::make_unique<RemoteDoor>(settings);
}
