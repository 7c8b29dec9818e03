#include "debug/PatientPlayer.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <random>
#include <set>
#include <sstream>
#include <unordered_map>

#include "debug/Hands.h"
#include "engine/Button.h"
#include "engine/Display.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Time.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kTour = 60;         // steps from one look at the way home to the next
constexpr int kEnoughAlike = 12;  // rows pressed of each list

struct Experience {
  int pressed = 0, answered = 0;
  std::string text;     // caption when it was pressed
  std::string leadsTo;  // the screen that it opened last
};

// What the player remembers, over all walks of one script.
struct Memory {
  std::map<std::string, Experience> nodes;
  std::map<std::string, int> alike;                      // how many of a kind were pressed
  std::map<std::string, std::set<std::string>> screens;  // nodes seen on each screen
  std::set<std::string> covered, closed, samples;
  std::set<std::string> filled;  // texts that have shown something of the game
  int steps = 0;
  double seconds = 0;  // of game time

  // Rows differ by their number only.
  static std::string kindOf(std::string name) {
    std::erase_if(name, [](unsigned char letter) { return std::isdigit(letter); });
    return name;
  }

  bool isNew(const std::string& node) const {
    const auto known = nodes.find(node);
    if (known != nodes.end() && known->second.pressed > 0) return false;
    const auto kind = alike.find(kindOf(node));
    return kind == alike.end() || kind->second < kEnoughAlike;
  }

  // How many buttons lead from each screen to one where something is new. Others are left out.
  std::map<std::string, int> waysToNews() const {
    std::map<std::string, int> ways;
    for (const auto& [screen, there] : screens) {
      if (std::any_of(there.begin(), there.end(), [&](const auto& node) { return isNew(node); }))
        ways[screen] = 0;
    }
    for (bool found = !ways.empty(); found;) {
      found = false;
      for (const auto& [screen, there] : screens) {
        for (const auto& node : there) {
          const auto known = nodes.find(node);
          if (known == nodes.end()) continue;
          const auto next = ways.find(known->second.leadsTo);
          if (next == ways.end()) continue;
          const auto [way, isFirst] = ways.try_emplace(screen, next->second + 1);
          if (!isFirst && way->second <= next->second + 1) continue;
          way->second = next->second + 1;
          found = true;
        }
      }
    }
    return ways;
  }
};

std::string allText(const Node& node) {
  std::string all = textOf(node);
  for (const auto& child : node.children()) {
    if (child->visible()) all += allText(*child);
  }
  return all;
}

// What can be seen of each node.
using Look = std::unordered_map<const Node*, size_t>;

Look lookOf(const Node& stage) {
  Look look;
  eachVisible(stage, [&](const Node& node) {
    std::ostringstream seen;
    const Color color = node.color();
    seen << textOf(node) << ' ' << node.position().x << ' ' << node.position().y << ' '
         << node.scale().x << ' ' << node.size().width << ' ' << int(color.a) << ' ' << int(color.r)
         << ' ' << int(color.g);
    if (const auto* sprite = dynamic_cast<const Sprite*>(&node)) seen << sprite->picture();
    if (const auto* image = dynamic_cast<const ImageView*>(&node)) seen << image->picture();
    if (const auto* button = dynamic_cast<const Button*>(&node)) {
      seen << button->enabled() << button->bright();
    }
    look[&node] = std::hash<std::string>()(seen.str());
  });
  return look;
}

std::set<const Node*> changes(const Look& before, const Look& after) {
  std::set<const Node*> changed;
  for (const auto& [node, look] : before) {
    const auto now = after.find(node);
    if (now == after.end() || now->second != look) changed.insert(node);
  }
  for (const auto& [node, look] : after) {
    if (!before.contains(node)) changed.insert(node);
  }
  return changed;
}

// Numbers of the design's samples; the game has such ones too, now and then.
bool isSampleNumber(const std::string& text) {
  return text == "9999" || text == "99999" || text == "999999";
}

// Sample text of a layout, or a pattern that wasn't filled in.
bool isSample(const std::string& text) {
  for (const char* sample : {"Text Label", "Label", "label", "9999/", "%s", "%d", "Button", "nan",
                             "null", "{", "</", "&", "$", "#"}) {
    if (text.find(sample) != text.npos) return true;
  }
  return false;
}

bool leadsOut(const std::string& node) {
  return node.find("/exitBtn") != node.npos || node.find("/homeBtn") != node.npos ||
         node.find("/closeBtn") != node.npos;
}

bool tellsClosed(const std::string& text) {
  for (const char* word : {"未开放", "未开启", "敬请期待", "尚未", "暂未", "即将"}) {
    if (text.find(word) != text.npos) return true;
  }
  return false;
}

class PatientPlayer {
 public:
  PatientPlayer(Display& display, const std::function<bool()>& busy, double& time, unsigned seed)
      : display_(display), hands_(display, busy), busy_(busy), time_(time), random_(seed) {}

