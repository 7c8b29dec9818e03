#include <algorithm>
#include <cstdio>

#include "rules/campaign/Checkpoint.h"
#include "tools/balance/Budgets.h"
#include "tools/balance/Lives.h"

namespace {

using Flows = std::map<std::string, Ledger::Flow>;

void printPace(const std::vector<Biography>& lives) {
  std::printf("Level · scene · power at the end of a day\n%5s", "day");
  for (const Biography& life : lives) std::printf("%24s", life.style->name);
  std::printf("\n");
  for (const int day : {1, 3, 7, 14, 30, 60, 90, 120, 180, 270, 365}) {
    if (!lives.front().points.contains(day)) break;
    std::printf("%5d", day);
    for (const Biography& life : lives) {
      const auto& [level, scene, power] = life.points.at(day);
      std::printf("%7d · %2d · %9ld", level, scene, static_cast<long>(power));
    }
    std::printf("\n");
  }
}

// "campaign 62%, mail 20%, recruit 11%": the largest sources, or uses.
std::string largest(const Flows& flows, int64_t Ledger::Flow::*way, int64_t sum) {
  std::vector<std::pair<int64_t, std::string>> parts;
  for (const auto& [source, flow] : flows) {
    if (flow.*way > 0) parts.emplace_back(-(flow.*way), source);
  }
  std::sort(parts.begin(), parts.end());
  std::string text;
  for (size_t i = 0; i < std::min<size_t>(4, parts.size()); ++i) {
    text +=
        (i ? ", " : "") + parts[i].second + " " + std::to_string(-parts[i].first * 100 / sum) + "%";
  }
  return text;
}

int64_t sumOf(const Flows& flows, int64_t Ledger::Flow::*way) {
  int64_t sum = 0;
  for (const auto& [source, flow] : flows) sum += flow.*way;
  return sum;
}

void printCurrencies(const Biography& life) {
  int from = 1;
  for (size_t band = 0; band < bandEnds.size(); from = bandEnds[band++] + 1) {
    const Ledger::Band& all = life.ledger.bands[band];
    if (all.first == 0) continue;
    std::printf("\n%s, levels %d to %d: %.0f days\n%-20s %12s %12s %14s\n", life.style->name, from,
                std::min(bandEnds[band], 166), all.days(), "a day", "income", "expense", "stock");
    for (const auto& [currency, flows] : all.flows) {
      const int64_t in = sumOf(flows, &Ledger::Flow::in), out = sumOf(flows, &Ledger::Flow::out);
      const auto stock = all.stock.find(currency);
      std::printf("%-20s %12.0f %12.0f %14ld  from %s%s%s\n", currency.c_str(),
                  double(in) / all.days(), double(out) / all.days(),
                  stock == all.stock.end() ? 0L : static_cast<long>(stock->second),
                  in ? largest(flows, &Ledger::Flow::in, in).c_str() : "nowhere",
                  out ? "; to " : "", out ? largest(flows, &Ledger::Flow::out, out).c_str() : "");
    }
    double worth = 0;
    for (const auto& [source, part] : all.worth) worth += part;
    std::printf("%-20s %12.0f  ", "worth in diamonds", worth / all.days());
    for (const auto& [source, part] : all.worth) {
      if (part > worth / 100) std::printf("%s %.0f%%, ", source.c_str(), 100 * part / worth);
    }
    std::printf("\n");
  }
}

// A line of what there is a day beside what there should be, for each band of levels.
void printBeside(const std::string& name, const std::array<double, bandEnds.size()>& is,
                 const std::array<double, bandEnds.size()>* goal) {
  std::printf("%-24s", name.c_str());
  for (size_t band = 0; band < is.size(); ++band) {
    std::printf(" %10.0f", is[band]);
    goal ? std::printf(" /%9.0f", (*goal)[band]) : std::printf("%11s", "");
  }
  std::printf("\n");
}

void printHead(const Biography& life, const char* what) {
  std::printf("\n%s, %s\n%-24s", life.style->name, what, "around level");
  for (const int level : {30, 50, 90, 140}) std::printf(" %10d%11s", level, "");
  std::printf("\n");
}

void printWorth(const Biography& life) {
  printHead(life, "what a day is worth in diamonds / its budget");
  std::map<std::string, std::array<double, bandEnds.size()>> aDay;
  for (size_t band = 0; band < bandEnds.size(); ++band) {
    const Ledger::Band& all = life.ledger.bands[band];
    for (const auto& [source, worth] : all.worth) {
      aDay[featureOf(source)][band] += worth / all.days();
    }
  }
  for (const Budget& budget : budgets()) {
    if (const auto is = aDay.extract(budget.feature)) {
      printBeside(budget.feature + (budget.isOnce ? ", once" : ""), is.mapped(),
                  budget.isOnce ? nullptr : &budget.aDay);
    }
  }
  for (const auto& [feature, worth] : aDay) {
    if (std::ranges::max(worth) >= 5) printBeside(feature, worth, nullptr);
  }
}

void printIncomes(const Biography& life) {
  printHead(life, "what a day brings without what is paid once / what it should");
  for (const Income& income : incomes()) {
    std::array<double, bandEnds.size()> aDay{};
    for (size_t band = 0; band < bandEnds.size(); ++band) {
      aDay[band] = incomeOf(life.ledger.bands[band], income.currency);
    }
    printBeside(income.currency, aDay, &income.aDay);
  }
}

void printAttack(const Biography& life) {
  std::printf("\n%s, a tank's attack by what it comes from / a model player's\n", life.style->name);
  for (const auto& [level, sources] : life.attack) {
    std::printf("level %3d", level);
    for (const auto& [name, attack] : sources) {
      const int64_t model = life.modelAttack.at(level).at(name);
      if (attack + model > 0) std::printf("  %s %ld/%ld", name.c_str(), long(attack), long(model));
    }
    std::printf("\n");
  }
}

void printWaits(const Tables& tables, const Biography& life) {
  auto waits = life.ledger.waits;
  std::stable_sort(waits.begin(), waits.end(),
                   [](const auto& a, const auto& b) { return a.length > b.length; });
  std::printf("%s waited longest for", life.style->name);
  for (size_t i = 0; i < std::min<size_t>(5, waits.size()); ++i) {
    const Checkpoint& stage = tables.of<Checkpoint>().at(CheckpointId{waits[i].stage});
    std::printf("%s %s (%.1f days)", i ? "," : "", stage.number().c_str(),
                double(waits[i].length) / days(1));
  }
  if (life.lastWin) std::printf("; the campaign ended on day %d", life.lastWin);
  std::printf("\n");
}

}  // namespace

void print(const Tables& tables, const std::vector<Biography>& lives) {
  printPace(lives);
  std::printf("\n");
  for (const Biography& life : lives) printWaits(tables, life);
  for (const Biography& life : lives) printAttack(life);
  for (const Biography& life : lives) {
    printWorth(life);
    printIncomes(life);
  }
  for (const Biography& life : lives) printCurrencies(life);
  for (const Biography& life : lives) {
    for (const auto& [request, times] : life.refusals) {
      std::printf("%s was refused %s %d times\n", life.style->name, request.c_str(), times);
    }
  }
}
