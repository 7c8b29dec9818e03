#include "engine/Script.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <random>
#include <sstream>
#include <thread>

#include "engine/Button.h"
#include "engine/Display.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "engine/Pictures.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"

namespace {

constexpr float kFrame = 1 / 60.f;
constexpr float kLongestWait = 30;  // an answer or animation that takes longer is a fault

using Failure = std::runtime_error;

constexpr int kMostTurns = 100;
constexpr std::string_view kTouching[] = {"press", "hold", "drag",  "scroll",
                                          "tap",   "back", "enter", "twice"};

// The first visible node of that path, in the order of the design.
Node* visibleNode(Node& from, std::string_view path) {
  const size_t slash = std::min(path.find('/'), path.size());
  for (const auto& child : from.children()) {
    if (!child->visible()) continue;
    if (child->name() == path.substr(0, slash)) {
      if (slash == path.size()) return child.get();
      if (Node* found = visibleNode(*child, path.substr(slash + 1))) return found;
    }
    if (Node* found = visibleNode(*child, path)) return found;
  }
  return nullptr;
}

std::string textOf(const Node& node) {
  if (const auto* text = dynamic_cast<const Text*>(&node)) return text->text();
  if (const auto* field = dynamic_cast<const TextField*>(&node)) return field->text();
  if (const auto* button = dynamic_cast<const Button*>(&node)) return button->title();
  const Picture* picture = nullptr;
  if (const auto* sprite = dynamic_cast<const Sprite*>(&node)) picture = sprite->picture();
  if (const auto* image = dynamic_cast<const ImageView*>(&node)) picture = image->picture();
  if (picture) return picture->path;
  return "";
}

void print(const Node& node, int depth) {
  if (!node.visible()) return;
  const Rect box = node.bounds();
  std::printf("%*s%s", depth * 2, "", node.name().c_str());
  if (const std::string text = textOf(node); !text.empty()) std::printf(" \"%s\"", text.c_str());
  std::printf(" %.0f,%.0f %.0fx%.0f\n", box.x, box.y, box.width, box.height);
  for (const auto& child : node.children()) print(*child, depth + 1);
}

Vec2 middle(const Node& node) {
  const Rect box = node.bounds();
  return {box.x + box.width / 2, box.y + box.height / 2};
}

// Scrolls every list around the node so far that it can be touched.
void bringIntoView(Node& node) {
  for (Node* outer = node.parent(); outer; outer = outer->parent()) {
    auto* scroll = dynamic_cast<ScrollView*>(outer);
    if (!scroll) continue;
    const Transform toInner = scroll->content().toScreen().inverse();
    const Rect box = node.bounds();
    const Vec2 low = toInner({box.x, box.y}),
               high = toInner({box.x + box.width, box.y + box.height});
    scroll->show({low.x, low.y, high.x - low.x, high.y - low.y});
  }
}

// What a player sees or can press, for messages.
void describe(const Node& node, std::string& all) {
  constexpr size_t kEnough = 600;
  if (!node.visible() || all.size() > kEnough) return;
  const auto* widget = dynamic_cast<const Widget*>(&node);
  const std::string text = textOf(node);
  if (!text.empty())
    all += " " + node.name() + " \"" + text + "\"";
  else if (widget && widget->touchable())
    all += " " + node.name();
  for (const auto& child : node.children()) describe(*child, all);
}

// The topmost screen: the last node of the first layer that holds any.
Node& topScreen(Display& display) {
  for (const auto& layer : display.stage().children()) {
    if (!layer->children().empty()) return *layer->children().back();
  }
  return display.stage();
}

// On the topmost screen, or among what lies over all screens.
bool liesOnTop(Display& display, const Node& node) {
  const Node* screen = &node;
  while (screen->parent()->parent() != &display.stage()) screen = screen->parent();
  const auto& screens = display.stage().children().front();
  return screen->parent() != screens.get() || screen == screens->children().back().get();
}

Node& need(Display& display, const std::string& path) {
  if (Node* node = nodeOnScreen(display, path)) return *node;
  const Node& screen = topScreen(display);
  std::string there;
  describe(screen, there);
  throw Failure(screen.path() + " shows no " + path + " but" + there);
}

// The node must take the touch itself, or hold or be held by what does.
void checkReachable(Display& display, Node& node) {
  const Vec2 place = middle(node);
  const Rect screen = display.screen();
  if (!Rect{0, 0, screen.width, screen.height}.contains(place)) {
    throw Failure(node.path() + " lies outside the screen");
  }
  const Widget* hit = TouchRouter::at(display.stage(), place);
  const bool isOnlyList = dynamic_cast<const ScrollView*>(hit) && !hit->standsIn(node);
  if (!hit || isOnlyList) throw Failure(node.path() + " takes no touches");
  if (!hit->standsIn(node) && !node.standsIn(*hit)) {
    throw Failure(node.path() + " lies under " + hit->path());
  }
}

// Every button that players see must answer to a finger on its middle. In a list it may lie at the
// edge, and somebody may be speaking in front of the screen.
void checkButtons(Display& display, Node& node) {
  if (!node.visible() || dynamic_cast<const ScrollView*>(&node)) return;
  const auto* button = dynamic_cast<const Button*>(&node);
  if (button && button->touchable() && button->hasClick()) {
    const Widget* hit = TouchRouter::at(display.stage(), middle(node));
    if (!hit || hit->standsIn(topScreen(display))) checkReachable(display, node);
  }
  for (const auto& child : node.children()) checkButtons(display, *child);
}

void drag(Display& display, const std::string& from, const std::string& to) {
  Node& node = need(display, from);
  bringIntoView(node);
  checkReachable(display, node);
  const Vec2 start = middle(node), way = middle(need(display, to)) - start;
  touches().rest();
  touches().began(display.stage(), start);
  constexpr int kSteps = 12;
  for (int i = 1; i <= kSteps; ++i) {
    touches().moved(start + way * (float(i) / kSteps));
    display.step(kFrame);
  }
  touches().ended(start + way);
}

void type(Display& display, const std::string& path, const std::string& text) {
  Node& node = need(display, path);
  std::vector<Node*> nodes{&node};
  for (size_t i = 0; i < nodes.size(); ++i) {
    if (auto* field = dynamic_cast<TextField*>(nodes[i])) {
      field->focus();
      field->setText("");
      field->type(text);
      return TextField::unfocus();
    }
    for (const auto& child : nodes[i]->children()) nodes.push_back(child.get());
  }
  throw Failure(node.path() + " holds no text input");
}

void expect(Display& display, const std::string& path, const std::string& text) {
  const Node& node = need(display, path);
  const std::string there = shownText(node);
  if (there.find(text) == std::string::npos) {
    throw Failure(node.path() + " shows \"" + there + "\" instead of \"" + text + "\"");
  }
}

// Rows and the like differ by their number only.
std::string withoutNumber(std::string name) {
  std::erase_if(name, [](unsigned char letter) { return std::isdigit(letter); });
  return name;
}

bool isDesigned(const std::string& name) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(layoutFolder())) {
    if (file.path().extension() != ".xml") continue;
    if (file.path().stem() == name) return true;  // the screen itself
    std::ifstream in(file.path());
    const std::string design{std::istreambuf_iterator<char>(in), {}};
    if (design.find("name=\"" + name + '"') != design.npos) return true;
  }
  return false;
}