  void walk(int steps) {
    memory().steps += steps;
    const auto time = ticker().everyFrame([](float seconds) { memory().seconds += seconds; });
    for (int i = 0; i < steps; ++i) {
      step();
      checkTexts();
      if (i % kTour == kTour - 1) goHome();
      if (i % 10 == 0) display_.draw();
    }
    goHome();
  }

  static void report() {
    for (const auto& [name, node] : memory().nodes) {
      if (node.pressed > 0 && node.answered == 0)
        std::printf("nothing happens (%d): %s \"%s\"\n", node.pressed, name.c_str(),
                    node.text.c_str());
    }
    std::printf("played: %d steps, %.1f hours\n", memory().steps, memory().seconds / 3600);
    std::string opened;
    for (const auto& [screen, nodes] : memory().screens) opened += " " + screen;
    std::printf("opened:%s\n", opened.c_str());
    for (const auto& name : memory().covered) std::printf("covered: %s\n", name.c_str());
    for (const auto& name : memory().closed) std::printf("closed: %s\n", name.c_str());
    std::fflush(stdout);
    if (!memory().samples.empty())
      throw std::runtime_error("a sample was left in " + *memory().samples.begin());
  }

 private:
  static Memory& memory() {
    static Memory instance;
    return instance;
  }

  int dice(int sides) { return int(random_() % unsigned(sides)); }

  // Messages leave before the next step, since none is told twice at a time.
  void letMessagesGo() {
    for (float waited = 0; waited < 4 && !views().notices().children().empty();
         waited += Hands::frame)
      display_.step(Hands::frame);
  }

  struct Choice {
    Widget* widget;
    std::string name;
  };

  std::vector<Choice> choices() {
    std::vector<Choice> found;
    const Rect seen{0, 0, display_.screen().width, display_.screen().height};
    eachVisible(display_.stage(), [&](const Node& node) {
      auto* widget = const_cast<Widget*>(dynamic_cast<const Widget*>(&node));
      if (!widget || !widget->touchable()) return;
      const auto* button = dynamic_cast<const Button*>(widget);
      const bool isField = dynamic_cast<const TextField*>(widget);
      if (button ? !button->enabled() : !widget->hasClick() && !isField) return;
      const Vec2 place = middleOf(node);
      if (!seen.contains(place)) return;
      const Widget* hit = TouchRouter::at(display_.stage(), place);
      const std::string name = screenName() + " " + node.path();
      if (hit == widget) {
        found.push_back({widget, name});
      } else if (button && hit && !hit->standsIn(node) && views().top() &&
                 node.standsIn(*views().top()) && hit->standsIn(*views().top()) && !clipped(node)) {
        memory().covered.insert(name + " under " + hit->path());
      }
    });
    return found;
  }

  static bool clipped(const Node& node) {
    const Vec2 place = middleOf(node);
    for (const Node* outer = node.parent(); outer; outer = outer->parent()) {
      if (outer->clips() && !outer->bounds().contains(place)) return true;
    }
    return false;
  }

  void tell(const std::string& what) {
    std::printf("%s\n", what.c_str());
    std::fflush(stdout);  // the last line before a crash counts
  }

  void goBack() {
    tell(screenName() + " back");
    hands_.back();
  }

  // A fight that only plays again and again has no way out either.
  void goHome() {
    tell(screenName() + " home");
    hands_.goHome();
  }

  void scrollSomething() {
    std::vector<ScrollView*> lists;
    eachVisible(display_.stage(), [&](const Node& node) {
      if (const auto* list = dynamic_cast<const ScrollView*>(&node))
        lists.push_back(const_cast<ScrollView*>(list));
    });
    if (lists.empty()) return;
    const float way = float(dice(1200) - 500);
    lists[size_t(dice(int(lists.size())))]->scrollBy({way, way});
    hands_.rest();
  }

  // The last second of a day passes while the screen is open.
  void putDown() {
    constexpr int kLongest = 9;  // days
    const Time now = Time(time_), midnight = startOfDay(dayOf(now) + 1);
    const int way = dice(3);
    time_ = double(way == 0   ? now + hours(1)
                   : way == 1 ? midnight - 1
                              : midnight - 1 + days(dice(kLongest)));
    tell(screenName() + " waits " + std::to_string((Time(time_) - now) / hours(1)) + " hours");
    for (int frames = 0; frames < 3 / Hands::frame; ++frames) display_.step(Hands::frame);
    hands_.rest();
  }

  // From anywhere to anywhere.
  void swipe() {
    const Rect screen = display_.screen();
    const auto anywhere = [&] {
      return Vec2{float(dice(int(screen.width))), float(dice(int(screen.height)))};
    };
    const Vec2 from = anywhere(), way = anywhere() - from;
    tell(screenName() + " swipe");
    touches().rest();
    touches().began(display_.stage(), from);
    constexpr int kFrames = 8;
    for (int i = 1; i <= kFrames; ++i) {
      touches().moved(from + way * (float(i) / kFrames));
      display_.step(Hands::frame);
    }
    touches().ended(from + way);
    hands_.rest();
  }

