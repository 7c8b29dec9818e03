#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "rules/Acts.h"
#include "tools/balance/Life.h"

// What became of somebody who lived for so many days.
struct Biography {
  struct Point {
    int level = 0, scene = 0;
    int64_t power = 0;
  };
  const Style* style = nullptr;
  std::map<int, Point> points;  // by the day's end
  // A fielded tank's attack by what it comes from, on reaching some levels, and a model player's.
  std::map<int, std::map<std::string, int64_t>> attack, modelAttack;
  std::vector<Standing> standings;  // every few levels
  int lastWin = 0;                  // the day on which the campaign ended; 0 if it didn't
  std::map<CheckpointId, Arrival> arrivals;
  std::vector<Bout> bouts;
  Ledger ledger;
  std::map<std::string, int> refusals;
  std::vector<Act> undone;  // acts that nothing announced in the whole life
};

const std::vector<Style>& styles();
const Style& styleOf(const std::string& name);  // throws if there is none

// Each life has a server of its own, and begins on a Monday.
Biography live(const Tables& tables, const Style& style, int days, uint64_t seed);

// Leaves a device on which somebody has played for so many days, until scripts begin.
void leaveProfile(const Tables& tables, const Style& style, int days, uint64_t seed,
                  const std::filesystem::path& folder);

// Writes an example of each section that players have stored: tests/server/stored_player.json.
void writeStored(const Tables& tables, const std::filesystem::path& sources);

void print(const Tables& tables, const std::vector<Biography>& lives);

std::map<const Style*, std::vector<const Biography*>> byStyle(const std::vector<Biography>& lives);

// One life in place of several in the same style: chance moves each of them, but hardly their mean.
// It holds what more than half of them came to.
Biography meanOf(const std::vector<const Biography*>& lives);

// How far a player has come, so that a model player can stand there.
Standing standingOf(const Tables& tables, const Player& player);
// Writes how far people come on average: the table `model_player`.
void writeModel(const std::vector<Biography>& lives, const std::filesystem::path& table);

// Tells which bounds the lives of each style break on average. False if one of them is broken by
// more than chance explains.
bool checkBounds(const std::vector<Biography>& lives);
