// What browsers get from the server.
#include <gmock/gmock.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <fstream>

#include "NetworkServer.h"

namespace {

namespace asio = boost::asio;
namespace fs = std::filesystem;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

class ServedPages : public testing::Test {
 protected:
  ServedPages() {
    fs::create_directories(folder_ / "pages/files");
    std::ofstream(folder_ / "secret.txt") << "secret";
    std::ofstream(folder_ / "pages/index.html") << "the page";
    std::ofstream(folder_ / "pages/files/12ab.js.br") << "packed";
    fs::create_symlink(folder_ / "secret.txt", folder_ / "pages/link.txt");
    fs::create_directory_symlink(folder_ / ".", folder_ / "pages/up");
    server_.emplace(std::vector<std::string>(), folder_ / "pages");
  }

  std::string ask(const std::string& target, const std::string& method = "GET",
                  const std::string& more = "Connection: close\r\n") {
    asio::io_context io;
    asio::ssl::context tls(asio::ssl::context::tls_client);
    asio::ssl::stream<asio::ip::tcp::socket> stream(io, tls);
    stream.lowest_layer().connect({asio::ip::address_v4::loopback(), server_->port()});
    stream.handshake(asio::ssl::stream_base::client);
    asio::write(stream, asio::buffer(method + ' ' + target + " HTTP/1.1\r\nHost: 127.0.0.1\r\n" +
                                     more + "\r\n"));
    std::string answer;
    boost::system::error_code end;
    asio::read_until(stream, asio::dynamic_buffer(answer), "\r\n\r\n", end);
    if (answer.starts_with("HTTP/1.1 101 ")) return answer;
    asio::read(stream, asio::dynamic_buffer(answer), end);
    return answer;
  }

 private:
  TestFolder folder_;
  std::optional<NetworkServer> server_;
};

TEST_F(ServedPages, AreThoseOfTheirFolderAndNothingElse) {
  const std::string page = "\r\n\r\nthe page", missing = "HTTP/1.1 404 ";
  EXPECT_THAT(ask("/"), EndsWith(page));
  EXPECT_THAT(ask("/?from=chat"), EndsWith(page));
  for (const char* target : {"/../secret.txt", "/files/../../secret.txt", "/%2e%2e/secret.txt",
                             "//secret.txt", "/link.txt", "/up/secret.txt", "/files", "secret.txt",
                             "*", "https://localhost/secret.txt"}) {
    EXPECT_THAT(ask(target), StartsWith(missing)) << target;
  }
  EXPECT_THAT(ask("/", "HEAD"), EndsWith("\r\n\r\n"));
  EXPECT_THAT(ask("/", "POST"), StartsWith("HTTP/1.1 405 "));
}

TEST_F(ServedPages, AreTheOnlyOnesThatCanPlay) {
  struct {
    const char* origin;
    bool plays;
  } const cases[] = {{"https://127.0.0.1:8443", true},
                     {"https://localhost:9999", true},  // the certificate is for it
                     {"https://example.org", false},
                     {"https://localhost.example.org", false},
                     {"https://[::1]:8443", false},
                     {"null", false}};
  for (const auto& [origin, plays] : cases) {
    const std::string answer = ask("/", "GET",
                                   "Connection: Upgrade\r\nUpgrade: websocket\r\n"
                                   "Sec-WebSocket-Version: 13\r\n"
                                   "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nOrigin: " +
                                       std::string(origin) + "\r\n");
    EXPECT_EQ(answer.starts_with("HTTP/1.1 101 "), plays) << origin;
  }
}

TEST_F(ServedPages, TellTheBrowserWhatToKeepAndWhatToRefuse) {
  const std::string page = ask("/"), script = ask("/files/12ab.js");
  EXPECT_THAT(page, HasSubstr("Cache-Control: no-cache\r\n"));
  EXPECT_THAT(page, HasSubstr("frame-ancestors 'none'"));
  EXPECT_THAT(script, HasSubstr("immutable\r\n"));
  EXPECT_THAT(script, HasSubstr("Content-Encoding: br\r\n"));
  for (const std::string& answer : {page, script, ask("/missing")}) {
    EXPECT_THAT(answer, HasSubstr("X-Content-Type-Options: nosniff\r\n"));
    EXPECT_THAT(answer, HasSubstr("Referrer-Policy: no-referrer\r\n"));
  }
}

}  // namespace
