#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>

class Display;
class Node;

// Plays the game without hands: reads commands, presses nodes by name and checks what is shown.
//
//   press closeBtn        a name, or a path of names from the outside in: scene/fightBtn
//   hold supplyBtn 2      presses for so many seconds
//   twice buyBtn          a double tap: whatever lies there after the answer gets the second one
//   steadily buyBtn 6 0.4 taps there so many times, each so many seconds after the one before
//   type inputBg abc123   into the text input that stands in this node
//   expect nameTxt 新兵    visible, and its text contains this
//   absent redDot         not visible; fails at the end if no screen knows that name
//   wait 30               seconds of game time
//   drag tank_1 plate_2   from one node to another
//   scroll list 300       moves a list on, down or right
//   tap                   touches the middle of the screen, whatever lies there
//   back                  the back key
//   fumble 500 7          touches the screen so many times anywhere, differently for each number
//   resize 1600 720       the screen's size in pixels
//   screenshot result.png     or .jpg, which is much quicker
//   film won 0.2          saves won00.jpg, won01.jpg... every 0.2 seconds during the next command
//   tree                  prints the visible nodes with names, texts and places
//   include start/new_player.txt     the commands of that file, beside this one
//   while redDot          the lines up to its `end`, again and again as long as that node is
//                         visible on the topmost screen
//   taps 300              prints how often the screen was touched since the start or the last
//                         `taps`; more than that is a failure
//   restart               ends the game and starts it again, with the same profile
//
// A name that occurs on several open screens means the topmost one's. Each command first waits for
// pending answers, transitions and animations.
class Script {
 public:
  explicit Script(const std::filesystem::path& file);  // throws std::runtime_error if unreadable

  enum class End { Done, Failed, Restart };
  // Continues the script. `busy` tells whether an answer of the server is pending.
  End run(Display& display, const std::function<bool()>& busy);

  // More verbs: called with the rest of the line; throws std::runtime_error when it fails.
  std::function<bool(const std::string& verb, const std::string& rest)> other;

 private:
  void read(const std::filesystem::path& file);
  void learnNames(const Node& node);
  size_t partner(size_t line) const;           // of a `while` or `end`
  size_t follow(size_t at, Display& display);  // the line that comes after a `while` or `end`
  void countTaps(int most);
  bool knows(const std::string& path) const;

  struct Line {
    std::string file;
    int number;
    std::string verb, rest;
  };
  static End fail(const Line& line, const char* why);

  std::vector<Line> lines_;
  size_t next_ = 0;
  int touches_ = 0;
  std::map<size_t, int> turns_;  // of each `end`
  std::set<std::string> names_;  // of all nodes so far, without their numbers
};

// Finds a visible node on the topmost screen that has it; null if none has.
Node* nodeOnScreen(Display& display, std::string_view path);
// Scrolls the lists around it and touches its middle. Throws std::runtime_error if another node
// would take the touch.
void press(Display& display, Node& node, float seconds = 1 / 60.f);
// All texts of the node and its descendants, such as a button's caption.
std::string shownText(const Node& node);