// Impatient fingers: taps, drags and the back key anywhere, while answers and animations are under
// way.
void fumble(Display& display, int times, unsigned seed) {
  std::mt19937 random(seed);
  const auto anywhere = [&] {
    const Rect screen = display.screen();
    const auto part = [&] { return float(random() % 1000) / 1000; };
    const float x = part(), y = part();
    return Vec2{screen.width * x, screen.height * y};
  };
  for (int i = 0; i < times; ++i) {
    const Vec2 start = anywhere();
    const int what = int(random() % 60);
    if (what == 0 && display.onBack) display.onBack();
    touches().began(display.stage(), start);
    display.step(kFrame);
    Vec2 end = start;
    if (what < 8) touches().moved(end = anywhere());
    touches().ended(end);
    for (int frames = int(random() % 30); frames > 0; --frames) display.step(kFrame);
    if (i % 8 == 0) display.draw();
  }
}

void tapSteadily(Display& display, Vec2 place, const std::string& rhythm) {
  constexpr int kHeld = 5;  // frames
  std::istringstream numbers(rhythm);
  int taps = 0;
  float seconds = 0;
  if (!(numbers >> taps >> seconds)) throw Failure("how often, and after how many seconds?");
  const int frames = int(seconds / kFrame);
  for (; taps > 0; --taps) {
    for (int frame = 0; frame < frames; ++frame) {
      if (frame == 0) touches().began(display.stage(), place);
      if (frame == kHeld) touches().ended(place);
      display.step(kFrame);
    }
  }
}

