#include <SDL.h>

#include <cstdio>
#include <ctime>
#include <filesystem>
#include <optional>
#include <string>

#include "command/RefusalCommand.h"
#include "controller/LoginController.h"
#include "controller/PreloadController.h"
#include "debug/Gallery.h"
#include "debug/PatientPlayer.h"
#include "debug/ScriptedPlayer.h"
#include "engine/Display.h"
#include "engine/Fonts.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Script.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "manager/GuideManager.h"
#include "model/AchievementModel.h"
#include "model/FunctionOpenModel.h"
#include "model/ReminderModel.h"
#include "model/RoleUpgradeModel.h"
#include "utils/VxPlaySound.h"
#include "view/Entrance.h"
#include "view/debug/SelectBranchView.h"
#include "widget/Debugger.h"
#include "widget/ServiceLoading.h"
#include "widget/ViewStack.h"

namespace {

constexpr const char* usage =
    "Usage: ferrovant [--profile FOLDER] [--script FILE] [--server HOST:PORT] [--authority FILE] "
    "[--packs FOLDER_OR_URL]\n"
    "Without a server the game brings its own. The authority is a certificate to trust (PEM).\n"
    "Resource packs, newer pictures and data, are fetched from that place when the game starts.";

struct Options {
  std::string script, profile, server, authority, packs, branches;
};

Options read(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    std::string* value = word == "--script"      ? &options.script
                         : word == "--profile"   ? &options.profile
                         : word == "--server"    ? &options.server
                         : word == "--authority" ? &options.authority
                         : word == "--packs"     ? &options.packs
#ifndef NDEBUG
                         : word == "--branches" ? &options.branches
#endif
                                                : nullptr;
    if (!value || i + 1 == count) throw std::runtime_error(usage);
    *value = words[++i];
  }
  return options;
}

// The folder that keeps what this device remembers.
std::filesystem::path profileFolder(const std::string& wanted) {
  std::filesystem::path folder = wanted;
  if (wanted.empty()) {
    char* preferred = SDL_GetPrefPath("Ferrovant", "Ferrovant");
    if (!preferred)
      throw std::runtime_error("Nothing keeps the game's state: name a folder with --profile");
    folder = preferred;
    SDL_free(preferred);
  }
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  if (!std::filesystem::is_directory(folder, error)) {
    throw std::runtime_error("The folder for the game's state can't be used: " + folder.string());
  }
  return folder;
}

// Those who speak up by themselves while the game runs.
struct Companions {
  RoleUpgradeModel rises;
  AchievementModel additions;
  ReminderModel reminders;
  GuideManager guide;
  FunctionOpenModel openings;
};

void play(const Options& options) {
  char* base = SDL_GetBasePath();
  const std::filesystem::path home = base ? base : ".";
  SDL_free(base);
  const auto profile = profileFolder(options.profile);
  pictures().load(home / "Resources");
  fonts().load(home / "Resources");
  setLayoutFolder(home / "res" / "csd");

  std::optional<Script> script;
  if (!options.script.empty()) script.emplace(options.script);
  // A script's time is the game's, not the player's. It always begins on the same Friday afternoon,
  // when all that has its hours is open, with the same events and the same luck.
  double scriptTime = double(startOfDay(20812) + hours(14));
  const auto clock = [&] { return script ? Time(scriptTime) : Time(std::time(nullptr)); };
  for (bool again = true; again;) {
    again = false;
    std::optional<Game> game;
    Display display({.title = "钢铁先锋", .hidden = script.has_value()});
    ViewStack stack;
    setViews(&stack);
    // Nobody listens to a script.
    std::optional<SoundPlayer> sounds;
    touches().onPress = [] { playSound(SoundType::Button); };
    const auto musicFollows = stack.onTopChange([&] {
      if (sounds) sounds->playMusic(stack.music());
    });
    std::string failure;
    Subscription failed, refused, rejected;
    std::optional<Companions> companions;
    const ModuleUtil modules(profile / "packs");
    const Tables shipped({home / "res/data"});
    const auto start = [&](const std::string& server) {
      const auto packs = modules.packs();
      for (auto pack = packs.rbegin(); pack != packs.rend(); ++pack) {
        if (exists(*pack / "Resources")) pictures().add(*pack / "Resources");
      }
      game.emplace(
          Game::Settings{.home = home,
                         .profile = profile,
                         .packs = packs,
                         .clock = clock,
                         .seed = script ? std::optional(uint64_t(scriptTime)) : std::nullopt,
                         .server = server,
                         .authority = options.authority});
      failed = requests().onFailure([&](const std::string& why) {
        failure = why;
        display.quit();
      });
      refused = requests().onRefusal(showRefusal);
      rejected = requests().onLoginRejected(endLogin);
      if (!script) sounds.emplace(home / "Resources/sound", settings().sounds());
      companions.emplace();
      beginGame();
    };
    PreloadController preload(shipped, modules, options.packs, [&] {
      if (options.branches.empty()) return start(options.server);
      openView<SelectBranchView>(
          [&](const std::string& branch) { start(readBranches(options.branches)[branch]); });
    });
    ServiceLoading loading([] {
      requests().giveUp();
      returnToLogin();
    });
    display.onFrame = [&] {
      if (!game) return;
      requests().poll();
      loading.follow(requests().awaited());
#ifndef NDEBUG
      if (!script) showWarnings();
#endif
    };
    display.onBack = [&] { stack.back(); };
    if (!script) {
      display.run();
      if (!failure.empty()) throw std::runtime_error(failure);
      continue;
    }
    const std::function<bool()> busy = [&] {
      return preload.busy() || (game && requests().pending());
    };
#ifndef NDEBUG  // players get none of src/debug/
    script->other = [&](const std::string& verb, const std::string& rest) {
      if (verb == "design")
        openView<BaseView>(rest);  // as it stands
      else if (verb == "later")
        scriptTime += 3600 * std::stod(rest);  // hours in which nobody plays
      else if (verb == "until")
        scriptTime = double(nextRunOf(rest, Time(scriptTime)));
      else if (verb == "enter")
        openModule(ModuleType(std::stoi(rest)));  // as a task leads there
      else if (verb == "wander")
        wander(display, rest, busy);
      else if (verb == "open")
        openFromGallery(rest);
      else
        return changeScriptedPlayer(verb, rest);
      return true;
    };
#endif
    const auto time = ticker().everyFrame([&](float seconds) { scriptTime += seconds; });
    const auto end = script->run(display, busy);
    if (!failure.empty()) throw std::runtime_error(failure);
    if (end == Script::End::Failed) throw std::runtime_error("The script failed");
    again = end == Script::End::Restart;
  }
}

}  // namespace

int main(int count, char** words) {
  bool hasPlayer = false;
  try {
    const Options options = read(count, words);
    hasPlayer = options.script.empty();
    play(options);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    if (hasPlayer) {
      SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "钢铁先锋", error.what(), nullptr);
    }
    return 1;
  }
}
