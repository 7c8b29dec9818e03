#include "engine/Canvas.h"

#include <SDL.h>

#include <algorithm>
#include <deque>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/ImageFile.h"
#include "engine/Log.h"
#include "engine/Pictures.h"

namespace {

constexpr int kPage = 1024;                // width and height of a page of letters
constexpr float kLargestTurned = 1 << 28;  // see below
constexpr size_t kPages = 12;              // with more pages, all letters are drawn anew

struct Image {
  SDL_Texture* texture = nullptr;
  Size size{1, 1};
  uint64_t lastFrame = 0;
  size_t bytes() const { return size_t(size.width) * size_t(size.height) * 4; }
};

struct Glyph {
  size_t page = 0;
  Rect place;   // position on the page; empty for a blank
  Vec2 offset;  // from the pen, y downwards
};

struct GlyphKey {
  char32_t letter;
  uint16_t pixels;
  uint8_t outline, face;
  friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
};

struct GlyphHash {
  size_t operator()(const GlyphKey& key) const {
    return (uint64_t(key.letter) << 32 | size_t(key.pixels) << 16 | key.outline << 8 | key.face) *
               0x9E3779B97F4A7C15u >>
           7;
  }
};

}  // namespace

struct Canvas::Renderer {
  SDL_Renderer* renderer;
  bool isSoftware = false;
  float scale = 1;
  Transform screen;  // transform from units, y up, to pixels, y down
  uint64_t frame = 0;

  std::deque<Image> images;  // index: Picture::image

  std::deque<Image> pages;
  std::unordered_map<GlyphKey, Glyph, GlyphHash> glyphs;
  int shelfX = 0, shelfY = 0, shelfHeight = 0;

  const Image* current = nullptr;  // image of the queued quads
  bool isShining = false;
  std::vector<SDL_Vertex> vertices;
  std::vector<int> indices;  // two triangles for each quad: the same for every picture
  int calls = 0, lastCalls = 0;
  std::vector<SDL_Rect> clips;

  ~Renderer() {
    if (!renderer) return;
    for (const Image& image : images) SDL_DestroyTexture(image.texture);
    for (const Image& page : pages) SDL_DestroyTexture(page.texture);
  }

  void flush() {
    if (vertices.empty()) return;
    ++calls;
    const size_t corners = vertices.size() / 4 * 6;
    while (indices.size() < corners) {
      const int first = int(indices.size()) / 6 * 4;
      for (const int i : {0, 1, 2, 0, 2, 3}) indices.push_back(first + i);
    }
    if (renderer) {
      if (isShining) SDL_SetTextureBlendMode(current->texture, SDL_BLENDMODE_ADD);
      SDL_RenderGeometry(renderer, current->texture, vertices.data(), int(vertices.size()),
                         indices.data(), int(corners));
      if (isShining) SDL_SetTextureBlendMode(current->texture, SDL_BLENDMODE_BLEND);
    }
    vertices.clear();
  }

  // Draws a part of an image from a corner on, along the two sides that meet there, in pixels.
  void quad(const Image& image, Rect source, Vec2 corner, Vec2 right, Vec2 down, Color color) {
    if (color.a == 0 || (renderer && !image.texture)) return;
    // SDL's software renderer overflows on large triangles, which it uses for everything that isn't
    // upright, and reads outside the image: they are split.
    if (isSoftware && (right.y != 0 || down.x != 0 || right.x < 0 || down.y < 0)) {
      const bool across = right.length() > down.length();
      const float far = std::max(source.x + source.width, source.y + source.height);
      if (right.length() * down.length() * far > kLargestTurned) {
        const Rect half{source.x, source.y, across ? source.width / 2 : source.width,
                        across ? source.height : source.height / 2};
        const Vec2 way = (across ? right : down) * 0.5f;
        if (across)
          right = way;
        else
          down = way;
        quad(image, half, corner, right, down, color);
        const Vec2 rest = across ? Vec2{half.width, 0} : Vec2{0, half.height};
        return quad(image, {source.x + rest.x, source.y + rest.y, half.width, half.height},
                    corner + way, right, down, color);
      }
    }
    if (&image != current) {
      flush();
      current = &image;
    }
    const float u0 = source.x / image.size.width, v0 = source.y / image.size.height;
    const float u1 = u0 + source.width / image.size.width;
    const float v1 = v0 + source.height / image.size.height;
    const auto vertex = [&](Vec2 p, float u, float v) {
      return SDL_Vertex{{p.x, p.y}, {color.r, color.g, color.b, color.a}, {u, v}};
    };
    const SDL_Vertex four[] = {vertex(corner, u0, v0), vertex(corner + right, u1, v0),
                               vertex(corner + right + down, u1, v1),
                               vertex(corner + down, u0, v1)};
    vertices.insert(vertices.end(), std::begin(four), std::end(four));
  }

