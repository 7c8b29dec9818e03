#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Time.h"

// What a player has of all that can be counted. Alloys count as so many of level 1, under
// AttackAlloy; fragments, crew and souls by the piece.
using Amounts = std::map<AwardType, int64_t>;
Amounts amountsOf(const Player& player);
const char* nameOf(AwardType currency);

// What a thing is worth in diamonds to a commander of this level; 0 if that isn't settled.
double worthOf(AwardType currency, int level);

// Levels are told apart as in the balance's tables: around 30, 50, 90 and 140.
constexpr std::array<int, 4> bandEnds = {40, 70, 115, 1000};
int bandOf(int level);

// Where everything that a player had came from, and where it went.
class Ledger {
 public:
  struct Flow {
    int64_t in = 0, out = 0;
  };
  struct Band {
    std::map<AwardType, std::map<std::string, Flow>> flows;  // by source
    std::map<std::string, double> worth;                     // of gains, in diamonds, by source
    std::map<AwardType, int64_t> stock;                      // at its end
    Time first = 0, last = 0;

    double days() const { return std::max(1., double(last - first) / ::days(1)); }
  };
  struct Use {
    Time gained = 0, spent = 0;  // for the first time
  };
  struct Wait {
    int stage = 0;
    Time length = 0;
  };

  void book(const std::string& source, int level, Time now, const Amounts& before,
            const Amounts& after);
  void reach(int stage, Time now);
  void end(Time now) { reach(lastStage_ + 1, now); }

  std::array<Band, bandEnds.size()> bands;
  std::map<AwardType, Use> uses;
  std::vector<Wait> waits;  // for each new stage

 private:
  int lastStage_ = 0;
  Time lastTime_ = 0;
};
