#pragma once

#include "rules/Attributes.h"
#include "view/BaseItem.h"

// The name of an attribute as a word picture, which ends at its origin.
class Attribute : public BaseItem {
 public:
  explicit Attribute(AttributeType type, bool ofAllTanks = false);
};
