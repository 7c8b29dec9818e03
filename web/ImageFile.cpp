#include "engine/ImageFile.h"

#include <SDL.h>
#include <emscripten.h>

#include "engine/Node.h"

// See ImageFile.js.
EM_JS(int, imageWidth, (const char* file), { return images.width(UTF8ToString(file)); });
EM_JS(int, imageHeight, (const char* file), { return images.there[UTF8ToString(file)].height; });
EM_JS(void, drawImage, (const char* file), { images.draw(UTF8ToString(file)); });

namespace {
bool lacking = false;  // whether the last frame had to do without one
}

extern "C" EMSCRIPTEN_KEEPALIVE void imageArrived() {
  Node::changed();
}

std::optional<SDL_Texture*> readImage(SDL_Renderer* renderer, const std::filesystem::path& file) {
  const int width = imageWidth(file.c_str());
  if (width < 0) {
    lacking = true;
    return {};
  }
  if (width == 0) return nullptr;
  SDL_Texture* texture =
      SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, width,
                        imageHeight(file.c_str()));
  SDL_GL_BindTexture(texture, nullptr, nullptr);
  drawImage(file.c_str());
  SDL_GL_UnbindTexture(texture);
  return texture;
}

bool imagesAreComing() {
  return EM_ASM_INT({ return images.coming() || images.drawn > 0; });
}

void beginFrame() {
  lacking = false;
}

bool imagesAreStuck() {
  return lacking && EM_ASM_INT({ return images.stuck(); });
}

// Weak phones close a page that takes much more than 150 MB; the next screen's come before the last
// one's go.
size_t imageMemory() {
  return 100 << 20;
}

bool saveImage(SDL_Surface*, const std::filesystem::path&) {
  return false;
}
