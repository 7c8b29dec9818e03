#include <gtest/gtest.h>

#include "command/AwardCommand.h"
#include "engine/Display.h"
#include "engine/Script.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "tests/Assets.h"
#include "tests/server/TestFolder.h"
#include "view/Alert.h"
#include "view/common/Air.h"
#include "view/common/QuantityDialog.h"
#include "view/guide/Guide.h"
#include "view/style/DialogBaseStyle.h"
#include "view/template/RoadView.h"
#include "widget/Amount.h"
#include "widget/ListView.h"
#include "widget/SceneTransition.h"
#include "widget/ServiceLoading.h"
#include "widget/TabHost.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

class Screen : public BaseView {
 public:
  Screen() : BaseView("view/common/Loading") {
    button_.setName("button");
    button_.setSize({100, 100});
    button_.onClick([this] { pressed(); });
  }
  std::function<void()> pressed = [] {};

 private:
  Panel& button_ = make<Panel>();
};

class Views : public testing::Test {
 protected:
  Views() { setViews(&stack_); }

  void wait(float seconds) {
    for (; seconds > 0; seconds -= 0.02f) display_.step(0.02f);
  }
  void press(const char* path) {
    Node* node = nodeOnScreen(display_, path);
    ASSERT_TRUE(node) << path;
    const Rect box = node->bounds();
    tap({box.x + box.width / 2, box.y + box.height / 2});
  }
  void tap(Vec2 position) {
    touches().rest();
    touches().began(display_.stage(), position);
    display_.step(0.02f);
    touches().ended(position);
    wait(0.5f);
  }
  bool shown(const char* path) { return nodeOnScreen(display_, path); }

  Display display_{{.title = "test", .hidden = true}};
  ViewStack stack_;
};

TEST_F(Views, AScreenMayCloseItselfInItsOwnButton) {
  auto& below = openView<Screen>();
  auto& screen = openView<Screen>();
  screen.pressed = [&] { screen.close(); };
  press("button");
  EXPECT_EQ(stack_.top(), &below);
  EXPECT_TRUE(below.shown());
}

TEST_F(Views, TheGuideStopsPointingAtWhatIsGone) {
  GuideLayer guide;
  auto& row = openView<Screen>().make<Panel>();
  guide.point({.target = &row, .isOffer = true});
  wait(0.1f);
  EXPECT_TRUE(shown("ClickGuide"));
  row.remove();
  wait(0.1f);
  EXPECT_FALSE(shown("ClickGuide"));
}

TEST_F(Views, ATapMeantForTheScreenReachesItThoughSomebodyBeginsToSpeak) {
  int pressed = 0, read = 0;
  openView<Screen>().pressed = [&] { ++pressed; };
  GuideLayer guide;
  const Rect box = nodeOnScreen(display_, "button")->bounds();
  const auto tapButton = [&] {
    touches().began(display_.stage(), {box.x + box.width / 2, box.y + box.height / 2});
    wait(0.1f);
    touches().ended({box.x + box.width / 2, box.y + box.height / 2});
  };
  const auto speak = [&] {
    guide.mention(
        {.picture = "Resources/guide/role/lead_26.png", .speaker = "科瓦奇", .text = "早。"},
        [&] { ++read; });
  };
  wait(0.5f);
  speak();
  wait(0.2f);
  tapButton();
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(read, 0);
  wait(0.5f);
  tapButton();
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(read, 1);
  speak();  // in answer: the next tap of a pair is for neither
  wait(0.05f);
  tapButton();
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(read, 1);
}

TEST_F(Views, AScreenThatClosesByItselfHandsNoLateTapOn) {
  int pressed = 0;
  openView<Screen>().pressed = [&] { ++pressed; };
  auto& screen = openView<Screen>();
  wait(0.5f);
  const Rect box = nodeOnScreen(display_, "button")->bounds();
  const Vec2 place{box.x + box.width / 2, box.y + box.height / 2};
  screen.close();
  for (const int expected : {0, 1}) {
    touches().began(display_.stage(), place);
    touches().ended(place);
    EXPECT_EQ(pressed, expected);
    wait(0.5f);
  }
}

