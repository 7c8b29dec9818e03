#include "server/Password.h"

#include <sodium.h>

#include <array>
#include <stdexcept>

namespace {

[[maybe_unused]] const bool ready = [] {
  if (sodium_init() < 0) throw std::runtime_error("no source of random numbers");
  return true;
}();

template <size_t size>
std::string hex(const std::array<unsigned char, size>& bytes) {
  std::array<char, 2 * size + 1> text;
  return sodium_bin2hex(text.data(), text.size(), bytes.data(), size);
}

}  // namespace

std::string hashPassword(const std::string& password) {
  std::array<char, crypto_pwhash_STRBYTES> hash{};
  if (crypto_pwhash_str(hash.data(), password.data(), password.size(),
                        crypto_pwhash_OPSLIMIT_INTERACTIVE,
                        crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0) {
    throw std::bad_alloc();
  }
  return hash.data();
}

bool matchesPassword(const std::string& password, const std::string& hash) {
  static const std::string nobodys = hashPassword("nobody's");
  const std::string& checked = hash.empty() ? nobodys : hash;
  const bool matches =
      crypto_pwhash_str_verify(checked.c_str(), password.data(), password.size()) == 0;
  return matches && !hash.empty();
}

std::string randomId() {
  std::array<unsigned char, 16> bytes;
  randombytes_buf(bytes.data(), bytes.size());
  return hex(bytes);
}

std::string hashToken(const std::string& token) {
  std::array<unsigned char, 32> hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(token.data()),
                     token.size(), nullptr, 0);
  return hex(hash);
}
