#pragma once

#include <string>
#include <string_view>

class Node;

// Fills the lines and the bar, alike in two layouts, that tell what the next VIP level needs.
void showVipProgress(Node& layout, std::string_view barPrefix);

// The picture behind the page of a level; some levels have their own.
std::string vipBackground(int level);
