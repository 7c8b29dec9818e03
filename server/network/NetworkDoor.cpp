#include "server/network/NetworkDoor.h"

#include <sys/resource.h>

#include <algorithm>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <csignal>
#include <cstring>
#include <ctime>
#include <deque>
#include <fstream>
#include <iostream>
#include <map>
#include <set>

#include "network/Pages.h"
#include "server/GameServer.h"
#include "server/Log.h"
#include "server/network/Addresses.h"
#include "server/network/Connection.h"
#include "server/network/FairQueue.h"
#include "server/network/NetworkQueue.h"
#include "server/storage/Backups.h"

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using std::chrono::steady_clock;

constexpr size_t connectionsPerAddress = 1000;  // high: many share a mobile network's address
constexpr size_t connectionsInAll = 20000;
constexpr size_t shareOfAnAddress = 4;  // at most a quarter of all, where there are few
constexpr size_t otherFiles = 100;      // open files that aren't connections
constexpr auto timeToLogIn = std::chrono::minutes(5);
constexpr std::time_t timeToRenew = days(14);  // the certificate
constexpr int hashingThreads = 2;
constexpr int slowWorkPerAddress = 200;  // waiting: some seconds' work
// Handled before answers are released. Those who asked for little don't wait for many who ask for
// much.
constexpr size_t messagesAtOnce = 64;
constexpr auto timeAtOnce = std::chrono::milliseconds(2);
// Between two times that the log is applied, so that more requests share a commit of the database.
// A statement that needs the tables earlier has to apply what has gathered.
constexpr auto checkpointPause = std::chrono::milliseconds(50);

// Raises the soft limit of open files, one for each connection, to the hard one.
size_t connectionsByFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  getrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur > 2 * otherFiles ? files.rlim_cur - otherFiles : otherFiles;
}

// As nohup and scripts have it: what they start in the background outlives its terminal.
bool isIgnored(int signal) {
  struct sigaction action {};
  sigaction(signal, nullptr, &action);
  return action.sa_handler == SIG_IGN;
}

void mustBeReadable(const std::filesystem::path& file) {
  if (std::ifstream(file)) return;
  throw std::runtime_error("can't read " + file.string() + ": " + std::strerror(errno));
}

// No client connects if the certificate doesn't hold. Empty as long as all is well after `later`.
std::string whatIsWrongWith(const std::filesystem::path& file, asio::ssl::context& tls,
                            std::time_t later = 0) {
  const X509* certificate = SSL_CTX_get0_certificate(tls.native_handle());
  std::time_t time = std::time(nullptr) + later;
  if (X509_cmp_time(X509_get0_notBefore(certificate), &time) > 0) {
    return "the certificate in " + file.string() + " doesn't hold yet: is the clock right?";
  }
  if (X509_cmp_time(X509_get0_notAfter(certificate), &time) > 0) return "";
  std::tm end{};
  char day[11];
  ASN1_TIME_to_tm(X509_get0_notAfter(certificate), &end);
  std::strftime(day, sizeof day, "%F", &end);
  return "the certificate in " + file.string() + " holds until " + day +
         ": put a new one there and start the server again";
}

}  // namespace

struct NetworkDoor::Impl {
  Impl(GameServer& server, const Settings& settings);
  ~Impl();
  void accept();
  void begin(WebSocket::Socket socket, NetworkThread& network);
  void take(std::vector<FromConnection> messages);
  void handleMessages();
  void arrive(std::shared_ptr<Connection> connection, const Origin& origin);
  bool hasRoom(const Origin& origin);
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
  // All who come from an address, or from the network around it. They take turns with those from
  // elsewhere, and share what one of them may take.
  struct Neighbours {
    size_t clients = 0;
    int slowWork = 0;
    int64_t lastMessage = 0;
  };
  struct Unread {
    std::shared_ptr<RemoteClient> client;
    FromConnection message;
  };

  GameServer& server;
  const Settings settings;
  const std::set<asio::ip::address> proxies = addressesOf(settings.proxies);
  const size_t mostConnections = std::min(connectionsInAll, connectionsByFiles());
  asio::ssl::context tls{asio::ssl::context::tls_server};
  const Pages pages = settings.pages.empty() ? Pages() : Pages(settings.pages);

