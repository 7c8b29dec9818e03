#pragma once

#include <string>
#include <string_view>

#include "rules/ModuleType.h"

class BaseView;
class Node;

// Recharge and VIP privileges lead to each other. The way back is the way that one came: the other
// one opens over this one, unless it is what opened this one.
void openOrReturn(BaseView& from, std::string_view name, ModuleType module);

// Fills the lines and the bar, alike in two layouts, that tell what the next VIP level needs.
void showVipProgress(Node& layout, std::string_view barPrefix);
