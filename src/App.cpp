#include "App.h"

#include <cstdio>

#include "command/RefusalCommand.h"
#include "controller/LoginController.h"
#include "debug/Gallery.h"
#include "debug/PatientPlayer.h"
#include "debug/RedDotPlayer.h"
#include "debug/ScriptedPlayer.h"
#include "debug/Witness.h"
#include "engine/Exit.h"
#include "engine/Fonts.h"
#include "engine/ImageFile.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Ticker.h"
#include "manager/GuideManager.h"
#include "model/AchievementModel.h"
#include "model/ClockModel.h"
#include "model/FunctionOpenModel.h"
#include "model/GlintModel.h"
#include "model/MemoryModel.h"
#include "model/PowerModel.h"
#include "model/PurchaseModel.h"
#include "model/ReminderModel.h"
#include "model/RoleUpgradeModel.h"
#include "module/chat/Model.h"
#include "rules/Texts.h"
#include "service/EmbeddedDoor.h"
#include "view/Entrance.h"
#include "view/common/Loading.h"
#include "view/debug/SelectBranchView.h"
#include "view/module/Error.h"
#include "widget/Debugger.h"
#include "widget/Toast.h"

// Models that announce things by themselves while the game runs.
struct App::Companions {
  explicit Companions(bool isServerShared) : clock(isServerShared) {}

  RoleUpgradeModel rises;
  PowerModel power;
  PurchaseModel purchases;
  AchievementModel additions;
  GlintModel glints;
  ReminderModel reminders;
  ClockModel clock;
  std::shared_ptr<ChatModel> chat = chatModel();  // remembers the private partner
  MemoryModel memory;
  GuideManager guide;
  FunctionOpenModel openings;
};

App::App(Settings settings, ScriptedPlay* scripted)
    : settings_(std::move(settings)),
      scripted_(scripted),
      display_({.title = "钢铁先锋", .hidden = scripted != nullptr}),
      modules_(settings_.profile / "packs", settings_.authority),
      shipped_({settings_.home / "res/data"}),
      loading_([] {
        requests().giveUp();
        returnToLogin();
      }) {
  pictures().load(settings_.home / "Resources");
  fonts().load(settings_.home / "Resources");
  setLayoutFolder(settings_.home / "res" / "csd");
  setViews(&stack_);
  touches().onPress = [] { playSound(SoundType::Button); };
  touches().onRefused = [](const std::string& whyNot) { toast(whyNot); };
  musicFollows_ = stack_.onTopChange([this] {
    if (sounds_) sounds_->playMusic(stack_.music());
  });
  display_.onFrame = [this] { advance(); };
  display_.onBack = [this] { stack_.back(); };
  preload_.emplace(shipped_, modules_, settings_.packs, [this] { chooseServer(); });
}

App::~App() = default;

bool App::run() {
  while (true) {
    try {
      display_.run();
      return !display_.wantsRestart();
    } catch (const std::exception& error) {
      fail(error);
    }
  }
}

void App::frame() {
  try {
    display_.frame();
  } catch (const std::exception& error) {
    fail(error);
  }
}

bool App::runScript() {
  Script& script = scripted_->script;
#ifndef NDEBUG  // players get none of src/debug/
  script.other = [this](const std::string& verb, const std::string& rest) {
    return obey(verb, rest);
  };
#endif
  const auto time = ticker().everyFrame([this](float seconds) { scripted_->time += seconds; });
  const auto end = script.run(display_, [this] { return busy(); });
  if (end == Script::End::Failed) throw std::runtime_error("The script failed");
#ifndef NDEBUG
  if (witness_) witness_->testify();
#endif
  return end != Script::End::Restart;
}

void App::chooseServer() {
  if (settings_.branches.empty()) return load(settings_.server);
  openView<SelectBranchView>(
      [this](const std::string& branch) { load(readBranches(settings_.branches)[branch]); });
}

