#include "engine/Log.h"

#include <atomic>
#include <cstdio>

namespace {
std::atomic<int> count{0};
}

void warn(const std::string& message) {
  ++count;
  std::fprintf(stderr, "warning: %s\n", message.c_str());
}

int warnings() { return count; }
