#pragma once

#include <functional>
#include <span>
#include <string>

#include "rules/Account.h"
#include "view/BaseItem.h"

std::string districtName(const DistrictInfo& district);    // "12服  第26军团"
std::string districtStatus(const DistrictInfo& district);  // "（火爆）"

// A row of the district list: one or two districts side by side.
class DistrictCell : public BaseItem {
 public:
  static constexpr Size box{695, 86};
  static constexpr float nameWidth = 205;  // leaves room for the status
  DistrictCell(std::span<const DistrictInfo> districts, const std::function<void(int)>& pick);
};
