#include "model/RedDotModel.h"

#include <gmock/gmock.h>

#include "manager/Game.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Newcomer.h"
#include "rules/legion/LegionEscort.h"
#include "rules/modes/GroupBattle.h"
#include "server/Store.h"
#include "tests/Assets.h"
#include "tests/server/TestFolder.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// What is lit for somebody who has played for so many days, and has taken and done what there is.
class RedDots : public testing::TestWithParam<int> {
 protected:
  RedDots() {
    const Tables tables({home() / "res/data", home() / "data"});
    const Style style{"thorough", {7, 10, 12, 15, 18, 20, 22}, 120, Care::Thorough};
    GameServer server(tables, {.storage = profile_ / "game.sqlite",
                               .clock = [this] { return now_; },
                               .seed = 1,
                               .store = std::make_shared<TestStore>()});
    Life life(server, tables, now_, style);
    for (int day = 1; day <= GetParam(); ++day) {
      for (const int hour : style.hours) {
        now_ = startOfDay(dayOf(now_)) + hours(hour);
        life.visit();
      }
      now_ += hours(12);
    }
    now_ -= hours(12);
    fightInGroups(life);
    // What the last fights have brought. Some of it opens or earns more.
    for (int round = 0; round < 4; ++round) {
      for (const Habit& habit : Habit::all()) {
        if (habit.when() != When::Play && habit.when() != When::Rest) habit.follow(life);
      }
    }
    acceptWhatTheGarageOffers(life);
    if (!whyNotSendConvoy(life.player(), now_)) {  // the last visit had no time left for it
      life.request("escort.view");
      life.request("escort.start");
    }
  }

  // Model players have their own mind about equipment and advancement.
  void acceptWhatTheGarageOffers(Life& life) {
    const Player& player = life.player();
    for (size_t place = 0; place < formationSlots; ++place) {
      const auto newcomer = findNewcomer(life.tables(), player);
      if (!newcomer) break;
      if (newcomer->instead != TankId{}) {
        life.request("garage.replace", {{"tank", newcomer->tank}, {"instead", newcomer->instead}});
      }
      life.request("garage.prepare", {{"tank", newcomer->tank}});
    }
    for (const TankId tank : TankPlaces(player.get<Garage>().formation)) {
      if (tank == TankId{}) continue;
      while (!whyNotAdvance(life.tables(), player, tank, now_)) {
        if (!life.request("tank.advance", {{"tank", tank}})) break;
      }
      if (bestOutfit(life.tables(), player, tank) != outfitOf(life.tables(), player, tank)) {
        life.request("equip.mount_best", {{"tank", tank}});
      }
    }
  }

  // Model players give up a dungeon that is too hard.
  void fightInGroups(Life& life) {
    for (const GroupScene& scene : life.tables().of<GroupScene>()) {
      while (!whyNotJoinGroup(life.tables(), life.player(), scene.id, now_)) {
        if (!life.request("group.join", {{"scene", scene.id}})) return;
        for (size_t mate = 1; mate < groupSize; ++mate) {
          now_ += groupWait;
          life.request("group.wait");
        }
        if (!life.request("group.start")) return;
      }
    }
  }

  std::vector<std::string> litNow() {
    Game game({.home = home(), .profile = profile_ / "", .clock = [this] { return now_; }});
    std::string token = "thorough";
    token.resize(32, '-');
    requests().tell("account.resume", {{"token", token}});
    requests().tell("district.enter", {{"district", 1}});
    requests().poll();
    settings().setSeenAnnouncement(1000);
    EXPECT_GT(user().commander().level, 1);
    return litSpots();
  }

  static std::filesystem::path home() {
    return std::filesystem::canonical("/proc/self/exe").parent_path();
  }

  TestFolder profile_;
  Time now_ = startOfDay(dayOf(1'767'600'000)) + hours(7);  // a Monday
};

TEST_P(RedDots, GoOutOnceAllThatIsFreeIsDone) {
  EXPECT_THAT(litNow(), testing::IsEmpty())
      << "What they offer has been left undone: give the model player a habit that does it "
         "(tools/balance/README.md)";
  now_ += hours(10);
  EXPECT_THAT(litNow(), testing::IsSupersetOf({"mv_supply", "mv_bat_room", "mv_task"}));
}

INSTANTIATE_TEST_SUITE_P(Days, RedDots, testing::Values(2, 12, 30));

}  // namespace
