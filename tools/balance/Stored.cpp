// An example of what players have stored, for the test that reads it
// (tests/server/StoredPlayer.cpp).
#include <fstream>
#include <nlohmann/json.hpp>

#include "rules/data/Sections.h"
#include "server/States.h"
#include "server/storage/Storage.h"
#include "tests/server/Enumerators.h"
#include "tests/server/TestFolder.h"
#include "tools/balance/Lives.h"

namespace {

using nlohmann::json;

bool isNumber(const std::string& key) {
  return key.find_first_not_of("-0123456789") == key.npos;
}

// Adds the fields that the example lacks. What is kept by number needs one entry.
void learn(json& example, const json& more) {
  if (example.is_null()) {
    example = more.is_object() ? json::object() : more;
  }
  if (example.is_array() && more.is_array()) {
    if (example.size() < more.size()) example = more;
  }
  if (!example.is_object() || !more.is_object()) return;
  for (const auto& [key, value] : more.items()) {
    const bool hasEntry = isNumber(key) && !example.empty();
    learn(example[hasEntry ? example.begin().key() : key], value);
  }
}

// Lists of any length need two entries.
void shorten(json& part, const std::function<bool()>& isReadable) {
  if (part.is_array() && part.size() > 2) {
    const json whole = part;
    part.erase(part.begin() + 2, part.end());
    if (!isReadable()) part = whole;
  }
  if (part.is_structured()) {
    for (json& inner : part) shorten(inner, isReadable);
  }
}

// As this program keeps it; null if it can't read it.
json rewritten(const std::string& section, const json& stored) {
  try {
    const std::string whole = Sections::rewritten(section, stored.dump());
    return whole.empty() ? json() : json::parse(whole);
  } catch (const JsonError&) {
    return {};
  }
}

}  // namespace

void writeStored(const Tables& tables, const std::filesystem::path& sources) {
  const TestFolder folder;
  leaveProfile(tables, styleOf("paying"), 200, 1, folder / "");
  const auto storage = openStorage(folder / "game.sqlite");
  std::vector<PlayerId> owners;  // legions and districts as well
  storage->read("SELECT owner FROM state", {},
                [&](const Storage::Row& row) { owners.push_back(PlayerId{row.integer(0)}); });
  States states(*storage, [](int) { return true; });
  // What is known stays, such as sections that no life fills.
  const auto path = sources / "tests/server/stored_player.json";
  json sections = json::parse(std::ifstream(path))["sections"];
  for (auto& [name, section] : sections.items()) section = rewritten(name, section);
  for (const PlayerId owner : owners) {
    states.player(owner).eachWhole([&](const std::string& section, const std::string& whole) {
      learn(sections[section], rewritten(section, json::parse(whole)));
    });
    states.keep();
  }
  for (auto& [name, section] : sections.items()) {
    shorten(section,
            [&name = name, &section = section] { return !rewritten(name, section).is_null(); });
  }
  std::ofstream file(path);
  file << "{\"sections\": {\n";
  const char* before = "";
  for (const auto& [name, section] : sections.items()) {
    if (section.is_null()) continue;  // no longer there
    file << std::exchange(before, ",\n") << json(name) << ": " << section;
  }
  file << "},\n\"enumerators\": {\n";
  before = "";
  for (const auto& [type, values] : enumeratorsIn(sources / "src/rules")) {
    file << std::exchange(before, ",\n") << json(type) << ": " << json(values);
  }
  file << "}}\n";
}
