#pragma once

#include <algorithm>
#include <array>

#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"
#include "rules/event/EventRefusals.h"

// Chances that each return more diamonds than they cost, or at least as many. They are taken in
// their order, once in each run.
struct LuckyChance {
  static constexpr const char* table = "lucky_cat";
  struct Band {
    int64_t least = 0, most = 0;
  };

  int id = 0;
  int vip = 0;
  int64_t price = 0;
  std::array<Band, 3> bands;  // the lowest first

  static LuckyChance read(const Record& r) {
    LuckyChance chance{
        .id = r.id(), .vip = r.integer("vip_level"), .price = r.integer<int64_t>("need_diamond")};
    for (int i = 0; i < 3; ++i) {
      const std::string number = std::to_string(i + 1);
      chance.bands[size_t(i)] = {r.integer<int64_t>("min_" + number),
                                 r.integer<int64_t>("max_" + number)};
    }
    std::ranges::sort(chance.bands, {}, &Band::least);
    return chance;
  }
  bool isOpenAt(int playerVip) const { return playerVip >= vip; }
  // The highest possible return, which the screen shows.
  int64_t top() const { return std::ranges::max(bands, {}, &Band::most).most; }
};

struct LuckyCat {
  static constexpr const char* section = "lucky_cat";
  Period run = 0;
  int taken = 0;
  void fields(auto& f) { f("run", run), f("taken", taken); }
};

extern const TimedEvent luckyCat;

constexpr Refusal moreForVips{2981};

std::optional<Refusal> whyNotTakeChance(const Tables& tables, const Player& player, Time now);
