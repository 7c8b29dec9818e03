#include "service/LoginService.h"

#include <gtest/gtest.h>

#include "tests/server/TestFolder.h"

namespace {

// Lets every session open, and refuses all else.
class RefusingDoor : public Door {
 public:
  explicit RefusingDoor(Refusal code) : code_(code) {}
  void send(const std::string& text) override {
    const int64_t id = Json::parse(text)["id"].integer();
    answers_.push_back("{\"id\":" + std::to_string(id) +
                       ",\"code\":" + std::to_string(id ? static_cast<int>(code_) : 0) + '}');
  }
  State poll(const std::function<void(const std::string&)>& receive) override {
    for (const auto& answer : std::exchange(answers_, {})) receive(answer);
    return State::Open;
  }

 private:
  Refusal code_;
  std::vector<std::string> answers_;
};

TEST(LoginService, NeverForgetsAGuestWhomTheServerRefuses) {
  const TestFolder folder;
  const auto file = folder / "guests";
  for (const auto& [code, plays] :
       {std::pair{serverFault, true}, {outOfDate, true}, {loginRejected, false}}) {
    LoginModel model(file, "here");
    model.remember({{.name = "", .guest = 1001, .rewarded = false, .district = 0}, "token"});
    Requests requests(std::make_unique<RefusingDoor>(code), [] { return Time{0}; });
    LoginService service(requests, model);
    service.resume(*model.account());
    requests.poll();
    EXPECT_FALSE(requests.pending());
    EXPECT_EQ(model.account() != nullptr, plays) << static_cast<int>(code);
    EXPECT_NE(LoginModel(file, "here").account(), nullptr) << static_cast<int>(code);
  }
}

TEST(LoginService, LearnsThatAnotherDeviceHasClaimedTheReward) {
  const TestFolder folder;
  LoginModel model(folder / "accounts.json", "here");
  model.remember({{.name = "general"}, "token"});
  Requests requests(std::make_unique<RefusingDoor>(rewardTaken), [] { return Time{0}; });
  LoginService service(requests, model);
  const Subscription changed = model.onChange([] { FAIL() << "the refused button would go"; });
  service.claimBindReward([](const AwardList&) { FAIL(); });
  requests.poll();
  EXPECT_TRUE(model.account()->account.rewarded);
  EXPECT_EQ(model.account()->token, "token");
}

TEST(LoginService, StaysInTheDistrictThatIsPlayedWhileAnotherIsClosed) {
  const TestFolder folder;
  LoginModel model(folder / "accounts.json", "here");
  model.remember({{.name = "general", .district = 4}, "token"});
  model.setDistricts({{.number = 1}, {.number = 4}});
  Requests requests(std::make_unique<RefusingDoor>(unknownDistrict), [] { return Time{0}; });
  LoginService service(requests, model);
  service.enterDistrict([](bool) { FAIL(); }, 1);
  requests.poll();
  EXPECT_EQ(model.district()->number, 4);
}

}  // namespace
