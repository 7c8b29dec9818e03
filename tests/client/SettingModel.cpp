#include "model/SettingModel.h"

#include <gtest/gtest.h>
#include <unistd.h>

TEST(SettingModel, IsKeptForTheNextStart) {
  const auto file =
      std::filesystem::temp_directory_path() / ("settings-" + std::to_string(getpid()));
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
