#include "engine/Fonts.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

// Others would show as crossed boxes.
TEST(Fonts, HaveEveryLetterOfTheTextsThatComeWithTheGame) {
  char* base = SDL_GetBasePath();
  const auto texts = std::filesystem::path(base) / "res";
  SDL_free(base);
  int checked = 0;
  using Walk = std::filesystem::recursive_directory_iterator;
  for (const auto& entry :
       Walk(texts, std::filesystem::directory_options::follow_directory_symlink)) {
    if (!entry.is_regular_file()) continue;
    std::ifstream file(entry.path());
    const std::string text{std::istreambuf_iterator(file), {}};
    for (const char32_t letter : letters(text)) {
      if (letter < 0x80) continue;
      ++checked;
      if (!fonts().has(FontFace::Regular, letter))
        ADD_FAILURE() << entry.path() << " has " << utf8({&letter, 1});
    }
  }
  EXPECT_GT(checked, 100'000);
}

}  // namespace
