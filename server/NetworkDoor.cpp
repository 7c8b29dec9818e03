#include "server/NetworkDoor.h"

#include <fcntl.h>
#include <unistd.h>

#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <map>

#include "server/GameServer.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using boost::system::error_code;

constexpr size_t longestMessage = 64 * 1024;
constexpr size_t longestBacklog = 4 * 1024 * 1024;  // of a client that doesn't read
constexpr int connectionsPerAddress = 200;
constexpr int connectionsInAll = 20000;
constexpr int hashingThreads = 2;

// Whom limits apply to: an address or, as one household has many of the new ones, their network.
std::string networkOf(const asio::ip::address& address) {
  if (address.is_v4()) return address.to_string();
  const auto v6 = address.to_v6();
  if (v6.is_v4_mapped()) return asio::ip::make_address_v4(asio::ip::v4_mapped, v6).to_string();
  auto bytes = v6.to_bytes();
  std::fill(bytes.begin() + 8, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

}  // namespace

struct NetworkDoor::Impl {
  Impl(GameServer& server, const Settings& settings);
  ~Impl() {
    disk.join();  // it may still be synchronizing the log
    close(log);
  }
  void accept();
  void tick();
  void release();

  class Connection;

  GameServer& server;
  std::map<std::string, int> connections;  // by address
  int connectionCount = 0;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::io_context io{1};  // holds the connections: it goes before what they use
  tcp::acceptor acceptor{io};
  asio::steady_timer pause{io};
  asio::steady_timer clock{io};
  asio::signal_set signals{io, SIGINT, SIGTERM};
  // An answer leaves only when its changes would outlive a power cut. One synchronization serves
  // all answers that have come together since the last one.
  std::vector<std::pair<std::shared_ptr<Connection>, std::string>> held;
  bool synchronizing = false;
  int log = -1;

  asio::thread_pool hashing{hashingThreads};
  asio::thread_pool disk{1};
};

// One client. It lives as long as something is under way on it.
class NetworkDoor::Impl::Connection : public GameServer::Line,
                                      public std::enable_shared_from_this<Connection> {
 public:
  Connection(Impl& door, tcp::socket socket, std::string address)
      : Line(door.server, address),
        door_(door),
        address_(std::move(address)),
        stream_(std::move(socket), door.tls) {
    ++door_.connections[address_];
    ++door_.connectionCount;
  }
  ~Connection() override {
    if (--door_.connections[address_] == 0) door_.connections.erase(address_);
    --door_.connectionCount;
  }

  void start() {
    beast::get_lowest_layer(stream_).expires_after(std::chrono::seconds(15));
    stream_.next_layer().async_handshake(asio::ssl::stream_base::server,
                                         [self = shared_from_this()](error_code error) {
                                           if (!error) self->openWebSocket();
                                         });
  }

  void sendNow(std::string text) {
    backlog_ += text.size();
    if (backlog_ > longestBacklog) return beast::get_lowest_layer(stream_).close();
    outgoing_.push_back(std::move(text));
    if (outgoing_.size() == 1) write();
  }

 private:
  void openWebSocket() {
    beast::get_lowest_layer(stream_).expires_never();
    auto timeouts = beast::websocket::stream_base::timeout::suggested(beast::role_type::server);
    timeouts.idle_timeout = std::chrono::seconds(60);
    stream_.set_option(timeouts);
    stream_.read_message_max(longestMessage);
    stream_.async_accept([self = shared_from_this()](error_code error) {
      if (!error) self->read();
    });
  }

  // The next message is read only after this one was handled: nobody can pile up work.
  void read() {
    stream_.async_read(buffer_, [self = shared_from_this()](error_code error, size_t) {
      if (error) return;
      const std::string text = beast::buffers_to_string(self->buffer_.data());
      self->buffer_.clear();
      self->working_ = false;
      self->receive(text);
      if (!self->working_) self->read();
    });
  }

  void runElsewhere(std::function<void()> work, std::function<void()> goOn) override {
    working_ = true;
    asio::post(door_.hashing, [self = shared_from_this(), work = std::move(work),
                               goOn = std::move(goOn)]() mutable {
      bool failed = false;
      try {
        work();
      } catch (const std::bad_alloc&) {
        failed = true;  // the client is let go, and comes again
      }
      auto& io = self->door_.io;
      asio::post(io, [self = std::move(self), goOn = std::move(goOn), failed] {
        if (failed) return;
        goOn();
        self->read();
      });
    });
  }

  void send(const std::string& text) override {
    door_.held.emplace_back(shared_from_this(), text);
    door_.release();
  }

  void write() {
    stream_.async_write(asio::buffer(outgoing_.front()),
                        [self = shared_from_this()](error_code error, size_t) {
                          if (error) return;
                          self->backlog_ -= self->outgoing_.front().size();
                          self->outgoing_.pop_front();
                          if (!self->outgoing_.empty()) self->write();
                        });
  }

  Impl& door_;
  std::string address_;
  beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>> stream_;
  beast::flat_buffer buffer_;
  std::deque<std::string> outgoing_;
  size_t backlog_ = 0;
  bool working_ = false;
};

NetworkDoor::Impl::Impl(GameServer& server, const Settings& settings)
    : server(server), log(open(server.storage().log().c_str(), O_RDWR | O_CLOEXEC)) {
  if (log < 0) throw StorageError("can't open " + server.storage().log().string());
  tls.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                  asio::ssl::context::no_tlsv1_1);
  tls.use_certificate_chain_file(settings.certificate);
  tls.use_private_key_file(settings.key, asio::ssl::context::pem);

  error_code withoutV6;
  acceptor.open(tcp::v6(), withoutV6);
  if (withoutV6)
    acceptor.open(tcp::v4());
  else
    acceptor.set_option(asio::ip::v6_only(false));
  acceptor.set_option(asio::socket_base::reuse_address(true));
  acceptor.bind({withoutV6 ? tcp::v4() : tcp::v6(), settings.port});
  acceptor.listen();
}

