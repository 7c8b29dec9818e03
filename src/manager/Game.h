#pragma once

#include <filesystem>

#include "model/LoginModel.h"
#include "model/SettingModel.h"
#include "model/UserInfoModel.h"
#include "rules/data/Tables.h"
#include "service/LoginService.h"
#include "service/Requests.h"

// What all screens share while the game runs.
const Tables& tables();
Requests& requests();
UserInfoModel& user();
LoginModel& loginModel();
LoginService& loginService();
SettingModel& settings();

// Owns what the functions above return. Only one instance may exist.
class Game {
 public:
  struct Settings {
    std::filesystem::path home;     // where the shipped files lie
    std::filesystem::path profile;  // where this device keeps its state
    // Folders that override the shipped files, newest first.
    std::vector<std::filesystem::path> packs;
    std::function<Time()> clock;
    std::optional<uint64_t> seed = {};  // fixed seed, for repeatable runs
    std::string server;                 // HOST:PORT; empty: the server within the game
    std::filesystem::path authority;
  };
  explicit Game(const Settings& settings);
  ~Game();

 private:
  friend const Tables& tables();
  friend Requests& requests();
  friend LoginModel& loginModel();
  friend LoginService& loginService();
  friend SettingModel& settings();

  Tables tables_;
  Requests requests_;
  LoginModel loginModel_;
  SettingModel settings_;
  LoginService loginService_{requests_, loginModel_};
};
