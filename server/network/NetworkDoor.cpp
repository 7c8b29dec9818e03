#include "server/network/NetworkDoor.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <csignal>
#include <cstring>
#include <ctime>
#include <deque>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "network/Pages.h"
#include "network/WebSocket.h"
#include "server/GameServer.h"
#include "server/network/FairQueue.h"
#include "server/network/ProxyHeader.h"
#include "server/storage/Backups.h"

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using std::chrono::steady_clock;

constexpr WebSocket::Limits socketLimits{64 * 1024, std::chrono::seconds(60)};
constexpr size_t largestBacklog = 1024 * 1024;  // unsent bytes for a client that reads too slowly
constexpr int connectionsPerAddress = 1000;  // high: many players share a mobile network's address
constexpr size_t connectionsInAll = 20000;
constexpr size_t otherFiles = 100;  // open files that aren't connections
constexpr auto timeToLogIn = std::chrono::minutes(5);
constexpr auto timeToArrive = std::chrono::seconds(15);
constexpr int hashingThreads = 2;
constexpr size_t messagesAtOnce = 64;  // handled before answers are released
// Between two times that the log is applied, so that more requests share a commit of the database.
// A statement that needs the tables earlier has to apply what has gathered.
constexpr auto checkpointPause = std::chrono::milliseconds(50);

// Turns an IPv4-mapped IPv6 address into IPv4.
asio::ip::address unmapped(const asio::ip::address& address) {
  if (address.is_v4() || !address.to_v6().is_v4_mapped()) return address;
  return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6());
}

std::set<asio::ip::address> addressesOf(const std::vector<std::string>& texts) {
  std::set<asio::ip::address> addresses;
  for (const std::string& text : texts) {
    error_code wrong;
    addresses.insert(unmapped(asio::ip::make_address(text, wrong)));
    if (wrong) throw std::runtime_error("not an IP address: " + text);
  }
  return addresses;
}

// The key of limits by address. For IPv6 it is the /64 network, since one household has a whole
// one.
std::string networkOf(const asio::ip::address& client) {
  const auto address = unmapped(client);
  if (address.is_v4()) return address.to_string();
  auto bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + 8, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

// Raises the soft limit of open files, one for each connection, to the hard one.
size_t connectionsByFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  getrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur > 2 * otherFiles ? files.rlim_cur - otherFiles : otherFiles;
}

// A queue to the thread that runs `io`. It wakes that thread once for all messages that wait.
template <class T>
class MessageQueue {
 public:
  MessageQueue(asio::io_context& io, std::function<void(std::vector<T>)> take)
      : io_(io), take_(std::move(take)) {}

  void put(T message) {
    const std::lock_guard lock(mutex_);
    if (closed_) return;
    messages_.push_back(std::move(message));
    if (messages_.size() == 1) asio::post(io_, [this] { take_(takeAll()); });
  }
  std::vector<T> takeAll() {
    const std::lock_guard lock(mutex_);
    return std::exchange(messages_, {});
  }
  void close() {
    const std::lock_guard lock(mutex_);
    closed_ = true;
  }

 private:
  asio::io_context& io_;
  const std::function<void(std::vector<T>)> take_;
  std::mutex mutex_;
  std::vector<T> messages_;
  bool closed_ = false;
};

class Connection;

// From the game thread to the network thread of a connection.
struct ToConnection {
  enum class Kind { AskProxy, Secure, Text, ReadNext, Close };
  std::shared_ptr<Connection> to;
  Kind kind = Kind::Text;
  std::string text = {};
};

// From a connection to the game thread.
struct FromConnection {
  enum class Kind { Arrived, Message, Gone };
  Kind kind;
  uint64_t connection = 0;                // Connection::number()
  std::shared_ptr<Connection> from = {};  // not for Gone
  Json message = {};
  std::string address = {};  // for Arrived: the key of limits by address
};

// A network thread: encrypts, sends and receives for its share of the connections.
class Network {
 public:
  Network();
  void stop() {
    io.stop();
    thread_.join();
  }
  asio::io_context io{1};
  MessageQueue<ToConnection> toConnections;

 private:
  asio::executor_work_guard<asio::io_context::executor_type> work_{io.get_executor()};
  std::thread thread_;
};

