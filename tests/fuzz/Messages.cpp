#include <cstdlib>
#include <iostream>

#include "rules/data/Tables.h"
#include "tests/server/AnyMessages.h"

// Built and run by tools/fuzz.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const Tables tables({"res/data", "build/data"});
  static int played = 0;
  static std::unique_ptr<AnyMessages> messages;
  if (played++ % 1000 == 0) messages = std::make_unique<AnyMessages>(tables);
  try {
    messages->play({reinterpret_cast<const char*>(data), size});
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    std::abort();
  }
  return 0;
}
