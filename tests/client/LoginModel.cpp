#include "model/LoginModel.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

namespace {

class Accounts : public testing::Test {
 protected:
  void TearDown() override {
    std::filesystem::remove(file_);
    std::filesystem::remove(file_.string() + ".copy");
  }

  static RememberedAccount named(const std::string& name, int district = 0) {
    return {{.name = name, .guest = 0, .rewarded = false, .district = district},
            "token of " + name};
  }
  static RememberedAccount guest(int64_t number) {
    return {{.name = "", .guest = number, .rewarded = false, .district = 0},
            "token " + std::to_string(number)};
  }
  std::string remembered() const {
    std::string all;
    const LoginModel again(file_, "here");
    for (const auto& account : again.accounts()) all += account.label() + " ";
    return all;
  }

  std::filesystem::path file_ =
      std::filesystem::temp_directory_path() / ("accounts" + std::to_string(getpid()));
  LoginModel model_{file_, "here"};
};

TEST_F(Accounts, TheLastToLogInComesFirstAndGuestsAreNeverForgotten) {
  model_.remember(guest(1001));
  for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "c"}) {
    model_.remember(named(name));
  }
  EXPECT_EQ(remembered(), "c k j i h g f e d b 游客1001 ");
  LoginModel(file_, "elsewhere").remember(guest(1002));
  EXPECT_EQ(remembered(), "c k j i h g f e d b 游客1001 ");
}

TEST_F(Accounts, AGuestOutlivesABrokenFile) {
  model_.remember(guest(1001));
  for (const char* left : {"", "{\"here\":[{\"acc"}) {
    std::ofstream(file_) << left;
    EXPECT_EQ(remembered(), "游客1001 ") << left;
  }
  LoginModel(file_, "here").remember(named("a"));
  EXPECT_EQ(remembered(), "a 游客1001 ");
}

TEST_F(Accounts, OfAllWindowsAreKept) {
  LoginModel other(file_, "here");
  model_.remember(guest(1001));
  other.remember(guest(1002));
  model_.rememberDistrict();
  other.remember(named("a"));
  EXPECT_EQ(remembered(), "a 游客1002 游客1001 ");
}

TEST_F(Accounts, AServerWithAnotherStorageCostsNoGuestTheKey) {
  model_.remember(guest(1001));
  model_.refuse(guest(1001).token);
  EXPECT_FALSE(model_.account());
  RememberedAccount first = guest(1001);  // of that storage
  first.token = "another token";
  model_.remember(first);
  EXPECT_EQ(model_.account()->token, first.token);
  EXPECT_EQ(LoginModel(file_, "here").accounts().back().token, guest(1001).token);
}

TEST_F(Accounts, ABoundGuestTakesItsName) {
  model_.remember(guest(1001));
  model_.setDistricts({{1, "one", "", 0}, {2, "two", "", 0}});
  model_.choose(1);
  RememberedAccount bound = named("bound", 2);
  bound.token = guest(1001).token;
  model_.remember(bound);
  EXPECT_EQ(remembered(), "bound ");
  EXPECT_EQ(model_.district()->number, 1) << "still the chosen one";
}

TEST_F(Accounts, EnterWhereTheyPlayedLastUnlessAnotherDistrictIsChosen) {
  model_.setDistricts({{1, "one", "", 0}, {2, "two", "", 0}, {3, "three", "", 0}});
  EXPECT_EQ(model_.district()->number, 3);  // the newest
  model_.remember(named("a", 1));
  EXPECT_EQ(model_.district()->number, 1);
  model_.choose(2);
  model_.remember(named("a", 1));
  EXPECT_EQ(model_.district()->number, 2);
  model_.remember(named("b", 3));
  EXPECT_EQ(model_.district()->number, 3);
  model_.choose(2);
  model_.remember(guest(1001));
  EXPECT_EQ(model_.district()->number, 2) << "a new account begins where it was chosen";
  EXPECT_EQ(model_.account()->account.district, 0);
  model_.rememberDistrict();
  EXPECT_EQ(model_.account()->account.district, 2);
}

}  // namespace