// A client's socket. Lives on a network thread, as long as an operation on it is pending.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(uint64_t number, Network& network, MessageQueue<FromConnection>& toGame,
             asio::ssl::context& tls, const Pages& pages, WebSocket::Socket socket)
      : number_(number),
        network_(network),
        toGame_(toGame),
        pages_(pages),
        socket_(std::move(socket), tls, socketLimits) {}
  ~Connection() { toGame_.put({FromConnection::Kind::Gone, number_}); }

  uint64_t number() const { return number_; }
  void post(ToConnection::Kind kind, std::string text = {}) {
    network_.toConnections.put({shared_from_this(), kind, std::move(text)});
  }

  void take(ToConnection message) {
    switch (message.kind) {
      case ToConnection::Kind::AskProxy:
        return askProxy();
      case ToConnection::Kind::Secure:
        return secure();
      case ToConnection::Kind::Text:
        return send(std::move(message.text));
      case ToConnection::Kind::ReadNext:
        readsNext_ = true;
        return readNext();
      case ToConnection::Kind::Close:
        return socket_.close();
    }
  }

 private:
  // The PROXY header comes before TLS.
  void askProxy() {
    socket_.openWithin(timeToArrive);
    readHeader();
  }

  void readHeader() {
    socket_.readPlain(header_.missing(),
                      [self = shared_from_this()](error_code error, std::string_view part) {
                        if (!error) self->takeHeader(part);
                      });
  }

  void takeHeader(std::string_view part) {
    if (!header_.add(part)) return;
    if (header_.missing()) return readHeader();
    const auto& client = header_.address();
    toGame_.put({.kind = FromConnection::Kind::Arrived,
                 .connection = number_,
                 .from = shared_from_this(),
                 .address = client ? networkOf(asio::ip::make_address(*client)) : "proxy"});
  }

  void secure() {
    socket_.openWithin(timeToArrive);
    socket_.accept(pages_, [self = shared_from_this()](error_code error) {
      if (!error) self->read();
    });
  }

  // The game thread asks for the next message once it has answered this one, so a client can't
  // queue up work.
  void read() {
    socket_.read([self = shared_from_this()](error_code error, std::string_view text) {
      if (error) return;
      self->toGame_.put({.kind = FromConnection::Kind::Message,
                         .connection = self->number_,
                         .from = self,
                         .message = GameServer::Client::read(text)});
    });
  }

  // Only once the answer has left: a client that doesn't read can't ask for more.
  void readNext() {
    if (outgoing_.empty() && std::exchange(readsNext_, false)) read();
  }

  void send(std::string text) {
    backlog_ += text.size();
    if (backlog_ > largestBacklog) return socket_.close();
    outgoing_.push_back(std::move(text));
    if (outgoing_.size() == 1) write();
  }

  void write() {
    socket_.write(outgoing_.front(), [self = shared_from_this()](error_code error) {
      if (error) return;
      self->backlog_ -= self->outgoing_.front().size();
      self->outgoing_.pop_front();
      if (self->outgoing_.empty())
        self->readNext();
      else
        self->write();
    });
  }

  const uint64_t number_;
  Network& network_;
  MessageQueue<FromConnection>& toGame_;
  const Pages& pages_;
  WebSocket socket_;
  ProxyHeader header_;
  std::deque<std::string> outgoing_;
  size_t backlog_ = 0;
  bool readsNext_ = false;
};

Network::Network()
    : toConnections(io,
                    [](std::vector<ToConnection> messages) {
                      for (ToConnection& message : messages) {
                        Connection& connection = *message.to;
                        connection.take(std::move(message));
                      }
                    }),
      thread_([this] { io.run(); }) {}

}  // namespace

struct NetworkDoor::Impl {
  Impl(GameServer& server, const Settings& settings);
  ~Impl();
  void accept();
  void begin(WebSocket::Socket socket, Network& network);
  void take(std::vector<FromConnection> messages);
  void handleMessages();
  void arrive(std::shared_ptr<Connection> connection, const std::string& address);
  bool hasRoom(const std::string& address);
  void release();
  void checkpoint();
  void tick();
  void work();
  void disconnectIdle();
  void startSlowWork();
  void backUp();
  void backUpWhenAsked();