// Lets time pass while a command is carried out, and films it.
class Frames {
 public:
  Frames(Display& display, const std::function<bool()>& busy) : display_(display), busy_(busy) {}

  void step() {
    display_.step(kFrame);
    if (film_.empty() || (passed_ += kFrame) < between_ * float(pictures_)) return;
    char number[8];
    std::snprintf(number, sizeof number, "%02d.jpg", pictures_++);
    display_.savePicture(film_ + number);
  }
  void pass(float seconds) {
    for (; seconds > 0; seconds -= kFrame) step();
  }
  void settle();  // waits for pending answers, transitions and animations
  void awaitAnswer() {
    do display_.step(kFrame);
    while (busy_());
  }

  void film(const std::string& name, float between) {
    film_ = name, between_ = between, passed_ = 0, pictures_ = 0;
  }
  void endFilm() { film_.clear(); }

 private:
  Display& display_;
  const std::function<bool()>& busy_;
  std::string film_;  // name of the pictures
  float between_ = 0, passed_ = 0;
  int pictures_ = 0;
};

void Frames::settle() {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  step();
  for (float waited = 0; busy_() || ticker().moving(); waited += kFrame) {
    // An answer from another machine takes real time, an animation only the game's.
    if (busy_()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (Clock::now() - start < std::chrono::seconds(int(kLongestWait))) waited = 0;
    }
    if (waited > kLongestWait) throw Failure("the game never came to rest");
    step();
  }
}

// A line without its verb: most name a node, and many say more.
struct Command {
  Command(Display& display, Frames& frames, const std::string& rest)
      : display(display), frames(frames) {
    std::istringstream words(rest);
    words >> node;
    std::getline(words >> std::ws, text);
  }
  Node& target() const { return need(display, node); }

  Display& display;
  Frames& frames;
  std::string node, text;
};

void pressTwice(const Command& command) {
  const Vec2 place = middle(command.target());
  press(command.display, command.target());
  command.frames.awaitAnswer();
  touches().began(command.display.stage(), place);
  touches().ended(place);
}

void expectAbsent(const Command& command) {
  const Node* there = nodeOnScreen(command.display, command.node);
  if (there) throw Failure(there->path() + " is visible and shows \"" + shownText(*there) + "\"");
}

void scroll(const Command& command) {
  auto* list = dynamic_cast<ScrollView*>(&command.target());
  if (!list) throw Failure(command.target().path() + " is no list");
  const float way = std::stof(command.text);
  list->scrollBy({way, way});
}

void tapTheMiddle(const Command& command) {
  const Rect screen = command.display.screen();
  const Vec2 middle{screen.width / 2, screen.height / 2};
  touches().rest();
  touches().began(command.display.stage(), middle);
  command.display.step(kFrame);
  touches().ended(middle);
}

const std::map<std::string_view, void (*)(const Command&)> verbs{
    {"press", [](const Command& it) { press(it.display, it.target()); }},
    {"hold", [](const Command& it) { press(it.display, it.target(), std::stof(it.text)); }},
    {"twice", pressTwice},
    {"steadily", [](const Command& it) { tapSteadily(it.display, middle(it.target()), it.text); }},
    {"type", [](const Command& it) { type(it.display, it.node, it.text); }},
    {"expect", [](const Command& it) { expect(it.display, it.node, it.text); }},
    {"absent", expectAbsent},
    {"wait", [](const Command& it) { it.frames.pass(std::stof(it.node)); }},
    {"drag", [](const Command& it) { drag(it.display, it.node, it.text); }},
    {"scroll", scroll},
    {"tap", tapTheMiddle},
    {"back",
     [](const Command& it) {
       if (it.display.onBack) it.display.onBack();
     }},
    {"fumble",
     [](const Command& it) {
       fumble(it.display, std::stoi(it.node), unsigned(std::stoi(it.text)));
     }},
    {"resize",
     [](const Command& it) { it.display.resize(std::stoi(it.node), std::stoi(it.text)); }},
    {"screenshot",
     [](const Command& it) {
       it.display.savePicture(it.node);
       checkButtons(it.display, topScreen(it.display));
     }},
    {"tree", [](const Command& it) { print(it.display.stage(), 0); }},
};

}  // namespace

void press(Display& display, Node& node, float seconds) {
  bringIntoView(node);
  checkReachable(display, node);
  const Vec2 position = middle(node);
  touches().rest();
  touches().began(display.stage(), position);
  for (; seconds > 0; seconds -= kFrame) display.step(kFrame);
  touches().ended(position);
}

