#pragma once

#include <string_view>

class Node;

// Fills the lines and the bar, alike in two layouts, that tell what the next VIP level needs.
void showVipProgress(Node& layout, std::string_view barPrefix);
