#include "network/WebSocket.h"

#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace asio = boost::asio;
namespace beast = boost::beast;

struct WebSocket::Impl {
  Impl(Socket socket, asio::ssl::context& tls) : stream(std::move(socket), tls) {}

  beast::tcp_stream& socket() { return beast::get_lowest_layer(stream); }

  // From here on the line watches over itself.
  void watch(beast::role_type role) {
    socket().expires_never();
    auto timeouts = beast::websocket::stream_base::timeout::suggested(role);
    timeouts.idle_timeout = limits.silence;
    timeouts.keep_alive_pings = limits.ask;
    stream.set_option(timeouts);
    stream.read_message_max(limits.longestMessage);
  }

  void secure(const std::string& host, Done done) {
    auto& tls = stream.next_layer();
    SSL_set_tlsext_host_name(tls.native_handle(), host.c_str());
    tls.set_verify_callback(asio::ssl::host_name_verification(host));
    tls.async_handshake(asio::ssl::stream_base::client,
                        [this, host, done = std::move(done)](Error error) {
                          if (error) return done(error);
                          watch(beast::role_type::client);
                          stream.async_handshake(host, "/", done);
                        });
  }

  beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>> stream;
  Limits limits{};
  std::string plain;
  beast::flat_buffer incoming;
};

WebSocket::WebSocket(Socket socket, asio::ssl::context& tls, const Limits& limits)
    : impl_(std::make_unique<Impl>(std::move(socket), tls)) {
  impl_->limits = limits;
}

WebSocket::~WebSocket() = default;

void WebSocket::openWithin(std::chrono::seconds time) {
  impl_->socket().expires_after(time);
}

void WebSocket::readPlain(size_t size, Received received) {
  impl_->plain.resize(size);
  asio::async_read(impl_->socket(), asio::buffer(impl_->plain),
                   [this, received = std::move(received)](Error error, size_t) {
                     received(error, impl_->plain);
                   });
}

void WebSocket::accept(Done done) {
  impl_->stream.next_layer().async_handshake(asio::ssl::stream_base::server,
                                             [this, done = std::move(done)](Error error) {
                                               if (error) return done(error);
                                               impl_->watch(beast::role_type::server);
                                               impl_->stream.async_accept(done);
                                             });
}

void WebSocket::connect(const Addresses& addresses, const std::string& host, Done done) {
  impl_->socket().async_connect(
      addresses, [this, host, done = std::move(done)](Error error, const Socket::endpoint_type&) {
        if (error) return done(error);
        Error ignored;
        impl_->socket().socket().set_option(asio::ip::tcp::no_delay(true), ignored);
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

void WebSocket::write(std::string_view text, Done done) {
  impl_->stream.async_write(asio::buffer(text),
                            [done = std::move(done)](Error error, size_t) { done(error); });
}

void WebSocket::close() {
  impl_->socket().close();
}
