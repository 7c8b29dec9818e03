#include "controller/PreloadController.h"

#include <cstdio>

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "rules/Texts.h"
#include "view/login/CleanupDialog.h"
#include "view/module/Error.h"
#include "view/module/Loader.h"
#include "widget/ViewStack.h"

namespace {
constexpr int kUnpackingFailed = 22001, kUpdateFailed = 22002;
}

PreloadController::PreloadController(const Tables& texts, ModuleUtil modules, std::string source,
                                     std::function<void()> begin)
    : texts_(texts),
      modules_(std::move(modules)),
      source_(std::move(source)),
      begin_(std::move(begin)) {
  if (source_.empty()) {
    begin_();
  } else {
    loader_ = &openView<Loader>();
    start();
  }
}

PreloadController::~PreloadController() {
  if (progress_) progress_->cancelled = true;
}

void PreloadController::start() {
  progress_.emplace();
  update_ = std::async(std::launch::async, [this] { modules_.update(source_, *progress_); });
  watching_ = ticker().everyFrame([this](float) { advance(); });
}

void PreloadController::advance() {
  loader_->show(progress_->total, progress_->pack);
  if (update_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  watching_.end();
  try {
    update_.get();
    finish();
  } catch (const UnpackError& error) {
    std::fprintf(stderr, "%s\n", error.what());
    failed(kUnpackingFailed);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    failed(kUpdateFailed);
  }
}

void PreloadController::failed(int reason) {
  // Without the update the game goes on with the packs that it has. What can't be unpacked may be
  // helped by a clean start.
  const auto giveUp = [this, reason] {
    if (reason != kUnpackingFailed) return finish();
    openView<CleanupDialog>([this] { finish(); },
                            [this] {
                              modules_.clear();
                              Display::get().quit();
                            });
  };
  openView<Error>(clientText(texts_, reason), giveUp, [this] { start(); });
}

void PreloadController::finish() {
  views().closeAll();
  begin_();
}
