#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Pages;

// One end of a WebSocket connection over TLS. The library's templates take most of a minute to
// compile: they stay in the source file.
//
// The caller must keep this alive until a callback has run: let the callback hold a shared pointer.
class WebSocket {
 public:
  using Socket = boost::asio::basic_stream_socket<boost::asio::ip::tcp,
                                                  boost::asio::io_context::executor_type>;
  using Addresses = boost::asio::ip::tcp::resolver::results_type;
  using Error = boost::system::error_code;
  using Done = std::function<void(Error)>;
  using Received = std::function<void(Error, std::string_view)>;  // valid until the next read

  struct Limits {
    size_t longestMessage;         // bytes, unless read() is told another length
    std::chrono::seconds silence;  // closes the connection after this time without any data
    bool keepAlive = false;        // sends pings, so that a living peer isn't silent
  };

  WebSocket(Socket socket, boost::asio::ssl::context& tls, const Limits& limits);
  ~WebSocket();

  // A deadline for everything up to the open WebSocket: PROXY header, TLS and handshake.
  void openWithin(std::chrono::seconds time);
  void readPlain(size_t size, Received received);  // exactly `size` bytes, before TLS begins
  void awaitData(Done done);                       // calls back once some has come
  // Answers a client. Until it upgrades to a WebSocket, it may load pages by HTTP.
  void accept(const Pages& pages, Done done);
  void connect(const Addresses& addresses, const std::string& host, Done done);

  void read(Received received);
  void read(size_t longestMessage, Received received);
  void write(std::string_view text, Done done);  // `text` must stay valid until then
  void close();

 private:
  struct Impl;
  std::shared_ptr<Impl> impl_;
};
