#include "utils/NumberText.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "rules/Time.h"

namespace {

// The amount in units, cut to that many decimals, without zeros at the end.
std::string inUnits(int64_t amount, int64_t unit, int decimals, const char* word) {
  std::string text = std::to_string(amount / unit);
  std::string fraction;
  for (int64_t rest = amount % unit; decimals > 0; --decimals) {
    rest *= 10;
    fraction += char('0' + rest / unit);
    rest %= unit;
  }
  fraction.erase(fraction.find_last_not_of('0') + 1);
  if (!fraction.empty()) text += "." + fraction;
  return text + word;
}

}  // namespace

std::string shortNumber(int64_t amount) {
  constexpr int64_t wan = 10'000, yi = 100'000'000;
  if (amount < 0) return "-" + shortNumber(-amount);
  if (amount < 10 * wan) return std::to_string(amount);
  if (amount < yi) return inUnits(amount, wan, amount < 1000 * wan ? 1 : 0, "万");
  return inUnits(amount, yi, amount < 10 * yi ? 2 : amount < 1000 * yi ? 1 : 0, "亿");
}

std::string levelLine(int level, const std::string& district) {
  return (district.empty() ? "" : district + " ") + std::to_string(level) + "级";
}

std::string percentText(int thousandths) {
  return std::to_string(thousandths / 10) + "%";
}

std::string clockText(int64_t seconds) {
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", int(seconds / 3600), int(seconds / 60 % 60),
                int(seconds % 60));
  return text;
}

std::string timeLeftText(int64_t seconds) {
  const int64_t minutes = std::max<int64_t>(1, seconds / 60), hours = minutes / 60,
                days = hours / 24;
  const auto part = [](int64_t count, const char* unit) { return std::to_string(count) + unit; };
  if (days > 0) return part(days, "天") + part(hours % 24, "时");
  if (hours > 0) return part(hours, "时") + part(minutes % 60, "分");
  return part(minutes, "分");
}

std::string momentText(int64_t time, int64_t now) {
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d", hourOf(time), int(time % hours(1) / 60));
  if (dayOf(time) == dayOf(now)) return text;
  const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{dayOf(time)}}};
  char full[48];
  std::snprintf(full, sizeof full, "%u-%u %s", unsigned(date.month()), unsigned(date.day()), text);
  return full;
}
