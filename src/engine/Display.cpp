#include "engine/Display.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <mutex>
#include <stdexcept>

#include "engine/Canvas.h"
#include "engine/Clipboard.h"
#include "engine/ImageFile.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"
#include "engine/Widget.h"

namespace {

constexpr Size kCanvas{1080, 720};  // part of the stage that is always visible
constexpr float kWidest = 1280;     // width of full backgrounds
constexpr int kTitleBar = 40;

constexpr float kFrame = 1 / 60.f;
constexpr float kLongestFrame = 0.05f;

Display* instance = nullptr;
std::mutex instanceMutex;  // other threads may call wake()

void setInstance(Display* display) {
  const std::lock_guard lock(instanceMutex);
  instance = display;
}

}  // namespace

struct Display::Window {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  SDL_Surface* surface = nullptr;  // drawn on instead of a window
  const TextField* typing = nullptr;
  SDL_Rect typingPlace{};
  bool vsync = false;

  ~Window() {
    if (renderer) SDL_DestroyRenderer(renderer);
    if (window) SDL_DestroyWindow(window);
    if (surface) SDL_FreeSurface(surface);
    SDL_Quit();
  }
  Size pixels() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    return {float(width), float(height)};
  }
};

Display::Display(const Options& options) : window_(std::make_unique<Window>()) {
  if (options.hidden) SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");  // the first finger; others don't disturb it
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  // A game left open, even minimized, would keep the computer from locking and sleeping.
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (SDL_Init(SDL_INIT_VIDEO) != 0) {
    throw std::runtime_error("There is no display to show the game on: " +
                             std::string(SDL_GetError()));
  }
  if (options.hidden) {
    resize(options.width, options.height);
  } else {
    // Without a screen SDL falls back on an invisible one.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
      throw std::runtime_error("There is no display to show the game on");
    }
    // Where the window wouldn't fit with its title bar, it fills the screen.
    SDL_Rect room{0, 0, options.width, options.height + kTitleBar};
    SDL_GetDisplayUsableBounds(0, &room);
    const int width = std::min(options.width, room.w);
    const int height = std::min(options.height, room.h - kTitleBar);
    const bool fits = width == options.width && height == options.height;
    window_->window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         width, height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window_->window) {
      window_->renderer = SDL_CreateRenderer(window_->window, -1, SDL_RENDERER_PRESENTVSYNC);
    }
    if (!window_->renderer) {
      throw std::runtime_error("The game's window can't be opened: " + std::string(SDL_GetError()));
    }
    // Not by a flag of the new window: Wayland may end a game whose first picture has another size.
    if (!fits) SDL_MaximizeWindow(window_->window);
    SDL_RendererInfo info;
    SDL_GetRendererInfo(window_->renderer, &info);
    window_->vsync = info.flags & SDL_RENDERER_PRESENTVSYNC;
    canvas_ = std::make_unique<Canvas>(window_->renderer);
    fit();
  }
  SDL_StopTextInput();
  setInstance(this);
}

Display::~Display() {
  stage_.removeChildren();
  Node::clearRemoved();
  canvas_.reset();
  setInstance(nullptr);
}

Display& Display::get() {
  if (!instance) throw std::logic_error("no display stands");
  return *instance;
}

void Display::resize(int width, int height) {
  if (window_->window) {
    SDL_SetWindowSize(window_->window, width, height);
  } else {
    canvas_.reset();
    if (window_->renderer) SDL_DestroyRenderer(window_->renderer);
    if (window_->surface) SDL_FreeSurface(window_->surface);
    window_->surface =
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    window_->renderer = SDL_CreateSoftwareRenderer(window_->surface);
    if (!window_->renderer) throw std::runtime_error("No picture of that size can be drawn");
    canvas_ = std::make_unique<Canvas>(window_->renderer);
  }
  fit();
}

void Display::fit() {
  const Size pixels = window_->pixels();
  if (pixels.width <= 0 || pixels.height <= 0) return;  // minimized, on some systems
  scale_ = std::min(pixels.width / kCanvas.width, pixels.height / kCanvas.height);
  const Size all{pixels.width / scale_, pixels.height / scale_};
  const float width = std::min(all.width, kWidest);
  const Vec2 corner{(all.width - width) / 2, (all.height - kCanvas.height) / 2};
  screen_ = {-corner.x, -corner.y, all.width, all.height};
  stage_.setSize({width, kCanvas.height});
  stage_.setPosition(corner);
  Node::changed();
  resized();
}

float Display::density() const {
  int points = 0;
  if (window_->window) SDL_GetWindowSize(window_->window, &points, nullptr);
  return points > 0 ? window_->pixels().width / float(points) : 1;
}

Vec2 Display::toScreen(float x, float y) const {
  const float unit = density() / scale_;
  return {x * unit, screen_.height - y * unit};
}

void Display::takeInput() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT:
        running_ = false;
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) fit();
        // Where the finger is lifted now isn't told any more.
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) touches().cancel();
        if (event.window.event == SDL_WINDOWEVENT_EXPOSED) Node::changed();
        break;
      case SDL_RENDER_DEVICE_RESET:
        // A reset device has lost all textures.
        canvas_ = std::make_unique<Canvas>(window_->renderer);
        Node::changed();
        break;
      case SDL_APP_LOWMEMORY:
        canvas_->forgetUnshown(0);
        break;

      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
          const Vec2 position = toScreen(float(event.button.x), float(event.button.y));
          if (TouchRouter::at(stage_, position) != TextField::focused()) TextField::unfocus();
          touches().began(stage_, position);
        }
        break;
      case SDL_MOUSEMOTION:
        touches().moved(toScreen(float(event.motion.x), float(event.motion.y)));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
          touches().ended(toScreen(float(event.button.x), float(event.button.y)));
        }
        break;
      case SDL_MOUSEWHEEL:
        TouchRouter::wheel(stage_, toScreen(float(event.wheel.mouseX), float(event.wheel.mouseY)),
                           {event.wheel.preciseX, event.wheel.preciseY});
        break;

      case SDL_TEXTINPUT:
        if (auto* field = TextField::focused()) field->type(event.text.text);
        break;
      case SDL_TEXTEDITING:
        if (auto* field = TextField::focused()) {
          field->compose(event.edit.text, event.edit.start, event.edit.length);
        }
        break;
      case SDL_TEXTEDITING_EXT:
        if (auto* field = TextField::focused()) {
          field->compose(event.editExt.text, event.editExt.start, event.editExt.length);
        }
        SDL_free(event.editExt.text);
        break;
      case SDL_KEYDOWN:
        press(event.key.keysym);
        break;
    }
  }
  followFocus();
}

