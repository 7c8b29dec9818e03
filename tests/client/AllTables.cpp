// Follows every reference from one table to another. A new table is covered once its file exists;
// a column that names rows of another table needs a line in targetOf.
#include <gtest/gtest.h>
#include <simdjson.h>

#include <fstream>
#include <map>
#include <set>

#include "manager/Game.h"
#include "rules/TimedEvent.h"
#include "tests/rules/Shipped.h"
#include "tests/server/TestFolder.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"

namespace {

using simdjson::dom::element;

// The table whose rows a column names; none if it is no reference.
std::string targetOf(const std::string& table, const std::string& column) {
  static const std::map<std::string, std::string> targets = {
      {"tank_id", "tank"},
      {"equip_id", "equip"},
      {"suit_id", "equip_suit"},
      {"common_skill_id", "skill"},
      {"compat_skill_id", "skill"},
      {"talent_id", "talent"},
      {"special_id", "advance_special_attr"},
      {"chapter_id", "chapter"},
      {"scene_id", "scene"},
  };
  const std::string stem = column.substr(0, column.find_last_not_of("0123456789") + 1);
  if (stem == "monster") {
    // Battle modes with units of their own keep them in a table beside the one of their stages.
    if (table.starts_with("checkpoint")) return "monster";
    return table.substr(0, table.rfind('_')) + "_monster";
  }
  if (table == "group_battles_checkpoint" && stem == "scene_id") return "group_battles_scene";
  const auto target = targets.find(stem);
  return target == targets.end() ? "" : target->second;
}

class AllTables : public testing::Test {
 protected:
  struct File {
    simdjson::dom::parser parser;
    simdjson::dom::object rows;
    std::set<std::string, std::less<>> keys;
  };

  AllTables() {
    for (const auto& folder : shippedFolders()) {
      for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json") continue;
        const auto name = entry.path().lexically_relative(folder).replace_extension();
        File& file = files_[name.string()];
        file.rows = file.parser.load(entry.path().string());
        for (const auto& [key, row] : file.rows) file.keys.emplace(key);
      }
    }
  }

  // Calls with the table, the column, the value and its place in words.
  template <class Check>
  void eachField(Check check) {
    for (const auto& [table, file] : files_) {
      for (const auto& [key, row] : file.rows) {
        if (!row.is_object()) continue;
        for (const auto& [column, value] : row.get_object()) {
          check(table, std::string(column), value,
                table + " " + std::string(key) + " " + std::string(column));
        }
      }
    }
  }

  std::map<std::string, File> files_;
};

TEST_F(AllTables, NameOnlyWhatExists) {
  eachField([&](const std::string& table, const std::string& column, element value,
                const std::string& where) {
    if (const std::string target = targetOf(table, column); !target.empty()) {
      const std::string id = simdjson::minify(value);
      EXPECT_TRUE(id == "0" || id == "\"\"" ||
                  (files_.contains(target) && files_.at(target).keys.contains(id)))
          << where << ": " << target << " has no " << id;
    }
    int64_t screen = 0;
    if (column == "view_id" || column == "link1" || column == "link2" || column == "link3") {
      EXPECT_TRUE(value.get(screen) != simdjson::SUCCESS || screen == 0 ||
                  hasEntrance(ModuleType(screen)))
          << where << ": no screen " << screen;
    }
  });
}

// From the index that the build writes.
std::set<std::string> drawnPictures() {
  std::set<std::string> pictures;
  std::ifstream index(shippedFolders().back().parent_path() / "Resources/pictures.txt");
  for (std::string line; std::getline(index, line);) {
    pictures.insert(line.substr(0, line.find(' ')));
  }
  return pictures;
}

TEST(Events, HaveAnEntryInTheirList) {
  const auto pictures = drawnPictures();
  for (const EventDates& event : shippedTables().of<EventDates>()) {
    if (event.module == ModuleType::None) continue;  // a run without a screen
    const std::string entry = "Resources/operatingActivities/entry/" + event.id + ".png";
    EXPECT_TRUE(pictures.contains(entry)) << "no picture " << entry;
    EXPECT_FALSE(event.title.empty()) << event.id;
    EXPECT_TRUE(hasEntrance(event.module)) << event.id << ": no Entrance opens its module";
  }
}

TEST_F(AllTables, AwardWhatCanBeGrantedAndShown) {
  const TestFolder profile;
  const Game game({.home = shippedFolders().back().parent_path(),
                   .profile = profile / "",
                   .clock = [] { return Time{1}; }});
  const auto pictures = drawnPictures();
  const auto number = [](element value) {
    int64_t number = 0;
    if (value.get(number) == simdjson::SUCCESS) return number;
    return static_cast<int64_t>(std::stoll(std::string(value.get_string().value())));
  };
  eachField([&](const std::string&, const std::string& column, element value,
                const std::string& where) {
    if (!value.is_array()) return;
    for (const element entry : value.get_array()) {
      if (!entry.is_object() || entry["num"].error()) continue;
      const AwardEntry award{number(entry["num"]), AwardType(number(entry["type"])),
                             static_cast<int>(number(entry["id"]))};
      EXPECT_TRUE(award.num > 0 || column == "rand_award") << where;
      try {
        const AwardLook look = awardLook(shippedTables(), award, 1);
        EXPECT_FALSE(look.name.empty()) << where;
        if (award.type != AwardType::Crew) {  // who have tips of their own
          EXPECT_FALSE(descriptionOf(award).empty()) << where;
        }
        EXPECT_TRUE(pictures.contains(look.picture)) << where << ": no picture " << look.picture;
        EXPECT_TRUE(pictures.contains(look.frame)) << where << ": no picture " << look.frame;
      } catch (const DataError& error) {
        ADD_FAILURE() << where << ": " << error.what();
      }
    }
  });
}

}  // namespace
