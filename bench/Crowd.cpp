#include "Crowd.h"

#include <algorithm>
#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <chrono>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using std::chrono::steady_clock;
using Stream = asio::ssl::stream<tcp::socket>;

constexpr int clientThreads = 2;
constexpr int greeters = 32;  // threads on which they log in

std::string filled(std::string text, int64_t number) {
  for (size_t at; (at = text.find('#')) != std::string::npos;) {
    text.replace(at, 1, std::to_string(number));
  }
  return text;
}

// A WebSocket frame, by a mask that changes nothing.
std::string frameOf(const std::string& text) {
  std::string frame = "\x81";
  if (text.size() < 126) {
    frame += static_cast<char>(0x80 | text.size());
  } else {
    frame += static_cast<char>(0x80 | 126);
    frame += static_cast<char>(text.size() >> 8);
    frame += static_cast<char>(text.size() & 255);
  }
  return frame + std::string(4, '\0') + text;
}

// Takes the first frame's text from what has arrived, if it is there as a whole.
bool takeFrame(std::string& arrived, std::string& text) {
  const auto byte = [&](size_t at) { return static_cast<unsigned char>(arrived[at]); };
  if (arrived.size() < 2) return false;
  size_t head = 2, size = byte(1) & 127;
  const size_t lengthBytes = size == 126 ? 2 : size == 127 ? 8 : 0;
  if (arrived.size() < head + lengthBytes) return false;
  if (lengthBytes) size = 0;
  for (size_t i = 0; i < lengthBytes; ++i) size = size << 8 | byte(head + i);
  head += lengthBytes + (byte(1) & 128 ? 4 : 0);
  if (arrived.size() < head + size) return false;
  text = arrived.substr(head, size);
  arrived.erase(0, head + size);
  return true;
}

class Client {
 public:
  Client(asio::io_context& io, asio::ssl::context& tls, const Crowd& crowd, int number,
         const steady_clock::time_point& end)
      : stream_(io, tls), timer_(io), crowd_(crowd), end_(end) {
    // Limits go by address, and the machine has many of its own.
    auto& socket = stream_.next_layer();
    socket.open(tcp::v4());
    socket.bind({asio::ip::make_address_v4(0x7f000100u + number % 250), 0});
    socket.connect({asio::ip::address_v4::loopback(), crowd.port});
    socket.set_option(tcp::no_delay(true));
    stream_.handshake(asio::ssl::stream_base::client);
    if (crowd.greetings.empty()) return;
    asio::write(stream_, asio::buffer(std::string("GET / HTTP/1.1\r\nHost: localhost\r\n"
                                                  "Upgrade: websocket\r\nConnection: Upgrade\r\n"
                                                  "Sec-WebSocket-Version: 13\r\n"
                                                  "Sec-WebSocket-Key: MDEyMzQ1Njc4OWFiY2RlZg==\r\n"
                                                  "\r\n")));
    while (!arrived_.ends_with("\r\n\r\n")) receive();
    arrived_.clear();
    for (const std::string& greeting : crowd.greetings) {
      asio::write(stream_, asio::buffer(frameOf(filled(greeting, number))));
      while (!takeAnswer()) receive();
      if (answer_.find("\"code\":0") == std::string::npos) throw std::runtime_error(answer_);
    }
  }

  void start(steady_clock::duration wait) {
    timer_.expires_after(wait);
    timer_.async_wait([this](error_code) { ask(); });
  }

  std::vector<double> times;  // milliseconds

 private:
  void receive() { arrived_.append(buffer_.data(), stream_.read_some(asio::buffer(buffer_))); }
  // Pushes aren't meant.
  bool takeAnswer() {
    while (takeFrame(arrived_, answer_)) {
      if (answer_.starts_with("{\"id\"")) return true;
    }
    return false;
  }

  void ask() {
    sent_ = steady_clock::now();
    if (sent_ > end_) return;
    outgoing_ = frameOf(filled(crowd_.message, 100 + ++number_));
    asio::async_write(stream_, asio::buffer(outgoing_), [this](error_code error, size_t) {
      if (!error) listen();
    });
  }