// Its picture is drawn first, for nothing moves while tables and server load.
void App::load(const std::string& server) {
  openView<Loading>();
  starting_ = ticker().after(
      0, [this, server] { starting_ = ticker().after(0, [this, server] { start(server); }); });
}

// Without those that this game can't start with.
std::vector<std::filesystem::path> App::usePacks() {
  const auto packs = modules_.packs();
  if (packs.empty()) return packs;
  try {
    for (auto pack = packs.rbegin(); pack != packs.rend(); ++pack) {
      if (exists(*pack / "Resources")) pictures().add(*pack / "Resources");
    }
    Tables(dataFolders(settings_.home, packs)).loadAll();
    return packs;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The resource packs are left out: %s\n", error.what());
    pictures().load(settings_.home / "Resources");
    return {};
  }
}

void App::start(const std::string& server) {
  try {
    game_.emplace(Game::Settings{
        .home = settings_.home,
        .profile = settings_.profile,
        .packs = usePacks(),
        .clock = scripted_ ? [this] { return Time(scripted_->time); } : std::function<Time()>(),
        .seed = scripted_ ? std::optional(uint64_t(scripted_->time)) : std::nullopt,
        .server = server,
        .authority = settings_.authority});
  } catch (const UnusableStorage& storage) {
    return stop(storage.what(), [setAside = storage.setAside] {
      setAside();
      restartGame();
    });
  }
  failed_ = requests().onFailure([this](const std::string& why) { stop(why, restartGame); });
  refused_ = requests().onRefusal(showRefusal);
  priced_ = requests().onLargePrice(askToPay);
  rejected_ = requests().onLoginRejected(endLogin);
  vacant_ = requests().onVacancy([] {
    if (views().find("MainView")) endLogin(false);
  });
  outdated_ = requests().onOtherEdition(
      [this] { openView<Error>(resultMessage(shipped_, otherEdition), exitGame, restartGame); });
  // Scripts run without sound.
  if (!scripted_) sounds_.emplace(settings_.home / "Resources/sound", settings().sounds());
  companions_ = std::make_unique<Companions>(!server.empty());
#ifndef NDEBUG
  if (scripted_) witness_ = std::make_unique<Witness>(display_);
#endif
  stack_.closeAll();
  beginGame();
}

// Nothing goes on: the player reads why, and what to do.
void App::stop(const std::string& why, std::function<void()> again) {
  companions_.reset();
  stopped_ = true;
  loading_.follow(0);
  stack_.closeAll();
  openView<Loading>();
  openView<Error>(why, exitGame, std::move(again)).setTitle("无法继续");
}

void App::fail(const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  if (stopped_) throw;
  stop("游戏出了问题，无法继续。\n请点重试，重新开始游戏。", restartGame);
}

void App::advance() {
  if (!game_ || stopped_) return;
  requests().poll();
  loading_.follow(requests().awaited(), imagesAreStuck());
#ifndef NDEBUG
  if (!scripted_) showWarnings();
#endif
}

bool App::busy() const {
  return preload_->busy() || (game_ && requests().pending());
}

#ifndef NDEBUG
// Commands that only scripts have.
bool App::obey(const std::string& verb, const std::string& rest) {
  if (verb == "design")
    openView<BaseView>(rest);  // a layout without its view's logic
  else if (verb == "later")
    scripted_->time += 3600 * std::stod(rest);  // hours without a player
  else if (verb == "at")
    scripted_->time = double(nextTimeAt(rest, Time(scripted_->time)));
  else if (verb == "until")
    scripted_->time = double(nextRunOf(rest, Time(scripted_->time)));
  else if (verb == "enter")
    openModule(ModuleType(std::stoi(rest)));  // the same way as a task's button
  else if (verb == "wander")
    wander(
        display_, rest, [this] { return busy(); }, scripted_->time);
  else if (verb == "follow")
    followRedDots(display_, [this] { return busy(); });
  else if (verb == "open")
    openFromGallery(rest);
  else
    return changeScriptedPlayer(verb, rest);
  return true;
}
#endif
