#pragma once

#include "engine/Node.h"
#include "rules/Items.h"

// What a box holds, before it is opened: rows of small awards below their headings. It hangs from
// its origin, in the middle. Empty for items that hold nothing.
class ItemContentView : public Node {
 public:
  ItemContentView(const ItemModel& item, float width);

  float height() const { return height_; }

 private:
  void add(const std::string& heading, const AwardList& awards);

  size_t inRow_;
  float height_ = 0;
};
