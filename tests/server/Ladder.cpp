#include "server/Ladder.h"

#include <gtest/gtest.h>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Tally.h"
#include "rules/campaign/Campaign.h"
#include "rules/event/LoginGift.h"

namespace {

// Someone who claimed awards before there were ladders.
const Feature help{{"test.old_claims", [](Request& request) -> Outcome {
                      auto& progress = request.player().edit<CampaignProgress>();
                      progress.cleared = CheckpointId{964};
                      progress.sceneAwards = {SceneId{1}, SceneId{3}};
                      progress.chapterAwards = {ChapterId{1}};
                      return done;
                    }}};

struct Ladders : testing::Test {
  Ladders() { client.play(), refresh(); }

  int take(const Json& reply) {
    answer = reply;
    return TestClient::code(answer);
  }
  void refresh() { take(client.request("district.enter", R"("district":1)")); }
  int claim(const std::string& ladder, int row) {
    return take(client.request("award.claim",
                               "\"ladder\":\"" + ladder + "\",\"row\":" + std::to_string(row)));
  }
  AwardList awards() const {
    AwardList awards;
    Fields::read(answer["awards"], awards);
    return awards;
  }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
  Json answer;
};

TEST_F(Ladders, TheLoginGiftCountsDaysOfPlay) {
  EXPECT_EQ(claim("login_gift", 2), 2983);
  EXPECT_EQ(claim("login_gift", 1), 0);
  EXPECT_EQ(awards(), (AwardList{{1, AwardType::Tank, 25}}));
  EXPECT_EQ(claim("login_gift", 1), codeOf(awardClaimed));
  EXPECT_EQ(claim("login_gift", 8), codeOf(notUnderstood));
  EXPECT_EQ(claim("no_ladder", 1), codeOf(notUnderstood));
  EXPECT_FALSE(awardWaits(shippedTables(), player, loginGift, test.now));
  test.now += days(3);  // still online: a second day
  EXPECT_EQ(take(client.request("state.refresh")), 0);
  EXPECT_TRUE(awardWaits(shippedTables(), player, loginGift, test.now));
  EXPECT_EQ(claim("login_gift", 3), 2983);
  EXPECT_EQ(claim("login_gift", 2), 0);
}

TEST_F(Ladders, TheLoginGiftPromisesForTomorrowOnlyWhatCanStillBeHad) {
  const auto tomorrow = [&] { return loginGiftOfTomorrow(shippedTables(), player, test.now); };
  EXPECT_EQ(tomorrow(), (AwardList{{1, AwardType::Tank, 38}}));
  const Time last = loginGift.run(shippedTables(), player, test.now)->end - hours(1);
  test.now = last - days(1);
  refresh();
  EXPECT_EQ(tomorrow(), loginGifts.awardOf(shippedTables(), player, 3));
  for (test.now = last; test.now <= last + days(1); test.now += days(1)) {
    refresh();
    EXPECT_TRUE(tomorrow().empty());
  }
}

TEST_F(Ladders, WhatWasntClaimedComesByMailOnce) {
  claim("login_gift", 1);
  for (int day = 2; day <= 5; ++day) {
    test.now += days(1);
    refresh();
  }
  EXPECT_EQ(claim("login_gift", 4), 0);
  test.now += days(20);
  EXPECT_EQ(claim("login_gift", 2), codeOf(eventOver));
  for (int visit = 0; visit < 2; ++visit, test.now += days(1)) refresh();
  std::vector<AwardList> mailed;
  for (const auto& [id, mail] : player.get<Mailbox>().mails) {
    if (mail.body == loginGifts.terms().mail) mailed.push_back(mail.awards);
  }
  ASSERT_EQ(mailed.size(), 1u);
  EXPECT_EQ(
      mailed.front(),
      (AwardList{{1, AwardType::Tank, 38}, {1, AwardType::Equip, 17}, {2, AwardType::Item, 5}}));
}

TEST_F(Ladders, OlderClaimsStand) {
  client.request("test.old_claims");
  refresh();
  for (const auto& [ladder, row, code] : {std::tuple{"scene_award", 1, codeOf(awardClaimed)},
                                          {"scene_award", 2, 0},
                                          {"scene_award", 3, codeOf(awardClaimed)},
                                          {"chapter_award", 1, codeOf(awardClaimed)},
                                          {"chapter_award", 2, 0}}) {
    EXPECT_EQ(claim(ladder, row), code) << ladder << ' ' << row;
  }
}

}  // namespace
