#pragma once

#include <array>
#include <string>
#include <vector>

#include "tools/balance/Ledger.h"

// What a feature may pay a player who does all of it each day, in diamonds' worth around levels 30,
// 50, 90 and 140. 0: the feature is closed then.
struct Budget {
  std::string feature;
  std::vector<std::string> sources;  // requests up to their dot, ladders, shops, titles of mails
  std::array<double, 4> aDay{};
  bool isOnce = false;  // paid once in a life, however long it lasts
};

const std::vector<Budget>& budgets();
const Budget* budgetOf(const std::string& source);  // null for what only changes one into another
std::string featureOf(const std::string& source);   // its budget's, or itself

// What a steady player should get of a currency each day, without what is paid once.
struct Income {
  std::string currency;
  std::array<double, 4> aDay{};
};
const std::vector<Income>& incomes();
// A day in this band brought so much on average.
double incomeOf(const Ledger::Band& band, const std::string& currency);
