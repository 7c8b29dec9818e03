#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Pages;

// One end of a line over WebSocket with TLS. The library's templates take most of a minute to
// compile: they stay in the source file.
//
// Whatever is called when something is done keeps the line: give it a shared pointer to the owner.
class WebSocket {
 public:
  using Socket = boost::asio::ip::tcp::socket;
  using Addresses = boost::asio::ip::tcp::resolver::results_type;
  using Error = boost::system::error_code;
  using Done = std::function<void(Error)>;
  using Received = std::function<void(Error, std::string_view)>;  // valid until one reads again

  struct Limits {
    size_t longestMessage;
    std::chrono::seconds silence;  // after which the other end is taken for gone
    bool ask = false;              // whether it is still there, before that
  };

  WebSocket(Socket socket, boost::asio::ssl::context& tls, const Limits& limits);
  ~WebSocket();

  // All that comes before the line is open must be done by then.
  void openWithin(std::chrono::seconds time);
  void readPlain(size_t size, Received received);  // exactly so much, before anything is encrypted
  void accept(const Pages& pages, Done done);      // a client; browsers load the game first
  void connect(const Addresses& addresses, const std::string& host, Done done);

  void read(Received received);
  void write(std::string_view text, Done done);  // which must stay until it is done
  void close();

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
