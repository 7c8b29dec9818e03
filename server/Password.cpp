#include "server/Password.h"

#include <sodium.h>

#include <array>
#include <stdexcept>

namespace {

[[maybe_unused]] const bool ready = [] {
  if (sodium_init() < 0) throw std::runtime_error("no source of random numbers");
  return true;
}();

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

std::string hashToken(const std::string& token) {
  std::array<unsigned char, 32> hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(token.data()),
                     token.size(), nullptr, 0);
  std::string text(hash.size() * 2 + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), hash.data(), hash.size());
  text.pop_back();
  return text;
}