  void step() {
    hands_.rest();
    letMessagesGo();
    const auto open = choices();
    if (open.empty()) {
      hands_.rest(1);
      if (dice(3) == 0) goBack();
      return;
    }
    const std::string here = screenName();
    for (const auto& choice : open) memory().screens[here].insert(choice.name);
    const bool hasMore = std::any_of(open.begin(), open.end(), [](const Choice& choice) {
      return !leadsOut(choice.name) && memory().isNew(choice.name);
    });
    const auto ways = memory().waysToNews();
    double sum = 0;
    std::vector<double> weights;
    bool newsHere = false;
    for (const auto& choice : open) {
      const Experience& known = memory().nodes[choice.name];
      const bool isNew = memory().isNew(choice.name);
      newsHere |= isNew;
      const auto way = ways.find(known.leadsTo);
      const double hope = hasMore && leadsOut(choice.name)             ? 0
                          : isNew                                      ? 1
                          : way != ways.end() && known.leadsTo != here ? 0.5 / (1 + way->second)
                                                                       : 0;
      weights.push_back(hope + 0.3 / std::pow(1.0 + known.pressed, 2));
      sum += weights.back();
    }
    const int what = dice(100);
    if (what < 8) return scrollSomething();
    if (what < 10) return swipe();
    if (what < 12) return putDown();
    if (views().top() != views().first() && what < (newsHere ? 14 : 40)) return goBack();
    double at = sum * dice(10000) / 10000.0;
    size_t chosen = 0;
    while (chosen + 1 < open.size() && (at -= weights[chosen]) > 0) ++chosen;
    press(open[chosen]);
  }

  void press(const Choice& choice) {
    Experience& node = memory().nodes[choice.name];
    ++node.pressed;
    ++memory().alike[Memory::kindOf(choice.name)];
    node.text = allText(*choice.widget);
    tell(choice.name + " \"" + node.text + "\"");
    const bool isField = dynamic_cast<TextField*>(choice.widget);
    const auto* tab = dynamic_cast<Button*>(choice.widget);
    const bool wasChosen = tab && !tab->bright();  // and may stay so
    const Look before = lookOf(display_.stage());
    const std::string screenBefore = screenName();
    hands_.tap(middleOf(*choice.widget));
    const bool asked = busy_();
    bool answered = isField;
    if (isField && TextField::focused()) {
      TextField::focused()->type(dice(2) ? "阿尔法" : "12");
      TextField::unfocus();
    }
    display_.step(Hands::frame);
    display_.step(Hands::frame);
    listen(choice.name);
    hands_.rest();
    listen(choice.name);
    answered |= screenName() != screenBefore;
    memory().nodes[choice.name].leadsTo = screenName();
    if (!answered) {
      // What moves by itself is no answer.
      const Look after = lookOf(display_.stage());
      auto changed = changes(before, after);
      if (!changed.empty()) {
        for (int i = 0; i < 20; ++i) display_.step(Hands::frame);
        for (const Node* moving : changes(after, lookOf(display_.stage()))) changed.erase(moving);
        answered = !changed.empty() || !views().notices().children().empty();
      }
    }
    if (answered || wasChosen)
      ++memory().nodes[choice.name].answered;
    else
      tell(asked ? "  silent" : "  nothing");
  }

  // To what is told for a moment.
  void listen(const std::string& pressed) {
    eachVisible(views().notices(), [&](const Node& node) {
      const std::string text = textOf(node);
      if (text.empty() || text == heard_) return;
      heard_ = text;
      tell("  told: " + text);
      if (tellsClosed(text)) memory().closed.insert(pressed + ": " + text);
    });
  }

  void checkTexts() {
    eachVisible(display_.stage(), [&](const Node& node) {
      if (node.opacity() == 0 || dynamic_cast<const TextField*>(&node)) return;
      const std::string text = textOf(node);
      if (text.empty()) return;
      const std::string path = node.path();
      if (!isSample(text) && (!isSampleNumber(text) || memory().filled.contains(path))) {
        memory().filled.insert(path);
      } else if (memory().samples.insert(path).second) {
        tell("SAMPLE: " + screenName() + " " + path + " \"" + text + "\"");
      }
    });
  }

  Display& display_;
  Hands hands_;
  const std::function<bool()>& busy_;
  double& time_;  // the game's
  std::mt19937 random_;
  std::string heard_;
};

}  // namespace

void wander(Display& display, const std::string& stepsAndSeed, const std::function<bool()>& busy,
            double& time) {
  std::istringstream words(stepsAndSeed);
  int steps = 100;
  unsigned seed = 1;
  words >> steps >> seed;
  PatientPlayer(display, busy, time, seed).walk(steps);
  PatientPlayer::report();
}
