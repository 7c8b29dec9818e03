#include "server/network/NetworkDoor.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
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

constexpr WebSocket::Limits lineLimits{64 * 1024, std::chrono::seconds(60)};
constexpr size_t longestBacklog = 4 * 1024 * 1024;  // of a client that doesn't read
constexpr int connectionsPerAddress = 1000;         // a mobile network has few addresses
constexpr size_t connectionsInAll = 20000;
constexpr size_t otherFiles = 100;
constexpr auto timeToLogIn = std::chrono::minutes(5);
constexpr auto timeToArrive = std::chrono::seconds(15);
constexpr int hashingThreads = 2;
constexpr size_t messagesAtOnce = 64;  // before the others get their answers

// An old address that comes in the dress of a new one, as itself.
asio::ip::address plain(const asio::ip::address& address) {
  if (address.is_v4() || !address.to_v6().is_v4_mapped()) return address;
  return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6());
}

std::set<asio::ip::address> addressesOf(const std::vector<std::string>& texts) {
  std::set<asio::ip::address> addresses;
  for (const std::string& text : texts) {
    error_code wrong;
    addresses.insert(plain(asio::ip::make_address(text, wrong)));
    if (wrong) throw std::runtime_error("no address is written " + text);
  }
  return addresses;
}

// Whom limits apply to: an address or, as one household has many of the new ones, their network.
std::string networkOf(const asio::ip::address& client) {
  const auto address = plain(client);
  if (address.is_v4()) return address.to_string();
  auto bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + 8, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

// Each connection is an open file, and the usual limit is low.
size_t connectionsByFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  getrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur > 2 * otherFiles ? files.rlim_cur - otherFiles : otherFiles;
}

// Hands things over to another thread: all at once that come before it looks.
template <class T>
class Inbox {
 public:
  Inbox(asio::io_context& io, std::function<void(std::vector<T>)> take)
      : io_(io), take_(std::move(take)) {}

  void put(T thing) {
    const std::lock_guard lock(mutex_);
    if (closed_) return;
    things_.push_back(std::move(thing));
    if (things_.size() == 1) asio::post(io_, [this] { take_(takeAll()); });
  }
  std::vector<T> takeAll() {
    const std::lock_guard lock(mutex_);
    return std::exchange(things_, {});
  }
  void close() {
    const std::lock_guard lock(mutex_);
    closed_ = true;
  }

 private:
  asio::io_context& io_;
  const std::function<void(std::vector<T>)> take_;
  std::mutex mutex_;
  std::vector<T> things_;
  bool closed_ = false;
};

class Connection;

// For a connection, from the thread that plays.
struct Parcel {
  enum class Kind { AskProxy, Secure, Text, ReadOn, Close };
  std::shared_ptr<Connection> to;
  Kind kind = Kind::Text;
  std::string text = {};
};

// From a connection, for the thread that plays.
struct News {
  enum class Kind { Arrived, Message, Gone };
  Kind kind;
  uint64_t connection = 0;  // its number
  std::shared_ptr<Connection> from = {};
  Json message = {};
  std::string address = {};  // from which it arrived
};

// One of the threads that encrypt, send and receive.
class Network {
 public:
  Network();
  void stop() {
    io.stop();
    thread_.join();
  }
  asio::io_context io{1};
  Inbox<Parcel> parcels;

 private:
  asio::executor_work_guard<asio::io_context::executor_type> work_{io.get_executor()};
  std::thread thread_;
};

