#include "engine/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>

namespace {

constexpr size_t kRemembered = 4000;  // bytes

std::atomic<int> count{0};
std::mutex mutex;
std::string recent;

}  // namespace

void warn(const std::string& message) {
  std::fprintf(stderr, "warning: %s\n", message.c_str());
  const std::lock_guard lock(mutex);
  recent += message + '\n';
  if (recent.size() > kRemembered)
    recent.erase(0, recent.find('\n', recent.size() - kRemembered) + 1);
  ++count;
}

int warnings() {
  return count;
}

std::string recentWarnings() {
  const std::lock_guard lock(mutex);
  return recent;
}
