#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "view/BaseView.h"

// Asks a developer which branch of the server to play on.
class SelectBranchView : public BaseView {
 public:
  explicit SelectBranchView(std::function<void(const std::string& branch)> chosen);
  void back() override {}
};

// The branches' addresses, a line each: "develop localhost:8443". One without an address is the
// server within the game.
std::map<std::string, std::string> readBranches(const std::filesystem::path& file);