// The network's end of a client's line. It lives as long as something is under way on it.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(uint64_t number, Network& network, Inbox<News>& news, asio::ssl::context& tls,
             const Pages& pages, tcp::socket socket)
      : number_(number),
        network_(network),
        news_(news),
        pages_(pages),
        line_(std::move(socket), tls, lineLimits) {}
  ~Connection() { news_.put({News::Kind::Gone, number_}); }

  uint64_t number() const { return number_; }
  void post(Parcel::Kind kind, std::string text = {}) {
    network_.parcels.put({shared_from_this(), kind, std::move(text)});
  }

  void take(Parcel parcel) {
    switch (parcel.kind) {
      case Parcel::Kind::AskProxy:
        return askProxy();
      case Parcel::Kind::Secure:
        return secure();
      case Parcel::Kind::Text:
        return send(std::move(parcel.text));
      case Parcel::Kind::ReadOn:
        return read();
      case Parcel::Kind::Close:
        return line_.close();
    }
  }

 private:
  // A proxy says whom it brings.
  void askProxy() {
    line_.openWithin(timeToArrive);
    readHeader();
  }

  void readHeader() {
    line_.readPlain(header_.missing(),
                    [self = shared_from_this()](error_code error, std::string_view part) {
                      if (!error) self->takeHeader(part);
                    });
  }

  void takeHeader(std::string_view part) {
    if (!header_.add(part)) return;
    if (header_.missing()) return readHeader();
    const auto& client = header_.address();
    news_.put({.kind = News::Kind::Arrived,
               .connection = number_,
               .from = shared_from_this(),
               .address = client ? networkOf(asio::ip::make_address(*client)) : "proxy"});
  }

  void secure() {
    line_.openWithin(timeToArrive);
    line_.accept(pages_, [self = shared_from_this()](error_code error) {
      if (!error) self->read();
    });
  }

  // The next message is read only after this one was answered: nobody can pile up work.
  void read() {
    line_.read([self = shared_from_this()](error_code error, std::string_view text) {
      if (error) return;
      self->news_.put({.kind = News::Kind::Message,
                       .connection = self->number_,
                       .from = self,
                       .message = GameServer::Line::read(text)});
    });
  }

  void send(std::string text) {
    backlog_ += text.size();
    if (backlog_ > longestBacklog) return line_.close();
    outgoing_.push_back(std::move(text));
    if (outgoing_.size() == 1) write();
  }

  void write() {
    line_.write(outgoing_.front(), [self = shared_from_this()](error_code error) {
      if (error) return;
      self->backlog_ -= self->outgoing_.front().size();
      self->outgoing_.pop_front();
      if (!self->outgoing_.empty()) self->write();
    });
  }

  const uint64_t number_;
  Network& network_;
  Inbox<News>& news_;
  const Pages& pages_;
  WebSocket line_;
  ProxyHeader header_;
  std::deque<std::string> outgoing_;
  size_t backlog_ = 0;
};

Network::Network()
    : parcels(io,
              [](std::vector<Parcel> parcels) {
                for (Parcel& parcel : parcels) {
                  Connection& connection = *parcel.to;
                  connection.take(std::move(parcel));
                }
              }),
      thread_([this] { io.run(); }) {}

}  // namespace

struct NetworkDoor::Impl {
  Impl(GameServer& server, const Settings& settings);
  ~Impl();
  void accept();
  void begin(tcp::socket socket, Network& network);
  void take(std::vector<News> news);
  void readNews();
  void arrive(std::shared_ptr<Connection> connection, const std::string& address);
  bool hasRoom(const std::string& address);
  void release();
  void care();
  void tick();
  void sendIdleAway();
  void workSlowly();
  void backUp();
  void backUpWhenAsked();

  class Client;
  using SlowWork = std::function<void()>;

  GameServer& server;
  const Settings settings;
  const std::set<asio::ip::address> proxies = addressesOf(settings.proxies);
  const size_t mostConnections = std::min(connectionsInAll, connectionsByFiles());
  asio::ssl::context tls{asio::ssl::context::tls_server};
  const Pages pages = settings.pages.empty() ? Pages() : Pages(settings.pages);

  Inbox<News> news{io, [this](auto news) { take(std::move(news)); }};
  std::vector<std::unique_ptr<Network>> networks;  // goes after all that holds a connection

  // Everything from here on belongs to the thread that plays.
  std::map<std::string, int> addresses;  // how many clients each has
  asio::io_context io{1};
  std::deque<News> unread;
  std::map<uint64_t, std::shared_ptr<Client>> clients;  // by number: the oldest first
  uint64_t lastConnection = 0;

  // An answer leaves only when its changes would outlive a power cut. One transaction and one
  // synchronization serve all answers that have come together since the last ones.
  std::vector<Parcel> held;
  bool synchronizing = false;
  bool caring = false;  // for the storage

