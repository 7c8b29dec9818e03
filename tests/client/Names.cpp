#include "rules/Name.h"

#include <gtest/gtest.h>

#include "engine/Fonts.h"

namespace {

TEST(Names, HaveOnlyLettersThatTheFontsShow) {
  int letters = 0;
  for (char32_t letter = 0; letter < 0x110000; ++letter) {
    if (!isNameLetter(letter)) continue;
    ++letters;
    for (const FontFace face : {FontFace::Regular, FontFace::Bold}) {
      EXPECT_TRUE(fonts().has(face, letter)) << utf8({&letter, 1});
      EXPECT_GT(fonts().advance(face, 20, letter), 0) << utf8({&letter, 1});
    }
  }
  EXPECT_GT(letters, 20'000);
}

}  // namespace