TEST_F(Views, AScreenThatIsGoneClosesNoOthers) {
  auto& below = openView<Screen>();
  auto& screen = openView<Screen>();
  openView<Screen>();
  stack_.closeAbove(screen);
  EXPECT_EQ(stack_.top(), &screen);
  screen.close();
  stack_.closeAbove(screen);
  EXPECT_EQ(stack_.top(), &below);
}

TEST_F(Views, SmokeRisesForAWhileAndThenTheScreenIsAtRest) {
  const auto moves = [this] {
    display_.draw();
    wait(0.5f);
    return display_.draw();
  };
  letSmokeRise(openView<Screen>(), {500, 300});
  EXPECT_FALSE(moves());
  openView<Screen>().close();  // it comes up again
  EXPECT_TRUE(moves());
  wait(30);
  EXPECT_FALSE(moves());
}

TEST_F(Views, AnAnswerToAScreenThatIsGoneDoesNothing) {
  openView<Screen>();
  auto& asking = openView<Screen>();
  bool done = false;
  confirm("?", [&done] { done = true; });
  asking.close();
  wait(0.5f);
  press("confirmBtn");
  EXPECT_FALSE(done);
  EXPECT_FALSE(shown("confirmBtn"));
}

TEST_F(Views, ADialogKeepsTouchesFromBehindAndClosesByATapBesideIt) {
  auto& screen = openView<Screen>();
  bool reached = false;
  screen.pressed = [&] { reached = true; };
  notice("!");
  wait(0.5f);
  const Rect face = nodeOnScreen(display_, "background")->bounds();
  tap({face.x + 20, face.y + 20});
  EXPECT_TRUE(shown("background"));
  tap({20, 20});
  EXPECT_FALSE(shown("background"));
  EXPECT_FALSE(reached);
  tap({20, 20});
  EXPECT_TRUE(reached);
}

TEST_F(Views, ATypedQuantityIsTheOneThatIsRead) {
  struct Amount : QuantityDialog {
    Amount() : QuantityDialog("view/shop/PurchaseDialog", 40) {
      letType();
      choose(1);
    }
    void showQuantity() override {}
    using QuantityDialog::quantity;
  };
  auto& amount = openView<Amount>();
  wait(0.5f);
  press("sellNode/input");
  const auto type = [&](const char* digit) {
    TextField::focused()->type(digit);
    return amount.quantity();
  };
  EXPECT_EQ(type("2"), 2);
  EXPECT_EQ(type("5"), 25);
  TextField::focused()->erase(2);
  EXPECT_EQ(type("1"), 1);
  EXPECT_EQ(type("0"), 10);
  TextField::unfocus();
  EXPECT_EQ(amount.quantity(), 10);
}

TEST_F(Views, AQuestionStaysUntilItIsAnswered) {
  int answers = 0;
  openView<Screen>().pressed = [&] { answers = 100; };
  confirm("?", [&] { ++answers; });
  wait(0.5f);
  tap({20, 20});
  press("cancelBtn");
  EXPECT_EQ(answers, 0);
  confirm("?", [&] { ++answers; });
  wait(0.5f);
  press("confirmBtn");
  EXPECT_EQ(answers, 1);
}

TEST_F(Views, OneOverlayServesAllRequestsAndOffersAWayOutInTheEnd) {
  auto& screen = openView<Screen>();
  int reached = 0;
  screen.pressed = [&] { ++reached; };
  int left = 0;
  ServiceLoading loading([&] { ++left; });
  loading.follow(1);
  loading.follow(2);
  loading.follow(1);
  press("button");
  stack_.back();
  EXPECT_EQ(reached, 0);
  EXPECT_EQ(stack_.top(), &screen);
  EXPECT_TRUE(shown("ServiceLoading/Loading"));
  loading.follow(0);
  press("button");
  EXPECT_EQ(reached, 1);

  loading.follow(1);
  ticker().advance(14);
  EXPECT_FALSE(shown("wayOut"));
  ticker().advance(2);
  press("button");
  EXPECT_EQ(reached, 1);
  press("wayOut/leaveBtn");
  EXPECT_EQ(left, 1);
  press("button");
  EXPECT_EQ(reached, 2);
}