  void quad(const Image& image, Rect source, Rect box, const Transform& transform, Color color) {
    const Transform t = screen * transform;
    quad(image, source, t({box.x, box.y + box.height}), {t.a * box.width, t.b * box.width},
         {-t.c * box.height, -t.d * box.height}, color);
  }

  const Image& imageOf(const Picture& picture) {
    const auto number = size_t(picture.image);
    if (number >= images.size()) images.resize(number + 1);
    Image& image = images[number];
    image.lastFrame = frame;
    if (!image.texture && renderer) load(image, pictures().file(picture.image));
    return image;
  }

  void load(Image& image, const std::filesystem::path& file) {
    const auto found = readImage(renderer, file);
    if (!found) return;
    image.texture = *found;
    if (!image.texture) {
      warn("the picture file can't be read: " + file.string());
      const uint32_t grey = 0xFF808080;
      image.texture =
          SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, 1, 1);
      SDL_UpdateTexture(image.texture, nullptr, &grey, 4);
    }
    int width = 1, height = 1;
    SDL_QueryTexture(image.texture, nullptr, nullptr, &width, &height);
    image.size = {float(width), float(height)};
    SDL_SetTextureBlendMode(image.texture, SDL_BLENDMODE_BLEND);
  }

  void newPage() {
    Image page;
    page.size = {kPage, kPage};
    if (renderer) {
      page.texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                       kPage, kPage);
      const std::vector<uint32_t> clear(size_t(kPage) * kPage, 0x00FFFFFF);
      SDL_UpdateTexture(page.texture, nullptr, clear.data(), kPage * 4);
      SDL_SetTextureBlendMode(page.texture, SDL_BLENDMODE_BLEND);
      if (pages.empty()) {  // plain rectangles are drawn with a white corner of the first page
        const std::vector<uint32_t> white(16, 0xFFFFFFFF);
        const SDL_Rect corner{0, 0, 4, 4};
        SDL_UpdateTexture(page.texture, &corner, white.data(), 16);
      }
    }
    shelfX = pages.empty() ? 6 : 0;
    shelfY = shelfHeight = 0;
    pages.push_back(page);
  }

  Glyph make(const GlyphKey& key) {
    const auto drawn = fonts().draw(FontFace(key.face), key.pixels, key.outline, key.letter);
    if (!drawn.image) return {};
    const int width = drawn.image->w, height = drawn.image->h;
    if (shelfX + width + 1 > kPage) {
      shelfX = 0;
      shelfY += shelfHeight;
      shelfHeight = 0;
    }
    if (shelfY + height + 1 > kPage) newPage();
    const SDL_Rect place{shelfX, shelfY, width, height};
    if (renderer) {
      SDL_UpdateTexture(pages.back().texture, &place, drawn.image->pixels, drawn.image->pitch);
    }
    SDL_FreeSurface(drawn.image);
    shelfX += width + 1;
    shelfHeight = std::max(shelfHeight, height + 1);
    return {pages.size() - 1,
            {float(place.x), float(place.y), float(width), float(height)},
            drawn.offset};
  }

  const Glyph& glyph(const GlyphKey& key) {
    const auto found = glyphs.find(key);
    return found != glyphs.end() ? found->second : glyphs.emplace(key, make(key)).first->second;
  }

  void clipToTop() {
    if (!renderer) return;
    SDL_RenderSetClipRect(renderer, clips.empty() ? nullptr : &clips.back());
  }
};

Canvas::Canvas(SDL_Renderer* renderer) : to_(std::make_unique<Renderer>()) {
  to_->renderer = renderer;
  SDL_RendererInfo info{};
  if (renderer && SDL_GetRendererInfo(renderer, &info) == 0)
    to_->isSoftware = info.flags & SDL_RENDERER_SOFTWARE;
}
Canvas::~Canvas() = default;

void Canvas::begin(Size pixels, float scale) {
  Renderer& to = *to_;
  ++to.frame;
  if (to.scale != scale || to.pages.size() > kPages) {
    for (Image& page : to.pages) {
      if (page.texture) SDL_DestroyTexture(page.texture);
    }
    to.pages.clear();
    to.glyphs.clear();
  }
  if (to.pages.empty()) to.newPage();
  to.scale = scale;
  to.screen = {scale, 0, 0, -scale, 0, pixels.height};
  to.calls = 0;
  to.current = nullptr;
  if (!to.renderer) return;
  SDL_SetRenderDrawColor(to.renderer, 0, 0, 0, 255);
  SDL_RenderClear(to.renderer);
}

void Canvas::end() {
  to_->flush();
  to_->lastCalls = to_->calls;
  forgetUnshown(imageMemory());
}