  void listen() {
    stream_.async_read_some(asio::buffer(buffer_), [this](error_code error, size_t size) {
      if (error) return;
      arrived_.append(buffer_.data(), size);
      if (!takeAnswer()) return listen();
      const std::chrono::duration<double, std::milli> time = steady_clock::now() - sent_;
      times.push_back(time.count());
      if (crowd_.pause == 0) return ask();
      start(std::chrono::microseconds(static_cast<int64_t>(crowd_.pause * 1e6)));
    });
  }

  Stream stream_;
  asio::steady_timer timer_;
  const Crowd& crowd_;
  const steady_clock::time_point& end_;
  steady_clock::time_point sent_;
  int64_t number_ = 0;
  std::string outgoing_, arrived_, answer_;
  std::array<char, 16384> buffer_;
};

}  // namespace

Crowd::Times Crowd::run() const {
  asio::ssl::context tls(asio::ssl::context::tls_client);
  steady_clock::time_point end;
  struct Part {
    asio::io_context io{1};
    std::vector<std::unique_ptr<Client>> clients;
  };
  std::vector<Part> parts(clientThreads);
  for (Part& part : parts) part.clients.resize((clients + clientThreads - 1) / clientThreads);
  const auto onThreads = [](int count, auto work) {
    std::vector<std::thread> threads;
    for (int i = 0; i < count; ++i) threads.emplace_back(work, i);
    for (auto& thread : threads) thread.join();
  };
  std::mutex mutex;
  std::exception_ptr failure;
  onThreads(greeters, [&](int greeter) {
    try {
      for (int i = greeter; i < clients; i += greeters) {
        Part& part = parts[i % clientThreads];
        part.clients[i / clientThreads] =
            std::make_unique<Client>(part.io, tls, *this, first + i, end);
      }
    } catch (...) {
      const std::lock_guard lock(mutex);
      failure = std::current_exception();
    }
  });
  if (failure) std::rethrow_exception(failure);
  if (greeted) greeted();
  end = steady_clock::now() + std::chrono::microseconds(static_cast<int64_t>(seconds * 1e6));
  onThreads(clientThreads, [&](int number) {
    Part& part = parts[number];
    std::erase(part.clients, nullptr);
    for (size_t i = 0; i < part.clients.size(); ++i) {
      part.clients[i]->start(std::chrono::microseconds(
          static_cast<int64_t>(pause * 1e6 * static_cast<double>(i) / part.clients.size())));
    }
    part.io.run();
  });

  std::vector<double> times;
  for (const Part& part : parts) {
    for (const auto& client : part.clients) {
      times.insert(times.end(), client->times.begin(), client->times.end());
    }
  }
  if (times.empty()) throw std::runtime_error("nobody was answered");
  std::sort(times.begin(), times.end());
  return {static_cast<double>(times.size()) / seconds, times[times.size() / 2],
          times[times.size() * 99 / 100]};
}

struct Echo::Impl {
  struct Peer : std::enable_shared_from_this<Peer> {
    Peer(tcp::socket socket, asio::ssl::context& tls) : stream(std::move(socket), tls) {}
    void start() {
      stream.async_handshake(asio::ssl::stream_base::server,
                             [self = shared_from_this()](error_code error) {
                               if (!error) self->echo();
                             });
    }
    void echo() {
      stream.async_read_some(asio::buffer(buffer),
                             [self = shared_from_this()](error_code error, size_t size) {
                               if (error) return;
                               asio::async_write(self->stream, asio::buffer(self->buffer, size),
                                                 [self](error_code error, size_t) {
                                                   if (!error) self->echo();
                                                 });
                             });
    }
    Stream stream;
    std::array<char, 16384> buffer;
  };

  void accept() {
    acceptor.async_accept([this](error_code error, tcp::socket socket) {
      if (error) return;
      socket.set_option(tcp::no_delay(true));
      std::make_shared<Peer>(std::move(socket), tls)->start();
      accept();
    });
  }

  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::io_context io{1};
  tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

Echo::Echo(const std::string& certificate, const std::string& key) : impl_(new Impl) {
  impl_->tls.use_certificate_chain_file(certificate);
  impl_->tls.use_private_key_file(key, asio::ssl::context::pem);
  impl_->accept();
  impl_->thread = std::thread([this] { impl_->io.run(); });
}

Echo::~Echo() {
  impl_->io.stop();
  impl_->thread.join();
  delete impl_;
}

uint16_t Echo::port() const {
  return impl_->acceptor.local_endpoint().port();
}
