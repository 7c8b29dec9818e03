#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/data/Tables.h"

// A currency that is no award, kept in a section of its feature's. The feature's habit names it:
//   const Purse exploits{"exploits", 0.1, [](const Player& player) {
//     return player.get<Exploits>().held;
//   }};
struct Purse {
  using Amount = int64_t (*)(const Player& player);
  Purse(const char* name, double worth, Amount amount);  // worth of one, in diamonds
};

// What a player has of all that can be counted, by its name. Alloys count as so many of level 1;
// fragments, crew and souls by the piece.
using Amounts = std::map<std::string, int64_t>;
Amounts amountsOf(const Player& player);
// All that can still become something else, in diamonds: tanks as their iron, boxes and equipment
// not at all.
double worthOf(const Tables& tables, const Player& player, int level);
const char* nameOf(AwardType currency);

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
    std::map<std::string, std::map<std::string, Flow>> flows;  // by currency and source
    std::map<std::string, double> worth;                       // of gains, in diamonds, by source
    Amounts stock;                                             // at its end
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

  struct Entry {
    Amounts before, after;
    double gain = 0;  // in diamonds, less what was paid for it
  };
  void book(const std::string& source, int level, Time now, const Entry& entry);
  void reach(int stage, Time now);
  void end(Time now) { reach(lastStage_ + 1, now); }

  std::array<Band, bandEnds.size()> bands;
  std::map<std::string, Use> uses;  // by currency
  std::vector<Wait> waits;          // for each new stage

 private:
  int lastStage_ = 0;
  Time lastTime_ = 0;
};
