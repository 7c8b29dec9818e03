#include "engine/Clipboard.h"

#include <SDL.h>

bool copyText(const std::string& text) {
  return SDL_SetClipboardText(text.c_str()) == 0;
}
