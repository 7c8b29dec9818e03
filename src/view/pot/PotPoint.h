#pragma once

#include <functional>

#include "rules/AwardEntry.h"

class Node;

// One of the five pots of a meal, a part of the meal's layout.
class PotPoint {
 public:
  PotPoint(Node& pot, std::function<void()> open);
  void close();
  void open(const AwardList& award);

 private:
  Node& pot_;
};
