#pragma once

#include "rules/AwardEntry.h"
#include "view/BaseItem.h"

// One kind of thing in the depot, with what can be done to it.
class StorageCell : public BaseItem {
 public:
  StorageCell(const AwardEntry& thing, const std::string& count, const std::string& description);

  Button& use() { return use_; }
  Button& sale() { return sale_; }

 private:
  Button& use_ = find<Button>("useBtn");
  Button& sale_ = find<Button>("saleBtn");
};
