#include <gtest/gtest.h>

#include <fstream>

#include "rules/data/Sections.h"
#include "tests/rules/Shipped.h"
#include "tests/server/Enumerators.h"

// stored_player.json holds an example of what players have stored by now. It must be read for good.
//
// A new section or field needs nothing here. It is guarded as well once somebody writes the file
// anew, which a model player fills:
//
//   build/balance --stored
//
// What no life comes to can be written there by hand, and stays.

namespace {

constexpr const char* advice =
    "\nPlayers have it stored that way. Either keep the old one, or let server/upgrade/ bring them "
    "up to date and write the example anew: build/balance --stored";

const std::filesystem::path root = std::filesystem::canonical(shippedFolders()[0]) / "../..";

Json example() {
  std::ifstream file(root / "tests/server/stored_player.json");
  return Json::parse(std::string(std::istreambuf_iterator<char>(file), {}));
}

void expectKept(const std::string& path, const Json& stored, const Json& now) {
  if (!now.exists()) {
    ADD_FAILURE() << path << " is lost." << advice;
  } else if (stored.isObject() && now.isObject()) {
    stored.each([&](const std::string& field, const Json& value) {
      expectKept(path + '.' + field, value, now[field]);
    });
  } else {
    EXPECT_EQ(now.dump(), stored.dump()) << path << " has changed." << advice;
  }
}

TEST(StoredPlayer, KeepsEachField) {
  int sections = 0;
  example()["sections"].each([&](const std::string& section, const Json& stored) {
    ++sections;
    try {
      const std::string now = Sections::rewritten(section, stored.dump());
      expectKept(section, stored, now.empty() ? Json() : Json::parse(now));
    } catch (const JsonError& error) {
      ADD_FAILURE() << section << " can't be read: " << error.what() << advice;
    }
  });
  EXPECT_GT(sections, 50);
}

// Players hold the numbers of acts, qualities and the like.
TEST(StoredPlayer, MeansTheSameByEachNumber) {
  const auto now = enumeratorsIn(root / "src/rules");
  example()["enumerators"].each([&](const std::string& type, const Json& values) {
    const auto known = now.find(type);
    if (known == now.end()) return;
    values.each([&](const std::string& name, const Json& number) {
      const auto value = known->second.find(name);
      if (value == known->second.end()) return;  // renamed, or gone
      EXPECT_EQ(value->second, number.integer()) << type << "::" << name << advice;
    });
  });
  EXPECT_GT(now.at("Act").size(), 70);
}

}  // namespace
