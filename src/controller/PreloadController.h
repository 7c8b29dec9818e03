#pragma once

#include <future>
#include <optional>
#include <string>

#include "engine/Subscription.h"
#include "rules/data/Tables.h"
#include "utils/ModuleUtil.h"

class Loader;

// The first thing that the game does: brings the resource packs up to date behind the loading
// panel, then lets the game begin. Without a source there is nothing to wait for.
class PreloadController {
 public:
  PreloadController(const Tables& texts, ModuleUtil modules, std::string source,
                    std::function<void()> begin);
  ~PreloadController();

  bool busy() const { return update_.valid(); }

 private:
  void start();
  void advance();
  void failed(int reason);  // a row of `client_text`
  void finish();

  const Tables& texts_;
  ModuleUtil modules_;
  std::string source_;
  std::function<void()> begin_;
  Loader* loader_ = nullptr;
  std::optional<ModuleUtil::Progress> progress_;
  std::future<void> update_;
  Subscription watching_;
};
