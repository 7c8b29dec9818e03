#include "network/WebSocket.h"

#include <gtest/gtest.h>

#include <boost/asio/ssl.hpp>
#include <optional>
#include <thread>

#include "TestCertificate.h"
#include "network/Pages.h"

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;

constexpr WebSocket::Limits limits{1'000'000, std::chrono::seconds(10)};
constexpr WebSocket::Limits withPings{1'000'000, std::chrono::seconds(1), true};

// Both ends on one thread. The server returns each message.
class WebSockets : public testing::Test {
 protected:
  WebSockets() {
    serverTls_.use_certificate_chain_file(certificate_.certificate());
    serverTls_.use_private_key_file(certificate_.key(), asio::ssl::context::pem);
    trusting_.load_verify_file(certificate_.certificate());
    for (auto* tls : {&trusting_, &ignorant_}) tls->set_verify_mode(asio::ssl::verify_peer);
  }

  WebSocket::Error connect(asio::ssl::context& tls, const std::string& host,
                           const WebSocket::Limits& own = limits,
                           std::vector<tcp::endpoint> addresses = {}) {
    addresses.push_back(acceptor_.local_endpoint());
    acceptor_.async_accept(io_, [this](WebSocket::Error, WebSocket::Socket socket) {
      WebSocket& server = keep(std::move(socket), serverTls_);
      server.accept(pages_, [this, &server](WebSocket::Error error) {
        if (!error) returnMessages(server);
      });
    });
    client_ = &keep(WebSocket::Socket(io_), tls, own);
    std::optional<WebSocket::Error> result;
    client_->connect(WebSocket::Addresses::create(addresses.begin(), addresses.end(), host, ""),
                     host, [&](WebSocket::Error error) { result = error; });
    runUntil([&] { return result.has_value(); });
    return *result;
  }

  std::string returned(const std::string& message) {
    std::optional<std::string> answer;
    client_->write(message, [](WebSocket::Error error) { EXPECT_FALSE(error); });
    client_->read([&](WebSocket::Error error, std::string_view text) {
      EXPECT_FALSE(error) << error.message();
      answer = text;
    });
    runUntil([&] { return answer.has_value(); });
    return *answer;
  }

  // The server speaks and hangs up while the client sleeps. That one is gone with its last
  // callback.
  void hangUpOnSleeper() {
    ASSERT_EQ(ends_.size(), 2u);
    WebSocket& server = *ends_.back();
    listen(std::move(ends_.front()));
    io_.poll();
    server.write("still there?", [](WebSocket::Error) {});
    server.close();
    std::this_thread::sleep_for(withPings.silence * 0.6);  // a ping is due
    io_.run_for(std::chrono::milliseconds(100));
  }

  asio::ssl::context trusting_{asio::ssl::context::tls_client};
  asio::ssl::context ignorant_{asio::ssl::context::tls_client};

 private:
  // Until a callback has run, the WebSocket must exist.
  WebSocket& keep(WebSocket::Socket socket, asio::ssl::context& tls,
                  const WebSocket::Limits& limits = ::limits) {
    return *ends_.emplace_back(std::make_unique<WebSocket>(std::move(socket), tls, limits));
  }
  static void listen(std::shared_ptr<WebSocket> end) {
    WebSocket& socket = *end;
    socket.read([end = std::move(end)](WebSocket::Error error, std::string_view) {
      if (!error) listen(end);
    });
  }
  void returnMessages(WebSocket& server) {
    server.read([this, &server](WebSocket::Error error, std::string_view text) {
      if (error) return;
      message_ = text;
      server.write(message_, [this, &server](WebSocket::Error) { returnMessages(server); });
    });
  }
  void runUntil(const std::function<bool()>& isDone) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!isDone() && std::chrono::steady_clock::now() < end) io_.run_one_until(end);
    ASSERT_TRUE(isDone());
  }

  TestCertificate certificate_;  // for "localhost"
  asio::ssl::context serverTls_{asio::ssl::context::tls_server};
  asio::io_context io_;
  tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  const Pages pages_;
  std::vector<std::unique_ptr<WebSocket>> ends_;
  WebSocket* client_ = nullptr;
  std::string message_;
};

TEST_F(WebSockets, OpenOnlyIfTheCertificateIsTrustedAndForThisHost) {
  EXPECT_FALSE(connect(trusting_, "localhost"));
  EXPECT_TRUE(connect(trusting_, "example.org"));
  EXPECT_TRUE(connect(trusting_, "127.0.0.1"));
  EXPECT_TRUE(connect(trusting_, std::string("local\0host", 10)));
  EXPECT_TRUE(connect(ignorant_, "localhost"));
}

TEST_F(WebSockets, OpenThoughAnAddressOfTheHostNeverAnswers) {
  asio::io_context io;
  tcp::acceptor dead(io, {asio::ip::address_v4::loopback(), 0});
  dead.listen(0);
  tcp::socket waiting(io);  // takes the only place: what comes next is dropped
  waiting.connect(dead.local_endpoint());
  EXPECT_FALSE(connect(trusting_, "localhost", limits, {dead.local_endpoint()}));
}

TEST_F(WebSockets, MayGoWhileAPingIsUnderWay) {
  ASSERT_FALSE(connect(trusting_, "localhost", withPings));
  hangUpOnSleeper();
}

TEST_F(WebSockets, CarryMessagesOfAnyLength) {
  ASSERT_FALSE(connect(trusting_, "localhost"));
  for (const size_t size : {0, 1, 125, 126, 16'383, 16'384, 16'385, 65'536, 900'000}) {
    std::string message(size, ' ');
    for (size_t i = 0; i < size; ++i) message[i] = static_cast<char>('a' + i * i % 23);
    EXPECT_EQ(returned(message), message) << size;
  }
}

}  // namespace
