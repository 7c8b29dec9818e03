#include "manager/Game.h"

#include <ctime>

#include "engine/Layout.h"
#include "rules/TextValues.h"
#include "service/EmbeddedDoor.h"
#include "service/RemoteDoor.h"
#include "utils/ModuleUtil.h"

namespace {

Game* game = nullptr;

Game& running() {
  if (!game) throw std::logic_error("no game is running");
  return *game;
}

std::unique_ptr<Door> openDoor(const Tables& tables, const Game::Settings& settings) {
  if (settings.server.empty()) {
    return openEmbeddedDoor(tables, {.storage = settings.profile / "game.sqlite",
                                     .clock = settings.clock,
                                     .seed = settings.seed});
  }
  RemoteSettings remote{.authority = settings.authority};
  remote.setAddress(settings.server);
  return openRemoteDoor(std::move(remote));
}

}  // namespace

Game::Game(const Settings& settings)
    : tables_(dataFolders(settings.home, settings.packs)),
      requests_(
          openDoor(tables_, settings),
          settings.clock ? settings.clock : [] { return Time(std::time(nullptr)); },
          tables_.edition()),
      loginModel_(settings.profile / "accounts.json", settings.server),
      settings_(settings.profile / "settings.json", settings.server) {
  game = this;
  setLayoutTexts([this](std::string_view text) { return withValues(tables_, text); });
}

Game::~Game() {
  setLayoutTexts({});
  game = nullptr;
}

const Tables& tables() {
  return running().tables_;
}
Requests& requests() {
  return running().requests_;
}
UserInfoModel& user() {
  return requests().user();
}
LoginModel& loginModel() {
  return running().loginModel_;
}
LoginService& loginService() {
  return running().loginService_;
}
SettingModel& settings() {
  return running().settings_;
}
