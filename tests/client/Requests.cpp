#include "service/Requests.h"

#include <gtest/gtest.h>

#include <fstream>
#include <regex>

#include "server/Feature.h"
#include "tests/rules/Shipped.h"

namespace {

// A request's name is a mere text for the client, and its button may lie behind hours of play.
TEST(Requests, AreAllKnownToTheServer) {
  // Files and what the server sends by itself have names of the same form.
  const std::regex name(
      R"#((?:([Pp]ush\w*(?:<\w+>)?\(|== ))?"([a-z_]+\.(?!png|jpg|json|txt|sqlite|new)[a-z_]+)")#");
  const auto sources = std::filesystem::canonical(shippedFolders()[0]) / "../../src";
  int requests = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
    if (entry.path().extension() != ".cpp") continue;
    if (entry.path().parent_path().filename() == "debug") continue;  // answers its own
    std::ifstream file(entry.path());
    const std::string text(std::istreambuf_iterator<char>(file), {});
    for (std::sregex_iterator match(text.begin(), text.end(), name), end; match != end; ++match) {
      if (match->length(1) > 0) continue;
      ++requests;
      EXPECT_TRUE(Feature::find(match->str(2)))
          << entry.path().filename().string() << ": the server answers no " << match->str(2);
    }
  }
  EXPECT_GT(requests, 200);
}

}  // namespace
