#include "debug/Hands.h"

#include <cxxabi.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdlib>
#include <map>
#include <stdexcept>
#include <thread>
#include <typeinfo>
#include <vector>

#include "engine/Button.h"
#include "engine/Pictures.h"
#include "engine/Sprite.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"
#include "engine/Widget.h"
#include "manager/Game.h"
#include "model/GlintModel.h"
#include "rules/campaign/Guide.h"
#include "view/main/MainView.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kTriesToGoHome = 100;

// How well a control serves to leave its screen; none for those that don't.
int exitRank(std::string name) {
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  for (const std::string part : {"button", "btn", "_"}) {
    if (const size_t at = name.find(part); at != name.npos) name.erase(at, part.size());
  }
  std::erase_if(name, [](unsigned char c) { return std::isdigit(c); });
  int rank = 1;
  for (const char* word : {"exit", "close", "return", "back", "cancel", "quxiao", "skip", "confirm",
                           "get", "enter", "quickstart"}) {
    if (name == word) return rank;
    ++rank;
  }
  return 0;
}

}  // namespace

void Hands::rest(float patience) {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  display_.step(frame);
  for (float waited = 0; busy_() || (ticker().moving() && waited < patience);) {
    if (busy_()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (Clock::now() - start > std::chrono::seconds(60))
        throw std::runtime_error("an answer never came");
    } else {
      waited += frame;
    }
    display_.step(frame);
  }
}

void Hands::tap(Vec2 place) {
  touches().rest();
  touches().began(display_.stage(), place);
  display_.step(frame);
  touches().ended(place);
}

void Hands::back() {
  if (display_.onBack) display_.onBack();
  rest();
}

void Hands::goHome() {
  // The guide lets nobody home before its step is done.
  const int step = user().get<Guide>().step;
  // By name: a page that comes back is the same one, although it was made anew.
  std::map<std::string, int> attempts;
  for (int tries = 0; !isInCity() && user().get<Guide>().step == step; ++tries) {
    if (tries == kTriesToGoHome) {
      std::string passed;
      for (const auto& [screen, times] : attempts) passed += " " + screen;
      throw std::runtime_error("no way home, only to" + passed);
    }
    leave(attempts[screenName()]++);
  }
}

void Hands::leave(int attempt) {
  std::vector<std::pair<int, Vec2>> ways;
  eachVisible(*views().top(), [&](const Node& node) {
    const int rank = exitRank(node.name());
    if (rank > 0 && reachable(display_, node)) ways.emplace_back(rank, middleOf(node));
  });
  std::ranges::stable_sort(ways, {}, [](const auto& way) { return way.first; });
  eachVisible(views().notices(), [&](const Node& node) {
    if (node.name() == "mark") ways.emplace_back(0, middleOf(node));  // the guide points there
  });
  const Rect screen = display_.screen();
  ways.emplace_back(0, Vec2{4, 300});  // beside a dialog
  ways.emplace_back(0, Vec2{screen.width / 2, screen.height / 2});
  // Each round begins with another one: two pages can lead to each other.
  const size_t tried = size_t(attempt);
  tap(ways[(tried + tried / ways.size()) % ways.size()].second);
  rest();
  // The guide's own battles can't be skipped, but end.
  for (float left = tried < ways.size() ? 0 : 1; left > 0; left -= frame) display_.step(frame);
}

bool isInCity() {
  return dynamic_cast<const MainView*>(views().top());
}

std::string screenName() {
  const BaseView* top = views().top();
  if (!top) return "none";
  // Many screens share a layout.
  char* name = abi::__cxa_demangle(typeid(*top).name(), nullptr, nullptr, nullptr);
  std::string readable = name ? name : top->name();
  std::free(name);
  return readable.substr(std::min(readable.rfind(':') + 1, readable.size()));
}

Vec2 middleOf(const Node& node) {
  const Rect box = node.bounds();
  return {box.x + box.width / 2, box.y + box.height / 2};
}

std::string textOf(const Node& node) {
  if (const auto* text = dynamic_cast<const Text*>(&node)) return text->text();
  if (const auto* field = dynamic_cast<const TextField*>(&node)) return field->text();
  if (const auto* button = dynamic_cast<const Button*>(&node)) return button->title();
  return "";
}

bool reachable(Display& display, const Node& control) {
  const Widget* hit = TouchRouter::at(display.stage(), middleOf(control));
  return hit && (hit->standsIn(control) || control.standsIn(*hit));
}

bool isDot(const Node& node) {
  if (claims(node)) return true;
  const auto* sprite = dynamic_cast<const Sprite*>(&node);
  return sprite && sprite->picture() && sprite->picture()->path.ends_with("icon_hd.png") &&
         node.opacity() > 0;
}
