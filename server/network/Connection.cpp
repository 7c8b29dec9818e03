#include "server/network/Connection.h"

#include <poll.h>

#include <mutex>

#include "server/GameServer.h"
#include "server/Log.h"
#include "server/network/Addresses.h"

using boost::system::error_code;

namespace {

constexpr size_t shortMessage = 1024, longestMessage = 64 * 1024;
constexpr WebSocket::Limits socketLimits{shortMessage, std::chrono::seconds(60)};
constexpr size_t largestBacklog = 1024 * 1024;  // unsent bytes for a client that reads too slowly

}  // namespace

NetworkThread::NetworkThread()
    : toConnections(io,
                    [](std::vector<ToConnection> messages) {
                      for (ToConnection& message : messages) {
                        Connection& connection = *message.to;
                        connection.take(std::move(message));
                      }
                    }),
      thread_([this] { io.run(); }) {}

void NetworkThread::stop() {
  io.stop();
  thread_.join();
}

void NetworkThread::queueHandshake(const std::string& from, std::function<void()> begin) {
  const bool isFirst = handshakes_.empty();
  handshakes_.add(lastHandshakes_[from], std::move(begin));
  if (isFirst) boost::asio::post(io, [this] { beginHandshake(); });
}

void NetworkThread::beginHandshake() {
  const auto begin = *handshakes_.next();
  begin();
  if (handshakes_.empty())
    lastHandshakes_.clear();
  else
    boost::asio::post(io, [this] { beginHandshake(); });
}

Connection::Connection(uint64_t number, NetworkThread& network,
                       MessageQueue<FromConnection>& toGame, boost::asio::ssl::context& tls,
                       const Pages& pages, WebSocket::Socket socket)
    : number_(number),
      network_(network),
      toGame_(toGame),
      pages_(pages),
      descriptor_(socket.native_handle()),
      socket_(std::move(socket), tls, socketLimits) {}

Connection::~Connection() {
  toGame_.put({FromConnection::Kind::Gone, number_});
}

void Connection::post(ToConnection::Kind kind, std::string text) {
  network_.toConnections.put({shared_from_this(), kind, std::move(text)});
}

bool Connection::hasHungUp() const {
  pollfd socket{descriptor_, POLLRDHUP, 0};
  return poll(&socket, 1, 0) > 0;
}

void Connection::take(ToConnection message) {
  switch (message.kind) {
    case ToConnection::Kind::AskProxy:
      return askProxy();
    case ToConnection::Kind::Secure:
      return secure(message.text);
    case ToConnection::Kind::Text:
      return send(std::move(message.text));
    case ToConnection::Kind::ReadShort:
    case ToConnection::Kind::ReadNext:
      readsNext_ = message.kind == ToConnection::Kind::ReadShort ? shortMessage : longestMessage;
      return readNext();
    case ToConnection::Kind::Close:
      return socket_.close();
  }
}

// The PROXY header comes before TLS.
void Connection::askProxy() {
  socket_.openWithin(timeToArrive);
  readHeader();
}

void Connection::readHeader() {
  socket_.readPlain(header_.missing(),
                    [self = shared_from_this()](error_code error, std::string_view part) {
                      if (!error) self->takeHeader(part);
                    });
}

void Connection::takeHeader(std::string_view part) {
  if (!header_.add(part)) {
    static std::once_flag told;  // each check of its health may come without one
    return std::call_once(told, [] {
      serverLog().write(
          "a proxy of --proxies doesn't use the PROXY protocol: who comes that way isn't let in");
    });
  }
  if (header_.missing()) return readHeader();
  const auto& client = header_.address();
  toGame_.put(
      {.kind = FromConnection::Kind::Arrived,
       .connection = number_,
       .from = shared_from_this(),
       .origin = client ? originOf(boost::asio::ip::make_address(*client)) : Origin{"proxy"}});
}

void Connection::secure(const std::string& from) {
  socket_.openWithin(timeToArrive);
  socket_.awaitData([self = shared_from_this(), from](error_code error) {
    if (error) return;
    if (ProxyHeader::begins(self->descriptor_)) {
      static std::once_flag told;  // anybody can send such a header
      return std::call_once(told, [&] {
        serverLog().write("--proxies doesn't name " + from +
                          ", which uses the PROXY protocol: who comes that way isn't let in");
      });
    }
    self->network_.queueHandshake(from, [self] { self->accept(); });
  });
}

void Connection::accept() {
  socket_.accept(pages_, [self = shared_from_this()](error_code error) {
    if (!error) self->read(shortMessage);
  });
}

// The game thread asks for the next message once it has answered this one, so a client can't
// queue up work.
void Connection::read(size_t longest) {
  socket_.read(longest, [self = shared_from_this()](error_code error, std::string_view text) {
    if (error) return;
    FromConnection message{FromConnection::Kind::Message, self->number_, self};
    if (text.size() <= shortMessage)
      message.message = GameServer::Client::read(text);
    else
      message.longMessage = text;
    self->toGame_.put(std::move(message));
  });
}

// Only once the answer has left: a client that doesn't read can't ask for more.
void Connection::readNext() {
  if (!outgoing_.empty() || !readsNext_) return;
  read(std::exchange(readsNext_, 0));
}

void Connection::send(std::string text) {
  backlog_ += text.size();
  if (backlog_ > largestBacklog) return socket_.close();
  outgoing_.push_back(std::move(text));
  if (outgoing_.size() == 1) write();
}

void Connection::write() {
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
