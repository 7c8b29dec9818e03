#pragma once

#include "rules/Holdings.h"
#include "view/BaseItem.h"

// A piece of equipment in a list, or the fragments of one.
class EquipInfoCell : public BaseItem {
 public:
  static constexpr Size cell{510, 156};
  static constexpr Vec2 origin{9.5f, 3};

  explicit EquipInfoCell(const OwnedEquip& piece);
  EquipInfoCell(EquipId fragment, int64_t count);

  void select(bool selected);
  void onClick(std::function<void()> handler) { face_.onClick(std::move(handler)); }

 private:
  explicit EquipInfoCell(EquipId kind);

  Widget& face_;
};
