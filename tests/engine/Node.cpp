#include "engine/Node.h"

#include <gtest/gtest.h>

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

TEST(Ticker, ARepeatedCallKeepsItsPaceOverUnevenFrames) {
  Ticker time;
  int calls = 0;
  const auto held = time.every(1, [&] { ++calls; });
  for (int i = 0; i < 100; ++i) time.advance(0.3f);
  EXPECT_NEAR(calls, 30, 1);
}

TEST(Text, WrapsChineseAnywhereButKeepsWordsAndPunctuation) {
  Text text("", 20);
  text.setBox(Size{100, 0});  // five Chinese letters a line
  text.setText("一二三四五六七");
  EXPECT_FLOAT_EQ(text.size().height, 48);
  text.setText("一二三四五。");  // the full stop takes the letter before it along
  EXPECT_FLOAT_EQ(text.size().height, 48);
  text.setText("一二三四-.-.-一二三四");  // a Morse sign stays whole
  EXPECT_FLOAT_EQ(text.size().height, 72);
  for (const std::string before : {"一", "一二", "一二三", "一二三四", "一二三四五"}) {
    text.setText(before + "IS-2");
    const size_t name = before.size() / 3;
    EXPECT_EQ(text.caret(name).y, text.caret(name + 3).y) << text.text();
  }
  text.setText("一\n二\n三");
  EXPECT_FLOAT_EQ(text.size().height, 72);
  text.setBox({});
  text.setText("一二三四五六七八九十");
  EXPECT_NEAR(text.size().width, 200, 1);
  text.setMaxWidth(100);
  EXPECT_NEAR(text.size().width, 100, 1);
}

TEST(Text, WhatNeedsMoreLinesEndsBehindAClauseOrAWord) {
  Text text("", 20);
  text.setBox(Size{200, 0});
  text.setMaxLines(2);
  const auto endOf = [&](const char* all) {
    text.setText(all);
    return text.letterAt({1000, 0});  // of the lower line
  };
  EXPECT_EQ(endOf("一二三四五六七八九十"), 10u);
  EXPECT_EQ(endOf("一二三四五六七八九十一二三四五六七八九十一二三"), 20u);  // 19 and the dots
  EXPECT_EQ(endOf("一二三四五六七八九十一二三四五，六七八九十一二三"), 16u);
  EXPECT_EQ(endOf("一二三四五六七八九十一二三四五六七 tank commander"), 18u);
}

TEST(Text, EndsNoParagraphInALoneLetterOrHalfAClause) {
  Text text("", 20);
  text.setBox(Size{200, 0});  // ten letters a line
  const struct {
    const char* all;
    size_t lastLine;
  } cases[] = {{"一二三四五六七八九十末。", 9},  // no more than a word is taken from a full line
               {"一二三四五六七八九十末尾。", 10},
               {"一二三四五六七，八九十末", 8},
               {"一二三四五六七，八九十末尾。", 8},
               {"一二三四，五六七八九十末尾。", 10},  // it would end far before its neighbours
               {"一二三四五六七八九十一二三四，五六七八九十末尾走了。", 20},  // too far for a line
               {"一二三四五六七，八九十末尾    倍。", 10},  // the gap is filled by another node
               {"一二三四五六七八九十\n末", 11}};
  for (const auto& [all, lastLine] : cases) {
    text.setText(all);
    EXPECT_EQ(text.caret(lastLine).x, 0) << all;
    EXPECT_GT(text.caret(lastLine - 1).x, 0) << all;
  }
}

TEST(TextField, StopsAtItsLengthInLetters) {
  TextField field;
  field.setMaxLength(3);
  field.setText("钢铁洪流");
  EXPECT_EQ(field.text(), "钢铁洪");
  field.erase(1);
  field.type("a\nb");
  EXPECT_EQ(field.text(), "钢铁a");
}

TEST(TextField, ALineThatIsLeftIsWhatItShows) {
  struct Case {
    std::string_view typed, left;
    bool password = false;
    float height = 40;
  };
  for (const Case& c :
       {Case{"Steady367 ", "Steady367"}, Case{" 钢铁 洪流\u3000", "钢铁 洪流"}, Case{"  ", ""},
        Case{" geheim ", " geheim ", true}, Case{"  一\n二\n", "  一\n二\n", false, 200}}) {
    TextField field;
    field.setSize({100, c.height});
    field.setPassword(c.password);
    field.focus();
    field.type(c.typed);
    EXPECT_EQ(field.text(), c.typed);  // a word may follow
    TextField::unfocus();
    EXPECT_EQ(field.text(), c.left);
  }
}

TEST(TextField, ATapPlacesTheCaretAndALongTextShowsIt) {
  TextField field;
  field.setAnchor({0, 0});
  field.setSize({100, 40});
  field.setText("一二三四五六七八九十");  // twice as wide as the field
  EXPECT_LE(field.caretBox().x, 100);
  EXPECT_GT(field.caretBox().x, 90);
  field.touch({Touch::Phase::Ended, {61, 20}, {61, 20}, true});  // between eight and nine
  field.type("|");
  EXPECT_EQ(field.text(), "一二三四五六七八|九十");
  TextField::unfocus();
}

TEST(TextField, AHighOneTakesSeveralLines) {
  TextField field;
  field.setSize({100, 200});
  field.setText("一\n二");
  const float second = field.caretBox().y;
  field.enter();
  EXPECT_EQ(field.text(), "一\n二\n");
  EXPECT_FLOAT_EQ(field.caretBox().y, second - 24);
  EXPECT_LT(field.caretBox().x, 10);
}

TEST(Letters, BrokenTextIsReadWithoutHarm) {
  EXPECT_EQ(utf8(letters("aé钢😀")), "aé钢😀");
  EXPECT_EQ(letters("\xE9\x92").size(), 2u);
  EXPECT_EQ(letters("\xFFz"), U"\uFFFDz");
}

}  // namespace
