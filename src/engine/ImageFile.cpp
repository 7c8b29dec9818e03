#include "engine/ImageFile.h"

#include <SDL_image.h>

std::optional<SDL_Texture*> readImage(SDL_Renderer* renderer, const std::filesystem::path& file) {
  return IMG_LoadTexture(renderer, file.c_str());
}

bool imagesAreComing() {
  return false;
}

bool imagesAreStuck() {
  return false;
}

void beginFrame() {}

size_t imageMemory() {
  return 256 << 20;
}

bool saveImage(SDL_Surface* image, const std::filesystem::path& file) {
  return (file.extension() == ".jpg" ? IMG_SaveJPG(image, file.c_str(), 95)
                                     : IMG_SavePNG(image, file.c_str())) == 0;
}
