#pragma once

#include <openssl/ssl.h>

#include <array>
#include <boost/asio/buffer.hpp>
#include <boost/asio/compose.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/role.hpp>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

// TLS over a socket, as the layer below a WebSocket. Asio's own stream passes each message through
// more operations and buffers, which took a good part of the server's time. One read and one write
// may be pending at a time.
class TlsStream {
 public:
  using Socket = boost::asio::basic_stream_socket<boost::asio::ip::tcp,
                                                  boost::asio::io_context::executor_type>;
  using Error = boost::system::error_code;
  using executor_type = Socket::executor_type;

  TlsStream(Socket socket, boost::asio::ssl::context& context);
  TlsStream(const TlsStream&) = delete;

  executor_type get_executor() { return socket_.get_executor(); }
  Socket& socket() { return socket_; }
  void close();

  void accept(std::function<void(Error)> done);
  // Fails unless the certificate is for this name or IP address.
  void connect(const std::string& host, std::function<void(Error)> done);
  // Whether this end's certificate is for this name or IP address.
  bool isFor(const std::string& host) const;

  template <class Buffers, class Handler>
  auto async_read_some(const Buffers& buffers, Handler&& handler) {
    boost::asio::mutable_buffer text;  // the first that isn't empty
    const auto end = boost::asio::buffer_sequence_end(buffers);
    for (auto buffer = boost::asio::buffer_sequence_begin(buffers); buffer != end; ++buffer) {
      if (text = *buffer; text.size()) break;
    }
    return boost::asio::async_compose<Handler, void(Error, size_t)>(
        [this, text, size = decrypt(text), begins = true](auto& self, Error error = {},
                                                          size_t arrived = 0) mutable {
          if (arrived) {
            take(arrived);
            size = decrypt(text);
          }
          if (!error) error = fault_;
          const bool isFirst = std::exchange(begins, false);
          if (!error && !size && text.size())
            socket_.async_read_some(boost::asio::buffer(arrived_), std::move(self));
          else if (isFirst)  // a handler never runs within the call that starts the operation
            boost::asio::post(get_executor(), std::move(self));
          else
            self.complete(error, size);
        },
        handler, socket_);
  }

  template <class Buffers, class Handler>
  auto async_write_some(const Buffers& buffers, Handler&& handler) {
    // A frame's head and content go into one record.
    std::array<char, SSL3_RT_MAX_PLAIN_LENGTH> text;
    const size_t size = boost::asio::buffer_copy(boost::asio::buffer(text), buffers);
    encrypt(text.data(), size);
    return send(size, std::forward<Handler>(handler));
  }

  // What the WebSocket calls at its end.
  template <class Handler>
  friend void async_teardown(boost::beast::role_type, TlsStream& stream, Handler&& handler) {
    stream.encryptEnd();
    stream.send(0, [handler = std::forward<Handler>(handler)](Error error, size_t) mutable {
      handler(error);
    });
  }
  friend void beast_close_socket(TlsStream& stream) { stream.close(); }

 private:
  // Sends `outgoing_`; the handler gets `size`.
  template <class Handler>
  auto send(size_t size, Handler&& handler) {
    return boost::asio::async_compose<Handler, void(Error, size_t)>(
        [this, life = std::weak_ptr(life_), size, sent = size_t{0}, begins = true](
            auto& self, Error error = {}, size_t count = 0) mutable {
          // Nobody waits for the WebSocket's pings: one may be under way when the stream goes.
          if (life.expired()) return self.complete(boost::asio::error::operation_aborted, 0);
          sent += count;
          if (!error) error = fault_;
          const bool isFirst = std::exchange(begins, false);
          if (!error && sent < outgoing_.size())
            return socket_.async_write_some(boost::asio::buffer(outgoing_) + sent, std::move(self));
          std::string().swap(outgoing_);  // most connections are idle most of the time
          if (isFirst)
            boost::asio::post(get_executor(), std::move(self));
          else
            self.complete(error, error ? 0 : size);
        },
        handler, socket_);
  }

  void shakeHands(std::function<void(Error)> done);
  void take(size_t arrived);                         // from `arrived_`
  size_t decrypt(boost::asio::mutable_buffer text);  // 0 if a whole record has yet to arrive
  void encrypt(const char* text, size_t size);
  void encryptEnd();
  void beginSending();
  void check(int result);
  // How OpenSSL reads and writes what is encrypted.
  static const BIO_METHOD* buffers();

  struct Free {
    void operator()(SSL* tls) const { SSL_free(tls); }
  };
  Socket socket_;
  std::unique_ptr<SSL, Free> tls_;
  std::array<char, 4 * 1024> arrived_;  // small: a server has thousands that wait
  std::string_view unread_;             // of `arrived_`
  std::string encrypted_;
  std::string outgoing_;  // what was encrypted, while it is being sent
  Error fault_;           // of TLS: nothing works after it
  const std::shared_ptr<char> life_ = std::make_shared<char>();  // ends with the stream
};