void NetworkDoor::Impl::accept() {
  acceptor.async_accept([this](error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    error_code gone;
    const auto peer = socket.remote_endpoint(gone);
    if (!error && !gone) {
      const std::string address = networkOf(peer.address());
      const auto known = connections.find(address);
      const int open = known == connections.end() ? 0 : known->second;
      if (open < connectionsPerAddress && connectionCount < connectionsInAll) {
        std::make_shared<Connection>(*this, std::move(socket), address)->start();
      }
    }
    if (error) {  // such as too many open files: give the others time to close theirs
      pause.expires_after(std::chrono::milliseconds(100));
      return pause.async_wait([this](error_code) { accept(); });
    }
    accept();
  });
}

void NetworkDoor::Impl::release() {
  if (synchronizing) return;
  synchronizing = true;
  asio::post(disk, [this, answers = std::exchange(held, {})]() mutable {
    const bool safe = fdatasync(log) == 0;
    asio::post(io, [this, safe, answers = std::move(answers)]() mutable {
      if (!safe) throw StorageError("can't write " + server.storage().log().string());
      for (auto& [connection, text] : answers) connection->sendNow(std::move(text));
      synchronizing = false;
      if (!held.empty()) release();
    });
  });
}

// Lets the server do what is due by the clock, even if nobody asks for anything.
void NetworkDoor::Impl::tick() {
  server.tick();
  clock.expires_after(std::chrono::seconds(1));
  clock.async_wait([this](error_code error) {
    if (!error) tick();
  });
}

NetworkDoor::NetworkDoor(GameServer& server, const Settings& settings)
    : impl_(std::make_unique<Impl>(server, settings)) {}

NetworkDoor::~NetworkDoor() = default;

uint16_t NetworkDoor::port() const {
  return impl_->acceptor.local_endpoint().port();
}

void NetworkDoor::run() {
  impl_->signals.async_wait([this](error_code error, int) {
    if (!error) impl_->io.stop();
  });
  impl_->accept();
  impl_->tick();
  impl_->io.run();
}

void NetworkDoor::stop() {
  impl_->io.stop();
}
