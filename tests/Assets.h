#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Fonts.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"

// The game's own pictures, fonts and layouts, found beside the test program.
class Assets : public testing::Environment {
 public:
  void SetUp() override {
    char* base = SDL_GetBasePath();
    const std::filesystem::path home = base;
    SDL_free(base);
    pictures().load(home / "Resources");
    fonts().load(home / "Resources");
    setLayoutFolder(home / "res" / "csd");
  }
};

// Included once in a test program.
inline const auto* const assets = testing::AddGlobalTestEnvironment(new Assets);
