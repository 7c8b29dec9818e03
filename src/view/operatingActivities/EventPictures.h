#pragma once

#include <string>

// Where the pictures of an event's screen lie, by its name.
inline std::string eventTitle(const std::string& event) {
  return "Resources/operatingActivities/title/" + event + ".png";
}
inline std::string eventBanner(const std::string& event) {
  return "Resources/operatingActivities/banner/" + event + ".jpg";
}
inline std::string eventGround(const std::string& event) {
  return "Resources/operatingActivities/ground/" + event + ".jpg";
}