  FairQueue<SlowWork> slowWork;
  int idleHashers = hashingThreads;
  std::unique_ptr<Backups> backups;
  bool backingUp = false;
  Time lastBackup = 0;

  tcp::acceptor acceptor{io};
  asio::steady_timer pause{io}, clock{io};
  asio::signal_set endSignals{io, SIGINT, SIGTERM}, backupSignal{io, SIGUSR1};
  asio::thread_pool hashing{hashingThreads}, disk{1}, tending{1}, copying{1};
};

// The game's end of a client's line.
class NetworkDoor::Impl::Client : public GameServer::Line,
                                  public std::enable_shared_from_this<Client> {
 public:
  Client(Impl& door, const std::shared_ptr<Connection>& connection, std::string address)
      : Line(door.server, address),
        door_(door),
        address_(std::move(address)),
        connection_(connection) {
    ++door_.addresses[address_];
  }
  ~Client() override {
    if (--door_.addresses[address_] == 0) door_.addresses.erase(address_);
  }

  steady_clock::duration age() const { return steady_clock::now() - since_; }
  void sendAway() {
    if (const auto connection = connection_.lock()) connection->post(Parcel::Kind::Close);
  }

  void take(const News& message) {
    asking_ = message.from;
    receive(message.message);
    if (!working_) readOn();
  }

 private:
  void readOn() { door_.held.push_back({std::exchange(asking_, {}), Parcel::Kind::ReadOn}); }

  void send(const std::string& text) override {
    if (auto connection = connection_.lock()) {
      door_.held.push_back({std::move(connection), Parcel::Kind::Text, text});
    }
  }

  void runElsewhere(std::function<void()> work, std::function<void()> goOn) override {
    working_ = true;
    auto slowly = [self = shared_from_this(), work = std::move(work), goOn = std::move(goOn)] {
      bool failed = false;
      try {
        work();
      } catch (const std::bad_alloc&) {
        failed = true;  // the client is let go, and comes again
      }
      asio::post(self->door_.io, [self, goOn, failed] { self->resume(goOn, failed); });
    };
    door_.slowWork.add(address_, std::move(slowly));
    door_.workSlowly();
  }

  void resume(const std::function<void()>& goOn, bool failed) {
    ++door_.idleHashers;
    door_.workSlowly();
    working_ = false;
    if (failed) {
      sendAway();
      return asking_.reset();
    }
    goOn();
    readOn();
    door_.release();
  }

  Impl& door_;
  const std::string address_;
  const steady_clock::time_point since_ = steady_clock::now();
  const std::weak_ptr<Connection> connection_;
  std::shared_ptr<Connection> asking_;  // while it waits for an answer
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

  const int cores = static_cast<int>(std::thread::hardware_concurrency());
  const int threads = settings.threads ? settings.threads : std::clamp(cores / 2, 1, 4);
  for (int i = 0; i < threads; ++i) networks.push_back(std::make_unique<Network>());
}

NetworkDoor::Impl::~Impl() {
  hashing.join();
  copying.join();
  disk.join();  // it may still be synchronizing the log
  tending.join();
  for (const auto& network : networks) network->stop();
  news.close();
  news.takeAll();
}

void NetworkDoor::Impl::accept() {
  Network& network = *networks[lastConnection % networks.size()];
  acceptor.async_accept(network.io, [this, &network](error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {  // such as too many open files: give the others time to close theirs
      pause.expires_after(std::chrono::milliseconds(100));
      return pause.async_wait([this](error_code) { accept(); });
    }
    begin(std::move(socket), network);
    accept();
  });
}

void NetworkDoor::Impl::begin(tcp::socket socket, Network& network) {
  error_code gone;
  const auto peer = socket.remote_endpoint(gone);
  // Without it the end of a large answer waits for the client to confirm the beginning.
  if (!gone) socket.set_option(tcp::no_delay(true), gone);
  if (gone) return;
  auto connection =
      std::make_shared<Connection>(++lastConnection, network, news, tls, pages, std::move(socket));
  if (proxies.contains(plain(peer.address()))) {
    connection->post(Parcel::Kind::AskProxy);
  } else {
    arrive(std::move(connection), networkOf(peer.address()));
  }
}

