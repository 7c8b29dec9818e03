#pragma once

#include "engine/Node.h"
#include "rules/Items.h"

// What a box holds, or several of one kind, before they are opened: rows of small awards below
// their headings. It hangs from its origin, in the middle. Empty for items that hold nothing.
class ItemContentView : public Node {
 public:
  ItemContentView(const ItemModel& item, float width, int64_t count = 1);

  float height() const { return height_; }

 private:
  void add(const std::string& heading, const AwardList& awards);

  size_t inRow_;
  float height_ = 0;
};