void Canvas::forgetUnshown(size_t keptBytes) {
  size_t bytes = to_->pages.size() * kPage * kPage * 4;
  std::vector<Image*> unshown;
  for (Image& image : to_->images) {
    if (!image.texture) continue;
    bytes += image.bytes();
    if (image.lastFrame != to_->frame) unshown.push_back(&image);
  }
  if (bytes <= keptBytes) return;
  std::sort(unshown.begin(), unshown.end(),
            [](const Image* a, const Image* b) { return a->lastFrame < b->lastFrame; });
  for (Image* image : unshown) {
    bytes -= image->bytes();
    SDL_DestroyTexture(std::exchange(image->texture, nullptr));
    if (bytes <= keptBytes) return;
  }
}

int Canvas::drawCalls() const {
  return to_->lastCalls;
}

void Canvas::picture(const Picture& picture, Rect part, Rect box, const Transform& transform,
                     Color tint, bool joined) {
  if (picture.image < 0) {
    fill(box, transform, Color{160, 80, 160, 200} * tint);
    return;
  }
  const float density = picture.density;
  const Rect source{picture.corner.x + part.x * density, picture.corner.y + part.y * density,
                    part.width * density, part.height * density};
  const Image& image = to_->imageOf(picture);
  const Transform t = to_->screen * transform;
  if (!joined || t.b != 0 || t.c != 0) return to_->quad(image, source, box, transform, tint);
  // Halves are common, and must go the same way for neighbours that differ by a rounding error.
  const auto whole = [](float pixel) { return std::floor(pixel + 0.49f); };
  const auto pixel = [&](float x, float y) {
    const Vec2 point = t({x, y});
    return Vec2{whole(point.x), whole(point.y)};
  };
  const Vec2 from = pixel(box.x, box.y + box.height), to = pixel(box.x + box.width, box.y);
  to_->quad(image, source, from, {to.x - from.x, 0}, {0, to.y - from.y}, tint);
}

void Canvas::fill(Rect box, const Transform& transform, Color color) {
  to_->quad(to_->pages.front(), {1, 1, 2, 2}, box, transform, color);
}

void Canvas::setShining(bool isShining) {
  to_->flush();
  to_->isShining = isShining;
}

void Canvas::letter(FontFace face, float size, int outline, char32_t letter, Vec2 pen,
                    const Transform& transform, Color color) {
  const Transform t = to_->screen * transform;
  // Drawn as large as it is shown, in steps: what grows or shrinks takes its nearest size.
  const float zoom = std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c));
  if (zoom == 0) return;
  const bool isUsual = zoom > 0.85f && zoom < 1.18f;  // the nearest step is 1
  const float step = isUsual ? 1 : std::exp2(std::round(2 * std::log2(zoom)) / 2);
  const float scale = to_->scale * step;
  const auto pixels = uint16_t(std::clamp(std::lround(size * scale), 6l, 400l));
  const auto line = uint8_t(outline ? std::max(1l, std::lround(float(outline) * scale)) : 0);
  const Glyph& glyph = to_->glyph({letter, pixels, line, uint8_t(face)});
  if (glyph.place.width == 0) return;
  const Image& page = to_->pages[glyph.page];

  const float unit = size / float(pixels);  // one pixel of the letter's image
  const bool upright = t.b == 0 && t.c == 0 && t.a > 0 && t.d < 0;
  if (upright && std::abs(t.a * unit - 1) < 0.03f && std::abs(t.d * unit + 1) < 0.03f) {
    // Pixel for pixel, which is sharpest.
    const Vec2 at = t(pen) + glyph.offset;
    return to_->quad(page, glyph.place, {std::round(at.x), std::round(at.y)},
                     {glyph.place.width, 0}, {0, glyph.place.height}, color);
  }
  const Rect box{pen.x + glyph.offset.x * unit,
                 pen.y - (glyph.offset.y + glyph.place.height) * unit, glyph.place.width * unit,
                 glyph.place.height * unit};
  to_->quad(page, glyph.place, box, transform, color);
}

bool Canvas::pushClip(const Transform& transform, Size size) {
  const Transform t = to_->screen * transform;
  const Vec2 a = t({0, 0}), b = t({size.width, size.height});
  const int left = int(std::floor(std::min(a.x, b.x))), top = int(std::floor(std::min(a.y, b.y)));
  SDL_Rect clip{left, top, int(std::ceil(std::max(a.x, b.x))) - left,
                int(std::ceil(std::max(a.y, b.y))) - top};
  if (!to_->clips.empty() && !SDL_IntersectRect(&clip, &to_->clips.back(), &clip)) return false;
  if (clip.w <= 0 || clip.h <= 0) return false;
  to_->flush();
  to_->clips.push_back(clip);
  to_->clipToTop();
  return true;
}

void Canvas::popClip() {
  to_->flush();
  to_->clips.pop_back();
  to_->clipToTop();
}
