#include "engine/Exit.h"

#include "engine/Display.h"

void exitGame() {
  Display::get().quit();
}

void restartGame() {
  Display::get().restart();
}
