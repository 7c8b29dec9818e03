#include "manager/Game.h"

#include <random>

#include "service/EmbeddedDoor.h"

namespace {

Game* game = nullptr;

Game& running() {
  if (!game) throw std::logic_error("no game is running");
  return *game;
}

}  // namespace

Game::Game(const Settings& settings)
    : tables_({settings.home / "res/data", settings.home / "data"}),
      requests_(openEmbeddedDoor(tables_, {.storage = settings.profile / "game.sqlite",
                                           .clock = settings.clock,
                                           .seed = std::random_device()()}),
                settings.clock) {
  game = this;
}

Game::~Game() { game = nullptr; }

const Tables& tables() { return running().tables_; }
Requests& requests() { return running().requests_; }
UserInfoModel& user() { return requests().user(); }
