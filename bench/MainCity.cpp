// The main city as it stands before a player: building it, and a frame of it without its pixels.
#include "view/main/MainView.h"

#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/Canvas.h"
#include "engine/Display.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "widget/ViewStack.h"

namespace {

// A new player who has just arrived.
class Arrival {
 public:
  // The folders with the resources are looked for beside the executable. The profile gets a random
  // name, so that runs at the same time don't share one.
  Arrival()
      : home_(std::filesystem::canonical("/proc/self/exe").parent_path()),
        profile_(std::filesystem::temp_directory_path() / ("main-city-" + makeSecret())) {
    std::filesystem::create_directories(profile_);
    pictures().load(home_ / "Resources");
    fonts().load(home_ / "Resources");
    setLayoutFolder(home_ / "res" / "csd");
    game_.emplace(Game::Settings{
        .home = home_, .profile = profile_, .clock = [] { return Time(std::time(nullptr)); }});
    display_.emplace(Display::Options{.title = "", .hidden = true});
    setViews(&stack_.emplace());
    // The loop below polls until nothing is pending, so the role exists before any measuring
    // begins.
    requests().tell("account.create_guest", {{"token", makeSecret()}});
    requests().tell("district.enter", {{"district", 1}});
    requests().tell("role.create", {{"head", 1}, {"name", "指挥官"}});
    while (requests().pending()) requests().poll();
  }
  // Takes things down in the reverse order of their making. The resets are explicit because
  // members would otherwise be destroyed only after this body, when the profile folder is already
  // gone.
  ~Arrival() {
    stack_->closeAll();
    stack_.reset();
    display_.reset();
    game_.reset();
    std::filesystem::remove_all(profile_);
  }
  Node& stage() { return display_->stage(); }

 private:
  // The optional members are filled in the constructor's body, after pictures, fonts and the
  // layout folder are set.
  std::filesystem::path home_, profile_;
  std::optional<Game> game_;
  std::optional<Display> display_;
  std::optional<ViewStack> stack_;
};

void buildMainCity(benchmark::State& state) {
  Arrival arrival;
  createLayout("view/main/MainView");  // the file is parsed once
  // DoNotOptimize keeps the compiler from dropping a layout that nobody uses.
  for (auto _ : state) benchmark::DoNotOptimize(createLayout("view/main/MainView"));
}
BENCHMARK(buildMainCity)->Unit(benchmark::kMicrosecond);

void openMainCity(benchmark::State& state) {
  Arrival arrival;
  for (auto _ : state) {
    openView<MainView>().close();
    // Belongs to the measured time, so each round also pays for clearing away what it closed.
    Node::clearRemoved();
  }
}
BENCHMARK(openMainCity)->Unit(benchmark::kMicrosecond);

void frameOfUnchangedCity(benchmark::State& state) {
  Arrival arrival;
  openView<MainView>();
  Canvas canvas(nullptr);
  for (auto _ : state) {
    // The step is tiny, so the city stays nearly the same: ten thousand frames advance it by 1 in
    // all.
    ticker().advance(0.0001f);
    canvas.begin({1280, 720}, 1);
    arrival.stage().draw(canvas, {}, {});
    canvas.end();
  }
  state.counters["draw calls"] = canvas.drawCalls();
}
BENCHMARK(frameOfUnchangedCity)->Unit(benchmark::kMicrosecond);

}  // namespace
