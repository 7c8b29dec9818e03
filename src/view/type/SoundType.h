#pragma once

#include <array>
#include <string_view>

// Music and sounds. Each is a file of `sound/`, in the same order in `soundNames`.
enum class SoundType {
  // Music that goes on until another begins.
  City,
  Campaign,
  Battle,
  // Music that ends.
  Victory,
  Defeat,
  // What lies over it.
  Button,
  Gun,
  Hit,
  Explosion,
  Card,
  Coin,
  Claim,
};

inline constexpr std::array<std::string_view, 12> soundNames{
    "city", "campaign", "battle",    "victory", "defeat", "button",
    "gun",  "hit",      "explosion", "card",    "coin",   "claim"};