void NetworkDoor::Impl::arrive(std::shared_ptr<Connection> connection, const std::string& address) {
  if (!hasRoom(address)) return connection->post(Parcel::Kind::Close);
  clients[connection->number()] = std::make_shared<Client>(*this, connection, address);
  connection->post(Parcel::Kind::Secure);
}

// When all is full, whoever came first and hasn't logged in makes room.
bool NetworkDoor::Impl::hasRoom(const std::string& address) {
  const auto known = addresses.find(address);
  if (known != addresses.end() && known->second >= connectionsPerAddress) return false;
  if (clients.size() < mostConnections) return true;
  for (auto client = clients.begin(); client != clients.end(); ++client) {
    if (client->second->isLoggedIn()) continue;
    if (client->second->age() < timeToArrive) return false;
    client->second->sendAway();
    clients.erase(client);
    return true;
  }
  return false;
}

void NetworkDoor::Impl::take(std::vector<News> news) {
  const bool goingOn = !unread.empty();
  std::move(news.begin(), news.end(), std::back_inserter(unread));
  if (!goingOn) readNews();
}

void NetworkDoor::Impl::readNews() {
  for (size_t i = 0; i < messagesAtOnce && !unread.empty(); ++i) {
    const News news = std::move(unread.front());
    unread.pop_front();
    if (news.kind == News::Kind::Arrived) {
      arrive(news.from, news.address);
    } else if (const auto client = clients.find(news.connection); client != clients.end()) {
      if (news.kind == News::Kind::Message)
        client->second->take(news);
      else
        clients.erase(client);
    }
  }
  release();
  if (!unread.empty()) asio::post(io, [this] { readNews(); });
}

void NetworkDoor::Impl::release() {
  if (synchronizing || held.empty()) return;
  Storage& storage = server.storage();
  storage.store();
  synchronizing = true;
  asio::post(disk, [this, &storage, parcels = std::exchange(held, {})]() mutable {
    std::exception_ptr failure;
    try {
      storage.synchronize();
      for (Parcel& parcel : parcels) parcel.to->post(parcel.kind, std::move(parcel.text));
    } catch (...) {
      failure = std::current_exception();
    }
    parcels.clear();
    asio::post(io, [this, failure] {
      if (failure) std::rethrow_exception(failure);
      synchronizing = false;
      release();
      care();
    });
  });
}

void NetworkDoor::Impl::care() {
  if (std::exchange(caring, true)) return;
  asio::post(tending, [this] {
    std::exception_ptr failure;
    try {
      server.storage().care();
    } catch (...) {
      failure = std::current_exception();
    }
    asio::post(io, [this, failure] {
      if (failure) std::rethrow_exception(failure);
      caring = false;
    });
  });
}

// Lets the server do what is due by the clock, even if nobody asks for anything.
void NetworkDoor::Impl::tick() {
  server.tick();
  release();
  care();
  sendIdleAway();
  if (backups && std::time(nullptr) >= lastBackup + days(1)) backUp();
  clock.expires_after(std::chrono::seconds(1));
  clock.async_wait([this](error_code error) {
    if (!error) tick();
  });
}

// The client comes back by itself if there is a player before it.
void NetworkDoor::Impl::sendIdleAway() {
  for (const auto& [number, client] : clients) {
    if (client->age() < timeToLogIn) return;  // so are all later ones
    if (!client->isLoggedIn()) client->sendAway();
  }
}

void NetworkDoor::Impl::workSlowly() {
  while (idleHashers > 0) {
    auto work = slowWork.next();
    if (!work) return;
    --idleHashers;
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
  impl_->endSignals.async_wait([this](error_code error, int) {
    if (!error) impl_->io.stop();
  });
  if (impl_->backups) impl_->backUpWhenAsked();
  impl_->accept();
  impl_->tick();
  impl_->io.run();
}

void NetworkDoor::stop() {
  impl_->io.stop();
}
