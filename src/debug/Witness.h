#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/Subscription.h"
#include "rules/AwardEntry.h"
#include "rules/Time.h"

class Display;
class Node;
class Reply;

// Watches a game that is played by script, and compares what the screens say with what the answer
// to each request does:
//
// - A price stood on the screen before it was paid.
// - Awards come, and whatever comes is shown.
// - A control with a red dot, or one that says "领取", isn't refused.
class Witness {
 public:
  explicit Witness(Display& display);

  void testify() const;  // throws std::runtime_error if something was untrue

 private:
  using Possessions = std::map<std::pair<AwardType, int>, int64_t>;
  // Any of them tells it: a sum or a part, ten draws or one.
  using Amounts = std::set<int64_t>;
  struct Owed {
    Amounts amounts;
    std::string what;
    uint64_t since;
    int looks = 0;
  };
  static Possessions possessions();
  void look();
  void press(const Node& control);
  void hear(const std::string& request, const Reply& answer);
  void compare(const std::string& request, const Reply& answer, const Possessions& before);
  bool wasShown(const Amounts& amounts, uint64_t since) const;
  void fault(const std::string& what);

  Display& display_;
  std::map<std::string, uint64_t> shown_;  // numbers, and the frame in which each was seen last
  std::deque<Owed> owed_;                  // has come and wasn't shown yet
  uint64_t summedUp_ = 0;                  // when a toast last told the sum of several gains
  Possessions last_;
  Time lastAnswer_ = 0;
  std::string pressed_;
  uint64_t pressedAt_ = 0;  // frame
  bool wasLit_ = false;     // the control that was pressed last
  std::vector<std::string> faults_;
  Subscription frames_, tapped_, answered_;
};
