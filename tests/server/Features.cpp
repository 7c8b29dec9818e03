#include <gtest/gtest.h>

#include <fstream>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Items.h"
#include "server/Request.h"

namespace {

int daysCounted = 0;
const DailyJob counting{"test.daily", 22, [](Request& request, Portion&) {
                          EXPECT_EQ(hourOf(request.now()), 22);
                          ++daysCounted;
                        }};

class Features : public testing::Test {
 protected:
  int request(const char* name, const std::string& arguments = "") {
    answer = client.request(name, arguments);
    return TestClient::code(answer);
  }
  int gift(int64_t num, AwardType type, int what = 0) {
    return request("test.gift", "\"num\":" + std::to_string(num) +
                                    ",\"type\":" + std::to_string(static_cast<int>(type)) +
                                    ",\"what\":" + std::to_string(what));
  }
  AwardList awards() const {
    AwardList awards;
    if (answer["awards"].exists()) Fields::read(answer["awards"], awards);
    return awards;
  }
  int64_t amount(AwardType type) const { return amountOf(player, type, test.now); }
  void play() {
    client.play();
    request("district.enter", R"("district":1)");
  }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
  Json answer;
};

TEST_F(Features, EveryKindOfAwardArrives) {
  play();
  gift(3, AwardType::Tank, 18);
  gift(2, AwardType::Equip, 13);
  gift(4, AwardType::EquipFragment, 13);
  gift(5, AwardType::Item, 20);
  gift(6, AwardType::DefenceAlloy, 7);
  gift(1, AwardType::Crew, 30);
  gift(7, AwardType::Prestige);
  EXPECT_EQ(player.get<Garage>().tanks.at(TankId{18}).spare, 2);
  EXPECT_EQ(player.get<Armoury>().pieces.size(), 2u);
  EXPECT_EQ(player.get<Armoury>().fragments.at(EquipId{13}), 4);
  EXPECT_EQ(player.get<Depot>().items.at(ItemId{20}), 5);
  EXPECT_EQ(player.get<Armoury>().alloys.at(AwardType::DefenceAlloy).at(7), 6);
  EXPECT_EQ(player.get<Barracks>().crew.size(), 1u);
  EXPECT_EQ(amount(AwardType::Prestige), 7);
}

TEST_F(Features, SilverAndBooksOfKindOneGrowWithTheLevel) {
  play();
  request("test.exp", R"("count":650)");
  const int64_t before = amount(AwardType::Silver);
  gift(6000, AwardType::Silver, 1);
  EXPECT_EQ(awards(), (AwardList{{12000, AwardType::Silver, 0}}));
  EXPECT_EQ(amount(AwardType::Silver), before + 12000);
  gift(15, AwardType::TechBook, 1);
  EXPECT_EQ(awards(), (AwardList{{15, AwardType::TechBook, 0}}));
  EXPECT_EQ(growthOf(AwardType::TechBook, 1, 90), 22);  // one for every four levels
}

TEST_F(Features, ItemsThatOpenByThemselvesNeverEnterTheDepot) {
  play();
  gift(1, AwardType::Item, 24);
  EXPECT_EQ(awards().size(), 4u);
  EXPECT_TRUE(player.get<Depot>().items.empty());
  EXPECT_EQ(player.get<Armoury>().pieces.size(), 4u);
}

TEST_F(Features, ARiseCarriesExperienceOnAndStopsAtTheTop) {
  play();
  const int64_t energy = amount(AwardType::Energy);
  request("test.exp", R"("count":3660)");  // 650 and 3000, and 10 more
  EXPECT_EQ(player.get<Commander>().level, 3);
  EXPECT_EQ(player.get<Commander>().exp, 10);
  EXPECT_EQ(amount(AwardType::Silver), 10000);
  EXPECT_GT(amount(AwardType::Energy), energy);
  request("test.exp", R"("count":1000000000)");
  EXPECT_EQ(player.get<Commander>().level, 166);
  EXPECT_EQ(player.get<Commander>().exp, 1459402);
  ASSERT_EQ(request("supply.take"), 0);
  EXPECT_EQ(answer["exp"].integer(), 0);
}

TEST_F(Features, ItemsAreUsedAndSoldByTheirRules) {
  play();
  gift(3, AwardType::Item, 26);  // material, any number at once
  gift(2, AwardType::Item, 5);   // a gold bar, only to be sold
  struct {
    const char* request;
    int item, count, code;
  } const cases[] = {
      {"item.use", 26, 4, 261314}, {"item.use", 26, 0, 1403},  {"item.use", 26, -1, 1403},
      {"item.use", 26, 2, 0},      {"item.sell", 26, 1, 1402}, {"item.use", 5, 1, 1401},
      {"item.sell", 5, 2, 0},      {"item.sell", 5, 1, 51314}, {"item.use", 9999, 1, 1001}};
  for (const auto& [name, item, count, code] : cases) {
    EXPECT_EQ(
        request(name, "\"item\":" + std::to_string(item) + ",\"count\":" + std::to_string(count)),
        code)
        << name << ' ' << item << " x " << count;
  }
  EXPECT_EQ(amount(AwardType::AdvanceMaterial), 2000);
  EXPECT_EQ(amount(AwardType::Silver), 200000);
  EXPECT_EQ(player.get<Depot>().items, (std::map<ItemId, int64_t>{{ItemId{26}, 1}}));
}

TEST_F(Features, EnergyCostsMoreEachTimeUntilTomorrow) {
  play();
  EXPECT_EQ(request("energy.buy"), 1301);
  gift(100000, AwardType::Diamond);
  const int64_t energy = amount(AwardType::Energy);
  int bought = 0;
  while (request("energy.buy") == 0) ++bought;
  EXPECT_EQ(TestClient::code(answer), 1341);
  EXPECT_EQ(amount(AwardType::Energy), energy + bought * energyPerPurchase);
  EXPECT_EQ(amount(AwardType::Diamond), 100000 - 1040);
  test.now += days(1);
  EXPECT_EQ(request("energy.buy"), 0);
}

TEST_F(Features, ADailyJobMakesUpForMissedDays) {
  test.now = startOfDay(20000) + hours(12);
  play();
  daysCounted = 0;
  request("district.list");
  EXPECT_EQ(daysCounted, 0);
  test.now += hours(10);
  request("district.list");
  request("district.list");
  EXPECT_EQ(daysCounted, 1);
  test.now += days(3);
  request("district.list");
  EXPECT_EQ(daysCounted, 4);
}

class Accounts : public Features {
 protected:
  static std::string login(const std::string& name, const std::string& password) {
    return "\"name\":\"" + name + "\",\"password\":\"" + password + "\",\"token\":\"" +
           std::string(32, 'x') + '"';
  }
};

TEST_F(Accounts, NameAndPasswordKeepTheirRules) {
  const std::string longest(15, 'a');
  struct {
    std::string name, password;
    int code;
  } const cases[] = {{"abc", "secret", 1101},           {longest + "a", "secret", 1101},
                     {"has space", "secret", 1101},     {"指挥官指挥官", "secret", 1101},
                     {"abcd", "short", 1102},           {"abcd", std::string(21, 'p'), 1102},
                     {"abcd", "密码密码密码", 0},       {"ABCD", "another", 1103},
                     {longest, std::string(20, 'p'), 0}};
  for (const auto& [name, password, code] : cases) {
    EXPECT_EQ(request("account.register", login(name, password)), code) << name << ' ' << password;
  }
  EXPECT_EQ(request("account.login", login("AbCd", "密码密码密码")), 0);
}

TEST_F(Accounts, GuessingIsLimitedForTheGuesserOnly) {
  request("account.register", login("victim", "secret"));
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(
        request("account.login", login(i % 2 ? "victim" : "VICTIM", "guess" + std::to_string(i))),
        1104);
  }
  EXPECT_EQ(request("account.login", login("victim", "secret")), 1105);
  TestClient owner(test, std::string(32, 'o'), "elsewhere");
  EXPECT_EQ(TestClient::code(owner.request("account.login", login("victim", "secret"))), 0);
  test.now += minutes(10);
  EXPECT_EQ(request("account.login", login("victim", "secret")), 0);
}

