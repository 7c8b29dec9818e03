#include "utils/NumberText.h"

#include <gtest/gtest.h>

TEST(NumberText, IsShortAndNeverMoreThanThereIs) {
  const std::pair<int64_t, const char*> cases[] = {{0, "0"},
                                                   {99'999, "99999"},
                                                   {100'000, "10万"},
                                                   {123'999, "12.3万"},
                                                   {9'999'999, "999.9万"},
                                                   {99'999'999, "9999万"},
                                                   {100'000'000, "1亿"},
                                                   {105'999'999, "1.05亿"},
                                                   {15'360'000'000, "153.6亿"},
                                                   {-250'000, "-25万"}};
  for (const auto& [amount, text] : cases) EXPECT_EQ(shortNumber(amount), text);
}

TEST(NumberText, TellsTheTimeLeftInTwoUnits) {
  const std::pair<int64_t, const char*> cases[] = {
      {0, "1分"}, {3599, "59分"}, {3600, "1时0分"}, {86399, "23时59分"}, {219'600, "2天13时"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(timeLeftText(seconds), text);
}