std::string shownText(const Node& node) {
  std::string all = textOf(node);
  for (const auto& child : node.children()) {
    if (!child->visible()) continue;
    if (const std::string text = shownText(*child); !text.empty())
      all += (all.empty() ? "" : " ") + text;
  }
  return all;
}

Node* nodeOnScreen(Display& display, std::string_view path) {
  const auto layers = display.stage().children();
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    if (!(*layer)->visible()) continue;
    const auto screens = (*layer)->children();
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
      if (!(*screen)->visible()) continue;
      if ((*screen)->name() == path) return screen->get();
      const bool inside = path.starts_with((*screen)->name() + "/");
      if (Node* node = visibleNode(**screen, path)) return node;
      if (inside) {
        if (Node* node = visibleNode(**screen, path.substr((*screen)->name().size() + 1)))
          return node;
      }
    }
  }
  return nullptr;
}

Script::Script(const std::filesystem::path& file) {
  read(file);
}

void Script::read(const std::filesystem::path& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error("The script can't be read: " + file.string());
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) {
    if (const size_t comment = line.find(" #"); comment != line.npos) line.resize(comment);
    while (!line.empty() && isspace(uint8_t(line.back()))) line.pop_back();
    if (line.empty() || line[0] == '#') continue;
    const size_t blank = std::min(line.find(' '), line.size());
    const size_t rest = std::min(line.find_first_not_of(' ', blank), line.size());
    const std::string verb = line.substr(0, blank), words = line.substr(rest);
    if (verb == "include")
      read(file.parent_path() / words);
    else
      lines_.push_back({file, number, verb, words});
  }
}

void Script::learnNames(const Node& node) {
  names_.insert(withoutNumber(node.name()));
  for (const auto& child : node.children()) learnNames(*child);
}

bool Script::knows(const std::string& path) const {
  std::istringstream parts(path);
  for (std::string name; std::getline(parts, name, '/');) {
    if (!names_.contains(withoutNumber(name)) && !isDesigned(name)) return false;
  }
  return true;
}

size_t Script::partner(size_t line) const {
  const bool isEnd = lines_[line].verb == "end";
  for (int depth = 0;;) {
    if (lines_[line].verb == "while") ++depth;
    if (lines_[line].verb == "end") --depth;
    if (depth == 0) return line;
    if (isEnd ? line-- == 0 : ++line == lines_.size()) throw Failure("while and end don't match");
  }
}

size_t Script::follow(size_t at, Display& display) {
  if (lines_[at].verb == "end") {
    if (++turns_[at] > kMostTurns) throw Failure("the same lines go on and on");
    return partner(at);
  }
  const Node* node = nodeOnScreen(display, lines_[at].rest);
  return node && liesOnTop(display, *node) ? at + 1 : partner(at) + 1;
}

void Script::countTaps(int most) {
  std::printf("%d taps\n", touches_);
  if (touches_ > most) throw Failure(std::to_string(touches_) + " are too many");
  touches_ = 0;
}

Script::End Script::fail(const Line& line, const char* why) {
  std::fprintf(stderr, "%s:%d: %s %s: %s\n", line.file.c_str(), line.number, line.verb.c_str(),
               line.rest.c_str(), why);
  return End::Failed;
}

Script::End Script::run(Display& display, const std::function<bool()>& busy) {
  Frames frames(display, busy);
  const int warningsBefore = warnings();
  while (next_ < lines_.size()) {
    const size_t at = next_++;
    const Line& line = lines_[at];
    const std::string& verb = line.verb;
    try {
      frames.settle();
      if (verb == "restart") return End::Restart;
      if (verb == "while" || verb == "end") {
        next_ = follow(at, display);
        continue;
      }
      const Command command(display, frames, line.rest);
      if (verb == "film") {
        frames.film(command.node, std::stof(command.text));
        continue;
      }
      touches_ += std::ranges::count(kTouching, verb);
      if (verb == "taps")
        countTaps(std::stoi(line.rest));
      else if (const auto known = verbs.find(verb); known != verbs.end())
        known->second(command);
      else if (!other || !other(verb, line.rest))
        throw Failure("unknown command " + verb);
      frames.settle();
      frames.endFilm();
      display.draw();
      learnNames(display.stage());
      if (warnings() > warningsBefore) throw Failure("the game warned");
    } catch (const std::exception& error) {
      return fail(line, error.what());
    }
  }
  for (const Line& line : lines_) {
    if (line.verb == "absent" && !knows(line.rest))
      return fail(line, "no screen ever has a node of that name");
  }
  return End::Done;
}
