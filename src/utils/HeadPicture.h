#pragma once

#include <string>

// A commander's portrait, 1 to 4.
inline std::string headPicture(int head) {
  return "Resources/user/icon_head_" + std::to_string(head) + ".png";
}
