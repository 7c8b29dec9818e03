#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "rules/Holdings.h"
#include "rules/ModuleType.h"
#include "rules/garage/Trial.h"

struct Checkpoint;

// A way for the player to grow stronger.
struct Improvement {
  std::string name;
  std::string line;
  TankId tank{};  // that it is about, if it is about one
  Time wait = 0;  // until it has its effect

  // The page where it is done, if the module doesn't open with that.
  std::function<void()> place = {};
  std::string extent = {};  // how far it goes, if the name doesn't tell: "都到40级"

  ModuleType module{};        // opened by the button; also gives the picture
  bool isAtHand = true;       // the player has all that it takes
  bool isWorthwhile = false;  // worth doing before the next battle, as a gain of one point isn't
  int64_t gain = 0;           // in the formation's power, 0 if nobody can tell
  // Who fights then. What a fight still takes is told by them alone: the same power does more in
  // one tank than in another.
  std::optional<Formation> after = {};
  bool wins = false;  // the fight that is asked about, most of the time and without waiting
  AwardList price = {};
  bool isSum = false;  // of several payments: the button there names less

  void go() const;  // opens that page over the current screen

  std::string gainText() const;  // "战力+1.2万"
  // "2万银币", "合计30钻石"; empty if it takes nothing that players save.
  std::string priceText() const;
  std::string termsText() const;  // with extent and time: "4080银币，24小时"
};

std::string pictureOfWay(ModuleType module);

const Checkpoint* nextBattle();  // of the campaign; null once all are won
Formation enemyOf(const Checkpoint& battle);
// The same as long as the player would lose most tries; else null.
const Checkpoint* wallAhead();

// For a good chance in that fight; 0 if there is one. Falls by what the player's tanks gain.
int64_t powerMissing(const Formation& own, const Formation& enemy);

// "胜算约30%"; empty if there is hardly any. A lost fight may well be won at the next try.
std::string chanceText(double odds);
std::string oddsText(double odds);  // also where there is hardly a chance
std::string chanceText(const Formation& own, const Formation& enemy);
// The same before a fight; empty also if victory is certain.
std::string riskText(const Formation& own, const Formation& enemy);

// What wins against that enemy at once comes first, the cheapest in front, of equal ones what
// brings more; then what brings the most power for its price, closed training places and lessons
// for diamonds included; then where to win more. For a fight that takes one tank, or a team of its
// own, only what those tanks gain counts.
std::vector<Improvement> improvements(const std::optional<TankPlaces>& team = {},
                                      const Formation* enemy = nullptr);

// Collects what the features offer, and finds out what it brings and costs.
class Advisor {
 public:
  // No team: the player's formation.
  Advisor(const std::optional<TankPlaces>& team, const Formation* enemy);

  std::vector<TankId> tanks() const;  // that are to grow stronger
  bool lacksTanks() const;            // there is a place for one more, and no tank to fill it
  // `change` does to a copy of the player's state what the player would do there. Of several offers
  // of one name the best remains. False if it brings nothing.
  bool offer(Improvement way, const std::function<void(Trial&)>& change);
  // What it brings is a matter of luck, or no figure shows it: about so many thousandths of the
  // formation's power. With 0 it comes after all that adds power.
  void suggest(Improvement way, int thousandths);
  // Names a place where the player wins what strengthens, but gains no power at once.
  void lead(Improvement way);

 private:
  friend std::vector<Improvement> improvements(const std::optional<TankPlaces>& team,
                                               const Formation* enemy);
  Formation formation();  // as the trial stands
  void add(Improvement way, double gain);
  double costOf(const Improvement& way) const;

  struct Found {
    Improvement way;
    double worth;  // for its price
  };
  const std::optional<TankPlaces> team_;
  Trial trial_;
  const int64_t power_;           // before anything is done
  const Formation* const enemy_;  // that the player can't beat yet, or null
  ModuleType module_{};           // whose advice is asked
  std::vector<Found> found_;
};

// What a feature can do for a stronger formation. Each has its advice in its own file, beside its
// `Entrance`, and is asked once it is open:
//
//   const Advice advancing{ModuleType::Advance, [](Advisor& advisor) {
//     for (const TankId tank : advisor.tanks()) {
//       if (!canAdvance(tank)) continue;
//       advisor.offer({.name = "战车进阶", .line = nameOf(tank) + "可以进阶", .tank = tank},
//                     [tank](Trial& trial) { advance(trial, tank); });
//     }
//   }};
class Advice {
 public:
  using Give = void (*)(Advisor&);
  Advice(ModuleType module, Give give);
};
