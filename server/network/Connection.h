#pragma once

#include <boost/asio/executor_work_guard.hpp>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <thread>

#include "network/WebSocket.h"
#include "rules/data/Json.h"
#include "server/Origin.h"
#include "server/network/FairQueue.h"
#include "server/network/MessageQueue.h"
#include "server/network/ProxyHeader.h"

class Connection;

constexpr auto timeToArrive = std::chrono::seconds(15);  // until the connection is open

// From the game thread to the network thread of a connection.
struct ToConnection {
  // Whoever hasn't logged in may only send short messages.
  enum class Kind { AskProxy, Secure, Text, ReadShort, ReadNext, Close };
  std::shared_ptr<Connection> to;
  Kind kind = Kind::Text;
  std::string text = {};  // for Secure, the network from which the client comes
};

// From a connection to the game thread.
struct FromConnection {
  enum class Kind { Arrived, Message, Gone };
  Kind kind;
  uint64_t connection = 0;                // Connection::number()
  std::shared_ptr<Connection> from = {};  // not for Gone
  // A short message is parsed by then. A long one would become fifty times as large, and many may
  // wait.
  Json message = {};
  std::string longMessage = {};
  Origin origin = {};  // for Arrived
};

// Encrypts, sends and receives for its share of the connections.
class NetworkThread {
 public:
  NetworkThread();
  void stop();

  // TLS handshakes take far longer than all else here. They are begun one by one, in between with
  // whatever else has come; clients from different networks take turns.
  void queueHandshake(const std::string& from, std::function<void()> begin);

  boost::asio::io_context io{1};
  MessageQueue<ToConnection> toConnections;

 private:
  void beginHandshake();

  using Handshakes = FairQueue<std::function<void()>>;
  Handshakes handshakes_;
  std::map<std::string, Handshakes::Round> lastHandshakes_;  // of each network, while any wait
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work_{io.get_executor()};
  std::thread thread_;
};

// A client's socket. Lives on a network thread, as long as an operation on it is pending.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(uint64_t number, NetworkThread& network, MessageQueue<FromConnection>& toGame,
             boost::asio::ssl::context& tls, const Pages& pages, WebSocket::Socket socket);
  ~Connection();

  uint64_t number() const { return number_; }
  void post(ToConnection::Kind kind, std::string text = {});  // from any thread
  // Whether nobody waits for an answer any more, also while nothing is read. From any thread.
  bool hasHungUp() const;
  void take(ToConnection message);

 private:
  void askProxy();
  void readHeader();
  void takeHeader(std::string_view part);
  void secure(const std::string& from);
  void accept();
  void read(size_t longest);
  void readNext();
  void send(std::string text);
  void write();

  const uint64_t number_;
  NetworkThread& network_;
  MessageQueue<FromConnection>& toGame_;
  const Pages& pages_;
  const int descriptor_;
  WebSocket socket_;
  ProxyHeader header_;
  std::deque<std::string> outgoing_;
  size_t backlog_ = 0;
  size_t readsNext_ = 0;  // the longest message that may come next; 0 for none yet
};
