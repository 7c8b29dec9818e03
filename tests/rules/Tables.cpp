/*
 * Writes small JSON files into a folder made for the running test and reads them back through
 * Tables, to check how cells become typed fields, how rows are ordered and found, and what the
 * errors say. Goods is the row type for this: its read asks the Record for one cell of each kind.
 * The fixture writes goods.json first and asks for the table afterwards, since a table is read
 * when it is asked for, not when Tables is built.
 */
#include "rules/data/Tables.h"

#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "rules/battle/Battle.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

enum class GoodsId : int {};

struct Goods {
  // Both the file's name without its ending and the word that errors begin with, as in "goods 7:
  // price is not a whole number".
  static constexpr const char* table = "goods";
  GoodsId id;
  std::optional<int> sort;
  static constexpr auto order = &Goods::sort;
  int64_t price;
  double discount;
  std::string name;
  AwardList award;
  std::vector<Record::Point> pos;

  static Goods read(const Record& r) {
    // The -7 is what a row without a price gets. A zero here would hide whether the fallback or a
    // real 0 was read.
    return {.id = r.id<GoodsId>(),
            .sort = r.findInteger("sort"),
            .price = r.integer<int64_t>("price", -7),
            .discount = r.real("discount"),
            .name = r.text("name"),
            .award = r.awards("award"),
            .pos = r.points("pos")};
  }
};

class TablesTest : public testing::Test {
 protected:
  TablesTest() { std::filesystem::create_directories(folder_); }
  ~TablesTest() override { std::filesystem::remove_all(folder_); }

  const Table<Goods>& goods(const std::string& json) {
    // The stream is a temporary, so the file is flushed and closed at the end of this statement,
    // before the next one reads it.
    std::ofstream(folder_ / "goods.json") << json;
    return tables_.of<Goods>();
  }
  // May be called repeatedly in one test: a read that throws leaves no table behind, so the next
  // call reads the new content.
  std::string error(const std::string& json) {
    try {
      goods(json);
    } catch (const DataError& error) {
      return error.what();
    }
    return "no error";
  }

  // The test's name keeps tests that run at once out of each other's files. Must stay declared
  // before tables_, whose initializer uses it.
  std::filesystem::path folder_ = std::filesystem::path(testing::TempDir()) /
                                  testing::UnitTest::GetInstance()->current_test_info()->name();
  // The first folder doesn't exist, so each table read here also shows that the search goes on to
  // the next folder.
  Tables tables_{{folder_ / "missing", folder_}};
};

TEST_F(TablesTest, ReadsEveryFormOfAValue) {
  const auto& table = goods(R"({
    "1": {"price": 50, "discount": 7.0, "name": "两行\n%s&x#2", "pos": [{"x": 67.0, "y": -3}],
          "award": [{"num": "5000", "type": 3, "id": 1}, {"num": 1, "type": 11, "id": 18}]},
    "2": {"price": "b_15360000000", "discount": 7, "award": {}, "name": {}},
    "3": {"discount": "0.75", "price": "-3900", "name": "共{rounds}回合"},
    "0": {"price": "", "discount": ""}})");
  const Goods& first = table.at(GoodsId{1});
  EXPECT_EQ(first.price, 50);
  EXPECT_EQ(first.name, "两行\n%s&x#2");
  EXPECT_THAT(first.award, ElementsAre(AwardEntry{5000, AwardType::Silver, 1},
                                       AwardEntry{1, AwardType::Tank, 18}));
  ASSERT_EQ(first.pos.size(), 1u);
  EXPECT_EQ(first.pos[0].x, 67);
  EXPECT_EQ(first.pos[0].y, -3);
  // Too large for 32 bits; the b_ before the digits is dropped.
  EXPECT_EQ(table.at(GoodsId{2}).price, 15360000000);
  EXPECT_EQ(table.at(GoodsId{2}).discount, 7);
  EXPECT_TRUE(table.at(GoodsId{2}).award.empty());
  EXPECT_EQ(table.at(GoodsId{3}).price, -3900);
  EXPECT_EQ(table.at(GoodsId{3}).discount, 0.75);
  // The placeholder was filled in while the row was read.
  EXPECT_EQ(table.at(GoodsId{3}).name, "共" + std::to_string(maxRounds) + "回合");
  EXPECT_EQ(table.at(GoodsId{0}).price, -7) << "none is not zero";
}

TEST_F(TablesTest, OrdersRowsByTheirPlaceThenByKey) {
  std::vector<int> ids;
  for (const auto& row :
       goods(R"({"10": {"sort": ""}, "9": {}, "3": {"sort": 2}, "20": {"sort": "1"}})")) {
    ids.push_back(static_cast<int>(row.id));
  }
  // Places 1 and 2 come first, then the rows without a place. Those go by key as a number, so 9
  // comes before 10.
  EXPECT_THAT(ids, ElementsAre(20, 3, 9, 10));
}

TEST_F(TablesTest, FindsARowOrNamesWhatIsMissing) {
  // The places put key 12 ahead of key 4, so a search that took the rows to be sorted by key would
  // fail here.
  const auto& table = goods(R"({"12": {"price": 5, "sort": 9}, "4": {"price": 6, "sort": 10}})");
  EXPECT_EQ(table.find(GoodsId{12})->price, 5);
  EXPECT_EQ(table.find(GoodsId{4})->price, 6);
  EXPECT_EQ(table.find(GoodsId{5}), nullptr);
  try {
    table.at(GoodsId{5});
    FAIL();
  } catch (const DataError& error) {
    EXPECT_STREQ(error.what(), "goods has no row 5");
  }
}

TEST_F(TablesTest, NamesTheRowAndFieldOfABrokenValue) {
  EXPECT_EQ(error(R"({"7": {"price": "12 coins"}})"), "goods 7: price is not a whole number");
  EXPECT_EQ(error(R"({"7": {"price": 0.5}})"), "goods 7: price is not a whole number");
  // 4294967296 is 2 to the 32nd: cut to 32 bits it would silently become 0.
  EXPECT_EQ(error(R"({"7": {"sort": 4294967296}})"), "goods 7: sort is too large");
  EXPECT_EQ(error(R"({"7": {"name": 12}})"), "goods 7: name is not a text");
  EXPECT_EQ(error(R"({"7": {}, "7": {}})"), "goods holds 7 twice");
  EXPECT_THAT(error(R"({"7": )"), HasSubstr("goods.json"));
}

TEST_F(TablesTest, NamesAMissingTable) {
  EXPECT_THROW(tables_.of<Goods>(), DataError);
}

TEST_F(TablesTest, GivesEveryThreadTheSameTable) {
  std::ofstream(folder_ / "goods.json") << R"({"1": {}})";
  std::vector<const Table<Goods>*> seen(8);
  {
    std::vector<std::jthread> threads;
    // Each thread writes only its own element of a vector that no longer grows. The jthreads join
    // at the end of the block, so seen is complete before it is compared.
    for (auto& table : seen) threads.emplace_back([&] { table = &tables_.of<Goods>(); });
  }
  EXPECT_THAT(seen, testing::Each(seen.front()));
}

}  // namespace