TEST_F(Accounts, AGuestKeepsTheRoleWhenBound) {
  play();
  EXPECT_EQ(request("account.claim_bind_reward"), 1107);
  TestClient(test, std::string(32, 'o')).request("account.register", login("taken", "secret"));
  EXPECT_EQ(request("account.bind", login("Taken", "secret")), 1103);
  EXPECT_EQ(request("account.bind", login("general", "secret")), 0);
  EXPECT_EQ(request("account.bind", login("general2", "secret")), 1106);
  EXPECT_EQ(request("account.claim_bind_reward"), 0);
  EXPECT_FALSE(awards().empty());
  EXPECT_EQ(request("account.claim_bind_reward"), 1108);
  EXPECT_EQ(request("account.login", login("general", "secret")), 0);
  EXPECT_EQ(request("district.enter", R"("district":1)"), 0);
  EXPECT_EQ(answer["state"]["commander"]["name"].text(), "指挥官");
}

TEST_F(Accounts, TheBindingRewardGoesToTheChosenDistrict) {
  play();
  request("district.enter", R"("district":2)");
  request("role.create", R"("head":2,"name":"误入者")");
  request("account.bind", login("general", "secret"));
  EXPECT_EQ(request("account.claim_bind_reward", R"("district":3)"), 1205) << "no role there";
  EXPECT_EQ(request("account.claim_bind_reward", R"("district":1)"), 0);
  request("district.enter", R"("district":2)");
  EXPECT_EQ(amount(AwardType::Diamond), 0);
  request("district.enter", R"("district":1)");
  EXPECT_EQ(amount(AwardType::Diamond), 100);
}

