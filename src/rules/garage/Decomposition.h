#pragma once

#include <map>
#include <optional>
#include <set>

#include "rules/Holdings.h"
#include "rules/Refusal.h"

class Tables;

constexpr Refusal nothingChosen{2511};
constexpr Refusal tooManyChosen{2512};
constexpr Refusal stillInUse{2513};

// What a player decomposes in one go.
struct Scrap {
  static constexpr int most = 20;

  std::map<TankId, int> spares;  // number of further copies
  std::set<TankId> tanks;
  std::set<PieceId> equipment;

  void fields(auto& f) { f("spares", spares), f("tanks", tanks), f("equipment", equipment); }
  int count() const;
};

bool mayDecompose(const Player& player, TankId tank);
std::optional<Refusal> whyNotDecompose(const Tables& tables, const Player& player,
                                       const Scrap& scrap);

// A tank gives refined iron and all that its advancement took; equipment its price, most of the
// silver that its strengthening took, and its alloys.
AwardList yieldOf(const Tables& tables, const Player& player, const Scrap& scrap);
