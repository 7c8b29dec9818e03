/*
 * Reads the source files and checks what they include, so that dependencies keep to one direction.
 * includesIn gathers the quoted includes below a folder, and the tests compare them with the
 * permitted folders and with an order of rooms. The sources must be reachable from where the test
 * program lies, and a new room needs a place in the order.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <regex>

#include "tests/rules/Shipped.h"

namespace {

struct Include {
  std::string file, included;  // both from where includes begin: "rules/mine/Mine.h"
};

std::vector<Include> includesIn(const std::filesystem::path& root, const std::string& folder) {
  static const std::regex line("#include \"(.+)\"");
  std::vector<Include> includes;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder)) {
    if (!entry.is_regular_file() || entry.path().extension() == ".md") continue;
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string text; std::getline(file, text);) {
      // The whole line has to match, so includes in angle brackets or with a comment behind them
      // are passed over.
      if (!std::regex_match(text, match, line)) continue;
      includes.push_back({entry.path().lexically_relative(root).string(), match[1]});
    }
  }
  return includes;
}

// The room of "rules/mine/Mine.h" is "mine"; what all rooms share is in "".
std::string roomOf(const std::string& file) {
  // Takes the innermost folder only: rules/campaign/Scene.h gives "campaign", while
  // rules/data/Tables.h and rules/Ids.h both give "".
  const std::string room = std::filesystem::path(file).parent_path().filename();
  return room == "rules" || room == "server" || room == "data" ? "" : room;
}

class Includes : public testing::Test {
 protected:
  // Symbolic links are resolved first, so the two steps up start from where res/data really lies.
  const std::filesystem::path root_ = std::filesystem::canonical(shippedFolders()[0]) / "../..";
};

TEST_F(Includes, PointFromTheGameToItsFoundations) {
  const auto expectOnly = [](const std::vector<Include>& includes, const char* allowed) {
    // Without this, a folder without sources or a pattern that no longer fits would pass with
    // nothing checked.
    EXPECT_FALSE(includes.empty());
    for (const auto& [file, included] : includes) {
      EXPECT_TRUE(std::regex_search(included, std::regex(allowed))) << file << ": " << included;
    }
  };
  expectOnly(includesIn(root_ / "src", "engine"), "^engine/");
  expectOnly(includesIn(root_ / "src", "network"), "^network/");
  expectOnly(includesIn(root_ / "src", "rules"), "^rules/");
  // The server loads the same packs as its clients.
  expectOnly(includesIn(root_, "server"), "^(server|network|rules)/|^utils/ModuleUtil.h$");
}

TEST_F(Includes, PointFromARoomToEarlierOnes) {
  const auto expectOrder = [](const std::vector<Include>& includes, const std::string& folder,
                              const std::vector<std::string>& rooms) {
    const auto place = [&](const std::string& file) {
      const auto room = std::ranges::find(rooms, roomOf(file));
      EXPECT_NE(room, rooms.end()) << file << " is in a room without a place in the order";
      return room - rooms.begin();
    };
    for (const auto& [file, included] : includes) {
      // By its folder main.cpp belongs to the room "", yet it may include later rooms as well.
      if (!included.starts_with(folder) || file == "server/main.cpp") continue;
      if ((file + included).find("server/upgrade/") != std::string::npos) continue;  // for a while
      // A lower place is an earlier room, and a room may include itself: among the rules, campaign
      // at place 5 may include battle at 1, but not the other way round.
      EXPECT_LE(place(included), place(file)) << file << ": " << included;
    }
  };
  expectOrder(includesIn(root_ / "src", "rules"), "rules/",
              {"", "battle", "legion", "garage", "talk", "campaign", "mine", "modes", "contest",
               "daily", "event", "shop"});
  // Features add their parts to a player's profile, which the server keeps in `talk`.
  expectOrder(includesIn(root_, "server"), "server/",
              {"storage", "", "battle", "legion", "talk", "garage", "campaign", "mine", "modes",
               "contest", "daily", "event", "shop", "network"});
}

}  // namespace