TEST_F(Views, MissingPicturesAreExplainedWithoutBlockingTheScreen) {
  auto& screen = openView<Screen>();
  int reached = 0;
  screen.pressed = [&] { ++reached; };
  ServiceLoading loading([] {});
  loading.follow(0, true);
  wait(1);
  EXPECT_TRUE(shown("ServiceLoading/textPic"));
  press("button");
  EXPECT_EQ(reached, 1);

  loading.follow(1, true);
  press("button");
  EXPECT_EQ(reached, 1);
  loading.follow(0, true);
  press("button");
  EXPECT_EQ(reached, 2);

  ticker().advance(16);
  EXPECT_TRUE(shown("wayOut"));
  loading.follow(0, false);
  EXPECT_FALSE(shown("ServiceLoading"));
}

TEST_F(Views, TheCurtainChangesTheSceneWhileItIsClosed) {
  openView<Screen>().setName("old");
  notice("!");
  changeScene([] { openView<Screen>().setName("passing"); });
  changeScene([] {
    openView<Screen>().setName("new");
    changeScene([] { openView<Screen>().setName("last"); });
  });
  tap({20, 20});
  wait(2);
  EXPECT_TRUE(shown("last"));
  EXPECT_FALSE(shown("new"));
  EXPECT_FALSE(shown("old"));
  EXPECT_FALSE(shown("SceneTransition"));
}

TEST_F(Views, TheCurtainTakesAllTapsUntilItIsGone) {
  int pressed = 0;
  const auto tapMiddle = [&] {
    const Rect screen = display_.screen();
    touches().began(display_.stage(), {screen.width / 2, screen.height / 2});
    touches().ended({screen.width / 2, screen.height / 2});
  };
  changeScene([&] {
    auto& screen = openView<Screen>();
    Node& button = screen.find("button");
    button.setSize({display_.screen().width, display_.screen().height});
    screen.pressed = [&] { ++pressed; };
  });
  wait(0.1f);
  tapMiddle();  // still closing
  EXPECT_EQ(pressed, 0);
  while (!stack_.top() || sceneIsHidden()) wait(0.02f);
  wait(0.25f);
  EXPECT_TRUE(shown("SceneTransition"));
  touches().rest();
  tapMiddle();  // between the doors
  EXPECT_EQ(pressed, 0);
  wait(0.5f);
  tapMiddle();
  EXPECT_EQ(pressed, 1);
}

TEST_F(Views, TheSameMessageShowsOnceAndLeaves) {
  for (int i = 0; i < 3; ++i) toast("今日已领取");
  EXPECT_EQ(stack_.notices().children().size(), 1u);
  for (const char* other : {"1", "2", "3", "4", "5"}) toast(other);
  EXPECT_LE(stack_.notices().children().size(), 5u);
  wait(6);
  EXPECT_TRUE(stack_.notices().children().empty());
}

TEST_F(Views, MessagesThatComeTogetherTakeTurnsInOneLine) {
  const auto shows = [&](std::string_view message) {
    return shownText(stack_.notices()).find(message) != std::string::npos;
  };
  toast("训练成功");
  toast("已送达");
  wait(0.5f);
  EXPECT_TRUE(shows("训练成功") && !shows("已送达"));
  wait(0.6f);
  EXPECT_TRUE(shows("已送达") && !shows("训练成功"));
  toast("碎片不足");
  wait(1);
  EXPECT_TRUE(shows("碎片不足") && !shows("已送达"));
}

TEST_F(Views, WhatIsShownOnceStaysUntilItCanBeSeen) {
  struct Gain : BaseDialog {
    Gain() : BaseDialog("view/common/Loading") {
      closeAnywhere();
      stayUntilSeen();
    }
    void back() override {
      if (isSeen()) close();
    }
  };
  auto& gain = openView<Gain>();
  tap({200, 200});  // meant for the screen before
  EXPECT_EQ(stack_.top(), &gain);
  tap({200, 200});
  EXPECT_NE(stack_.top(), &gain);
}

TEST_F(Views, ALongMessageStaysUntilItIsRead) {
  toast("没有蓝色及以下的重复战车，唯一的请逐辆勾选");
  wait(2.6f);
  EXPECT_FALSE(stack_.notices().children().empty());
  wait(1);
  EXPECT_TRUE(stack_.notices().children().empty());
}

