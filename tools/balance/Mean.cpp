/*
 * Merges several lives of one style into a single biography of averages. Figures are collected by
 * key, such as a day, stage or currency, and then told to the result. Waits, first uses and attack
 * appear only if more than half of the lives have them, and a ledger band only if more than half
 * of the lives reached it. Arrivals, bouts, standings, refusals and the last win are not merged
 * and keep their defaults.
 */
#include <cmath>

#include "tools/balance/Lives.h"

namespace {

// Collects one figure of all lives.
struct Mean {
  double sum = 0;
  size_t count = 0;

  void add(double value) { sum += value, ++count; }
  template <class Number>
  void tell(Number& mean) const {
    // Rounds to the nearest whole number. It needs at least one figure, or it would divide by
    // zero.
    mean = Number(std::llround(sum / double(count)));
  }
};

// Calls `tell(key, mean)` for each key that more than half of the lives have.
template <class Key, class Tell>
void forMost(const std::map<Key, Mean>& means, size_t lives, Tell tell) {
  for (const auto& [key, mean] : means) {
    // Exactly half is not enough: 3 of 5 lives pass, 2 of 4 don't. The mean is over those that
    // have the key.
    if (2 * mean.count > lives) tell(key, mean);
  }
}

using Attack = std::map<int, std::map<std::string, int64_t>>;
// The pointer to a member lets the same code serve the players' own attack and that of the models.
Attack meanAttack(const std::vector<const Biography*>& lives, Attack Biography::*attack) {
  std::map<std::pair<int, std::string>, Mean> means;
  for (const Biography* life : lives) {
    for (const auto& [level, sources] : life->*attack) {
      for (const auto& [source, gain] : sources) means[{level, source}].add(double(gain));
    }
  }
  Attack all;
  forMost(means, lives.size(),
          [&](const auto& key, const Mean& mean) { mean.tell(all[key.first][key.second]); });
  return all;
}

Ledger::Band meanBand(const std::vector<const Biography*>& lives, size_t band) {
  Mean first, last;
  std::map<std::string, double> worth;
  std::map<std::string, std::map<std::string, std::pair<double, double>>> flows;
  for (const Biography* life : lives) {
    const Ledger::Band& own = life->ledger.bands[band];
    // Nothing was ever booked in this band, so this life doesn't count towards it.
    if (own.last == 0) continue;
    first.add(double(own.first)), last.add(double(own.last));
    for (const auto& [source, part] : own.worth) worth[source] += part;
    for (const auto& [currency, sources] : own.flows) {
      for (const auto& [source, flow] : sources) {
        auto& [in, out] = flows[currency][source];
        in += double(flow.in), out += double(flow.out);
      }
    }
  }
  Ledger::Band all;
  // Too few lives got this far, so the band stays empty, with both times at 0.
  if (2 * first.count <= lives.size()) return all;
  const double count = double(first.count);
  first.tell(all.first), last.tell(all.last);
  // Divided by all lives that reached the band, so a source missing in some counts as 0 there: 30
  // in one of three lives gives 10. Flows follow the same rule, but drop their fractions.
  for (const auto& [source, part] : worth) all.worth[source] = part / count;
  for (const auto& [currency, sources] : flows) {
    for (const auto& [source, flow] : sources) {
      all.flows[currency][source] = {int64_t(flow.first / count), int64_t(flow.second / count)};
    }
  }
  return all;
}

}  // namespace

Biography meanOf(const std::vector<const Biography*>& lives) {
  // There must be at least one life, and all should share the style of the first.
  Biography all{.style = lives.front()->style};
  std::map<int, Mean> levels, scenes, powers, waits;
  std::map<std::string, Mean> gained, spent;
  for (const Biography* life : lives) {
    for (const auto& [day, point] : life->points) {
      levels[day].add(point.level);
      scenes[day].add(point.scene);
      powers[day].add(double(point.power));
    }
    for (const auto& [stage, length] : life->ledger.waits) waits[stage].add(double(length));
    for (const auto& [currency, use] : life->ledger.uses) {
      // 0 means that it never happened; as a time it would pull the mean towards the beginning.
      if (use.gained != 0) gained[currency].add(double(use.gained));
      if (use.spent != 0) spent[currency].add(double(use.spent));
    }
  }
  // Days need no majority. All three maps were filled together, so each day found here is in the
  // others too.
  for (const auto& [day, level] : levels) {
    Biography::Point& point = all.points[day];
    level.tell(point.level), scenes[day].tell(point.scene), powers[day].tell(point.power);
  }
  forMost(waits, lives.size(), [&](int stage, const Mean& mean) {
    // Adds the wait with its stage first, then writes the mean into its length; the waits end up
    // in order of stage.
    mean.tell(all.ledger.waits.emplace_back(stage).length);
  });
  forMost(gained, lives.size(), [&](const std::string& currency, const Mean& mean) {
    mean.tell(all.ledger.uses[currency].gained);
  });
  forMost(spent, lives.size(), [&](const std::string& currency, const Mean& mean) {
    mean.tell(all.ledger.uses[currency].spent);
  });
  for (size_t i = 0; i < all.ledger.bands.size(); ++i) all.ledger.bands[i] = meanBand(lives, i);
  all.attack = meanAttack(lives, &Biography::attack);
  all.modelAttack = meanAttack(lives, &Biography::modelAttack);
  return all;
}