void Display::press(SDL_Keysym key) {
  constexpr int kAll = 1 << 20;
  auto* field = TextField::focused();
  const bool back = key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK;
  if (!field) {
    if (back && onBack) onBack();
    return;
  }
  if (back) return TextField::unfocus();
  switch (key.sym) {
    case SDLK_BACKSPACE:
      return field->erase(1);
    case SDLK_DELETE:
      return field->erase(-1);
    case SDLK_LEFT:
      return field->moveCaret(-1);
    case SDLK_RIGHT:
      return field->moveCaret(1);
    case SDLK_HOME:
      return field->moveCaret(-kAll);
    case SDLK_END:
      return field->moveCaret(kAll);
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return field->enter();
    case SDLK_TAB:
      return TextField::focusNext(stage_);
  }
  if (!(key.mod & (KMOD_CTRL | KMOD_GUI))) return;
  switch (key.sym) {
    case SDLK_a:
      return field->chooseAll();
    case SDLK_c:
      if (const std::string chosen = field->chosen(); !chosen.empty()) copyText(chosen);
      return;
    case SDLK_v:
      if (char* copied = SDL_GetClipboardText()) {
        field->type(copied);
        SDL_free(copied);
      }
  }
}

// The keyboard of a phone comes with the focus and goes with it.
void Display::followFocus() {
  auto* field = TextField::focused();
  if (field && !field->standsIn(stage_)) TextField::unfocus();
  // The player has put it away himself.
  if (field && window_->typing == field && !SDL_IsTextInputActive()) TextField::unfocus();
  field = TextField::focused();
  if (!field) {
    if (std::exchange(window_->typing, nullptr)) SDL_StopTextInput();
    return;
  }
  // The screen moves up until this place is free, and an input method shows its choices below it.
  const Transform place = field->toScreen();
  const Rect caret = field->caretBox();
  const Vec2 top = place({caret.x, field->size().height}), bottom = place({caret.x, 0});
  const float unit = scale_ / density();
  const SDL_Rect box{int(top.x * unit), int((screen_.height - top.y) * unit), 2,
                     int((top.y - bottom.y) * unit)};
  if (!SDL_RectEquals(&box, &window_->typingPlace)) {
    window_->typingPlace = box;
    SDL_SetTextInputRect(&box);
  }
  if (std::exchange(window_->typing, field) != field) SDL_StartTextInput();
}

bool Display::draw() {
  if (drawn_ == Node::changes()) return false;
  // A hidden app draws nothing: no player sees it, and phones forbid it.
  if (window_->window && SDL_GetWindowFlags(window_->window) & SDL_WINDOW_MINIMIZED) return false;
  drawn_ = Node::changes();
  beginFrame();
  canvas_->begin(window_->pixels(), scale_);
  stage_.draw(*canvas_, {}, {});
  canvas_->end();
  SDL_RenderPresent(window_->renderer);
  return true;
}

void Display::step(float seconds) {
  // Time first: what the input begins starts with the next frame.
  ticker().advance(seconds);
  takeInput();
  if (onFrame) onFrame();
  Node::clearRemoved();
}

float Display::frame() {
  const auto now = [] {
    return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency());
  };
  const double start = now();
  if (begun_ == 0) begun_ = start;
  // Neither a picture that loads slowly nor a phone that slept makes an animation jump.
  step(std::min(float(start - begun_), asleep_ + kLongestFrame));
  begun_ = start;
  const bool waited = draw() && window_->vsync;
  asleep_ = ticker().idleFor();
  if (!waited) asleep_ = std::max(asleep_, kFrame - float(now() - start));
  // Where SDL polls, a longer wait costs more and more: its queue grows until it returns.
  return asleep_ = std::clamp(asleep_, 0.f, 1.f);
}

void Display::run() {
  running_ = true;
  while (running_) {
    const float pause = frame();
    if (pause > 0) SDL_WaitEventTimeout(nullptr, int(std::ceil(pause * 1000)));
  }
}

void Display::wake() {
  const std::lock_guard lock(instanceMutex);
  SDL_Event event{};
  event.type = SDL_USEREVENT;
  if (instance) SDL_PushEvent(&event);
}

void Display::savePicture(const std::filesystem::path& path) {
  if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
  Node::changed();
  draw();
  const Size pixels = window_->pixels();
  SDL_Surface* image = SDL_CreateRGBSurfaceWithFormat(0, int(pixels.width), int(pixels.height), 32,
                                                      SDL_PIXELFORMAT_ARGB8888);
  const bool saved = SDL_RenderReadPixels(window_->renderer, nullptr, SDL_PIXELFORMAT_ARGB8888,
                                          image->pixels, image->pitch) == 0 &&
                     saveImage(image, path);
  SDL_FreeSurface(image);
  if (!saved) throw std::runtime_error("The picture can't be saved: " + path.string());
}
