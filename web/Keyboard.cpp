#include "Keyboard.h"

#include <emscripten.h>

#include <utility>

#include "engine/TextField.h"

EM_JS(void, beginTyping, (const char* text, bool secret), {
  const input = document.getElementById("typing");
  input.type = secret ? "password" : "text";
  input.value = UTF8ToString(text);
  input.hidden = false;
  input.focus();
});

EM_JS(void, endTyping, (), { document.getElementById("typing").hidden = true; });

extern "C" {
EMSCRIPTEN_KEEPALIVE void typed(const char* text) {
  constexpr int all = 1 << 20;
  TextField* field = TextField::focused();
  if (!field) return;
  field->moveCaret(all);
  field->erase(all);
  field->type(text);
}
EMSCRIPTEN_KEEPALIVE void typedAll() {
  TextField::unfocus();
}
}

void followFocus() {
  static const TextField* followed = nullptr;
  const TextField* field = TextField::focused();
  if (std::exchange(followed, field) == field) return;
  if (field)
    beginTyping(field->text().c_str(), field->password());
  else
    endTyping();
}
