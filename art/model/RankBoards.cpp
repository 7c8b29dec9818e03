#include "model/RankBoards.h"

#include <algorithm>
#include <utility>

namespace {

enum class Class { Sergeant, Lieutenant, Colonel, General };

// What tells the ranks of a class apart: stars, and bars for the steps between them.
struct Rank {
  Class rankClass;
  int stars, bars;
};
constexpr Rank kRanks[] = {
    {Class::Sergeant, 0, 1},   {Class::Sergeant, 0, 2},   {Class::Sergeant, 0, 3},
    {Class::Lieutenant, 0, 1}, {Class::Lieutenant, 1, 0}, {Class::Lieutenant, 2, 0},
    {Class::Lieutenant, 3, 0}, {Class::Lieutenant, 4, 0}, {Class::Colonel, 1, 0},
    {Class::Colonel, 1, 1},    {Class::Colonel, 2, 0},    {Class::Colonel, 2, 1},
    {Class::Colonel, 3, 0},    {Class::Colonel, 4, 0},    {Class::Colonel, 4, 1},
    {Class::General, 1, 0},    {Class::General, 2, 0},    {Class::General, 2, 1},
    {Class::General, 2, 2},    {Class::General, 2, 3},    {Class::General, 3, 0},
    {Class::General, 3, 1},    {Class::General, 3, 2},    {Class::General, 3, 3},
};

void plate(Model& m, float half, float depth) {
  m.prism({{-half, 0.42f - half, 0},
           {half, 0.42f - half, 0},
           {half, 1.78f, 0},
           {0, 1.78f + half * 0.7f, 0},
           {-half, 1.78f, 0}},
          0, depth, 0.03f);
}

template <size_t index>
void rankBoard(Thing& t, Colour) {
  constexpr Rank rank = kRanks[index];
  constexpr bool isGeneral = rank.rankClass == Class::General;
  Model& m = t.model;
  t.isFlat = true;
  m.use(rank.rankClass == Class::Sergeant ? kOlive : isGeneral ? kGoldMetal : kRedPaint);
  plate(m, 0.46f, 0.12f);
  m.use(isGeneral ? worn(paint({136, 30, 24}, 0.2f)) : worn(paint({70, 80, 48}, 0.2f)));
  plate(m, 0.4f, 0.17f);
  m.use(kRedPaint);
  if (rank.rankClass == Class::Lieutenant) m.box({0, 0.98f, 0.08f}, {0.07f, 1.8f, 0.05f});
  if (rank.rankClass == Class::Colonel)
    for (const float x : {-0.17f, 0.17f}) m.box({x, 0.98f, 0.08f}, {0.07f, 1.8f, 0.05f});
  m.use(kGoldMetal);
  if (isGeneral)  // a woven zigzag along both edges
    for (const float side : {-1.f, 1.f})
      for (int i = 0; i < 12; ++i) {
        const float y = 0.16f + i * 0.135f, in = i % 2 ? 0.33f : 0.25f, out = i % 2 ? 0.25f : 0.33f;
        m.tube({side * in, y, 0.1f}, {side * out, y + 0.135f, 0.1f}, 0.022f, 6);
      }
  m.ball({0, 1.82f, 0.1f}, {0.09f, 0.09f, 0.07f}, 14);
  m.use(rank.rankClass == Class::Lieutenant ? kSilverMetal : kGoldMetal);
  float y = 0.18f;
  for (int i = 0; i < rank.bars; ++i, y += 0.15f) {
    const float rise = rank.rankClass == Class::Sergeant ? 0.13f : 0;  // chevrons
    for (const float side : {-1.f, 1.f})
      m.prism({{0, y + rise, 0},
               {side * 0.3f, y, 0},
               {side * 0.3f, y + 0.08f, 0},
               {0, y + rise + 0.08f, 0}},
              0.11f, 0.07f, 0.015f);
  }
  if (!rank.stars) return;
  const float largest = rank.rankClass == Class::Lieutenant ? 0.34f
                        : isGeneral                         ? 0.5f
                                                            : 0.42f,
              height = std::min(largest, (1.68f - y) / rank.stars);  // they end below the button
  for (int i = 0; i < rank.stars; ++i)
    ridgedStar(m, {0, y + height * (i + 0.5f), 0.09f}, height * 0.54f, height * 0.25f);
}

template <size_t... index>
ThingMakers all(std::index_sequence<index...>) {
  return {{"rank_" + std::to_string(index + 1), rankBoard<index>}...};
}

}  // namespace

const ThingMakers& rankBoards() {
  static const ThingMakers boards = all(std::make_index_sequence<std::size(kRanks)>());
  return boards;
}
