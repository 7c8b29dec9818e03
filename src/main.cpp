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

// Plays in a player's place. Its time is the game's, not the player's. It always begins on the same
// Friday afternoon, when all that has its hours is open, with the same events and the same luck.
struct ScriptedPlay {
  Script script;
  double time = double(startOfDay(20812) + hours(14));
};

// The game from its first screen to its end.
class App {
 public:
  // Without a script somebody plays.
  App(const Options& options, const std::filesystem::path& home,
      const std::filesystem::path& profile, ScriptedPlay* scripted)
      : options_(options),
        home_(home),
        profile_(profile),
        scripted_(scripted),
        display_({.title = "钢铁先锋", .hidden = scripted != nullptr}),
        modules_(profile / "packs"),
        shipped_({home / "res/data"}),
        loading_([] {
          requests().giveUp();
          returnToLogin();
        }) {
    setViews(&stack_);
    touches().onPress = [] { playSound(SoundType::Button); };
    musicFollows_ = stack_.onTopChange([this] {
      if (sounds_) sounds_->playMusic(stack_.music());
    });
    display_.onFrame = [this] { advance(); };
    display_.onBack = [this] { stack_.back(); };
    preload_.emplace(shipped_, modules_, options.packs, [this] { chooseServer(); });
  }

  void run() {
    display_.run();
    if (!failure_.empty()) throw std::runtime_error(failure_);
  }

  // False if the game is to start again.
  bool runScript() {
    Script& script = scripted_->script;
#ifndef NDEBUG  // players get none of src/debug/
    script.other = [this](const std::string& verb, const std::string& rest) {
      return obey(verb, rest);
    };
#endif
    const auto time = ticker().everyFrame([this](float seconds) { scripted_->time += seconds; });
    const auto end = script.run(display_, [this] { return busy(); });
    if (!failure_.empty()) throw std::runtime_error(failure_);
    if (end == Script::End::Failed) throw std::runtime_error("The script failed");
    return end != Script::End::Restart;
  }

 private:
  void chooseServer() {
    if (options_.branches.empty()) return start(options_.server);
    openView<SelectBranchView>(
        [this](const std::string& branch) { start(readBranches(options_.branches)[branch]); });
  }

  void start(const std::string& server) {
    const auto packs = modules_.packs();
    for (auto pack = packs.rbegin(); pack != packs.rend(); ++pack) {
      if (exists(*pack / "Resources")) pictures().add(*pack / "Resources");
    }
    game_.emplace(
        Game::Settings{.home = home_,
                       .profile = profile_,
                       .packs = packs,
                       .clock =
                           [scripted = scripted_] {
                             return scripted ? Time(scripted->time) : Time(std::time(nullptr));
                           },
                       .seed = scripted_ ? std::optional(uint64_t(scripted_->time)) : std::nullopt,
                       .server = server,
                       .authority = options_.authority});
    failed_ = requests().onFailure([this](const std::string& why) {
      failure_ = why;
      display_.quit();
    });
    refused_ = requests().onRefusal(showRefusal);
    rejected_ = requests().onLoginRejected(endLogin);
    // Nobody listens to a script.
    if (!scripted_) sounds_.emplace(home_ / "Resources/sound", settings().sounds());
    companions_.emplace();
    beginGame();
  }

  void advance() {
    if (!game_) return;
    requests().poll();
    loading_.follow(requests().awaited());
#ifndef NDEBUG
    if (!scripted_) showWarnings();
#endif
  }

  bool busy() const {
    return preload_->busy() || (game_ && requests().pending());
  }

#ifndef NDEBUG
  // What a script can do beyond what players can.
  bool obey(const std::string& verb, const std::string& rest) {
    if (verb == "design")
      openView<BaseView>(rest);  // as it stands
    else if (verb == "later")
      scripted_->time += 3600 * std::stod(rest);  // hours in which nobody plays
    else if (verb == "until")
      scripted_->time = double(nextRunOf(rest, Time(scripted_->time)));
    else if (verb == "enter")
      openModule(ModuleType(std::stoi(rest)));  // as a task leads there
    else if (verb == "wander")
      wander(display_, rest, [this] { return busy(); });
    else if (verb == "open")
      openFromGallery(rest);
    else
      return changeScriptedPlayer(verb, rest);
    return true;
  }
#endif

  const Options& options_;
  const std::filesystem::path &home_, &profile_;
  ScriptedPlay* const scripted_;

  // Each of these may use those before it until it ends.
  std::optional<Game> game_;
  Display display_;
  ViewStack stack_;
  std::optional<SoundPlayer> sounds_;
  Subscription musicFollows_;
  std::string failure_;
  Subscription failed_, refused_, rejected_;
  std::optional<Companions> companions_;
  const ModuleUtil modules_;
  const Tables shipped_;
  std::optional<PreloadController> preload_;
  ServiceLoading loading_;
};

void play(const Options& options) {
  char* base = SDL_GetBasePath();
  const std::filesystem::path home = base ? base : ".";
  SDL_free(base);
  const auto profile = profileFolder(options.profile);
  pictures().load(home / "Resources");
  fonts().load(home / "Resources");
  setLayoutFolder(home / "res" / "csd");

  if (options.script.empty()) return App(options, home, profile, nullptr).run();
  ScriptedPlay scripted{Script(options.script)};
  while (!App(options, home, profile, &scripted).runScript()) {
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
