#include <SDL.h>
#include <emscripten.h>
#include <emscripten/html5.h>

#include <cstdio>

#include "App.h"
#include "Keyboard.h"
#include "OtherLetters.h"
#include "engine/ImageFile.h"
#include "widget/ViewStack.h"

namespace {

// What the player reads while there is no game, or none any more.
void notice(const std::string& text) {
  EM_ASM({ document.getElementById("notice").textContent = UTF8ToString($0); }, text.c_str());
}

// The game can't even say it in its own window.
void giveUp(const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  notice("游戏出了问题，请重新打开本页。");
}

App* app = nullptr;

// The first screen appears with its pictures, or without those that the server doesn't bring.
void showWhenWhole() {
  static bool shown = false;
  if (shown || views().find("Loading")) return;
  if (imagesAreComing() && !EM_ASM_INT({ return lacksForGood; })) return;
  shown = true;
  EM_ASM({ showGame(); });
  notice("");
}

}  // namespace

// Called before each picture that the browser shows, whether anything moves or not; and at once
// when a finger is lifted, for a keyboard may open only then.
extern "C" EMSCRIPTEN_KEEPALIVE bool frame() {
  try {
    if (app) {
      app->frame();
      showWhenWhole();
    }
    followFocus();
  } catch (const std::exception& error) {
    giveUp(error);
    app = nullptr;  // it stands as it is
  }
  return app;
}

// The back button of a phone.
extern "C" EMSCRIPTEN_KEEPALIVE void back() {
  SDL_Event event{};
  event.type = SDL_KEYDOWN;
  event.key.keysym.sym = SDLK_AC_BACK;
  SDL_PushEvent(&event);
}

int main(int, char** words) {
  SDL_SetHint(SDL_HINT_EMSCRIPTEN_KEYBOARD_ELEMENT, "#canvas");
  try {
    // It plays on after main() has ended, until the page is closed.
    app = new App({.home = "/", .profile = "/profile", .server = words[1]});
    // SDL would draw by itself then, but the browser's pictures go to its graphics.
    if (!EM_ASM_INT({ return !!GLctx; })) {
      app = nullptr;
      notice("这个浏览器没有图形加速（WebGL），显示不了游戏。请换一个浏览器打开本页。");
      return 0;
    }
    useOtherLetters();
    emscripten_request_animation_frame_loop([](double, void*) { return frame(); }, nullptr);
  } catch (const std::exception& error) {
    giveUp(error);
  }
}
