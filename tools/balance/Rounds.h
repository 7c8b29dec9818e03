#pragma once

#include <string>
#include <vector>

class Tables;

// Ways to buy, open, decompose and sell without an end, each of which leaves more than it began
// with, in words.
std::vector<std::string> endlessGains(const Tables& tables, int commanderLevel);