TEST_F(Views, AToastStaysOnlyOnTheScreenWhereItWasRead) {
  BaseView& town = openView<Screen>();
  BaseView& screen = openView<Screen>();
  wait(0.5f);
  toastPoints("经验", 500);
  toastPoints("经验", 700);
  EXPECT_EQ(stack_.notices().children().size(), 1u);
  EXPECT_NE(shownText(stack_.notices()).find("+1200"), std::string::npos);
  screen.close();  // by the same tap that brought it
  wait(0.8f);
  EXPECT_FALSE(stack_.notices().children().empty());
  openView<Screen>();
  wait(0.4f);
  EXPECT_TRUE(stack_.notices().children().empty());
  town.close();
}

TEST_F(Views, ANumberCountsToTheLastOfItsValues) {
  auto& text = openView<Screen>().make<Text>();
  showAmount(text, 1000);
  EXPECT_EQ(text.text(), "1000");
  showAmount(text, 2000);
  wait(0.1f);
  EXPECT_GT(text.text(), "1000");
  EXPECT_LT(text.text(), "2000");
  showAmount(text, 500);
  wait(1);
  EXPECT_EQ(text.text(), "500");
}

TEST_F(Views, AListBuildsTheRowsInSight) {
  ScrollView scroll;
  scroll.setSize({200, 300});
  int built = 0;
  ListView list(scroll, {.size = {200, 100}}, [&](int) {
    ++built;
    return std::make_unique<Node>();
  });
  list.show(1000);
  EXPECT_EQ(built, 3);
  EXPECT_EQ(scroll.find("row1").position().y, scroll.innerSize().height - 100);
  scroll.scrollBy({0, 150});
  EXPECT_EQ(built, 5);
  EXPECT_FALSE(scroll.lookFor("row1"));
  list.scrollTo(999);
  EXPECT_TRUE(scroll.lookFor("row1000"));
  list.show(2);
  EXPECT_EQ(scroll.content().children().size(), 2u);
}

TEST_F(Views, ARowIsPressedThoughItsListIsShownAnewMeanwhile) {
  ScrollView scroll;
  scroll.setSize({200, 300});
  std::string shown = "before", pressed;
  ListView list(scroll, {.size = {200, 100}}, [&](int) {
    auto row = std::make_unique<Button>();
    row->setAnchor({0, 0});
    row->setSize({200, 100});
    row->onClick([&pressed, what = shown] { pressed = what; });
    return row;
  });
  list.show(3);
  touches().rest();
  touches().began(scroll, {100, 250});
  shown = "after";
  list.show(1);
  list.refresh();  // the rows that went must not come back
  EXPECT_EQ(scroll.content().children().size(), 3u);
  touches().ended({100, 250});
  EXPECT_EQ(pressed, "before");
  EXPECT_EQ(scroll.content().children().size(), 1u);
}

TEST_F(Views, ACardIsChosenIfItIsStillThereUnderTheFinger) {
  struct Road : RoadView {
    Road()
        : RoadView("Resources/legion/title_mobilize.png", "Resources/legion/call.jpg",
                   [this](int card) {
                     return RoadCard::Content{.picture = "Resources/legion/call_1.jpg",
                                              .number = nameOf(card)};
                   }) {
      showCards(int(cards.size()), 6);
    }
    void showChosen() override { tell({.name = nameOf(chosen())}); }
    void change(const char* now) {
      cards = now;
      changeCards(int(cards.size()), chosen());
    }
    std::string nameOf(int card) const { return {cards.at(size_t(card))}; }
    std::string cards = "12345678";
  };
  for (const auto& [now, chosen] :
       {std::pair{"1234567", "7"}, {"12345679", "7"}, {"123456789", "8"}}) {
    auto& road = openView<Road>();
    wait(0.5f);
    const Rect last = nodeOnScreen(display_, "row8/frame")->bounds();
    const Vec2 place{last.x + last.width / 2, last.y + last.height / 2};
    touches().began(display_.stage(), place);
    road.change(now);
    touches().ended(place);
    EXPECT_EQ(road.find<Text>("foot/name").text(), chosen) << now;
  }
}

