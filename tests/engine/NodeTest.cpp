#include "engine/Node.h"

#include <gtest/gtest.h>

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"

namespace {

void expectNear(Vec2 a, Vec2 b) {
  EXPECT_NEAR(a.x, b.x, 0.01);
  EXPECT_NEAR(a.y, b.y, 0.01);
}

TEST(Node, AnchorScaleAndTurnPlaceIt) {
  Node node;
  node.setSize({100, 50});
  node.setAnchor({0.5f, 0.5f});
  node.setPosition({200, 100});
  expectNear(node.toParent()({0, 0}), {150, 75});
  node.setRotation(90);  // clockwise: its right end points down
  expectNear(node.toParent()({100, 25}), {200, 50});
  node.setSkew({15, 0});  // leans to the right and keeps its base level
  EXPECT_GT(node.toParent()({50, 50}).x, 200);
  EXPECT_NEAR(node.toParent()({0, 0}).y, node.toParent()({100, 0}).y, 0.01);
  expectNear(node.toParent().inverse()(node.toParent()({7, 9})), {7, 9});
}

TEST(Node, LookupTakesTheNearestAndFollowsPaths) {
  Node root;
  Node& card = root.make<Node>("card");
  card.make<Node>("box").make<Node>("name");
  Node& other = root.make<Node>("other");
  Node& name = other.make<Node>("name");
  EXPECT_EQ(root.lookFor("name"), &name);
  EXPECT_EQ(root.lookFor("card/name")->parent()->name(), "box");
  EXPECT_THROW(root.find("missing"), LayoutError);
  EXPECT_THROW(root.find<Text>("card"), LayoutError);
}

TEST(Node, LaterAndHigherSiblingsLieOnTop) {
  Node root;
  Node& a = root.make<Node>("a");
  root.make<Node>("b");
  a.setZ(1);
  root.make<Node>("c");
  std::string order;
  for (const auto& child : root.children()) order += child->name();
  EXPECT_EQ(order, "bca");
}

// A finger on a stage with whatever a test needs.
class Touching : public testing::Test {
 protected:
  template <class N>
  N& add(Node& parent, Rect box) {
    N& node = parent.make<N>();
    node.setAnchor({0, 0});
    node.setPosition({box.x, box.y});
    node.setSize({box.width, box.height});
    return node;
  }
  void tap(Vec2 at) {
    touches().began(root, at);
    touches().ended(at);
  }
  Node root;
};

TEST_F(Touching, OnlyTheTopmostWidgetTakesATouch) {
  int below = 0, above = 0;
  add<Button>(root, {0, 0, 100, 100}).onClick([&] { ++below; });
  Panel& cover = add<Panel>(root, {50, 0, 50, 100});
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

TEST_F(Touching, ClickNeedsBothEndsOnTheButton) {
  int clicks = 0;
  Button& button = add<Button>(root, {0, 0, 50, 50});
  button.onClick([&] { ++clicks; });
  touches().began(root, {25, 25});
  touches().ended({80, 25});
  touches().began(root, {80, 25});
  touches().ended({25, 25});
  EXPECT_EQ(clicks, 0);
  button.setEnabled(false);
  tap({25, 25});
  EXPECT_EQ(clicks, 0);
  button.setEnabled(true);
  tap({25, 25});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, DragOnARowScrollsInsteadOfPressing) {
  int clicks = 0;
  auto& list = add<ScrollView>(root, {0, 0, 100, 100});
  list.setInnerSize({100, 300});
  add<Button>(list.content(), {0, 0, 100, 300}).onClick([&] { ++clicks; });
  touches().began(root, {50, 20});
  touches().moved({50, 60});
  touches().moved({50, 80});
  touches().ended({50, 80});
  EXPECT_EQ(clicks, 0);
  EXPECT_FLOAT_EQ(list.offset().y, 60);
  list.scrollTo({0, 1000});
  EXPECT_FLOAT_EQ(list.offset().y, 200);
  tap({50, 50});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Touching, HandlerMayRemoveItsOwnButton) {
  Button* button = &add<Button>(root, {0, 0, 50, 50});
  button->onClick([&] { button->parent()->removeChildren(); });
  tap({25, 25});
  Node::clearRemoved();
  EXPECT_TRUE(root.children().empty());
  tap({25, 25});
}

TEST(Ticker, CallsEndWithTheirOwner) {
  Ticker time;
  int calls = 0;
  {
    Node node;
    node.keep(time.after(1, [&] { ++calls; }));
    node.keep(time.every(1, [&] { ++calls; }));
    time.advance(1);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(time.moving());
  }
  time.advance(5);
  EXPECT_EQ(calls, 2);
  EXPECT_GT(time.idleFor(), 1e9);
}

TEST(Text, WrapsChineseAnywhereButKeepsWordsAndPunctuation) {
  Text text("", 20);
  text.setBox(Size{100, 0});  // five Chinese letters a line
  text.setText("一二三四五六七");
  EXPECT_FLOAT_EQ(text.size().height, 48);
  text.setText("一二三四五。");  // the full stop takes the letter before it along
  EXPECT_FLOAT_EQ(text.size().height, 48);
  text.setText("一\n二\n三");
  EXPECT_FLOAT_EQ(text.size().height, 72);
  text.setBox({});
  text.setText("一二三四五六七八九十");
  EXPECT_NEAR(text.size().width, 200, 1);
  text.setMaxWidth(100);
  EXPECT_NEAR(text.size().width, 100, 1);
}

TEST(TextField, StopsAtItsLengthInLetters) {
  TextField field;
  field.setMaxLength(3);
  field.setText("钢铁洪流");
  EXPECT_EQ(field.text(), "钢铁洪");
  field.erase();
  field.type("a\nb");
  EXPECT_EQ(field.text(), "钢铁a");
}

TEST(Letters, BrokenTextIsReadWithoutHarm) {
  EXPECT_EQ(utf8(letters("aé钢😀")), "aé钢😀");
  EXPECT_EQ(letters("\xE9\x92").size(), 2u);
  EXPECT_EQ(letters("\xFFz"), U"\uFFFDz");
}

}  // namespace
