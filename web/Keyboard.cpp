#include "Keyboard.h"

#include <emscripten.h>

#include <utility>

#include "engine/TextField.h"

// See Keyboard.js.
EM_JS(void, beginTyping, (const char* text, bool secret, bool lines),
      { keyboard.open(UTF8ToString(text), secret, lines); });
EM_JS(void, endTyping, (), { keyboard.close(); });

extern "C" {

// Gives what the field has taken of it.
EMSCRIPTEN_KEEPALIVE const char* typed(const char* text) {
  static std::string taken;
  constexpr int all = 1 << 20;
  taken = text;
  if (TextField* field = TextField::focused()) {
    field->moveCaret(all);
    field->erase(all);
    field->type(text);
    taken = field->text();
  }
  return taken.c_str();
}

EMSCRIPTEN_KEEPALIVE void typedAll(bool enter) {
  TextField* field = TextField::focused();
  if (field && enter)
    field->enter();
  else
    TextField::unfocus();
}
}

void followFocus() {
  static const TextField* followed = nullptr;
  const TextField* field = TextField::focused();
  if (std::exchange(followed, field) == field) return;
  if (field)
    beginTyping(field->text().c_str(), field->password(), field->multiline());
  else
    endTyping();
}
