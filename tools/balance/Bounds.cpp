// What the balance promises.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <numeric>
#include <ranges>

#include "rules/Refusal.h"
#include "rules/legion/LegionWar.h"
#include "tools/balance/Budgets.h"
#include "tools/balance/Lives.h"

namespace {

using Sentences = std::vector<std::string>;

std::string sentence(const char* format, ...) {
  char text[400];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof text, format, arguments);
  va_end(arguments);
  return text;
}

// A habit that sends nonsense, or a handler that throws.
Sentences misunderstood(const Biography& life) {
  Sentences broken;
  for (const auto& [request, times] : life.refusals) {
    for (const auto& [refusal, what] : {std::pair{notUnderstood, "isn't understood"},
                                        std::pair{serverFault, "makes the server fail"}}) {
      if (request.ends_with(' ' + std::to_string(static_cast<int>(refusal)))) {
        broken.push_back(sentence("The request %s, %d times.",
                                  (request.substr(0, request.find(' ')) + ' ' + what).c_str(),
                                  times));
      }
    }
  }
  return broken;
}

// What tasks, events and legions wait for must happen to somebody who does all there is to do.
Sentences missingActs(const std::vector<const Biography*>& lives) {
  constexpr std::array<int, 3> others{41,  // is no more
                                      int(Act::Recharged), int(Act::BoughtMonthCard)};
  Sentences missing;
  const Biography& first = *lives.front();
  if (first.style->care != Care::Steady || first.style->pays() || first.points.size() < 180) {
    return missing;
  }
  for (const Act act : first.undone) {
    const bool isDone = std::ranges::any_of(lives, [act](const Biography* life) {
      return std::ranges::find(life->undone, act) == life->undone.end();
    });
    if (isDone || std::ranges::find(others, int(act)) != others.end()) continue;
    missing.push_back(sentence("Act %d of Acts.h is never announced.", int(act)));
  }
  return missing;
}

struct Goal {
  int day, level, scene;
};
const std::map<std::string, std::vector<Goal>> goals = {
    {"casual", {{3, 22, 6}, {7, 33, 10}, {14, 46, 16}, {30, 62, 27}, {90, 92, 42}, {180, 110, 46}}},
    {"steady",
     {{3, 34, 11}, {7, 47, 17}, {14, 60, 26}, {30, 78, 37}, {90, 114, 50}, {180, 155, 60}}},
    {"thorough",
     {{3, 40, 14}, {7, 62, 28}, {14, 70, 33}, {30, 86, 41}, {90, 120, 51}, {180, 166, 63}}},
};

Sentences pace(const Biography& life, double slack) {
  Sentences broken;
  const auto own = goals.find(life.style->name);
  if (own == goals.end()) return broken;
  for (const auto& [day, level, scene] : own->second) {
    const auto point = life.points.find(day);
    if (point == life.points.end()) break;
    const auto isFar = [slack](int is, int goal) {
      return std::abs(is - goal) > std::max(1., .1 * slack * goal);
    };
    if (isFar(point->second.level, level) || isFar(point->second.scene, scene)) {
      broken.push_back(sentence("After %d days level %d and scene %d are reached, not %d and %d.",
                                day, point->second.level, point->second.scene, level, scene));
    }
  }
  return broken;
}

// In days, for something new.
int patienceOf(const Biography& life) {
  return life.style->care == Care::Careless ? 30 : 14;
}

Sentences waits(const Biography& life, double slack) {
  constexpr int lastOfScene40 = 574;  // until then nobody is held up for long
  const bool isCareless = life.style->care == Care::Careless;
  const int later = life.style->care == Care::Thorough ? 10 : patienceOf(life);
  Sentences broken;
  for (const auto& [stage, length] : life.ledger.waits) {
    const int most = stage > lastOfScene40 ? later : isCareless ? 5 : 2;
    if (double(length) > slack * double(days(most))) {
      broken.push_back(sentence("Stage %d takes %.0f days, not %d at most.", stage,
                                double(length) / days(1), most));
    }
  }
  return broken;
}

