#include "Keyboard.h"

#include <emscripten.h>

#include <utility>

#include "engine/Display.h"
#include "engine/TextField.h"

// See Keyboard.js.
EM_JS(void, beginTyping, (const char* text, bool secret, bool lines),
      { keyboard.open(UTF8ToString(text), secret, lines); });
EM_JS(void, showTyped, (const char* text), { keyboard.input.value = UTF8ToString(text); });
EM_JS(void, endTyping, (), { keyboard.close(); });

namespace {
std::string taken;  // what the page's input and the field both hold
}

extern "C" {

// Gives what the field has taken of it.
EMSCRIPTEN_KEEPALIVE const char* typed(const char* text) {
  taken = text;
  if (TextField* field = TextField::focused()) {
    field->chooseAll();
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

EMSCRIPTEN_KEEPALIVE void typedTab() {
  TextField::focusNext(Display::get().stage());
}
}

void followFocus() {
  static const TextField* followed = nullptr;
  const TextField* field = TextField::focused();
  const bool isOther = std::exchange(followed, field) != field;
  if (!field) {
    if (isOther) endTyping();
    return;
  }
  if (!isOther && field->text() == taken) return;
  taken = field->text();
  if (isOther)
    beginTyping(taken.c_str(), field->password(), field->multiline());
  else
    showTyped(taken.c_str());  // such as nothing, once a line of chat is sent
}
