#pragma once

#include <functional>

#include "rules/Time.h"
#include "view/BaseItem.h"

struct RareMineState;

// A rare mine with its holder, and how far it has filled.
class RareMineCell : public BaseItem {
 public:
  RareMineCell(const RareMineState& mine, Time now, std::function<void()> tapped);
};

const char* pictureOfRareMine(int mine);
