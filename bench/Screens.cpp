// The screens as a player meets them, without their pixels.
#include <benchmark/benchmark.h>

#include <chrono>
#include <utility>

#include "debug/Gallery.h"
#include "debug/ScriptedPlayer.h"
#include "engine/Canvas.h"
#include "engine/Display.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/campaign/Guide.h"
#include "view/Entrance.h"
#include "view/main/MainView.h"
#include "widget/ViewStack.h"

namespace {

// A player who may enter everywhere.
class Arrival {
 public:
  Arrival()
      : home_(std::filesystem::canonical("/proc/self/exe").parent_path()),
        profile_(std::filesystem::temp_directory_path() / ("main-city-" + makeSecret())) {
    std::filesystem::create_directories(profile_);
    pictures().load(home_ / "Resources");
    fonts().load(home_ / "Resources");
    setLayoutFolder(home_ / "res" / "csd");
    game_.emplace(Game::Settings{.home = home_, .profile = profile_});
    display_.emplace(Display::Options{.title = "", .hidden = true});
    setViews(&stack_.emplace());
    requests().tell("account.create_guest", {{"token", makeSecret()}});
    requests().tell("district.enter", {{"district", 1}});
    requests().tell("role.create", {{"head", 1}, {"name", "指挥官"}});
    // Up to the first tanks.
    for (int step = 0; step <= Guide::firstTanks; ++step) {
      requests().tell("guide.finish_step", {{"step", step}});
    }
    changeScriptedPlayer("level", "90");
    settle();
  }
  ~Arrival() {
    stack_->closeAll();
    stack_.reset();
    display_.reset();
    game_.reset();
    std::filesystem::remove_all(profile_);
  }
  void settle() {
    while (requests().pending()) requests().poll();
  }
  // A frame up to the last step, which is the renderer's.
  void draw(Canvas& canvas) {
    canvas.begin({1280, 720}, 1);
    display_->stage().draw(canvas, {}, {});
    canvas.end();
  }

 private:
  std::filesystem::path home_, profile_;
  std::optional<Game> game_;
  std::optional<Display> display_;
  std::optional<ViewStack> stack_;
};

void buildMainCity(benchmark::State& state) {
  Arrival arrival;
  createLayout("view/main/MainView");  // the file is parsed once
  for (auto _ : state) benchmark::DoNotOptimize(createLayout("view/main/MainView"));
}
BENCHMARK(buildMainCity)->Unit(benchmark::kMicrosecond);

void openMainCity(benchmark::State& state) {
  Arrival arrival;
  for (auto _ : state) {
    openView<MainView>().close();
    Node::clearRemoved();
  }
}
BENCHMARK(openMainCity)->Unit(benchmark::kMicrosecond);

void frameOfUnchangedCity(benchmark::State& state) {
  Arrival arrival;
  openView<MainView>();
  Canvas canvas(nullptr);
  for (auto _ : state) {
    ticker().advance(0.0001f);
    arrival.draw(canvas);
  }
  state.counters["draw calls"] = canvas.drawCalls();
}
BENCHMARK(frameOfUnchangedCity)->Unit(benchmark::kMicrosecond);

// A whole battle, from the first tank that drives up to its result; "frame" is what one costs.
void playBattle(benchmark::State& state) {
  Arrival arrival;
  Canvas canvas(nullptr);
  double frames = 0, calls = 0;
  for (auto _ : state) {
    openFromGallery("battle-won");
    for (const BaseView* battle = views().top(); views().top() == battle; ++frames) {
      ticker().advance(1 / 60.f);
      arrival.draw(canvas);
      Node::clearRemoved();
      calls += canvas.drawCalls();
    }
    views().closeAll();
    Node::clearRemoved();
  }
  state.counters["frame"] = {frames, benchmark::Counter::kIsRate | benchmark::Counter::kInvert};
  state.counters["draw calls"] = calls / frames;
}
BENCHMARK(playBattle)->Unit(benchmark::kMillisecond);

// Every screen that has an entrance, with what it asks of the server and its first frame. Shows the
// time of the slowest; its module is the label.
void openSlowestScreen(benchmark::State& state) {
  Arrival arrival;
  auto& city = openView<MainView>();
  Canvas canvas(nullptr);
  const auto open = [&](ModuleType module) {
    const auto start = std::chrono::steady_clock::now();
    openModule(module);
    arrival.settle();
    arrival.draw(canvas);
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    views().closeAbove(city);
    Node::clearRemoved();
    return took.count();
  };
  std::pair<double, ModuleType> slowest;
  constexpr int kLast = 1100;
  for (int i = 1; i < kLast; ++i) {
    const auto module = ModuleType(i);
    double best = 1;
    for (int attempt = 0; attempt < 5; ++attempt) best = std::min(best, open(module));
    slowest = std::max(slowest, {best, module});
  }
  for (auto _ : state) state.SetIterationTime(open(slowest.second));
  state.SetLabel("module " + std::to_string(int(slowest.second)));
}
BENCHMARK(openSlowestScreen)->Unit(benchmark::kMicrosecond)->UseManualTime();

}  // namespace
