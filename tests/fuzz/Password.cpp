#include "server/Password.h"

// In place of the real one, which is slow on purpose.
std::string hashPassword(const std::string& password) {
  return "#" + password;
}
bool matchesPassword(const std::string& password, const std::string& hash) {
  return hash == hashPassword(password);
}
std::string randomId() {
  static int last = 0;
  return std::to_string(++last);
}
std::string hashToken(const std::string& token) {
  return hashPassword(token);
}