  class RemoteClient;
  using SlowWork = std::function<void()>;

  GameServer& server;
  const Settings settings;
  const std::set<asio::ip::address> proxies = addressesOf(settings.proxies);
  const size_t mostConnections = std::min(connectionsInAll, connectionsByFiles());
  asio::ssl::context tls{asio::ssl::context::tls_server};
  const Pages pages = settings.pages.empty() ? Pages() : Pages(settings.pages);

  MessageQueue<FromConnection> fromConnections{
      io, [this](auto messages) { take(std::move(messages)); }};
  std::vector<std::unique_ptr<Network>>
      networks;  // destroyed after everything that holds a connection

  // Everything from here on belongs to the game thread, which calls run().
  std::map<std::string, int> addresses;  // the number of clients by address
  asio::io_context io{1};
  std::deque<FromConnection> unread;
  std::map<uint64_t, std::shared_ptr<RemoteClient>>
      clients;  // by connection number, so the oldest first
  uint64_t lastConnection = 0;

  // Group commit: messages to clients are held until the changes behind them are durable. One
  // transaction and one flush serve all that gathered during the last flush.
  std::vector<ToConnection> held;
  bool flushing = false;
  bool checkpointing = false;
  steady_clock::time_point nextCheckpoint{};
  bool working = false;

  FairQueue<SlowWork> slowWork;
  int idleSlowThreads = hashingThreads;
  std::unique_ptr<Backups> backups;
  bool backingUp = false;
  Time lastBackup = 0;

  tcp::acceptor acceptor{io};
  asio::steady_timer pause{io}, clock{io};
  asio::signal_set endSignals{io, SIGINT, SIGTERM, SIGHUP}, backupSignal{io, SIGUSR1};
  asio::thread_pool hashing{hashingThreads}, disk{1}, maintenance{1}, copying{1};
};

// A client over the network, on the game thread.
class NetworkDoor::Impl::RemoteClient : public GameServer::Client,
                                        public std::enable_shared_from_this<RemoteClient> {
 public:
  RemoteClient(Impl& door, const std::shared_ptr<Connection>& connection, std::string address)
      : GameServer::Client(door.server, address),
        door_(door),
        address_(std::move(address)),
        connection_(connection) {
    ++door_.addresses[address_];
  }
  ~RemoteClient() override {
    if (--door_.addresses[address_] == 0) door_.addresses.erase(address_);
  }

  steady_clock::duration age() const { return steady_clock::now() - since_; }
  void disconnect() {
    if (const auto connection = connection_.lock()) connection->post(ToConnection::Kind::Close);
  }

  void take(const FromConnection& message) {
    asking_ = message.from;
    receive(message.message);
    if (!working_) readNext();
  }

 private:
  void readNext() {
    door_.held.push_back({std::exchange(asking_, {}), ToConnection::Kind::ReadNext});
  }

  void send(const std::string& text) override {
    if (auto connection = connection_.lock()) {
      door_.held.push_back({std::move(connection), ToConnection::Kind::Text, text});
    }
  }

  void runElsewhere(std::function<void()> work, std::function<void()> finish) override {
    working_ = true;
    auto slowly = [self = shared_from_this(), work = std::move(work), finish = std::move(finish)] {
      bool failed = false;
      try {
        work();
      } catch (const std::bad_alloc&) {
        failed = true;  // out of memory: disconnected, the client tries again later
      }
      asio::post(self->door_.io, [self, finish, failed] { self->resume(finish, failed); });
    };
    door_.slowWork.add(address_, std::move(slowly));
    door_.startSlowWork();
  }

  void resume(const std::function<void()>& finish, bool failed) {
    ++door_.idleSlowThreads;
    door_.startSlowWork();
    working_ = false;
    if (failed) {
      disconnect();
      return asking_.reset();
    }
    finish();
    readNext();
    door_.release();
  }

  Impl& door_;
  const std::string address_;
  const steady_clock::time_point since_ = steady_clock::now();
  const std::weak_ptr<Connection> connection_;
  std::shared_ptr<Connection> asking_;  // keeps the connection alive until the answer
  bool working_ = false;
};

