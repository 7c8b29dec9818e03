#include "engine/Clipboard.h"

#include <emscripten.h>

EM_JS(bool, copyToPageClipboard, (const char* text),
      { return copyToClipboard(UTF8ToString(text)); });

bool copyText(const std::string& text) {
  return copyToPageClipboard(text.c_str());
}
