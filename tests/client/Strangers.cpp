// Who hasn't logged in, and servers whom nobody could trust.
#include <gmock/gmock.h>
#include <openssl/pem.h>

#include <cstdio>
#include <memory>

#include "NetworkServer.h"

namespace {

class Line {
 public:
  explicit Line(NetworkServer& server) : door_(server.connect()) {
    while (door_->poll([](auto&) {}) != Door::State::Open) std::this_thread::yield();
  }
  // The answer; empty if the server hangs up instead.
  std::string ask(const std::string& text) {
    std::string answer;
    door_->send(text);
    while (answer.empty()) {
      if (door_->poll([&](auto& text) { answer = text; }) != Door::State::Open) return "";
      std::this_thread::yield();
    }
    return answer;
  }

 private:
  std::unique_ptr<Door> door_;
};

TEST(Strangers, AreOnlyHeardOutBriefly) {
  NetworkServer server;
  const std::string key = std::string(32, 'k') + '"';
  const auto say = [](int id, size_t size) {
    return "{\"id\":" + std::to_string(id) + R"(,"do":"district.list","more":")" +
           std::string(size, 'x') + "\"}";
  };
  const std::string open = R"({"id":0,"do":"session.open","key":")" + key + '}';
  Line stranger(server);
  EXPECT_NE(stranger.ask(open), "");
  EXPECT_NE(stranger.ask(say(1, 900)), "");
  EXPECT_EQ(stranger.ask(say(2, 2000)), "");
  Line player(server);
  EXPECT_NE(player.ask(open), "");
  EXPECT_NE(player.ask(R"({"id":3,"do":"account.create_guest","token":")" + key + '}'), "");
  EXPECT_THAT(player.ask(say(4, 30'000)), testing::HasSubstr("\"code\":0"));
  // What waits for a password to be checked is short for everybody.
  EXPECT_THAT(player.ask(R"({"id":5,"do":"account.login","name":"general","password":"secret",)"
                         R"("more":")" +
                         std::string(2000, 'x') + R"(","token":")" + key + '}'),
              testing::HasSubstr("\"code\":1001"));
}

TEST(Certificates, ThatHaveRunOutAreNotServed) {
  TestServer test;
  TestCertificate certificate;
  const auto open = [](const std::filesystem::path& file, const char* mode) {
    return std::unique_ptr<FILE, decltype(&fclose)>(fopen(file.c_str(), mode), fclose);
  };
  const std::unique_ptr<X509, decltype(&X509_free)> content(
      PEM_read_X509(open(certificate.certificate(), "r").get(), nullptr, nullptr, nullptr),
      X509_free);
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      PEM_read_PrivateKey(open(certificate.key(), "r").get(), nullptr, nullptr, nullptr),
      EVP_PKEY_free);
  X509_gmtime_adj(X509_getm_notBefore(content.get()), -7200);
  X509_gmtime_adj(X509_getm_notAfter(content.get()), -3600);
  X509_sign(content.get(), key.get(), EVP_sha256());
  PEM_write_X509(open(certificate.certificate(), "w").get(), content.get());
  try {
    NetworkDoor(*test.server, {.certificate = certificate.certificate(), .key = certificate.key()});
    ADD_FAILURE() << "it was served";
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr(" holds until 20"));
  }
}

}  // namespace