  MessageQueue<FromConnection> fromConnections{
      io, [this](auto messages) { take(std::move(messages)); }};
  std::vector<std::unique_ptr<NetworkThread>>
      networks;  // destroyed after everything that holds a connection

  // Everything from here on belongs to the game thread, which calls run().
  std::map<std::string, Neighbours> neighbours;  // by address or network
  asio::io_context io{1};
  FairQueue<Unread> unread;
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

  NetworkQueue<SlowWork> slowWork;
  int idleSlowThreads = hashingThreads;
  bool backingUp = false;
  bool backsUpAgain = false;  // somebody has asked meanwhile
  Time lastBackup = 0;
  steady_clock::time_point nextLook{};  // at the certificate

  tcp::acceptor acceptor{io};
  asio::steady_timer pause{io}, clock{io};
  asio::signal_set endSignals{io, SIGTERM}, backupSignal{io, SIGUSR1};
  asio::thread_pool hashing{hashingThreads}, disk{1}, maintenance{1}, copying{1};
};

// A client over the network, on the game thread.
class NetworkDoor::Impl::RemoteClient : public GameServer::Client,
                                        public std::enable_shared_from_this<RemoteClient> {
 public:
  RemoteClient(Impl& door, const std::shared_ptr<Connection>& connection, const Origin& origin)
      : GameServer::Client(door.server, origin),
        door_(door),
        origin_(origin),
        connection_(connection) {
    for (const std::string& network : {origin.address, origin.around}) {
      if (network.empty()) continue;
      networks_.push_back(&*door_.neighbours.try_emplace(network).first);
      ++neighbours().clients;
    }
  }
  ~RemoteClient() override {
    for (auto* network : networks_) {
      if (--network->second.clients == 0) door_.neighbours.erase(network->first);
    }
  }

  // Of the largest network.
  Neighbours& neighbours() const { return networks_.back()->second; }

  steady_clock::duration age() const { return steady_clock::now() - since_; }
  void disconnect() {
    if (const auto connection = connection_.lock()) connection->post(ToConnection::Kind::Close);
  }

  void take(const FromConnection& message) {
    asking_ = message.from;
    receive(message.longMessage.empty() ? message.message : read(message.longMessage));
    if (!working_) readNext();
  }

 private:
  void readNext() {
    using Kind = ToConnection::Kind;
    door_.held.push_back(
        {std::exchange(asking_, {}), isLoggedIn() ? Kind::ReadNext : Kind::ReadShort});
  }

  void send(const std::string& text) override {
    if (auto connection = connection_.lock()) {
      door_.held.push_back({std::move(connection), ToConnection::Kind::Text, text});
    }
  }

  void runElsewhere(std::function<void()> work, std::function<void()> finish) override {
    working_ = true;
    if (neighbours().slowWork >= slowWorkPerAddress) {
      disconnect();  // it tries again later
      return asking_.reset();
    }
    ++neighbours().slowWork;
    auto slowly = [self = shared_from_this(), connection = asking_.get(), work = std::move(work),
                   finish = std::move(finish)] {
      const bool isAwaited = !connection->hasHungUp();
      if (isAwaited) work();
      asio::post(self->door_.io, [self, finish, isAwaited] { self->resume(finish, isAwaited); });
    };
    door_.slowWork.add(origin_, std::move(slowly));
    door_.startSlowWork();
  }

  void resume(const std::function<void()>& finish, bool isAwaited) {
    ++door_.idleSlowThreads;
    --neighbours().slowWork;
    door_.startSlowWork();
    working_ = false;
    if (!isAwaited) {
      disconnect();
      return asking_.reset();
    }
    finish();
    readNext();
    door_.release();
  }

  Impl& door_;
  const Origin origin_;
  std::vector<std::pair<const std::string, Neighbours>*> networks_;  // the largest last
  const steady_clock::time_point since_ = steady_clock::now();
  const std::weak_ptr<Connection> connection_;
  std::shared_ptr<Connection> asking_;  // keeps the connection alive until the answer
  bool working_ = false;
};

