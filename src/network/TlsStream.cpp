#include "network/TlsStream.h"

#include <openssl/err.h>
#include <openssl/x509v3.h>

#include <boost/asio/post.hpp>
#include <boost/asio/ssl/error.hpp>
#include <boost/asio/write.hpp>
#include <new>

namespace asio = boost::asio;

namespace {

// SSL_get_error() goes by the thread's queue of errors. It is nearly always empty, which is cheaper
// to see than to bring about.
void forgetErrors() {
  if (ERR_peek_error()) ERR_clear_error();
}

}  // namespace

TlsStream::TlsStream(Socket socket, asio::ssl::context& context)
    : socket_(std::move(socket)), tls_(SSL_new(context.native_handle())) {
  BIO* bio = BIO_new(buffers());
  if (!tls_ || !bio) throw std::bad_alloc();
  BIO_set_data(bio, this);
  BIO_set_init(bio, 1);
  SSL_set_bio(tls_.get(), bio, bio);
  SSL_set_read_ahead(tls_.get(), 1);
  SSL_set_mode(tls_.get(), SSL_MODE_RELEASE_BUFFERS);
  SSL_set_options(tls_.get(), SSL_OP_NO_RENEGOTIATION);  // so that only a handshake sends by itself
}

const BIO_METHOD* TlsStream::buffers() {
  static const BIO_METHOD* const method = [] {
    BIO_METHOD* method = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "TlsStream");
    if (!method) throw std::bad_alloc();
    BIO_meth_set_read(method, [](BIO* bio, char* to, int size) {
      auto& unread = static_cast<TlsStream*>(BIO_get_data(bio))->unread_;
      BIO_clear_retry_flags(bio);
      if (unread.empty()) {
        BIO_set_retry_read(bio);
        return -1;
      }
      const size_t taken = unread.copy(to, static_cast<size_t>(size));
      unread.remove_prefix(taken);
      return static_cast<int>(taken);
    });
    BIO_meth_set_write(method, [](BIO* bio, const char* from, int size) {
      static_cast<TlsStream*>(BIO_get_data(bio))->encrypted_.append(from, size);
      return size;
    });
    BIO_meth_set_ctrl(
        method, [](BIO*, int command, long, void*) { return command == BIO_CTRL_FLUSH ? 1L : 0L; });
    return method;
  }();
  return method;
}

void TlsStream::close() {
  Error ignored;
  socket_.close(ignored);
}

void TlsStream::accept(std::function<void(Error)> done) {
  SSL_set_accept_state(tls_.get());
  shakeHands(std::move(done));
}

void TlsStream::connect(const std::string& host, std::function<void(Error)> done) {
  SSL_set_connect_state(tls_.get());
  SSL_set_tlsext_host_name(tls_.get(), host.c_str());
  X509_VERIFY_PARAM* wanted = SSL_get0_param(tls_.get());
  if (!X509_VERIFY_PARAM_set1_ip_asc(wanted, host.c_str()) &&
      !X509_VERIFY_PARAM_set1_host(wanted, host.data(), host.size())) {
    fault_ = asio::error::invalid_argument;  // no certificate can be for such a name
    return asio::post(socket_.get_executor(), [this, done] { done(fault_); });
  }
  shakeHands(std::move(done));
}

bool TlsStream::isFor(const std::string& host) const {
  X509* certificate = SSL_get_certificate(tls_.get());
  return certificate && (X509_check_host(certificate, host.data(), host.size(), 0, nullptr) == 1 ||
                         X509_check_ip_asc(certificate, host.c_str(), 0) == 1);
}

void TlsStream::shakeHands(std::function<void(Error)> done) {
  forgetErrors();
  const int result = SSL_do_handshake(tls_.get());
  check(result);
  beginSending();  // after a failure it tells the peer why
  asio::async_write(socket_, asio::buffer(outgoing_),
                    [this, isDone = result == 1, done = std::move(done)](Error error, size_t) {
                      if (fault_) error = fault_;
                      if (error || isDone) return done(error);
                      socket_.async_read_some(asio::buffer(arrived_),
                                              [this, done](Error error, size_t arrived) {
                                                if (error) return done(error);
                                                take(arrived);
                                                shakeHands(done);
                                              });
                    });
}

void TlsStream::take(size_t arrived) {
  unread_ = {arrived_.data(), arrived};
}

size_t TlsStream::decrypt(asio::mutable_buffer text) {
  if (fault_ || text.size() == 0) return 0;
  if (unread_.empty() && !SSL_has_pending(tls_.get())) return 0;
  forgetErrors();
  size_t size = 0;
  check(SSL_read_ex(tls_.get(), text.data(), text.size(), &size));
  // Answers to key updates leave with the next message. Nobody needs many.
  if (encrypted_.size() > arrived_.size()) fault_ = asio::error::no_buffer_space;
  return fault_ ? 0 : size;
}

void TlsStream::encrypt(const char* text, size_t size) {
  if (!fault_ && size > 0) {
    forgetErrors();
    size_t written = 0;
    check(SSL_write_ex(tls_.get(), text, size, &written));
  }
  beginSending();
}

void TlsStream::encryptEnd() {
  if (!fault_) SSL_shutdown(tls_.get());
  beginSending();
}

void TlsStream::beginSending() {
  outgoing_ = std::exchange(encrypted_, {});
}

void TlsStream::check(int result) {
  if (result > 0) return;
  switch (SSL_get_error(tls_.get(), result)) {
    case SSL_ERROR_WANT_READ:
      return;
    case SSL_ERROR_ZERO_RETURN:
      fault_ = asio::error::eof;
      return;
    default:
      fault_ = {static_cast<int>(ERR_get_error()), asio::error::get_ssl_category()};
      if (!fault_) fault_ = asio::error::connection_aborted;
  }
}