TEST_F(Accounts, ATokenWorksUntilItIsRevoked) {
  request("account.register", login("general", "secret"));
  const std::string token = "\"token\":\"" + std::string(32, 'x') + '"';
  EXPECT_EQ(request("account.resume", token), 0);
  EXPECT_EQ(request("account.forget", token), 0);
  EXPECT_EQ(request("account.resume", token), 1003);
  const auto device = [](int number) {
    return "\"token\":\"" + std::string(32, char('a' + number)) + '"';
  };
  for (int i = 0; i < 11; ++i, ++test.now) {
    EXPECT_EQ(request("account.login", R"("name":"general","password":"secret",)" + device(i)), 0);
  }
  EXPECT_EQ(request("account.resume", device(10)), 0);
  EXPECT_EQ(request("account.resume", device(0)), 1003);
}

TEST_F(Accounts, SecretsAreNotStored) {
  if (isPostgres(test.storage)) GTEST_SKIP() << "the files are PostgreSQL's";
  request("account.register", login("general", "geheimnis"));
  std::string content;
  for (const char* name : {"game.sqlite", "game.sqlite-wal"}) {
    std::ifstream file(test.folder / name, std::ios::binary);
    content.append(std::istreambuf_iterator<char>(file), {});
  }
  EXPECT_NE(content.find("general"), std::string::npos);
  EXPECT_EQ(content.find("geheimnis"), std::string::npos);
  EXPECT_EQ(content.find(std::string(32, 'x')), std::string::npos);
}

TEST_F(Accounts, RoleNames) {
  request("account.create_guest", login("", ""));
  EXPECT_EQ(request("role.create", R"("head":1,"name":"甲乙")"), 1003);
  request("district.enter", R"("district":2)");
  for (const char* name : {"", "甲", "甲 乙", "甲\\u0000乙", "甲&乙", "甲\\u200b乙", "甲\\u202e乙",
                           "甲　乙", "一二三四五六七八九十一二三", "😀😀"}) {
    EXPECT_EQ(request("role.create", std::string(R"("head":1,"name":")") + name + '"'), 1202)
        << name;
  }
  EXPECT_EQ(request("role.create", R"("head":5,"name":"甲乙")"), 1001);
  EXPECT_EQ(request("role.create", R"("head":1,"name":"客服中心")"), 1203) << "passes for the game";
  EXPECT_EQ(request("role.create", R"("head":1,"name":"约翰·Smith")"), 0);
  EXPECT_EQ(request("role.create", R"("head":1,"name":"丙丁")"), 1204);
}

TEST(Newcomers, AreOfferedNamesOfTheirOwn) {
  TestServer test;
  TestClient settled(test), first(test, std::string(32, 'a')), second(test, std::string(32, 'b'));
  settled.play("Rodney");
  for (TestClient* client : {&first, &second}) {
    client->request("account.create_guest",
                    R"("token":")" + std::string(32, client == &first ? 'a' : 'b') + '"');
    client->request("district.enter", R"("district":1)");
  }
  const auto isFree = [](TestClient& client, const std::string& name) {
    return client.request("role.offer_name", R"("name":")" + name + '"')["free"].truth();
  };
  EXPECT_FALSE(isFree(first, "Rodney"));
  EXPECT_TRUE(isFree(first, "Duncan"));
  EXPECT_TRUE(isFree(first, "Duncan")) << "asked again after a lost connection";
  EXPECT_FALSE(isFree(second, "Duncan"));
  EXPECT_TRUE(isFree(first, "Walter"));
  EXPECT_TRUE(isFree(second, "Duncan")) << "the first has drawn again";
  first.request("role.create", R"("head":1,"name":"Wilfred")");
  EXPECT_TRUE(isFree(second, "Walter")) << "the first has begun by another name";
}

TEST(Newcomers, KeepTheNameThatTheyAreOfferedAsADistrictFills) {
  TestServer test;
  TestClient first(test), second(test, std::string(32, 'b'));
  second.request("account.create_guest", R"("token":")" + std::string(32, 'b') + '"');
  second.request("district.enter", R"("district":1)");
  const std::string name = R"("name":"Logan")";
  EXPECT_TRUE(second.request("role.offer_name", name)["free"].truth());
  first.play();  // the computer commanders take their names
  EXPECT_EQ(TestClient::code(second.request("role.create", R"("head":1,)" + name)), 0);
}

}  // namespace
