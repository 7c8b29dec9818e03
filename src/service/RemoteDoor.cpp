#include "service/RemoteDoor.h"

#include <algorithm>
#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <charconv>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/Display.h"

void RemoteSettings::setAddress(const std::string& address) {
  const size_t colon = address.rfind(':');
  host = address.substr(0, colon);
  if (colon == std::string::npos) return;
  const char* end = address.data() + address.size();
  const auto read = std::from_chars(address.data() + colon + 1, end, port);
  if (read.ec != std::errc{} || read.ptr != end) {
    throw std::runtime_error("The server is named as HOST:PORT, not " + address);
  }
}

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using boost::system::error_code;
using std::chrono::milliseconds;

constexpr milliseconds firstPause{250}, laterPause{2000}, longestPause{15'000};
constexpr size_t longestMessage = 16 * 1024 * 1024;

// The network has its own thread; both sides meet in the members behind the mutex.
class RemoteDoor : public Door {
 public:
  explicit RemoteDoor(RemoteSettings settings)
      : home_(std::move(settings)), place_(home_), settings_(home_) {
    if (settings_.authority.empty())
      tls_.set_default_verify_paths();
    else
      tls_.load_verify_file(settings_.authority);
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
      if (link_->number != meant) return;  // that connection is lost
      link_->outgoing.push_back(text);
      if (link_->outgoing.size() == 1) write();
    });
  }

  void moveTo(const std::string& address) override {
    RemoteSettings place = home_;
    try {
      place.setAddress(address);
    } catch (const std::runtime_error&) {
      return tryLater();
    }
    leave([this, place] {
      settings_ = place_ = place;
      atHome_ = false;
      timer_.cancel();
      link_->socket().close();
      connect();
    });
  }

  void tryLater() override {
    leave([this] {
      pause_ = std::max(pause_, laterPause);
      reconnect();
    });
  }

  State poll(const std::function<void(const std::string&)>& receive) override {
    std::deque<std::string> received;
    {
      const std::lock_guard lock(mutex_);
      // The client must learn of a loss, even if the next connection is there already.
      if (polled_ != std::exchange(polled_, open_) || !open_) return State::Lost;
      received.swap(received_);
    }
    for (const auto& text : received) receive(text);
    return State::Open;
  }

 private:
  // One connection. What is under way on it keeps it.
  struct Link {
    Link(asio::io_context& io, asio::ssl::context& tls, int number)
        : stream(io, tls), number(number) {}
    beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>> stream;
    beast::tcp_stream& socket() { return beast::get_lowest_layer(stream); }
    const int number;
    beast::flat_buffer incoming;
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
    resolver_.async_resolve(settings_.host, std::to_string(settings_.port),
                            then([this](auto& addresses) { reach(addresses); }));
  }

  void reach(const tcp::resolver::results_type& addresses) {
    link_->socket().expires_after(std::chrono::seconds(15));
    link_->socket().async_connect(addresses, then([this](auto&) {
                                    error_code ignored;
                                    link_->socket().socket().set_option(tcp::no_delay(true),
                                                                        ignored);
                                    secure();
                                  }));
  }

  void secure() {
    auto& tls = link_->stream.next_layer();
    SSL_set_tlsext_host_name(tls.native_handle(), settings_.host.c_str());
    tls.set_verify_callback(asio::ssl::host_name_verification(settings_.host));
    tls.async_handshake(asio::ssl::stream_base::client, then([this] { openWebSocket(); }));
  }

  void openWebSocket() {
    link_->socket().expires_never();
    auto timeouts = beast::websocket::stream_base::timeout::suggested(beast::role_type::client);
    timeouts.idle_timeout = std::chrono::seconds(20);
    timeouts.keep_alive_pings = true;
    link_->stream.set_option(timeouts);
    link_->stream.read_message_max(longestMessage);
    link_->stream.async_handshake(settings_.host, "/", then([this] {
                                    pause_ = firstPause;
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
    link_->stream.async_read(
        link_->incoming, then([this](size_t) {
          {
            const std::lock_guard lock(mutex_);
            received_.push_back(beast::buffers_to_string(link_->incoming.data()));
          }
          Display::wake();
          link_->incoming.clear();
          read();
        }));
  }

  void write() {
    link_->stream.async_write(asio::buffer(link_->outgoing.front()), then([this](size_t) {
                                link_->outgoing.pop_front();
                                if (!link_->outgoing.empty()) write();
                              }));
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
    link_->socket().close();
    link_ = std::make_shared<Link>(io_, tls_, 0);
    timer_.expires_after(pause_);
    timer_.async_wait([this](error_code error) {
      if (!error) connect();
    });
    pause_ = std::min(pause_ * 2, longestPause);
    atHome_ = !atHome_;
    settings_ = atHome_ ? home_ : place_;
  }

  const RemoteSettings home_;
  RemoteSettings place_;     // where it was led to
  RemoteSettings settings_;  // the one of both that is tried
  bool atHome_ = true;
  asio::ssl::context tls_{asio::ssl::context::tls_client};
  asio::io_context io_{1};
  tcp::resolver resolver_{io_};
  asio::steady_timer timer_{io_};
  std::shared_ptr<Link> link_;
  int lastLink_ = 0;
  milliseconds pause_ = firstPause;

  std::mutex mutex_;
  int open_ = 0;  // the number of the open connection
  std::deque<std::string> received_;

  int polled_ = 0;  // the connection that the client knows of
  std::thread thread_;
};

}  // namespace

std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings) {
  return std::make_unique<RemoteDoor>(std::move(settings));
}
