#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "../rules/Shipped.h"

namespace {

struct Message {
  static constexpr const char* table = "langpack";
  int id;
  static Message read(const Record& record) { return {record.id()}; }
};

// Refusals are named where they belong, so the sources are the list of them.
TEST(Refusals, EachHasItsMessage) {
  const auto build = std::filesystem::canonical("/proc/self/exe").parent_path();
  const auto root = std::filesystem::canonical(build / "res").parent_path();
  const std::regex named(R"(Refusal (\w+)\{(\d+)\})");
  int found = 0;
  for (const char* folder : {"server", "src/rules"}) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
      std::stringstream text;
      text << std::ifstream(file.path()).rdbuf();
      const std::string source = text.str();
      for (std::sregex_iterator match(source.begin(), source.end(), named), end; match != end;
           ++match) {
        ++found;
        EXPECT_TRUE(shippedTables().of<Message>().find(std::stoi((*match)[2])))
            << "langpack.json has no row " << (*match)[2] << " for " << (*match)[1];
      }
    }
  }
  EXPECT_GT(found, 20);
}

}  // namespace
