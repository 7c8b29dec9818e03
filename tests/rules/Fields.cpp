/*
 * Checks how structures become JSON, how changes between them become merge patches, and how both
 * are read back. Part and Whole name their members in `fields`, and the functions of Fields work
 * through that list. Wrong or broken JSON must end in a JsonError, whether Json::parse builds the
 * whole value or eachField goes through it one field at a time.
 */
#include "rules/data/Fields.h"

#include <gtest/gtest.h>

#include "rules/Ids.h"

namespace {

struct Part {
  int level = 1;
  std::optional<int> share;
  void fields(auto& f) { f("level", level), f("share", share); }
};

// Has members of many kinds, nested ones too; a new member must also be named in `fields`, or it
// would be neither written nor compared.
struct Whole {
  bool open = false;
  std::string name;
  int64_t large = 0;
  Part part;
  std::optional<Part> maybe;
  std::map<TankId, Part> tanks;
  std::map<std::string, std::map<int, int>> counts;
  std::vector<Part> list;
  std::set<ItemId> items;
  std::array<int, 3> slots{};
  std::array<Part, 2> pair{};
  void fields(auto& f) {
    f("open", open), f("name", name), f("large", large), f("part", part), f("maybe", maybe);
    f("tanks", tanks), f("counts", counts), f("list", list), f("items", items), f("slots", slots);
    f("pair", pair);
  }
};

// Holds what is easily lost: characters that need an escape, the smallest integer, a level of 0
// where the default is 1, a negative key, an empty key, and entries equal to their default.
const Whole full{.open = true,
                 .name = "坦\"克\\\n",
                 .large = INT64_MIN,
                 .part = {.level = 5, .share = 3},
                 .maybe = Part{.level = 0, .share = {}},
                 .tanks = {{TankId{3}, {}}, {TankId{-1}, {.level = 9, .share = 1}}},
                 .counts = {{"a", {{1, 2}, {3, 4}}}, {"", {}}},
                 .list = {{}, {.level = 2, .share = {}}},
                 .items = {ItemId{7}, ItemId{5}},
                 .slots = {1, 0, 3},
                 .pair = {{{.level = 7, .share = {}}, {}}}};

std::string text(const Whole& value) {
  std::string out;
  Fields::append(out, value);
  return out;
}

// A merge patch must have the same effect on the value and on its stored text.
TEST(Fields, AMergePatchLeadsFromAnyStateToAnyOther) {
  Whole other = full;
  other.open = false;
  other.part = {};
  other.maybe = Part{.level = 1, .share = 2};
  // Tank 3 changes, tank -1 goes and tank 8 comes, so one patch has to change, remove and add; in
  // a merge patch a null removes a key.
  other.tanks = {{TankId{3}, {.level = 4, .share = {}}}, {TankId{8}, {}}};
  other.counts["a"].erase(1);
  other.list.pop_back();
  other.items.clear();
  other.pair = {{{}, {.level = 8, .share = {}}}};
  const Whole states[] = {{}, full, other};
  for (const Whole& before : states) {
    for (const Whole& now : states) {
      std::string patch;
      const bool changed = Fields::appendChanges(patch, before, now);
      // The three states differ from each other, so different addresses mean different values.
      EXPECT_EQ(changed, &before != &now);
      if (!changed) continue;
      Whole followed = before;
      Fields::read(Json::parse(patch), followed);
      EXPECT_TRUE(Fields::same(followed, now)) << patch;

      // Starts from the defaults, so what the merged text leaves out must be a default in `now`
      // too.
      Whole stored;
      Fields::read(Json::parse(text(before)).merged(Json::parse(patch)), stored);
      EXPECT_TRUE(Fields::same(stored, now)) << patch;
    }
  }
}

TEST(Fields, WrongJsonIsRefused) {
  // Two numbers are too large for their types: 9223372036854775808 is one above the largest
  // int64_t, and 3000000000 doesn't fit a 32-bit int. Keys of `tanks` must be integers to their
  // last character, `slots` needs exactly three entries, and null is refused where a member isn't
  // optional.
  for (const char* json :
       {R"([])", R"({"open":1})", R"({"name":5})", R"({"large":1.5})",
        R"({"large":9223372036854775808})", R"({"part":3})", R"({"part":{"level":3000000000}})",
        R"({"tanks":{"x":{}}})", R"({"tanks":{"":{}}})", R"({"tanks":{"1 ":{}}})",
        R"({"tanks":[{}]})", R"({"slots":[1,2]})", R"({"slots":[1,2,3,4]})", R"({"list":7})",
        R"({"tanks":{"99999999999999999999":{}}})", R"({"large":null})"}) {
    Whole value;
    EXPECT_THROW(Fields::read(Json::parse(json), value), JsonError) << json;
  }
}

// Stored states are read field by field: a broken one must not pass for another.
TEST(Json, BothReadersRefuseWhatIsBroken) {
  // Brackets nested 900 deep must be read, but 100,000 must be refused, since recursion without a
  // limit could exhaust the stack.
  const auto nested = [](size_t depth) {
    return "{\"a\":" + std::string(depth, '[') + std::string(depth, ']') + '}';
  };
  // Other exceptions pass through and fail the test, so only a JsonError counts as a refusal.
  const auto refused = [](const auto& read) {
    try {
      read();
      return false;
    } catch (const JsonError&) {
      return true;
    }
  };
  const std::pair<std::string, bool> cases[] = {{R"({"a":1,"b":{"c":[]}})", false},
                                                {R"({"a":1,"a":2})", false},
                                                {nested(900), false},
                                                {nested(100'000), true},
                                                {R"({"a":{"b":}})", true},
                                                {R"({"a":{"b":1})", true},
                                                {R"({"a":[1 2]})", true},
                                                {R"({"a":1e999})", true},
                                                {R"({"a":"\x"})", true},
                                                {"{\"a\":\"\xff\"}", true},
                                                {R"({"a":1}{"a":1})", true},
                                                {R"({"a":1)", true},
                                                {"", true}};
  for (const auto& [json, isBroken] : cases) {
    EXPECT_EQ(refused([&] { Json::parse(json); }), isBroken) << json.substr(0, 50);
    // The callback looks at nothing, so eachField has to notice what is broken by itself, also
    // inside values that nobody uses.
    EXPECT_EQ(refused([&] { eachField(json, [](auto, auto) {}); }), isBroken) << json.substr(0, 50);
  }
  EXPECT_EQ(Json::parse(R"({"a":1,"a":2})")["a"].integer(), 2);
}

}  // namespace
