#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "network/Pages.h"
#include "network/WebSocket.h"
#include "tests/client/TestCertificate.h"

// Built and run by tools/fuzz: the input is what a hostile client does, step by step.

namespace {

namespace asio = boost::asio;

constexpr WebSocket::Limits limits{64 * 1024, std::chrono::seconds(60)};
constexpr std::string_view upgrade =
    "GET / HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
    "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n";

// The server's end returns each message.
class Echo : public std::enable_shared_from_this<Echo> {
 public:
  Echo(WebSocket::Socket socket, asio::ssl::context& tls)
      : socket_(std::move(socket), tls, limits) {}

  void begin(const Pages& pages) {
    socket_.openWithin(std::chrono::seconds(15));
    socket_.accept(pages, [self = shared_from_this()](WebSocket::Error error) {
      if (!error) self->read();
    });
  }

 private:
  void read() {
    socket_.read([self = shared_from_this()](WebSocket::Error error, std::string_view text) {
      if (error) return;
      self->text_ = text;
      self->socket_.write(self->text_, [self](WebSocket::Error error) {
        if (!error) self->read();
      });
    });
  }

  WebSocket socket_;
  std::string text_;
};

struct Server {
  Server() {
    tls.use_certificate_chain_file(certificate.certificate());
    tls.use_private_key_file(certificate.key(), asio::ssl::context::pem);
    std::ofstream(folder / "index.html") << std::string(40'000, 'x');
    pages = Pages(folder / "");
  }
  TestCertificate certificate;
  TestFolder folder;
  Pages pages;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::io_context io{1};
};

class Client {
 public:
  Client(Server& server, std::string_view steps) : server_(server), steps_(steps) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends) != 0) std::abort();
    socket_ = ends[0];
    WebSocket::Socket socket(server.io);
    socket.assign(asio::ip::tcp::v4(), ends[1]);
    const auto echo = std::make_shared<Echo>(std::move(socket), server.tls);
    echo_ = echo;
    echo->begin(server.pages);
    static SSL_CTX* const context = SSL_CTX_new(TLS_client_method());
    tls_ = SSL_new(context);
    SSL_set_bio(tls_, BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
    SSL_set_connect_state(tls_);
  }
  ~Client() {
    if (socket_ >= 0) close(socket_);
    SSL_free(tls_);
  }

  void play() {
    if (next() % 4 == 0) SSL_set_max_proto_version(tls_, TLS1_2_VERSION);
    if (next() % 4 != 0) {
      while (!SSL_is_init_finished(tls_) && turns_ < 10) step(0);
    }
    while (!steps_.empty() && socket_ >= 0) step(next());
    if (socket_ >= 0) close(socket_);
    socket_ = -1;
    run();
    if (!echo_.expired()) {
      std::fputs("a connection outlives its client\n", stderr);
      std::abort();
    }
  }

 private:
  unsigned next() {
    if (steps_.empty()) return 0;
    const auto byte = static_cast<unsigned char>(steps_.front());
    steps_.remove_prefix(1);
    return byte;
  }
  std::string text(size_t size) {
    const std::string taken(steps_.substr(0, size));
    steps_.remove_prefix(taken.size());
    return taken;
  }

  void step(unsigned what) {
    ++turns_;
    switch (what % 16) {
      case 0:
        SSL_do_handshake(tls_);
        break;
      case 1:
        say(text(next()));
        break;
      case 2:
        say(std::string(upgrade));
        break;
      case 3:
        say(frame(next(), text(next())));
        break;
      case 4:
        say(frame(next(), std::string(next() * 300, 'm')));
        break;
      case 5:
        say(std::string(next() * 500, 'a'));
        break;
      case 6:
        outgoing_ += text(next());  // without TLS
        break;
      case 7:
        if (SSL_is_init_finished(tls_)) SSL_key_update(tls_, SSL_KEY_UPDATE_REQUESTED);
        say("\n");
        break;
      case 8:
        SSL_shutdown(tls_);
        break;
      case 9:
        shutdown(socket_, next() % 2 ? SHUT_WR : SHUT_RD);
        break;
      case 10:
        pieces_ = next() + 1;
        break;
      case 11:
        flip_ = int(next() * 4);
        break;
      case 12:
        reads_ = !reads_;
        break;
      case 13:
        for (unsigned i = next(); i > 0; --i) say("r");  // a record each
        break;
      case 14:
        repeats_ = true;
        break;
      case 15:
        cut_ = next();
        break;
    }
    deliver();
  }

  // Masked by zeros.
  static std::string frame(unsigned head, const std::string& content) {
    std::string frame{char(head)};
    if (content.size() < 126) {
      frame += char(128 + content.size());
    } else if (content.size() < 65536) {
      frame += {char(128 + 126), char(content.size() / 256), char(content.size() % 256)};
    } else {
      frame += {char(128 + 127),
                0,
                0,
                0,
                0,
                0,
                char(content.size() / 65536),
                char(content.size() / 256 % 256),
                char(content.size() % 256)};
    }
    return frame + std::string(4, '\0') + content;
  }

  void say(const std::string& text) {
    if (!text.empty()) SSL_write(tls_, text.data(), int(text.size()));
  }

  void deliver() {
    char part[16384];
    for (int size; (size = BIO_read(SSL_get_wbio(tls_), part, sizeof(part))) > 0;)
      outgoing_.append(part, size_t(size));
    if (flip_ >= 0 && !outgoing_.empty())
      outgoing_[size_t(std::exchange(flip_, -1)) % outgoing_.size()] ^= 1;
    if (cut_ && !outgoing_.empty())
      outgoing_.resize(outgoing_.size() - std::min(outgoing_.size(), std::exchange(cut_, 0)));
    if (!outgoing_.empty() && std::exchange(repeats_, false))
      outgoing_ += outgoing_.substr(0, 100'000);
    for (int tries = 0; !outgoing_.empty() && tries < 300; ++tries) {
      const size_t size = tries < 100 ? std::min(outgoing_.size(), pieces_) : outgoing_.size();
      const ssize_t sent = send(socket_, outgoing_.data(), size, MSG_NOSIGNAL);
      if (sent > 0) outgoing_.erase(0, size_t(sent));
      run();
      if (sent < 0 && errno != EAGAIN) outgoing_.clear();
      if (sent < 0 && !reads_) break;
      listen();
    }
    run();
    listen();
  }

  void listen() {
    char part[16384];
    for (ssize_t size; reads_ && (size = recv(socket_, part, sizeof(part), 0)) > 0; run())
      BIO_write(SSL_get_rbio(tls_), part, int(size));
    if (SSL_is_init_finished(tls_)) {
      while (SSL_read(tls_, part, sizeof(part)) > 0) continue;
    }
  }

  void run() {
    server_.io.restart();
    server_.io.poll();
  }

  Server& server_;
  std::string_view steps_;
  std::weak_ptr<Echo> echo_;
  SSL* tls_ = nullptr;
  int socket_ = -1;
  std::string outgoing_;  // encrypted
  int turns_ = 0;
  // What happens to it on its way.
  size_t pieces_ = 100'000, cut_ = 0;
  int flip_ = -1;
  bool reads_ = true, repeats_ = false;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Server server;
  Client(server, {reinterpret_cast<const char*>(data), size}).play();
  return 0;
}
