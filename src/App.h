#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "controller/PreloadController.h"
#include "debug/ScriptsBegin.h"
#include "engine/Display.h"
#include "engine/Script.h"
#include "manager/Game.h"
#include "utils/VxPlaySound.h"
#include "widget/ServiceLoading.h"
#include "widget/ViewStack.h"

class Witness;

// A script in place of the player. Its clock is the game's own and always begins on the same Friday
// afternoon, when everything with opening hours is open; events and random numbers are the same
// each time.
struct ScriptedPlay {
  Script script;
  double time = double(scriptsBegin);
};

// The game from its first screen to its end.
class App {
 public:
  struct Settings {
    std::filesystem::path home;     // where the shipped files lie
    std::filesystem::path profile;  // where this device keeps its state
    std::string server, authority;  // see Game::Settings
    std::string packs;              // where resource packs come from
    std::string branches;           // a file that names servers to choose from
  };
  // Null `scripted`: a person plays.
  explicit App(Settings settings, ScriptedPlay* scripted = nullptr);
  ~App();

  // Returns false if the game must be started again.
  bool run();
  void frame();      // one turn of it, for a device that calls the game itself
  bool runScript();  // the same for a script

 private:
  struct Companions;
  void chooseServer();
  void load(const std::string& server);
  void start(const std::string& server);
  std::vector<std::filesystem::path> usePacks();
  void stop(const std::string& why, std::function<void()> again);
  void fail(const std::exception& error);
  void advance();
  bool busy() const;
  bool obey(const std::string& verb, const std::string& rest);

  const Settings settings_;
  ScriptedPlay* const scripted_;

  // Each member may use the earlier ones until it is destroyed.
  std::optional<Game> game_;
  Display display_;
  ViewStack stack_;
  std::optional<SoundPlayer> sounds_;
  Subscription musicFollows_;
  Subscription failed_, refused_, priced_, rejected_, vacant_, outdated_;
  std::unique_ptr<Companions> companions_;
  bool stopped_ = false;
  std::unique_ptr<Witness> witness_;
  const ModuleUtil modules_;
  const Tables shipped_;
  std::optional<PreloadController> preload_;
  Subscription starting_;
  ServiceLoading loading_;
};
