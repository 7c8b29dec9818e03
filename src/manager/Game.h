#pragma once

#include <filesystem>
#include <memory>

#include "model/UserInfoModel.h"
#include "rules/Tables.h"
#include "service/Requests.h"

// What all screens share while the game runs.
const Tables& tables();
Requests& requests();
UserInfoModel& user();

// Holds them. There is one at a time.
class Game {
 public:
  struct Settings {
    std::filesystem::path home;     // where the shipped files lie
    std::filesystem::path profile;  // where this device keeps its state
    std::function<Time()> clock;
    std::string server;  // HOST:PORT; empty for one within the game
    std::filesystem::path authority;
  };
  explicit Game(const Settings& settings);
  ~Game();

 private:
  friend const Tables& tables();
  friend Requests& requests();

  Tables tables_;
  Requests requests_;
};
