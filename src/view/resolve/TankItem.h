#pragma once

#include "rules/Holdings.h"
#include "rules/QualityType.h"
#include "view/BaseItem.h"

// A tank or a piece of equipment in the list of what may be decomposed, with its tick.
class ResolveItem : public BaseItem {
 public:
  static constexpr Size cell{1042, 153};

  ResolveItem(TankId tank, const OwnedTank& state);
  explicit ResolveItem(const OwnedEquip& piece);

  void tick(bool ticked);
  void onTick(std::function<void()> handler);

 private:
  ResolveItem();
  void show(const std::string& name, QualityType quality, int level, int stars, int reforms);
};
