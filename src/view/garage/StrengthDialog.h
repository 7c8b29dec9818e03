#pragma once

#include <vector>

#include "rules/garage/TankStrength.h"
#include "view/template/ListDialog.h"

// Where a tank's strength comes from, a line for each source.
class StrengthDialog : public ListDialog {
 public:
  explicit StrengthDialog(TankId tank);

 private:
  std::vector<StrengthSource> sources_;
};
