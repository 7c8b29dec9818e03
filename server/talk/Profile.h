#pragma once

#include <source_location>

#include "rules/talk/Profile.h"
#include "server/Request.h"

// A feature's part of what others see in a player's profile:
//   const ProfilePart arena{[](Request& request, PlayerId player, Profile& profile) {
//     profile.place = ...;
//   }};
class ProfilePart {
 public:
  using Fill = void (*)(Request& request, PlayerId player, Profile& profile);
  explicit ProfilePart(Fill fill, std::source_location from = std::source_location::current());
};
