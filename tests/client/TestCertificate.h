#pragma once

#include <cstdlib>

#include "tests/server/TestFolder.h"

// A certificate for "localhost", made for the test.
class TestCertificate {
 public:
  TestCertificate() {
    const std::string command =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 30 "
        "-subj /CN=localhost -addext subjectAltName=DNS:localhost -keyout " +
        key().string() + " -out " + certificate().string() + " 2>/dev/null";
    if (std::system(command.c_str()) != 0) throw std::runtime_error("no certificate");
  }
  std::filesystem::path certificate() const { return folder_ / "certificate.pem"; }
  std::filesystem::path key() const { return folder_ / "key.pem"; }

 private:
  TestFolder folder_;
};