NetworkDoor::Impl::Impl(GameServer& server, const Settings& settings)
    : server(server), settings(settings) {
  if (!settings.backups.empty()) {
    backups = std::make_unique<Backups>(server.storage(), settings.backups);
    lastBackup = backups->last();
  }
  tls.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                  asio::ssl::context::no_tlsv1_1);
  error_code failed;
  tls.use_certificate_chain_file(settings.certificate, failed);
  if (failed) throw std::runtime_error("no certificate in " + settings.certificate.string());
  tls.use_private_key_file(settings.key, asio::ssl::context::pem, failed);
  if (failed) throw std::runtime_error("no key of the certificate in " + settings.key.string());

  error_code withoutV6;
  acceptor.open(tcp::v6(), withoutV6);
  if (withoutV6)
    acceptor.open(tcp::v4());
  else
    acceptor.set_option(asio::ip::v6_only(false));
  acceptor.set_option(asio::socket_base::reuse_address(true));
  acceptor.bind({withoutV6 ? tcp::v4() : tcp::v6(), settings.port}, failed);
  if (failed) {
    throw std::runtime_error("port " + std::to_string(settings.port) + " can't be used (" +
                             failed.message() + "): name another one by --port");
  }
  acceptor.listen();

  const int cores = static_cast<int>(std::thread::hardware_concurrency());
  const int threads = settings.threads ? settings.threads : std::clamp(cores / 2, 1, 4);
  for (int i = 0; i < threads; ++i) networks.push_back(std::make_unique<Network>());
}

NetworkDoor::Impl::~Impl() {
  hashing.join();
  copying.join();
  disk.join();  // it may still be flushing the log
  maintenance.join();
  for (const auto& network : networks) network->stop();
  fromConnections.close();
  fromConnections.takeAll();
}

void NetworkDoor::Impl::accept() {
  Network& network = *networks[lastConnection % networks.size()];
  acceptor.async_accept(network.io, [this, &network](error_code error, WebSocket::Socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {  // such as too many open files: give the others time to close theirs
      pause.expires_after(std::chrono::milliseconds(100));
      return pause.async_wait([this](error_code) { accept(); });
    }
    begin(std::move(socket), network);
    accept();
  });
}

void NetworkDoor::Impl::begin(WebSocket::Socket socket, Network& network) {
  error_code gone;
  const auto peer = socket.remote_endpoint(gone);
  // With Nagle's algorithm the end of a large answer would wait for an acknowledgement.
  if (!gone) socket.set_option(tcp::no_delay(true), gone);
  if (gone) return;
  auto connection = std::make_shared<Connection>(++lastConnection, network, fromConnections, tls,
                                                 pages, std::move(socket));
  if (proxies.contains(unmapped(peer.address()))) {
    connection->post(ToConnection::Kind::AskProxy);
  } else {
    arrive(std::move(connection), networkOf(peer.address()));
  }
}

void NetworkDoor::Impl::arrive(std::shared_ptr<Connection> connection, const std::string& address) {
  if (!hasRoom(address)) return connection->post(ToConnection::Kind::Close);
  clients[connection->number()] = std::make_shared<RemoteClient>(*this, connection, address);
  connection->post(ToConnection::Kind::Secure);
}

// When the server is full, the oldest client that hasn't logged in is disconnected to make room.
bool NetworkDoor::Impl::hasRoom(const std::string& address) {
  const auto known = addresses.find(address);
  if (known != addresses.end() && known->second >= connectionsPerAddress) return false;
  if (clients.size() < mostConnections) return true;
  for (auto client = clients.begin(); client != clients.end(); ++client) {
    if (client->second->isPlaying()) continue;
    if (client->second->age() < timeToArrive) return false;
    client->second->disconnect();
    clients.erase(client);
    return true;
  }
  return false;
}

void NetworkDoor::Impl::take(std::vector<FromConnection> messages) {
  const bool isReading = !unread.empty();
  std::move(messages.begin(), messages.end(), std::back_inserter(unread));
  if (!isReading) handleMessages();
}

