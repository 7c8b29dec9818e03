/*
 * Checks how texts are put together: numbered texts with their placeholders, messages for
 * refusals, values named in braces, and colour markup cut into segments. Part of it works on
 * strings given here. The rest searches the shipped files, so that a new text with an unknown name
 * or an outdated level fails without a test of its own.
 */
#include "rules/Texts.h"

#include <gmock/gmock.h>

#include <fstream>
#include <regex>
#include <set>

#include "rules/ColorMarkup.h"
#include "rules/Shortage.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/battle/Battle.h"
#include "rules/daily/Quiz.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;

TEST(Texts, FillPlaceholdersInOrder) {
  const Tables& tables = shippedTables();
  EXPECT_EQ(clientText(tables, 4021, {1}), "第1名");
  EXPECT_EQ(clientText(tables, 52001, {30, 500}), "\n恭喜您获得30军团贡献，500银币。");
  // The second value is itself "%s" and must come out unchanged: what was filled in isn't searched
  // for placeholders again.
  EXPECT_THAT(mailText(tables, 6005, {"12", "%s"}),
              testing::HasSubstr("最高排名是12名，比之前提升了%s名"));
  EXPECT_EQ(mailText(tables, 6035), "军团战报名奖励");
}

TEST(Texts, TellWhatIsMissing) {
  EXPECT_EQ(resultMessage(shippedTables(), Refusal{1705}), "正在训练中");
  EXPECT_EQ(resultMessage(shippedTables(), shortOf(AwardType::Item, 71), "将官推荐信"),
            "将官推荐信不足");
  // A code without a text still shows its number, so that a player can report it.
  EXPECT_EQ(resultMessage(shippedTables(), Refusal{99999}), "操作失败（99999）");
  EXPECT_EQ(mailText(shippedTables(), 99999), "");
}

// All that the files of tables and layouts hold of that pattern, each with its file.
std::vector<std::pair<std::string, std::string>> findInTexts(const std::regex& pattern) {
  std::vector<std::pair<std::string, std::string>> found;
  // One folder up from the first shipped one, so that its neighbours are searched as well.
  const auto folder = shippedFolders()[0].parent_path();
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".json" && entry.path().extension() != ".xml") continue;
    std::ifstream file(entry.path());
    // Must be a named variable that outlives the loop, since the regex iterators point into it.
    const std::string text(std::istreambuf_iterator<char>(file), {});
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
      found.emplace_back(match->str(), entry.path().filename().string());
  }
  return found;
}

TEST(TextValues, ComeFromTheRules) {
  const Tables& tables = shippedTables();
  const std::string level = std::to_string(unlockOf(tables, "arena").level);
  // The single brace at the end opens no name and stays as it is, whereas a closed but unknown
  // name throws.
  EXPECT_EQ(withValues(tables, "{open:arena}级开启，共{rounds}回合{"),
            level + "级开启，共" + std::to_string(maxRounds) + "回合{");
  EXPECT_THROW(withValues(tables, "{nothing}"), DataError);
  const auto names = findInTexts(std::regex(R"(\{[\w:]+\})"));
  // Without this the loop below would pass just as well if the search found nothing.
  EXPECT_GT(names.size(), 30);
  for (const auto& [name, file] : names) EXPECT_NO_THROW(withValues(tables, name)) << file;
}

// Given texts name a level themselves: "16级开启军神榜".
TEST(TextValues, AgreeWithLevelsInPlainText) {
  const auto texts = findInTexts(std::regex("\\d+级开启[^\",，]+"));
  EXPECT_FALSE(texts.empty());
  for (const auto& [text, file] : texts) {
    // What follows "开启" is taken as the feature's name: "16级开启军神榜" gives "军神榜".
    const std::string feature = text.substr(text.find("开启") + std::string("开启").size());
    for (const Unlock& unlock : shippedTables().of<Unlock>()) {
      if (unlock.name != feature) continue;
      // stoi reads the digits in front and stops at the first other character, so the whole text
      // can be passed.
      EXPECT_EQ(std::stoi(text), unlock.level) << file << ": " << text;
    }
  }
}

TEST(TextValues, LeaveOneRightAnswerToEachQuestion) {
  for (const QuizQuestion& question : shippedTables().of<QuizQuestion>()) {
    // A set drops repeats, so two answers that read alike make it smaller than the list.
    const std::set<std::string> answers(question.answers.begin(), question.answers.end());
    EXPECT_EQ(answers.size(), question.answers.size()) << "quiz " << question.id;
  }
}

using Segments = std::vector<ColorSegment>;

// An & begins a new segment and a #number at its end gives the colour, 0 if there is none. Empty
// pieces, as between two &, give no segment. %s0 and %s1 pick values by their place, counted from
// zero.
TEST(ColorMarkup, CutsAndColours) {
  const struct {
    const char* markup;
    Segments segments;
  } cases[] = {
      {"&恭喜#1&&%s0#10&以惊人的实力，达到军魂之路第#1&%s1#2&关！#1",
       {{"恭喜", 1}, {"张三", 10}, {"以惊人的实力，达到军魂之路第", 1}, {"60", 2}, {"关！", 1}}},
      {"首回合全体伤害减免&20%#5", {{"首回合全体伤害减免", 0}, {"20%", 5}}},
      {"军团押运！", {{"军团押运！", 0}}},
      {"&%s0#10&挑战&%s3#10", {{"张三", 10}, {"挑战", 0}, {"", 10}}},
      {"第#号", {{"第#号", 0}}},
      {"", {}},
  };
  for (const auto& [markup, segments] : cases) {
    // Two values are given, so %s3 finds none, yet its segment stays with colour 10. A # without a
    // number after it is plain text.
    EXPECT_EQ(parseColorMarkup(markup, {"张三", "60"}), segments) << markup;
  }
}

// Values go in after the markup is cut. A name that holds &, # or %s1 therefore neither splits the
// segment, nor changes its colour, nor pulls in the next value.
TEST(ColorMarkup, LeavesNamesAsTheyAre) {
  EXPECT_EQ(parseColorMarkup("&%s0#10&来了#1", {"a&b#5%s1", "x"}),
            (Segments{{"a&b#5%s1", 10}, {"来了", 1}}));
}

}  // namespace
