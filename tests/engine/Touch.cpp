#include "engine/Touch.h"

#include <gtest/gtest.h>

#include <functional>

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "tests/engine/Place.h"

namespace {

// A finger on a stage with whatever a test needs.
class Touching : public testing::Test {
 protected:
  Touching() { touches().rest(); }
  void tap(Vec2 at) {
    touches().rest();
    touches().began(root, at);
    touches().ended(at);
  }
  void tapAtOnce(Vec2 at) {
    touches().began(root, at);
    touches().ended(at);
  }
  Node root;
};

TEST_F(Touching, OnlyTheTopmostWidgetTakesATouch) {
  int below = 0, above = 0;
  place<Button>(root, {0, 0, 100, 100}).onClick([&] { ++below; });
  Panel& cover = place<Panel>(root, {50, 0, 50, 100});
  tap({75, 50});
  EXPECT_EQ(below, 1);  // a panel without touch lets it through
  cover.onClick([&] { ++above; });
  tap({75, 50});
  tap({25, 50});
  EXPECT_EQ(above, 1);
  EXPECT_EQ(below, 2);
  cover.setVisible(false);
  tap({75, 50});
  EXPECT_EQ(below, 3);
}

TEST_F(Touching, OfTwoLikeButtonsThatOverlapTheNearerOneIsMeant) {
  root.setSize({1280, 720});
  int left = 0, right = 0;
  place<Button>(root, {0, 0, 176, 138}).onClick([&] { ++left; });
  place<Button>(root, {104, 0, 176, 138}).onClick([&] { ++right; });
  tap({130, 70});
  EXPECT_EQ(left, 1);
  tap({150, 70});
  EXPECT_EQ(right, 1);
}

TEST_F(Touching, ADoubleTapIsForWhatLayThereAtFirst) {
  int below = 0, above = 0;
  place<Button>(root, {0, 0, 400, 100}).onClick([&] { ++below; });
  auto& dialog = place<Button>(root, {0, 0, 100, 100});
  dialog.setName("dialog");
  dialog.onClick([&] {
    if (++above == 2) dialog.setVisible(false);
  });
  tap({50, 50});
  tapAtOnce({55, 50});  // the same button counts each tap
  EXPECT_EQ(above, 2);
  tapAtOnce({50, 50});
  EXPECT_EQ(below, 0);
  tapAtOnce({300, 50});  // elsewhere
  EXPECT_EQ(below, 1);
  touches().changed();  // it does something else now
  tapAtOnce({300, 50});
  EXPECT_EQ(below, 1);
  ticker().advance(0.5f);
  tapAtOnce({300, 50});
  EXPECT_EQ(below, 2);
}

TEST_F(Touching, TheSecondTapOfAPairIsNotForWhatFollowsADeed) {
  int draws = 0, other = 0;
  place<Button>(root, {0, 0, 100, 100}).onClick([&] { ++draws; });
  place<Button>(root, {300, 0, 100, 100}).onClick([&] { ++other; });
  tap({50, 50});
  ticker().advance(0.5f);
  touches().done();  // the answer came late
  tapAtOnce({50, 50});
  EXPECT_EQ(draws, 1);
  tapAtOnce({350, 50});
  EXPECT_EQ(other, 1);
  ticker().advance(0.5f);
  tapAtOnce({50, 50});  // who has seen the new price
  EXPECT_EQ(draws, 2);
}

TEST_F(Touching, WhoTapsOnSteadilyMeansEachTap) {
  int bought = 0;
  place<Button>(root, {0, 0, 100, 100}).onClick([&] { ++bought; });
  const auto tapEach = [&](float seconds, float answered) {
    bought = 0;
    for (int tap = 0; tap < 10; ++tap) {
      const int before = bought;
      touches().began(root, {50, 50});
      ticker().advance(0.08f);
      touches().ended({50, 50});
      ticker().advance(answered);
      if (bought > before) touches().done();
      ticker().advance(seconds - 0.08f - answered);
    }
    ticker().advance(1);
    return bought;
  };
  EXPECT_EQ(tapEach(0.33f, 0.05f), 10);
  EXPECT_EQ(tapEach(0.5f, 0.2f), 10);
  EXPECT_EQ(tapEach(0.17f, 0.01f), 9) << "only the second one may be that of a pair";
}

TEST_F(Touching, TapsThatAreMeantToHurryAnAnswerDoNothingAfterIt) {
  int bought = 0;
  auto& button = place<Button>(root, {0, 0, 100, 100});
  auto& cover = place<Panel>(root, {0, 0, 100, 100});
  cover.setTouchable(true);
  cover.setVisible(false);
  button.onClick([&] {
    ++bought;
    cover.setVisible(true);
  });
  tap({50, 50});
  for (int hurry = 0; hurry < 5; ++hurry) {
    ticker().advance(0.17f);
    tapAtOnce({50, 50});
  }
  cover.setVisible(false);
  touches().done();
  ticker().advance(0.1f);
  tapAtOnce({50, 50});
  EXPECT_EQ(bought, 1);
}

TEST_F(Touching, QuickTapsCountOnARowThatIsMadeAnewAfterEach) {
  int clicks = 0;
  const auto fill = [&] {
    root.removeChildren();
    auto& row = place<Button>(root, {0, 0, 400, 100});
    row.setName("row1");
    row.onClick([&] { ++clicks; });
  };
  for (int tap = 0; tap < 3; ++tap) {
    fill();
    tapAtOnce({50, 50});
  }
  EXPECT_EQ(clicks, 3);
}

TEST_F(Touching, WhatChangesByItselfTakesNoTapForAMoment) {
  int clicks = 0;
  place<Button>(root, {0, 0, 400, 100}).onClick([&] { ++clicks; });
  touches().rest();
  touches().changed();
  tapAtOnce({50, 50});
  ticker().advance(0.2f);
  tapAtOnce({300, 50});
  EXPECT_EQ(clicks, 0);
  ticker().advance(0.2f);
  tapAtOnce({300, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, AnInterruptionTakesNoTapEvenRightAfterOne) {
  int clicks = 0;
  place<Button>(root, {0, 0, 400, 100}).onClick([&] { ++clicks; });
  tap({50, 50});
  ticker().advance(0.3f);
  touches().interrupted();
  tapAtOnce({300, 50});
  EXPECT_EQ(clicks, 1);
  ticker().advance(0.4f);
  tapAtOnce({300, 50});
  EXPECT_EQ(clicks, 2);
}

TEST_F(Touching, ClickNeedsBothEndsOnTheButton) {
  int clicks = 0;
  Button& button = place<Button>(root, {0, 0, 50, 50});
  button.onClick([&] { ++clicks; });
  touches().began(root, {25, 25});
  touches().ended({80, 25});
  touches().began(root, {80, 25});
  touches().ended({25, 25});
  EXPECT_EQ(clicks, 0);
  std::vector<std::string> told;
  touches().onRefused = [&](const std::string& whyNot) { told.push_back(whyNot); };
  button.setEnabled(false, "sold out");
  tap({25, 25});
  touches().onRefused = nullptr;
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(told, std::vector<std::string>{"sold out"});
  button.enable();
  tap({25, 25});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, AFingerMayJustMissAButton) {
  int clicks = 0, beside = 0;
  root.setSize({1280, 720});
  place<Panel>(root, {0, 0, 1280, 720}).onClick([&] { ++beside; });
  place<Button>(root, {100, 100, 60, 20}).onClick([&] { ++clicks; });
  place<Panel>(root, {100, 125, 60, 20}).setTouchable(true);
  tap({130, 90});
  tap({170, 110});
  EXPECT_EQ(clicks, 2);
  tap({130, 130});  // but not if it means something else
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(beside, 0);
  tap({130, 80});
  EXPECT_EQ(beside, 1);
  place<Button>(root, {300, 100, 160, 130}).onClick([&] { ++clicks; });
  tap({380, 90});  // a large one is easily hit
  EXPECT_EQ(beside, 2);
}

TEST_F(Touching, WhoMissesAButtonMayTapAgainAtOnce) {
  int clicks = 0;
  root.setSize({1280, 720});
  place<Panel>(root, {0, 0, 1280, 720}).setTouchable(true);
  auto& button = place<Button>(root, {300, 100, 160, 130});
  button.setName("button");
  button.onClick([&] { ++clicks; });
  tapAtOnce({380, 90});
  tapAtOnce({380, 110});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, DragOnARowScrollsInsteadOfPressing) {
  int clicks = 0;
  auto& list = place<ScrollView>(root, {0, 0, 100, 100});
  list.setInnerSize({100, 300});
  place<Button>(list.content(), {0, 0, 100, 300}).onClick([&] { ++clicks; });
  touches().began(root, {50, 20});
  touches().moved({50, 60});
  touches().moved({50, 80});
  touches().ended({50, 80});
  EXPECT_EQ(clicks, 0);
  EXPECT_FLOAT_EQ(list.offset().y, 48);  // less what a press may move
  list.scrollTo({0, 1000});
  EXPECT_FLOAT_EQ(list.offset().y, 200);
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, HandlerMayRemoveItsOwnButton) {
  Button* button = &place<Button>(root, {0, 0, 50, 50});
  button->onClick([&] { button->parent()->removeChildren(); });
  tap({25, 25});
  Node::clearRemoved();
  EXPECT_TRUE(root.children().empty());
  tap({25, 25});
}

TEST_F(Touching, NothingIsPressedOnceSomethingHappensToTheButton) {
  const std::pair<const char*, std::function<void(Button&)>> cases[] = {
      {"removed", [](Button& button) { button.remove(); }},
      {"hidden", [](Button& button) { button.setVisible(false); }},
      {"hidden with its screen", [](Button& button) { button.parent()->setVisible(false); }},
      {"touch switched off", [](Button& button) { button.setTouchable(false); }},
      {"covered",
       [this](Button&) {
         place<Panel>(root, {0, 0, 100, 100}).setTouchable(true);
       }},
  };
  for (const auto& [name, happens] : cases) {
    int clicks = 0;
    Button& button = place<Button>(root.make<Node>(), {0, 0, 50, 50});
    button.onClick([&] { ++clicks; });
    touches().began(root, {25, 25});
    happens(button);
    touches().ended({25, 25});
    EXPECT_EQ(clicks, 0) << name;
    root.removeChildren();
    Node::clearRemoved();
  }
}

TEST_F(Touching, AListFollowsTheFingerInItsOwnScale) {
  root.setScale(0.5f);
  auto& list = place<ScrollView>(root, {0, 0, 100, 100});
  list.setInnerSize({100, 1000});
  touches().began(root, {25, 10});
  touches().moved({25, 42});  // 12 of these decide that it scrolls
  EXPECT_NEAR(list.offset().y, 40, 0.01);
  touches().cancel();
}

TEST_F(Touching, OfListsInListsTheOneThatGoesThatWayMoves) {
  auto& pages = place<ScrollView>(root, {0, 0, 100, 100});
  pages.setDirection(ScrollView::Direction::Horizontal);
  pages.setInnerSize({300, 100});
  auto& list = place<ScrollView>(pages.content(), {0, 0, 100, 100});
  list.setInnerSize({100, 300});
  const auto drag = [&](Vec2 way) {
    touches().began(root, {50, 50});
    touches().moved(Vec2{50, 50} + way);
    touches().ended(Vec2{50, 50} + way);
    const std::pair moved{pages.offset().x > 0, list.offset().y > 0};
    pages.scrollTo({});
    list.scrollTo({});
    return moved;
  };
  EXPECT_EQ(drag({0, 40}), std::pair(false, true));
  EXPECT_EQ(drag({-40, 0}), std::pair(true, false));
  list.setInnerSize({100, 100});  // nothing more to see in it
  EXPECT_EQ(drag({0, 40}), std::pair(false, false));
}

TEST_F(Touching, WhatIsDraggedLeavesAListThatScrolls) {
  auto& list = place<ScrollView>(root, {0, 0, 300, 100});
  list.setDirection(ScrollView::Direction::Horizontal);
  list.setInnerSize({900, 100});
  std::vector<Touch::Phase> phases;
  auto& row = place<Panel>(list.content(), {0, 0, 300, 100});
  row.onTouch([&](const Touch& touch) { phases.push_back(touch.phase); }, true);
  using enum Touch::Phase;
  touches().began(root, {250, 50});
  touches().moved({200, 70});
  EXPECT_GT(list.offset().x, 0);
  touches().moved({180, 130});  // above the list
  touches().moved({100, 90});   // and over it again, without scrolling
  touches().ended({100, 90});
  EXPECT_EQ(phases, (std::vector{Began, Cancelled, Began, Moved, Moved, Ended}));
  EXPECT_LT(list.offset().x, 60);
}

TEST_F(Touching, AFlickGlidesOnAndIsCaughtWithoutPressing) {
  int clicks = 0;
  auto& list = place<ScrollView>(root, {0, 0, 100, 100});
  list.setInnerSize({100, 5000});
  list.setBounce(true);
  place<Button>(list.content(), {0, 0, 100, 5000}).onClick([&] { ++clicks; });
  const auto flick = [&](float step) {
    touches().began(root, {50, 50});
    for (int i = 1; i <= 6; ++i) {
      touches().moved({50, 50 + step * float(i)});
      ticker().advance(1 / 60.f);
    }
    touches().ended({50, 50 + 6 * step});
  };
  flick(10);
  const float left = list.offset().y;
  ticker().advance(0.1f);
  EXPECT_GT(list.offset().y, left + 20);
  tap({50, 50});
  EXPECT_EQ(clicks, 0);

  flick(10);
  for (int i = 0; i < 48; ++i) ticker().advance(1 / 60.f);
  tap({50, 50});  // when it looks still
  EXPECT_EQ(clicks, 1);

  list.scrollTo({});
  flick(-30);  // beyond the upper end, and back
  EXPECT_LT(list.offset().y, 0);
  for (int i = 0; i < 120; ++i) ticker().advance(1 / 60.f);
  EXPECT_FLOAT_EQ(list.offset().y, 0);
  EXPECT_FALSE(list.glides());
  tap({50, 50});
  EXPECT_EQ(clicks, 2);
}

TEST_F(Touching, AWheelMovesListsAcrossToo) {
  auto& list = place<ScrollView>(root, {0, 0, 100, 100});
  list.setDirection(ScrollView::Direction::Horizontal);
  list.setInnerSize({300, 100});
  TouchRouter::wheel(root, {50, 50}, {0, -1});
  EXPECT_GT(list.offset().x, 0);
  TouchRouter::wheel(root, {50, 50}, {0, 1});
  EXPECT_FLOAT_EQ(list.offset().x, 0);
}

}  // namespace
