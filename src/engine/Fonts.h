#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/Geometry.h"

struct SDL_Surface;

enum class FontFace : uint8_t { Regular, Bold };  // black_body_2 and black_body in the layouts

// Letters: how wide they are, and how they look.
class Fonts {
 public:
  Fonts();
  ~Fonts();

  // Throws std::runtime_error if a font can't be used.
  void load(const std::filesystem::path& resources);

  bool has(FontFace face, char32_t letter);

  // Distance from this letter's pen position to the next one, in layout units.
  float advance(FontFace face, float size, char32_t letter);

  struct Letter {
    SDL_Surface* image;  // the caller frees it; null for a blank
    Vec2 offset;         // from the pen on the baseline to the top-left corner, y downwards
  };
  // `outline` is the width of the line around it; the letter itself is filled as well.
  Letter draw(FontFace face, int pixels, int outline, char32_t letter);

  // Draws a letter that the fonts lack, where the device has others. The image has room for the
  // outline around it, and its baseline is as far down as the letter is high.
  std::function<SDL_Surface*(int pixels, int outline, char32_t letter)> drawOther;

 private:
  struct Faces;
  std::unique_ptr<Faces> faces_;
};

Fonts& fonts();

// Decodes one letter of a UTF-8 text and advances; an invalid one reads as U+FFFD.
char32_t nextLetter(std::string_view& text);
std::u32string letters(std::string_view text);
std::string utf8(std::u32string_view text);