NetworkDoor::Impl::Impl(GameServer& server, const Settings& settings)
    : server(server), settings(settings) {
  if (settings.backups) lastBackup = settings.backups->last();
  tls.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                  asio::ssl::context::no_tlsv1_1);
  error_code failed;
  mustBeReadable(settings.certificate);
  tls.use_certificate_chain_file(settings.certificate, failed);
  if (failed) throw std::runtime_error("no certificate in " + settings.certificate.string());
  const std::string wrong = whatIsWrongWith(settings.certificate, tls);
  if (!wrong.empty()) throw std::runtime_error(wrong);
  mustBeReadable(settings.key);
  tls.use_private_key_file(settings.key, asio::ssl::context::pem, failed);
  if (failed || !SSL_CTX_check_private_key(tls.native_handle())) {  // RSA beside a key of EC
    throw std::runtime_error("no key of the certificate in " + settings.key.string());
  }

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
  for (int i = 0; i < threads; ++i) networks.push_back(std::make_unique<NetworkThread>());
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
  NetworkThread& network = *networks[lastConnection % networks.size()];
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

void NetworkDoor::Impl::begin(WebSocket::Socket socket, NetworkThread& network) {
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
    arrive(std::move(connection), originOf(peer.address()));
  }
}

void NetworkDoor::Impl::arrive(std::shared_ptr<Connection> connection, const Origin& origin) {
  if (!hasRoom(origin)) return connection->post(ToConnection::Kind::Close);
  clients[connection->number()] = std::make_shared<RemoteClient>(*this, connection, origin);
  connection->post(ToConnection::Kind::Secure, origin.network());
}

// When the server is full, the oldest client that hasn't logged in is disconnected to make room.
bool NetworkDoor::Impl::hasRoom(const Origin& origin) {
  const size_t most = std::min(connectionsPerAddress, mostConnections / shareOfAnAddress);
  const auto isFull = [&](const std::string& network, size_t most) {
    const auto known = neighbours.find(network);
    return known != neighbours.end() && known->second.clients >= most;
  };
  if (isFull(origin.address, most) || isFull(origin.around, most * aroundTimes)) return false;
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
  for (FromConnection& message : messages) {
    if (message.kind == FromConnection::Kind::Arrived) {
      arrive(std::move(message.from), message.origin);
    } else if (const auto client = clients.find(message.connection); client != clients.end()) {
      unread.add(client->second->neighbours().lastMessage, {client->second, std::move(message)});
    }
  }
  if (!isReading) handleMessages();
}

void NetworkDoor::Impl::handleMessages() {
  const auto end = steady_clock::now() + timeAtOnce;
  for (size_t i = 0; i < messagesAtOnce && !unread.empty() && steady_clock::now() < end; ++i) {
    const Unread next = *unread.next();
    if (next.message.kind == FromConnection::Kind::Message)
      next.client->take(next.message);
    else
      clients.erase(next.message.connection);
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
  // The last may also have been made by a clock that was far ahead.
  if (settings.backups && std::abs(std::time(nullptr) - lastBackup) >= days(1)) backUp();
  if (steady_clock::now() >= nextLook) {
    nextLook = steady_clock::now() + std::chrono::hours(24);
    const std::string wrong = whatIsWrongWith(settings.certificate, tls, timeToRenew);
    if (!wrong.empty()) serverLog().write(wrong);
  }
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
  if (std::exchange(backingUp, true)) {
    backsUpAgain = true;
    return;
  }
  lastBackup = std::time(nullptr);
  asio::post(copying, [this, now = lastBackup] {
    try {
      settings.backups->make(server.storage(), now);
    } catch (const std::exception& error) {
      serverLog().write(std::string("No backup was made: ") + error.what());
    }
    asio::post(io, [this] {
      backingUp = false;
      if (std::exchange(backsUpAgain, false)) backUp();
    });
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
  for (const int signal : {SIGHUP, SIGINT}) {
    if (!isIgnored(signal)) impl_->endSignals.add(signal);
  }
  impl_->endSignals.async_wait([this](error_code error, int signal) {
    if (error) return;
    Log(std::cerr).write(std::string("The server ends: it was asked to by ") + strsignal(signal));
    impl_->io.stop();
  });
  if (impl_->settings.backups) impl_->backUpWhenAsked();
  impl_->accept();
  impl_->tick();
  impl_->io.run();
}

void NetworkDoor::stop() {
  impl_->io.stop();
}
