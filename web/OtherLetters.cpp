#include "OtherLetters.h"

#include <SDL.h>
#include <emscripten.h>

#include "engine/Fonts.h"

EM_JS(void, drawOtherLetter, (uint8_t * image, int side, int pixels, int outline, char32_t letter),
      { HEAPU8.set(drawLetter(String.fromCodePoint(letter), side, pixels, outline), image); });

void useOtherLetters() {
  fonts().drawOther = [](int pixels, int outline, char32_t letter) {
    const int side = pixels * 3 / 2 + 2 * outline;
    SDL_Surface* image =
        SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_ABGR8888);
    drawOtherLetter(static_cast<uint8_t*>(image->pixels), side, pixels, outline, letter);
    return image;
  };
}
