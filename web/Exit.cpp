#include "engine/Exit.h"

#include <emscripten.h>

EM_JS(void, leavePage, (), { leave(); });

void exitGame() {
  leavePage();
}

void restartGame() {
  EM_ASM({ loadAnew(); });
}
