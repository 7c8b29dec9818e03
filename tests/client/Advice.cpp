/*
 * Plays a game through requests and checks what improvements() advises against what then happens.
 * The usual path is to give the player something, send the request, poll, note the advised gain
 * and the power, follow the advice and compare the new power with the promise. Answers must be
 * polled before the player's state is read. The last two tests look at the red dot of souls and at
 * the missing power instead.
 */
#include <gtest/gtest.h>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/garage/Crew.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"
#include "rules/garage/WarSoul.h"
#include "rules/modes/Trials.h"
#include "tests/Assets.h"
#include "tests/server/TestFolder.h"

namespace {

// A commander at the highest level.
class Advice : public testing::Test {
 protected:
  // Runs once the members below are built, so the game is there to take the requests. The role
  // comes before the experience, which is meant for it.
  Advice() {
    requests().tell("account.create_guest", {{"token", std::string(32, 't')}});
    requests().tell("district.enter", {{"district", 1}});
    requests().tell("role.create", {{"name", "指挥官"}, {"head", 3}});
    requests().tell("test.exp", {{"count", 1'000'000'000}});
  }
  static void give(int64_t num, AwardType type, int what = 0) {
    requests().tell("test.gift", {{"num", num}, {"type", type}, {"what", what}});
  }
  static int64_t power() { return fightPower(formationOf(tables(), user().player())); }
  // The one of this name, or an empty one.
  static Improvement advised(const char* name) {
    // Held in a local because the iterator points into it; the result is copied out before it
    // goes.
    const auto ways = improvements();
    const auto way = std::ranges::find(ways, name, &Improvement::name);
    return way == ways.end() ? Improvement{} : *way;
  }

  // The game's clock reads this at each call, so a test lets time pass by adding to it.
  Time now_ = 1'767'600'000;

 private:
  // Stands before game_, which takes its path: it is built earlier and destroyed later.
  const TestFolder profile_;
  const Game game_{{.home = std::filesystem::canonical("/proc/self/exe").parent_path(),
                    .profile = profile_ / "",
                    .clock = [this] { return now_; }}};
};

// What strengthens all tanks is shared by those who fight: each lone tank gains its own part.
TEST_F(Advice, OfALoneTankTellsWhatThatTankGains) {
  TankPlaces places{};
  for (size_t slot = 0; slot < places.size(); ++slot) {
    // Slot 0 gets tank 30, slot 1 tank 31, and so on.
    places[slot] = TankId{int(slot) + 30};
    give(1, AwardType::Tank, int(places[slot]));
  }
  give(500, AwardType::TechBook);
  requests().tell("garage.embattle", {{"tanks", places}});
  requests().poll();
  // Were a place refused, the sum over these tanks would no longer match the formation's gain.
  ASSERT_EQ(user().get<Garage>().formation, places);

  const auto gainOfBooks = [](const std::vector<Improvement>& ways) {
    const auto way = std::ranges::find(ways, ModuleType::Technology, &Improvement::module);
    return way == ways.end() ? 0 : way->gain;
  };
  const int64_t all = gainOfBooks(improvements());
  // Without this, advice that is missing everywhere would pass as 0 equal to 0.
  EXPECT_GT(all, 0);
  int64_t sum = 0;
  for (const TankId tank : places) {
    const auto ways = improvements(heroAlone(tank));
    sum += gainOfBooks(ways);
    // Advice for a lone tank may name that tank or none, but no other.
    for (const Improvement& way : ways) EXPECT_TRUE(way.tank == TankId{} || way.tank == tank);
  }
  EXPECT_EQ(sum, all);
}

TEST_F(Advice, OfEmptyPlacesCountsAllWhoCanJoin) {
  TankPlaces places{};
  for (size_t slot = 0; slot < places.size(); ++slot) {
    places[slot] = TankId{int(slot) + 30};
    give(1, AwardType::Tank, int(places[slot]));
  }
  // Only the first place is filled; the other tanks are owned but wait outside.
  requests().tell("garage.embattle", {{"tanks", TankPlaces{places[0]}}});
  requests().poll();
  const auto ways = improvements();
  const auto way = std::ranges::find(ways, "补满阵型", &Improvement::name);
  ASSERT_NE(way, ways.end());
  // Taken before the others join, so the difference must be exactly the promised gain.
  const int64_t before = formationPower();
  requests().tell("garage.embattle", {{"tanks", places}});
  requests().poll();
  EXPECT_EQ(formationPower(), before + way->gain);
}

TEST_F(Advice, SpeaksOfEmptyPlacesOnlyWhereTheFormationFights) {
  const TankId tank{30};
  give(1, AwardType::Tank, int(tank));
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().poll();
  // Recruitment may give other advice too, so the text must also speak of empty places.
  const auto namesPlaces = [](const Improvement& way) {
    return way.module == ModuleType::Recruitment && way.line.find("空位") != std::string::npos;
  };
  EXPECT_TRUE(std::ranges::any_of(improvements(), namesPlaces));
  EXPECT_TRUE(std::ranges::none_of(improvements(heroAlone(tank)), namesPlaces));
}

TEST_F(Advice, ToRecruitWaitsUntilNobodyElseCanServe) {
  const TankId tank{30};
  give(1, AwardType::Tank, int(tank));
  give(10'000, AwardType::Silver);
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().poll();
  // Asks for the advice afresh at each call, so it follows what was polled last.
  const auto isNamed = [](const char* name) {
    return std::ranges::count(improvements(), name, &Improvement::name) > 0;
  };
  EXPECT_TRUE(isNamed("招募乘员"));
  for (const CrewKind& kind : tables().of<CrewKind>()) {
    // One of each kind except trainees: with these at hand, putting crew to work is advised in
    // place of recruiting.
    if (kind.position != CrewPosition::Trainee) give(1, AwardType::Crew, int(kind.id));
  }
  requests().poll();
  EXPECT_TRUE(isNamed("乘员上阵"));
  EXPECT_FALSE(isNamed("招募乘员"));
}

// The cards that come back are part of it.
TEST_F(Advice, OfAReformNamesWhatIsGainedOnceAllIsLearnedAgain) {
  const TankId tank{30};
  const auto learn = [&] {
    // Goes from big packs to small ones, each as long as the rules allow it. The poll inside the
    // loop matters, since whyNotUseCards() judges by the player's present state.
    for (const int cards : {500, 50, 5, 1}) {
      while (!whyNotUseCards(user().player(), tank, cards, user().now())) {
        requests().tell("training.use_cards", {{"tank", tank}, {"cards", cards}});
        requests().poll();
      }
    }
  };
  give(1, AwardType::Tank, int(tank));
  give(10'000'000, AwardType::Silver);
  give(10'000, AwardType::TankExpCard);
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().poll();
  EXPECT_EQ(advised("坦克改造").gain, 0);  // of the first level still

  learn();
  // With no card left over, the second learn() can use only those that the reform gives back.
  ASSERT_EQ(user().amount(AwardType::TankExpCard), 0);
  const Improvement way = advised("坦克改造");
  const int64_t before = power();
  EXPECT_GT(way.gain, 0);
  EXPECT_EQ(way.priceText(), "20万银币");
  requests().tell("training.reform", {{"tank", tank}});
  requests().poll();
  // The reform alone costs power; the promise holds only after learning again.
  EXPECT_LT(power(), before);
  learn();
  EXPECT_EQ(power(), before + way.gain);
}

// Each level that can be reached is, and with one card fewer it isn't.
TEST_F(Advice, OfCardsNamesHowManyItTakes) {
  const TankId tank{30};
  const auto use = [&](int64_t cards) {
    for (; cards > 0; --cards)
      requests().tell("training.use_cards", {{"tank", tank}, {"cards", 1}});
    requests().poll();
  };
  give(1, AwardType::Tank, int(tank));
  give(10'000'000, AwardType::Silver);
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().poll();
  EXPECT_EQ(advised("批量训练").gain, 0);  // without cards

  // The second round repeats the check while a lesson is running, whose progress so far must be
  // counted in.
  for (const bool lesson : {false, true}) {
    SCOPED_TRACE(lesson);
    if (lesson) {
      requests().tell("training.start", {{"tank", tank}, {"option", 2}});
      requests().poll();
      now_ += minutes(30);  // not enough for a level
    }
    give(60, AwardType::TankExpCard);
    requests().poll();
    const Improvement way = advised("批量训练");
    // stoll reads the number at the start of the text and stops at what follows it. If it is 12,
    // eleven cards must leave the power short of the promise and the twelfth must reach it.
    const int64_t cards = std::stoll(way.extent), before = power();
    EXPECT_GT(way.gain, 0);
    use(cards - 1);
    EXPECT_LT(power(), before + way.gain);
    use(1);
    EXPECT_EQ(power(), before + way.gain);
  }
}

// What a chest brings by luck may be more, but never less.
TEST_F(Advice, OfAChestPromisesNoMoreThanItsAlloysBring) {
  const TankId tank{30};
  give(1, AwardType::Tank, int(tank));
  give(1, AwardType::Equip, 29);
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().tell("equip.mount_best", {{"tank", tank}});
  // Gives the first advice that belongs to the depot, or an empty one if there is none.
  const auto chest = [] {
    requests().poll();
    const auto ways = improvements();
    const auto way = std::ranges::find(ways, ModuleType::Depot, &Improvement::module);
    return way == ways.end() ? Improvement{} : *way;
  };
  for (const int kept : {1, 4, 10, 15}) give(5, AwardType::Item, kept);
  // These items are no chests to be advised, though five of each are in store.
  EXPECT_EQ(chest().name, "");

  const struct {
    ItemId item;
    int choice;
  } chests[] = {{ItemId{22}, -1}, {ItemId{31}, 0}};  // of luck, and of choice
  for (const auto& [item, choice] : chests) {
    give(1, AwardType::Item, int(item));
    const Improvement way = chest();
    EXPECT_GT(way.gain, 0);
    const int64_t before = power();
    requests().tell("item.use", {{"item", item}, {"count", 1}, {"choice", choice}});
    // The power is compared only after the best alloys are mounted, as the promise counts them in
    // use.
    requests().tell("alloy.mount_best");
    requests().poll();
    EXPECT_GE(power(), before + way.gain);
  }
  give(1, AwardType::AttackAlloy, 9);  // in store already: no merit of a chest
  give(1, AwardType::Item, 18);
  EXPECT_EQ(chest().name, "打开宝箱");
  EXPECT_EQ(chest().gain, 0);
}

// Some levels of a soul add nothing: the fragments must do for the next one that does.
TEST_F(Advice, OfSoulsWaitsUntilTheFragmentsBringAGain) {
  const TankId tank{30};
  const size_t slow = 4;  // its percentage is the same at the levels 6 and 7
  const auto raise = [&](size_t slot) {
    const MountedSoul soul = soulsOf(user().player(), tank)[slot];
    // Gives just what the next level costs, so that no fragments pile up before the check below.
    give(fragmentsToRaise(tables(), soul), AwardType::SoulFragment);
    requests().tell("soul.raise", {{"tank", tank}, {"slot", slot}});
    requests().poll();
  };
  give(1, AwardType::Tank, int(tank));
  requests().tell("garage.embattle", {{"tanks", TankPlaces{tank}}});
  requests().poll();
  for (size_t slot = 0; slot < SoulSlots{}.size(); ++slot) {
    // All other slots go to the last level, which leaves the slow one alone to light the dot.
    for (int level = 0; level < (slot == slow ? 6 : soulLevels); ++level) raise(slot);
  }
  const MountedSoul soul = soulsOf(user().player(), tank)[slow];
  ASSERT_EQ(soul.level, 6);
  const auto isLitWith = [](int64_t more) {
    give(more, AwardType::SoulFragment);
    requests().poll();
    return isLit("mv_soul");
  };
  // The fragments add up over both calls: first the price of level 7 alone, which brings nothing,
  // then that of level 8 on top.
  EXPECT_FALSE(isLitWith(fragmentsToRaise(tables(), soul)));
  EXPECT_TRUE(isLitWith(fragmentsToRaise(tables(), {soul.kind, 7})));
}

// Also where the growth of a single tank shifts what the fight takes.
TEST_F(Advice, NamesLessMissingPowerWithEachGain) {
  const auto home = std::filesystem::canonical("/proc/self/exe").parent_path();
  const TestFolder profile;
  const Game game({.home = home, .profile = profile / "", .clock = [] { return Time{}; }});
  Formation own = modelFormation(tables(), 60, Care::Steady);
  const Formation enemy = modelFormation(tables(), 66, Care::Steady);
  int64_t missing = powerMissing(own, enemy);
  using enum AttributeType;
  const struct {
    size_t slot;
    AttributeType type;
    int percent;
  } gains[] = {{0, Attack, 1}, {1, Hp, 1},     {5, Attack, 2},  {4, Defence, 1}, {2, Attack, 3},
               {3, Hp, 2},     {4, Attack, 4}, {0, Defence, 5}, {5, Attack, 6}};
  for (const auto& [slot, type, percent] : gains) {
    int64_t& attribute = own[slot]->attributes[type];
    // The gains build on one another and are cut to whole numbers: 1 percent of 1050 adds 10.
    attribute += attribute * percent / 100;
    const int64_t now = powerMissing(own, enemy);
    EXPECT_LT(now, missing) << slot << " " << percent;
    missing = now;
  }
  // The formation is still short at the end, so each step had something left to lessen.
  EXPECT_GT(missing, 0);
}

}  // namespace
