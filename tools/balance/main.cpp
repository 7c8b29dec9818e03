// Lets model players live in the real game, and plays the campaign with them.
//
//   balance [--days N] [--seed N] [STYLE...]  prints how far they come, and by what
//   balance --stages [STYLE...]               prints how often people win each scene's battles when
//                                             they get there
//   balance --stages TABLE...                 the same for each stage of another mode at its level,
//                                             such as war_picture_checkpoint
//   balance --model                           writes res/data/model_player.json anew
//   balance --stored                          writes tests/server/stored_player.json anew
//   balance STYLE --days N --profile FOLDER   leaves a device on which that player has played
//   balance --check                           fails if the game breaks what it promises to players
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <thread>

#include "tools/balance/Lives.h"
#include "tools/balance/Rounds.h"
#include "tools/balance/Stages.h"

namespace {

struct Options {
  int days = 180;
  uint64_t seed = 1;
  bool stages = false, check = false, model = false, stored = false;
  std::vector<std::string> names;  // or tables
  std::string profile;
};

Options read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string word = arguments[i];
    const auto value = [&] { return std::atoi(++i < count ? arguments[i] : ""); };
    if (word == "--days") {
      options.days = value();
    } else if (word == "--seed") {
      options.seed = static_cast<uint64_t>(value());
    } else if (word == "--profile") {
      options.profile = ++i < count ? arguments[i] : "";
    } else if (word == "--stages") {
      options.stages = true;
    } else if (word == "--model") {
      options.model = true;
    } else if (word == "--stored") {
      options.stored = true;
    } else if (word == "--check") {
      options.check = true;
    } else {
      options.names.push_back(word);
    }
  }
  if (options.model) {
    options.names = {"steady", "steady", "steady"};
    options.days = 400;
  }
  if (!options.names.empty()) return options;
  if (options.check || options.stages) {
    // One life proves little.
    options.names.assign(4, "steady");
    options.names.insert(options.names.end(), 4, "casual");
  } else {
    for (const Style& style : styles()) options.names.push_back(style.name);
  }
  return options;
}

std::vector<Biography> liveAll(const Tables& tables, const Options& options) {
  std::vector<Biography> lives(options.names.size());
  std::vector<std::jthread> threads;
  for (size_t i = 0; i < lives.size(); ++i) {
    const Style& style = styleOf(options.names[i]);
    // Lives of the same style differ by their luck.
    const auto before = options.names.begin() + std::ptrdiff_t(i);
    const auto seed = options.seed + uint64_t(std::count(options.names.begin(), before, *before));
    threads.emplace_back([&, i, seed] { lives[i] = live(tables, style, options.days, seed); });
  }
  threads.clear();
  return lives;
}

bool checkTrade(const Tables& tables) {
  bool sound = true;
  for (const int level : {30, 90, 140}) {
    for (const std::string& gain : endlessGains(tables, level)) {
      std::printf("%s\n", gain.c_str());
      sound = false;
    }
  }
  return sound;
}

}  // namespace

int main(int count, char** arguments) try {
  const auto folder = std::filesystem::canonical("/proc/self/exe").parent_path();
  const Tables tables({folder / "res/data", folder / "data"});
  const Options options = read(count, arguments);
  if (!options.profile.empty()) {
    leaveProfile(tables, styleOf(options.names.at(0)), options.days, options.seed, options.profile);
    return 0;
  }
  if (options.stored) {
    writeStored(tables, std::filesystem::canonical(folder / "res") / "..");
    return 0;
  }
  if (options.model) {
    writeModel(liveAll(tables, options), folder / "res/data/model_player.json");
    return 0;
  }
  if (options.stages && options.names.front().find('_') != std::string::npos) {
    for (const std::string& table : options.names) printStages(tables, table);
    return 0;
  }
  const auto lives = liveAll(tables, options);
  if (options.stages) {
    for (const auto& [style, group] : byStyle(lives)) printStages(tables, group);
    return 0;
  }
  if (options.check) {
    bool sound = checkStages(tables);
    for (const auto& [style, group] : byStyle(lives)) sound &= checkWelcomes(tables, group);
    sound &= checkTrade(tables);
    return checkBounds(lives) && sound ? 0 : 1;
  }
  print(tables, lives);
  std::printf("\n");
  checkBounds(lives);
  checkTrade(tables);
} catch (const std::exception& fault) {
  std::fprintf(stderr, "%s\n", fault.what());
  return 1;
}
