/*
 * Plays each kept file of messages to the same AnyMessages, so that a later file meets what
 * earlier ones left on the server.
 */
#include "AnyMessages.h"

#include <gtest/gtest.h>

#include <fstream>

#include "../rules/Shipped.h"

namespace {

// tools/fuzz looks for messages that the server can't take, and keeps them here.
TEST(AnyMessages, AreAnswered) {
  const auto build = std::filesystem::canonical("/proc/self/exe").parent_path();
  // Leads back to the sources, as canonical follows res if it is a link.
  const auto root = std::filesystem::canonical(build / "res").parent_path();
  AnyMessages messages(shippedTables());
  int played = 0;
  for (const auto& file : std::filesystem::directory_iterator(root / "tests/server/messages")) {
    std::ifstream stream(file.path(), std::ios::binary);
    const std::string content(std::istreambuf_iterator<char>(stream), {});
    EXPECT_NO_THROW(messages.play(content)) << file.path();
    ++played;
  }
  // An empty folder would otherwise pass.
  EXPECT_GT(played, 0);
}

}  // namespace
