#include "Keyboard.h"

#include <emscripten.h>

#include <algorithm>
#include <utility>

#include "engine/Display.h"
#include "engine/Fonts.h"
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

// Gives what the field has taken of it. Only what differs is typed: what a full field refuses is
// the new, not its end.
EMSCRIPTEN_KEEPALIVE const char* typed(const char* text) {
  taken = text;
  if (TextField* field = TextField::focused()) {
    const std::u32string before = letters(field->text()), now = letters(text);
    const auto [old, fresh] = std::ranges::mismatch(before, now);
    const auto [oldEnd, freshEnd] = std::mismatch(before.rbegin(), std::reverse_iterator(old),
                                                  now.rbegin(), std::reverse_iterator(fresh));
    field->moveCaret(-int(before.size()));
    field->moveCaret(int(oldEnd.base() - before.begin()));
    field->erase(int(oldEnd.base() - old));
    field->type(utf8({fresh, freshEnd.base()}));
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