void NetworkDoor::Impl::handleMessages() {
  for (size_t i = 0; i < messagesAtOnce && !unread.empty(); ++i) {
    const FromConnection message = std::move(unread.front());
    unread.pop_front();
    if (message.kind == FromConnection::Kind::Arrived) {
      arrive(message.from, message.address);
    } else if (const auto client = clients.find(message.connection); client != clients.end()) {
      if (message.kind == FromConnection::Kind::Message)
        client->second->take(message);
      else
        clients.erase(client);
    }
  }
  release();
  if (!unread.empty()) asio::post(io, [this] { handleMessages(); });
}

void NetworkDoor::Impl::release() {
  if (flushing || held.empty()) return;
  Storage& storage = server.storage();
  const auto start = steady_clock::now();
  storage.commitGroup();
  server.tellTime("committing", steady_clock::now() - start);
  flushing = true;
  asio::post(disk, [this, &storage, messages = std::exchange(held, {})]() mutable {
    std::exception_ptr failure;
    try {
      storage.flush();
      for (ToConnection& message : messages)
        message.to->post(message.kind, std::move(message.text));
    } catch (...) {
      failure = std::current_exception();
    }
    messages.clear();
    asio::post(io, [this, failure] {
      if (failure) std::rethrow_exception(failure);
      flushing = false;
      release();
      checkpoint();
    });
  });
}

void NetworkDoor::Impl::checkpoint() {
  if (checkpointing || steady_clock::now() < nextCheckpoint) return;
  checkpointing = true;
  asio::post(maintenance, [this] {
    std::exception_ptr failure;
    try {
      server.storage().checkpoint();
    } catch (...) {
      failure = std::current_exception();
    }
    asio::post(io, [this, failure] {
      if (failure) std::rethrow_exception(failure);
      checkpointing = false;
      nextCheckpoint = steady_clock::now() + checkpointPause;
    });
  });
}

// Does what is due by the clock, also while no requests come.
void NetworkDoor::Impl::tick() {
  server.storage().checkConnection();
  server.tick();
  if (!std::exchange(working, true)) work();
  release();
  checkpoint();
  disconnectIdle();
  if (backups && std::time(nullptr) >= lastBackup + days(1)) backUp();
  clock.expires_after(std::chrono::seconds(1));
  clock.async_wait([this](error_code error) {
    if (!error) tick();
  });
}

// Whatever has come meanwhile is handled before the next portion.
void NetworkDoor::Impl::work() {
  working = server.work();
  release();
  if (working) asio::post(io, [this] { work(); });
}

// A client with a player in front of it reconnects by itself.
void NetworkDoor::Impl::disconnectIdle() {
  for (const auto& [number, client] : clients) {
    if (client->age() < timeToLogIn) return;  // the others are younger
    if (!client->isPlaying()) client->disconnect();
  }
}

void NetworkDoor::Impl::startSlowWork() {
  while (idleSlowThreads > 0) {
    auto work = slowWork.next();
    if (!work) return;
    --idleSlowThreads;
    asio::post(hashing, std::move(*work));
  }
}

void NetworkDoor::Impl::backUp() {
  if (std::exchange(backingUp, true)) return;
  lastBackup = std::time(nullptr);
  asio::post(copying, [this, now = lastBackup] {
    try {
      backups->make(now);
    } catch (const std::exception& error) {
      std::cerr << "No backup was made: " << error.what() << std::endl;
    }
    asio::post(io, [this] { backingUp = false; });
  });
}

void NetworkDoor::Impl::backUpWhenAsked() {
  backupSignal.async_wait([this](error_code error, int) {
    if (error) return;
    backUp();
    backUpWhenAsked();
  });
}

NetworkDoor::NetworkDoor(GameServer& server, const Settings& settings)
    : impl_(std::make_unique<Impl>(server, settings)) {}

NetworkDoor::~NetworkDoor() = default;

uint16_t NetworkDoor::port() const {
  return impl_->acceptor.local_endpoint().port();
}

void NetworkDoor::run() {
  impl_->endSignals.async_wait([this](error_code error, int signal) {
    if (error) return;
    std::cerr << "The server ends: it was asked to by " << strsignal(signal) << std::endl;
    impl_->io.stop();
  });
  if (impl_->backups) impl_->backUpWhenAsked();
  impl_->accept();
  impl_->tick();
  impl_->io.run();
}

void NetworkDoor::stop() {
  impl_->io.stop();
}
