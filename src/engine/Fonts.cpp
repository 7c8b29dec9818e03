#include "engine/Fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace {

// Advances are measured once at this size and scaled: a text is as wide on every screen.
constexpr int kMeasured = 64;

struct Box {
  int left, top, right, bottom;
};

// The part of a picture that isn't empty.
Box inked(const SDL_Surface& image) {
  Box box{image.w, image.h, 0, 0};
  for (int y = 0; y < image.h; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(image.pixels) +
                                                        y * image.pitch);
    for (int x = 0; x < image.w; ++x) {
      if (!(row[x] >> 24)) continue;
      box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1),
             std::max(box.bottom, y + 1)};
    }
  }
  return box;
}

// Control characters, variation selectors and skin tones.
bool unseen(char32_t letter) {
  return letter < ' ' || (letter >= 0x7F && letter < 0xA0) ||
         (letter >= 0x200B && letter < 0x2010) || (letter >= 0xFE00 && letter < 0xFE10) ||
         letter == 0xFEFF || (letter >= 0x1F3FB && letter < 0x1F400);
}

}  // namespace

struct Fonts::Faces {
  struct Face {
    TTF_Font* font = nullptr;
    int pixels = 0, outline = 0;
    std::unordered_map<char32_t, float> advances;

    TTF_Font* at(int size, int line) {
      if (pixels != size) TTF_SetFontSize(font, pixels = size);
      if (outline != line) TTF_SetFontOutline(font, outline = line);
      return font;
    }
  };
  Face faces[2];

  ~Faces() {
    for (const Face& face : faces) {
      if (face.font) TTF_CloseFont(face.font);
    }
  }
  Face& get(FontFace face) {
    Face& found = faces[int(face)];
    if (!found.font) throw std::runtime_error("The fonts aren't loaded");
    return found;
  }
};

Fonts::Fonts() = default;
Fonts::~Fonts() = default;

void Fonts::load(const std::filesystem::path& resources) {
  if (!TTF_WasInit() && TTF_Init() != 0) throw std::runtime_error(TTF_GetError());
  faces_ = std::make_unique<Faces>();
  const char* names[] = {"black_body_2.TTF", "black_body.TTF"};
  for (int i = 0; i < 2; ++i) {
    const auto path = resources / "font" / "ttf" / names[i];
    faces_->faces[i].font = TTF_OpenFont(path.c_str(), kMeasured);
    if (!faces_->faces[i].font)
      throw std::runtime_error("The font can't be used: " + path.string());
    TTF_SetFontHinting(faces_->faces[i].font, TTF_HINTING_NONE);
  }
}

bool Fonts::has(FontFace face, char32_t letter) {
  return TTF_GlyphIsProvided32(faces_->get(face).font, letter);
}

float Fonts::advance(FontFace face, float size, char32_t letter) {
  if (!faces_) throw std::runtime_error("The fonts aren't loaded");
  if (unseen(letter)) return 0;
  Faces::Face& from = faces_->get(face);
  auto found = from.advances.find(letter);
  if (found == from.advances.end()) {
    int advance = 0;
    TTF_GlyphMetrics32(from.at(kMeasured, 0), letter, nullptr, nullptr, nullptr, nullptr, &advance);
    found = from.advances.emplace(letter, float(advance) / kMeasured).first;
  }
  return found->second * size;
}

Fonts::Letter Fonts::draw(FontFace face, int pixels, int outline, char32_t letter) {
  if (unseen(letter)) return {nullptr, {}};
  Faces::Face& from = faces_->get(face);
  int left = 0, top = 0;
  TTF_GlyphMetrics32(from.at(pixels, 0), letter, &left, nullptr, nullptr, &top, nullptr);
  const bool isOther = drawOther && !has(face, letter);
  SDL_Surface* image =
      isOther ? drawOther(pixels, outline, letter)
              : TTF_RenderGlyph32_Blended(from.at(pixels, outline), letter, {255, 255, 255, 255});
  if (!image) return {nullptr, {}};
  const Box box = inked(*image);
  if (box.right <= box.left) {
    SDL_FreeSurface(image);
    return {nullptr, {}};
  }
  SDL_Surface* cut = SDL_CreateRGBSurfaceWithFormat(0, box.right - box.left, box.bottom - box.top,
                                                    32, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetSurfaceBlendMode(image, SDL_BLENDMODE_NONE);
  SDL_Rect source{box.left, box.top, cut->w, cut->h};
  SDL_BlitSurface(image, &source, cut, nullptr);
  SDL_FreeSurface(image);
  if (isOther) {
    left = box.left;
    top = pixels - box.top;
  }
  return {cut, {float(left - outline), float(-top - outline)}};
}

Fonts& fonts() {
  static Fonts instance;
  return instance;
}

char32_t nextLetter(std::string_view& text) {
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
  const uint8_t first = byte(0);
  const int length = first < 0x80    ? 1
                     : first >= 0xF0 ? 4
                     : first >= 0xE0 ? 3
                     : first >= 0xC0 ? 2
                                     : 0;
  char32_t letter = length == 1 ? first : first & (0x7F >> length);
  bool broken = length == 0;
  for (int i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) broken = true;
    letter = letter << 6 | (byte(i) & 0x3F);
  }
  text.remove_prefix(broken ? 1 : length);
  return broken ? U'\uFFFD' : letter;
}

std::u32string letters(std::string_view text) {
  std::u32string result;
  while (!text.empty()) result += nextLetter(text);
  return result;
}

std::string utf8(std::u32string_view text) {
  std::string result;
  for (const char32_t letter : text) {
    if (letter < 0x80) {
      result += char(letter);
      continue;
    }
    const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    result += char((more == 1 ? 0xC0 : more == 2 ? 0xE0 : 0xF0) | letter >> (6 * more));
    for (int i = more - 1; i >= 0; --i) result += char(0x80 | (letter >> (6 * i) & 0x3F));
  }
  return result;
}