// A feature that pays too much makes the others a waste of time. Who pays has more attempts, who is
// careless leaves some.
Sentences pay(const Biography& life, double slack) {
  Sentences broken;
  if (life.style->pays() || life.style->care == Care::Careless) return broken;
  for (size_t i = 0; i < bandEnds.size(); ++i) {
    const Ledger::Band& band = life.ledger.bands[i];
    if (band.days() < 28) continue;  // the olympics come every four weeks
    std::map<std::string, double> worth;
    for (const auto& [source, part] : band.worth) worth[featureOf(source)] += part / band.days();
    for (const Budget& budget : budgets()) {
      if (budget.isOnce || worth[budget.feature] <= slack * budget.aDay[i] + 15) continue;
      broken.push_back(sentence("A day of %s is worth %.0f diamonds up to level %d, not %.0f.",
                                budget.feature.c_str(), worth[budget.feature], bandEnds[i],
                                budget.aDay[i]));
    }
  }
  return broken;
}

// What each feature brings of something, without what is paid once.
std::map<std::string, double> byFeature(const std::map<std::string, double>& bySource) {
  std::map<std::string, double> all;
  for (const auto& [source, amount] : bySource) {
    const Budget* budget = budgetOf(source);
    if (amount > 0 && !(budget && budget->isOnce)) all[featureOf(source)] += amount;
  }
  return all;
}

double sumOf(const auto& parts) {
  return std::accumulate(parts.begin(), parts.end(), 0.,
                         [](double sum, const auto& part) { return sum + double(part.second); });
}

Sentences partsOfWorth(const Biography& life, double slack) {
  Sentences broken;
  if (life.style->care == Care::Careless) return broken;
  for (size_t i = 0; i < bandEnds.size(); ++i) {
    if (life.ledger.bands[i].days() < 7) continue;
    const auto parts = byFeature(life.ledger.bands[i].worth);
    for (const auto& [feature, worth] : parts) {
      const double share = worth / sumOf(parts);
      if (share <= .25 * slack) continue;
      broken.push_back(sentence("%s bring %.0f%% of all that a day is worth up to level %d.",
                                feature.c_str(), 100 * share, bandEnds[i]));
    }
  }
  return broken;
}

// Where a currency is at home: the shops and modes that the game names for it.
bool isHome(const std::string& feature, const std::string& currency) {
  static const std::multimap<std::string, std::string> homes = {
      {"advance material", "expedition"},
      {"advance material", "gold bunker"},
      {"soul fragments", "soul road, lone hero"},
      {"soul fragments", "olympics"},
      {"experience cards", "training"},  // a reform returns what the tank has learned
      {"purple iron", "decompose"},
      {"blue iron", "decompose"},
      {"orange iron", "decompose"},
  };
  const auto [from, to] = homes.equal_range(currency);
  return std::any_of(from, to, [&](const auto& home) { return home.second == feature; });
}

Sentences partsOfCurrencies(const Biography& life, double slack) {
  Sentences broken;
  if (life.style->care == Care::Careless) return broken;
  for (size_t i = 0; i < bandEnds.size(); ++i) {
    const Ledger::Band& band = life.ledger.bands[i];
    if (band.days() < 7) continue;
    for (const Income& income : incomes()) {
      const auto flows = band.flows.find(income.currency);
      if (flows == band.flows.end()) continue;
      std::map<std::string, double> bySource;
      for (const auto& [source, flow] : flows->second) bySource[source] = double(flow.in);
      const auto parts = byFeature(bySource);
      for (const auto& [feature, amount] : parts) {
        const double share = amount / sumOf(parts);
        if (parts.size() < 5 || isHome(feature, income.currency) || share <= .35 * slack) continue;
        broken.push_back(sentence("%s bring %.0f%% of the %s up to level %d.", feature.c_str(),
                                  100 * share, income.currency.c_str(), bandEnds[i]));
      }
    }
  }
  return broken;
}