TEST_F(Views, NothingJumpsWhereARowOfAListHasFoldedUp) {
  for (const int gone : {1, 9}) {  // the second one closes a list that is scrolled to its end
    std::vector<int> things{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    ScrollView scroll;
    scroll.setSize({200, 250});
    ListView list(scroll, {.size = {200, 100}}, [&](int row) {
      auto node = std::make_unique<Node>();
      node->setTag(things[size_t(row)]);
      return node;
    });
    const auto places = [&] {
      std::map<int, float> all;
      for (const auto& node : scroll.content().children())
        all[node->tag()] = node->toScreen()(Vec2{}).y;
      return all;
    };
    list.show(int(things.size()));
    list.scrollTo(gone);
    std::map<int, float> folded;
    list.fold(gone, 0.4f, [&] {
      folded = places();
      things.erase(things.begin() + gone);
      list.show(int(things.size()));
    });
    wait(0.7f);
    for (const auto& [thing, place] : places()) EXPECT_EQ(folded[thing], place) << thing;
  }
}

TEST_F(Views, OneTabIsSelectedAndItsPageIsBuiltOnce) {
  Node tabs, container;
  TabHost host(container);
  int built = 0;
  for (int i = 0; i < 2; ++i) {
    host.add([&] {
      ++built;
      return std::make_unique<Node>();
    });
  }
  host.tabs().makeRow(tabs, TabButton::Width::Wide, {"坦克", "装备"});
  host.tabs().select(0);
  EXPECT_EQ(built, 1);
  for (int tab : {1, 1, 0, 1}) host.tabs().select(tab);
  EXPECT_EQ(built, 2);
  EXPECT_TRUE(tabs.find<Button>("tab1/button").bright());
  EXPECT_FALSE(tabs.find<Button>("tab2/button").bright());
  EXPECT_FALSE(container.children()[0]->visible());
  EXPECT_TRUE(container.children()[1]->visible());
}

TEST_F(Views, AFrameHoldsWhatItSurrounds) {
  for (int style = 1; style <= 6; ++style) {
    DialogBaseStyle frame(style, "Resources/common/title/baifang.png", [] {});
    const auto front = frame.takeFront();
    const Rect content{100, 200, 500, 300};
    const Rect all = frame.surround(content);
    const Rect face = frame.find("bg").bounds();
    for (const Rect& outer : {all, face}) {
      EXPECT_LT(outer.x, content.x);
      EXPECT_LT(outer.y, content.y);
      EXPECT_GT(outer.x + outer.width, content.x + content.width);
      EXPECT_GT(outer.y + outer.height, content.y + content.height);
    }
    EXPECT_EQ(front->lookFor("closeBtn") != nullptr, style != 5);
  }
}

TEST_F(Views, AHeaderReachesTheEdgeOfAnyScreen) {
  struct Mine : BaseView {
    Mine() : BaseView("view/mine/MineView") { hangFromTop({"titleBg", "exitBtn"}); }
  };
  auto& mine = openView<Mine>();  // one of them is pinned to the top, the other isn't
  const auto gapAbove = [&](const char* part) {
    const Rect box = mine.find(part).bounds(), stage = display_.stage().bounds();
    return stage.y + stage.height + display_.above() - (box.y + box.height);
  };
  const float title = gapAbove("titleBg");
  for (const auto& [width, height] : {std::pair{1366, 1024}, {1080, 720}, {1024, 768}}) {
    display_.resize(width, height);
    EXPECT_NEAR(gapAbove("exitBtn"), 0, 0.01f) << width;
    EXPECT_NEAR(gapAbove("titleBg"), title, 0.01f) << width;
  }
}

// A shot's prize comes once, though the range was left while the shot flew.
TEST_F(Views, AwardsThatComeLaterDontNeedTheScreenThatWonThem) {
  const TestFolder profile;
  char* base = SDL_GetBasePath();
  const Game game({.home = base, .profile = profile / "", .clock = [] { return Time{1}; }});
  SDL_free(base);
  const auto opened = [&] { return stack_.find("AwardGetDialog") != nullptr; };

  openView<Screen>();
  auto& range = openView<Screen>();
  const auto show = showAwardsAfter(0.5f, {{50, AwardType::Diamond, 0}});
  range.close();
  wait(0.3f);
  EXPECT_FALSE(opened());
  wait(0.3f);
  ASSERT_TRUE(opened());
  stack_.top()->close();
  show();
  EXPECT_FALSE(opened());
}

}  // namespace
