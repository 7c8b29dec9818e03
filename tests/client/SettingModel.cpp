#include "model/SettingModel.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace {
std::filesystem::path newFile() {
  return std::filesystem::temp_directory_path() / ("settings-" + std::to_string(getpid()));
}
}  // namespace

TEST(SettingModel, IsKeptForTheNextStart) {
  const auto file = newFile();
  {
    SettingModel chosen(file);
    EXPECT_EQ(chosen.battleSpeed(), 0);
    chosen.setBattleSpeed(2);
    chosen.setSounds(false);
    chosen.setWanted("mine", false);
  }
  const SettingModel next(file);
  std::filesystem::remove(file);
  EXPECT_EQ(next.battleSpeed(), 2);
  EXPECT_FALSE(next.sounds());
  EXPECT_FALSE(next.wants("mine"));
  EXPECT_TRUE(next.wants("energy"));
}

TEST(SettingModel, KeepsWhatEachCommanderHasBegunToWrite) {
  constexpr PlayerId author{7}, other{8};
  const auto file = newFile();
  const auto namesOf = [](const std::vector<BegunText>& texts) {
    std::string names;
    for (const BegunText& text : texts) names += text.name + ' ';
    return names;
  };
  {
    SettingModel written(file, "here");
    written.keep(author, {"sent", "", "明晚八点"});
    written.keep(author, {"first", "林雪", "很高兴"});
    written.keep(author, {"second", "", "大家好"});
    written.keep(author, {"first", "林雪", "很高兴认识您"});
    written.keep(other, {"first", "", "别人的"});
    written.drop(author, "sent");
  }
  EXPECT_TRUE(SettingModel(file, "elsewhere").begunTexts(author).empty());
  SettingModel next(file, "here");
  const auto texts = next.begunTexts(author);
  ASSERT_EQ(namesOf(texts), "second first ");
  EXPECT_EQ(texts[1].recipient, "林雪");
  EXPECT_EQ(texts[1].text, "很高兴认识您");

  for (int i = 0; i < 28; ++i) next.keep(other, {std::to_string(i), "", "……"});
  EXPECT_EQ(namesOf(SettingModel(file, "here").begunTexts(author)), "first ");
  std::filesystem::remove(file);
}