// The first orange iron comes with the first tanks and buys little: players save it for the sets.
Time setsOpen(const Biography& life) {
  constexpr int level = 60;
  const auto day = std::ranges::find_if(
      life.points, [](const auto& point) { return point.second.level >= level; });
  return life.ledger.bands[0].first + days(day == life.points.end() ? 0 : day->first);
}

Sentences use(const Biography& life, double slack) {
  Sentences broken;
  Time end = 0;
  for (const auto& band : life.ledger.bands) end = std::max(end, band.last);
  for (const auto& [currency, use] : life.ledger.uses) {
    const Time from = currency == "orange iron" ? setsOpen(life) : use.gained;
    const Time last = from + Time(slack * double(days(patienceOf(life))));
    if (use.gained == 0 || (use.spent != 0 ? use.spent : end) <= last) continue;
    broken.push_back(sentence("For %d days there is nothing to buy with the first %s.",
                              patienceOf(life), currency.c_str()));
  }
  return broken;
}

// What a tank gains in attack besides itself, its equipment and technology, on reaching a level.
// Defence is about half of it, hit points five to eight times as much. From level 100 on the
// treasury of the olympics sells souls and alloys once.
constexpr std::array budgetLevels = {60, 85, 110, 155};
constexpr struct {
  const char* source;
  std::array<int64_t, budgetLevels.size()> attack;  // 0 where it has only just opened
} attackBudgets[] = {
    {"乘员", {1'000, 1'400, 1'600, 2'200}},     {"军魂", {0, 2'900, 7'900, 10'000}},
    {"军衔", {1'500, 3'500, 5'800, 10'000}},    {"军团技能", {0, 0, 1'500, 2'200}},
    {"坦克成就", {0, 9'600, 13'000, 16'000}},   {"合金", {0, 2'700, 5'600, 9'000}},
    {"战车图鉴", {2'500, 3'400, 3'900, 4'100}}, {"乘员图鉴", {1'500, 1'600, 1'600, 1'600}},
};

Sentences strength(const Biography& life, double slack) {
  Sentences broken;
  if (life.style->care != Care::Steady || life.style->pays()) return broken;
  for (size_t i = 0; i < budgetLevels.size(); ++i) {
    const auto sources = life.attack.find(budgetLevels[i]);
    if (sources == life.attack.end()) break;
    for (const auto& [source, attack] : attackBudgets) {
      const int64_t budget = attack[i], is = sources->second.at(source);
      if (budget == 0 || double(std::abs(is - budget)) <= .2 * slack * double(budget)) continue;
      broken.push_back(sentence("At level %d a tank has %ld attack from %s, not %ld.",
                                budgetLevels[i], long(is), source, long(budget)));
    }
  }
  return broken;
}

// Computer commanders and demonstrations are no stronger or weaker than people.
Sentences model(const Biography& life, double slack) {
  Sentences broken;
  if (life.style->care != Care::Steady || life.style->pays()) return broken;
  for (const auto& [level, sources] : life.attack) {
    const double is = sumOf(life.modelAttack.at(level)), lived = sumOf(sources);
    if (std::abs(is - lived) <= .2 * slack * lived) continue;
    broken.push_back(
        sentence("At level %d a model player's tank has %.0f attack, not %.0f.", level, is, lived));
  }
  return broken;
}

struct Total {
  double amount = 0, days = 0;
};
// All that a life has brought of a currency; from one source, if it is named.
Total gainOf(const Biography& life, const std::string& currency, const std::string& source = "") {
  Total total;
  for (const Ledger::Band& band : life.ledger.bands) {
    if (band.last == 0) continue;
    total.days += band.days();
    const auto flows = band.flows.find(currency);
    if (flows == band.flows.end()) continue;
    for (const auto& [from, flow] : flows->second) {
      if (source.empty() || from == source) total.amount += double(flow.in);
    }
  }
  return total;
}

// A steady player's legion fights in the final of the war now and then, but not each week.
Sentences finals(const Biography& life, double slack) {
  const Total diamonds = gainOf(life, "diamonds", "军团战决赛报名奖励");
  if (life.style->care == Care::Careless || diamonds.days < 90) return {};
  const double weeks = diamonds.days / 7;
  const double finals = diamonds.amount / double(entryAward(WarRound::Final)[1].num);
  if (finals * slack >= weeks / 8 && finals <= slack * weeks / 2) return {};
  return {sentence("The legion reaches %.1f finals of the war in %.0f weeks.", finals, weeks)};
}

// The dearest goods of the olympics are for thorough players, after a year.
Sentences gladiators(const Biography& life, double slack) {
  constexpr double dearest = 56'000;
  const Total coins = gainOf(life, "gladiator coins");
  if (life.style->care == Care::Careless || coins.days < 90) return {};
  const double patience = life.style->care == Care::Thorough ? 365 : 500;
  const double need = dearest / coins.amount * coins.days;
  if (need <= slack * patience) return {};
  return {sentence("The dearest goods of the olympics take %.0f days.", need)};
}

int dayOfScene(const Biography& life, int scene) {
  const auto reached =
      std::ranges::find_if(life.points, [&](auto& point) { return point.second.scene >= scene; });
  return reached == life.points.end() ? life.points.rbegin()->first + 1 : reached->first;
}

// Month cards bring players on by a tenth at most, the largest pack each month by a fifth. Luck
// does as much, so all lives of a kind are taken together.
Sentences headStart(const std::vector<Biography>& lives, double slack) {
  Sentences broken;
  std::map<Spending, std::vector<const Biography*>> steady;
  for (const Biography& life : lives) {
    if (life.style->care == Care::Steady) steady[life.style->buys].push_back(&life);
  }
  const auto& free = steady[Spending::None];
  if (free.empty()) return broken;
  const int scene = std::ranges::min(free | std::views::transform([](const Biography* life) {
                                       return life->points.rbegin()->second.scene;
                                     }));
  const auto meanDay = [&](const auto& group) {
    double sum = 0;
    for (const Biography* life : group) sum += dayOfScene(*life, scene);
    return sum / double(group.size());
  };
  for (const auto& [spending, most] :
       {std::pair{Spending::Cards, .1}, {Spending::CardsAndPacks, .2}}) {
    const auto& payers = steady[spending];
    if (payers.empty() || meanDay(payers) >= (1 - most * slack) * meanDay(free)) continue;
    broken.push_back(sentence("Who is %s reaches scene %d after %.0f days, others after %.0f.",
                              payers.front()->style->name, scene, meanDay(payers), meanDay(free)));
  }
  return broken;
}

// Every new amount moves lives a little, and so does the chance that their mean still holds: by how
// many times a bound may be exceeded before the check fails.
const struct {
  Sentences (*check)(const Biography& life, double slack);
  double slack;
} bounds[] = {
    {pace, 1.1},   {waits, 1.3},       {use, 1.3},           {strength, 2},
    {model, 1.5},  {pay, 1.4},         {partsOfWorth, 1.15}, {partsOfCurrencies, 1.3},
    {finals, 1.5}, {gladiators, 1.15},
};

}  // namespace

bool checkBounds(const std::vector<Biography>& lives) {
  bool sound = true;
  for (const Biography& life : lives) {
    for (const std::string& text : misunderstood(life)) {
      std::printf("%s (%s)\n", text.c_str(), life.style->name);
      sound = false;
    }
  }
  for (const auto& [style, group] : byStyle(lives)) {
    for (const std::string& text : missingActs(group)) {
      std::printf("%s (%s)\n", text.c_str(), style->name);
      sound = false;
    }
    const Biography mean = meanOf(group);
    for (const auto& bound : bounds) {
      const Sentences broken = bound.check(mean, bound.slack);
      sound &= broken.empty();
      for (const std::string& text : bound.check(mean, 1)) {
        const bool fails = std::ranges::find(broken, text) != broken.end();
        std::printf("%s (%s%s)\n", text.c_str(), style->name, fails ? "" : "; tolerated");
      }
    }
  }
  for (const std::string& text : headStart(lives, 1)) std::printf("%s\n", text.c_str());
  return sound && headStart(lives, 2).empty();
}
