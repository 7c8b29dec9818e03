#include "network/WebSocket.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include "network/Pages.h"
#include "network/TlsStream.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;

// Until the next of a host's addresses is tried: one may lead nowhere, such as over a broken IPv6.
constexpr std::chrono::seconds timeToReach{3};
constexpr std::chrono::minutes timeToLoad{5};  // to send a file
constexpr std::chrono::seconds timeToAsk{20};  // to receive the next HTTP request
// Only the page's own files run, and no other site can embed it.
constexpr const char* contentPolicy =
    "default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; connect-src 'self' wss:; "
    "img-src 'self' blob:; base-uri 'none'; form-action 'none'; frame-ancestors 'none'";

namespace {

// Without the port, and without the brackets of an IPv6 address.
std::string hostOf(const std::string& address) {
  if (address.starts_with('[')) return address.substr(1, address.find(']') - 1);
  return address.substr(0, address.find(':'));
}

}  // namespace

struct WebSocket::Impl : std::enable_shared_from_this<WebSocket::Impl> {
  Impl(Socket socket, asio::ssl::context& tls)
      : stream(std::move(socket), tls), deadline(stream.get_executor()) {}

  // The connection is closed after this time, unless there is a new deadline by then.
  void closeAfter(std::chrono::seconds time) {
    deadline.expires_after(time);
    deadline.async_wait([self = weak_from_this()](Error error) {
      const auto impl = self.lock();
      if (!error && impl && impl->deadline.expiry() <= std::chrono::steady_clock::now())
        impl->stream.next_layer().close();
    });
  }

  // From here on the WebSocket has timeouts of its own.
  void setTimeouts(beast::role_type role) {
    deadline.expires_at(asio::steady_timer::time_point::max());
    auto timeouts = beast::websocket::stream_base::timeout::suggested(role);
    timeouts.idle_timeout = limits.silence;
    timeouts.keep_alive_pings = limits.keepAlive;
    stream.set_option(timeouts);
    stream.read_message_max(limits.longestMessage);
  }

  void secure(const std::string& host, Done done) {
    stream.next_layer().connect(host, [this, host, done = std::move(done)](Error error) {
      if (error) return done(error);
      setTimeouts(beast::role_type::client);
      stream.async_handshake(host, "/", done);
    });
  }

  // Answers HTTP requests until one upgrades to a WebSocket.
  void serve(const Pages& pages, Done done) {
    request = {};
    http::async_read(stream.next_layer(), incoming, request,
                     [this, &pages, done = std::move(done)](Error error, size_t) {
                       if (error) return done(error);
                       if (!beast::websocket::is_upgrade(request)) return answer(pages, done);
                       if (!isOwnPage()) return done(asio::error::access_denied);
                       setTimeouts(beast::role_type::server);
                       stream.async_accept(request, done);
                     });
  }

  // A browser tells which page connects. Other sites can't let their visitors do it. The page may
  // come from another server of the game, for which the certificate holds too.
  bool isOwnPage() {
    const std::string origin(request[http::field::origin]);
    if (origin.empty()) return true;  // no browser
    const std::string host = hostOf(origin.substr(std::min(origin.find("//") + 2, origin.size())));
    return host == hostOf(std::string(request[http::field::host])) ||
           stream.next_layer().isFor(host);
  }

  void answer(const Pages& pages, const Done& done) {
    const Pages::File* file = pages.find(std::string(request.target()));
    const bool understood =
        request.method() == http::verb::get || request.method() == http::verb::head;
    http::response<http::span_body<const char>> response(!understood
                                                             ? http::status::method_not_allowed
                                                         : !file ? http::status::not_found
                                                                 : http::status::ok,
                                                         11);
    response.keep_alive(request.keep_alive());
    response.set("Content-Security-Policy", contentPolicy);
    response.set("X-Content-Type-Options", "nosniff");
    response.set("Referrer-Policy", "no-referrer");
    response.set(http::field::cache_control,
                 file && file->lasts ? "public, max-age=31536000, immutable" : "no-cache");
    if (understood && file) {
      response.set(http::field::content_type, file->type);
      if (file->packed) response.set(http::field::content_encoding, "br");
      if (request.method() == http::verb::get)
        response.body() = {file->content.data(), file->content.size()};
      response.content_length(file->content.size());
    } else {
      response.content_length(0);
    }
    closeAfter(timeToLoad);
    const auto kept = std::make_shared<decltype(response)>(std::move(response));
    http::async_write(stream.next_layer(), *kept, [this, kept, &pages, done](Error error, size_t) {
      if (error) return done(error);
      if (!kept->keep_alive()) return done(http::error::end_of_stream);
      closeAfter(timeToAsk);
      serve(pages, done);
    });
  }

  beast::websocket::stream<TlsStream> stream;
  asio::steady_timer deadline;  // until the WebSocket is open
  http::request<http::empty_body> request;
  Limits limits{};
  std::string plain;
  beast::flat_buffer incoming;
};

WebSocket::WebSocket(Socket socket, asio::ssl::context& tls, const Limits& limits)
    : impl_(std::make_shared<Impl>(std::move(socket), tls)) {
  impl_->limits = limits;
}

WebSocket::~WebSocket() = default;

void WebSocket::openWithin(std::chrono::seconds time) {
  impl_->closeAfter(time);
}

void WebSocket::readPlain(size_t size, Received received) {
  impl_->plain.resize(size);
  asio::async_read(impl_->stream.next_layer().socket(), asio::buffer(impl_->plain),
                   [this, received = std::move(received)](Error error, size_t) {
                     received(error, impl_->plain);
                   });
}

void WebSocket::awaitData(Done done) {
  impl_->stream.next_layer().socket().async_wait(Socket::wait_read, std::move(done));
}

void WebSocket::accept(const Pages& pages, Done done) {
  impl_->stream.next_layer().accept([this, &pages, done = std::move(done)](Error error) {
    if (error) return done(error);
    impl_->serve(pages, done);
  });
}

void WebSocket::connect(const Addresses& addresses, const std::string& host, Done done) {
  Socket& socket = impl_->stream.next_layer().socket();
  const auto begin = [&socket, timer = std::shared_ptr<asio::steady_timer>(),
                      left = addresses.size()](Error, const auto&) mutable {
    timer.reset();
    if (--left == 0) return true;  // the last one has all the time that is left
    timer = std::make_shared<asio::steady_timer>(socket.get_executor(), timeToReach);
    timer->async_wait([&socket, timer = std::weak_ptr(timer)](Error error) {
      if (!error && !timer.expired()) socket.cancel(error);
    });
    return true;
  };
  asio::async_connect(
      socket, addresses, begin,
      [this, host, done = std::move(done)](Error error, const Socket::endpoint_type&) {
        if (error) return done(error);
        Error ignored;
        impl_->stream.next_layer().socket().set_option(asio::ip::tcp::no_delay(true), ignored);
        impl_->secure(host, done);
      });
}

void WebSocket::read(Received received) {
  impl_->incoming.clear();
  impl_->stream.async_read(impl_->incoming,
                           [this, received = std::move(received)](Error error, size_t) {
                             const auto text = impl_->incoming.data();
                             received(error, {static_cast<const char*>(text.data()), text.size()});
                           });
}

void WebSocket::read(size_t longestMessage, Received received) {
  impl_->stream.read_message_max(longestMessage);
  read(std::move(received));
}

void WebSocket::write(std::string_view text, Done done) {
  impl_->stream.async_write(asio::buffer(text),
                            [done = std::move(done)](Error error, size_t) { done(error); });
}

void WebSocket::close() {
  impl_->stream.next_layer().close();
}
