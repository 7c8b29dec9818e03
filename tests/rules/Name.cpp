/*
 * Checks which names look alike, which ones a player may take, and what is left of a chat text
 * without its unseen characters. lookOf turns a name into a key for its look, and names are alike
 * if their keys are equal.
 */
#include "rules/Name.h"

#include <gtest/gtest.h>

#include "rules/Account.h"
#include "rules/talk/Chat.h"

namespace {

TEST(Name, LooksLikeOthers) {
  struct {
    const char *one, *other;
    bool alike;
  } const cases[] = {{"铁锤", "铁\u034f锤", true},  // what can't be seen
                     {"铁锤", "铁\u3164锤", true},  {"铁锤", "铁 锤", true},
                     {"Boris", "ｂｏｒｉｓ", true},  // as wide as Chinese letters
                     {"Boris", "8oris", false},     {"Ilona10", "lIona1O", true},
                     {"Emma", "Ernrna", true},      {"张未", "张末", true},
                     {"吕布", "呂布", true},        {"己方", "已方", true},
                     {"高手", "髙手", true},        {"井口", "井囗", true},
                     {"张三", "張三", true},        {"云里", "雲裏", true},
                     {"铁锤", "铁锤·", true},       {"张三", "李四", false},
                     {"战士1", "战士7", false}};
  for (const auto& [one, other, alike] : cases) {
    // One letter can look like two: rn passes for m, so Ernrna must get the key of Emma.
    EXPECT_EQ(lookOf(one) == lookOf(other), alike) << one << ' ' << other;
  }
}

TEST(Name, IsMadeOfLettersThatAreSeenAndPassesForNobodyOfTheGame) {
  for (const char* name : {"张三", "Boris_7", "安娜·李", "龙-1", "〇〇七"}) {
    EXPECT_EQ(whyNotRoleName(name), std::nullopt) << name;
  }
  // Refused for their characters: unseen ones, a space, a line break, Cyrillic mixed with Latin, a
  // byte that isn't UTF-8, or nothing but signs.
  for (const char* name :
       {"铁\u034f锤", "铁\u061c锤", "铁锤\u115f", "铁\u17b4锤", "铁\u180b锤", "\u3164\u3164",
        "铁 锤", "铁锤\n", "铁\ufffd", "Воris", "铁锤\xe9", "★★", "··"}) {
    EXPECT_EQ(whyNotRoleName(name), badRoleName) << name;
  }
  // Signs, digits, case and similar characters don't hide a word kept for the game: G_M and GM01
  // are refused like gm.
  for (const char* name :
       {"客服中心", "客服小美", "盟军司令部", "盟軍司令部", "系統管理员", "gm", "容服中心",
        "客-服小美", "系·统", "G_M", "GM01", "小美Gm", "客户服务", "Admin"}) {
    EXPECT_EQ(whyNotRoleName(name), roleNameTaken) << name;
  }
}

TEST(Texts, ThatShowNothingAreNotSaid) {
  struct {
    const char *written, *plain;
  } const cases[] = {
      {"\u3164", ""},          {"\u2800 \u3000\u115f", ""}, {"\u034f\u200b\u202e\u180b", ""},
      {" 你好\u3164", "你好"}, {"你 好\u2066", "你 好"},    {"你\n好", "你好"},
      {"\xff你\xe4\xbd", "你"}};
  for (const auto& [written, plain] : cases) {
    EXPECT_EQ(plainText(written), plain) << written;
    // `*plain` is the closing zero if the text is empty, so exactly those texts must count as
    // nothing said.
    EXPECT_EQ(whyNotSay(plainText(written), 9) == nothingSaid, !*plain) << written;
  }
  // With true, line breaks inside the text stay, while blank lines at both ends are cut.
  EXPECT_EQ(plainText("\n\u3164\n你\n\n好\n\u2800\n", true), "你\n\n好");
}

}  // namespace
