#include "engine/Display.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Canvas.h"
#include "engine/TextField.h"
#include "engine/Ticker.h"
#include "engine/Widget.h"

namespace {

constexpr Size kCanvas{1080, 720};  // what all of must be visible
constexpr float kWidest = 1280;     // as wide as full backgrounds are

Display* instance = nullptr;

}  // namespace

struct Display::Window {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  SDL_Surface* surface = nullptr;  // drawn on instead of a window
  bool typing = false;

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
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");
  if (SDL_Init(SDL_INIT_VIDEO) != 0) {
    throw std::runtime_error("There is no display to show the game on: " + std::string(SDL_GetError()));
  }
  if (options.hidden) {
    resize(options.width, options.height);
  } else {
    window_->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                       options.width, options.height,
                                       SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window_->window) {
      window_->renderer = SDL_CreateRenderer(window_->window, -1, SDL_RENDERER_PRESENTVSYNC);
    }
    if (!window_->renderer) {
      throw std::runtime_error("The game's window can't be opened: " + std::string(SDL_GetError()));
    }
    canvas_ = std::make_unique<Canvas>(window_->renderer);
    fit();
  }
  SDL_StopTextInput();
  instance = this;
}

Display::~Display() {
  stage_.removeChildren();
  Node::clearRemoved();
  canvas_.reset();
  instance = nullptr;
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
    window_->surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    window_->renderer = SDL_CreateSoftwareRenderer(window_->surface);
    if (!window_->renderer) throw std::runtime_error("No picture of that size can be drawn");
    canvas_ = std::make_unique<Canvas>(window_->renderer);
  }
  fit();
}

void Display::fit() {
  const Size pixels = window_->pixels();
  scale_ = std::min(pixels.width / kCanvas.width, pixels.height / kCanvas.height);
  const Size all{pixels.width / scale_, pixels.height / scale_};
  const float width = std::min(all.width, kWidest);
  const Vec2 corner{(all.width - width) / 2, (all.height - kCanvas.height) / 2};
  screen_ = {-corner.x, -corner.y, all.width, all.height};
  stage_.setSize({width, kCanvas.height});
  stage_.setPosition(corner);
  drawn_ = ~0ull;
  resized();
}

Vec2 Display::toStage(float x, float y) const {
  // Events come in the window's points, of which a dense screen has fewer than pixels.
  float density = 1;
  if (window_->window) {
    int points = 1;
    SDL_GetWindowSize(window_->window, &points, nullptr);
    density = window_->pixels().width / float(std::max(1, points));
  }
  return {x * density / scale_, screen_.height - y * density / scale_};
}

void Display::takeInput() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: running_ = false; break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) fit();
        if (event.window.event == SDL_WINDOWEVENT_EXPOSED) drawn_ = ~0ull;
        break;
      case SDL_RENDER_TARGETS_RESET:
      case SDL_RENDER_DEVICE_RESET:
        canvas_ = std::make_unique<Canvas>(window_->renderer);  // its images are gone
        drawn_ = ~0ull;
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        {
          const Vec2 position = toStage(float(event.button.x), float(event.button.y));
          if (TouchRouter::at(stage_, position) != TextField::focused()) TextField::unfocus();
          touches().began(stage_, position);
        }
        break;
      case SDL_MOUSEMOTION:
        touches().moved(toStage(float(event.motion.x), float(event.motion.y)));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
          touches().ended(toStage(float(event.button.x), float(event.button.y)));
        }
        break;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        touches().wheel(stage_, toStage(float(x), float(y)), {event.wheel.preciseX, event.wheel.preciseY});
        break;
      }
      case SDL_TEXTINPUT:
        if (auto* field = TextField::focused()) field->type(event.text.text);
        break;
      case SDL_TEXTEDITING:
        if (auto* field = TextField::focused()) field->compose(event.edit.text);
        break;
      case SDL_KEYDOWN: {
        const auto key = event.key.keysym.sym;
        auto* field = TextField::focused();
        if (field && key == SDLK_BACKSPACE) {
          field->erase();
        } else if (field && (key == SDLK_RETURN || key == SDLK_KP_ENTER)) {
          field->enter();
        } else if (field && key == SDLK_ESCAPE) {
          TextField::unfocus();
        } else if ((key == SDLK_ESCAPE || key == SDLK_AC_BACK) && onBack) {
          onBack();
        }
        break;
      }
    }
  }
  auto* field = TextField::focused();
  if (bool(field) != window_->typing) {
    window_->typing = bool(field);
    if (!field) return SDL_StopTextInput();
    const Rect box = field->bounds();
    SDL_Rect place{int(box.x * scale_), int((screen_.height - box.y - box.height) * scale_),
                   int(box.width * scale_), int(box.height * scale_)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
  }
}

void Display::draw() {
  if (drawn_ == Node::changes()) return;
  drawn_ = Node::changes();
  ++framesDrawn_;
  canvas_->begin(window_->pixels(), scale_);
  stage_.draw(*canvas_, {}, {});
  canvas_->end();
  SDL_RenderPresent(window_->renderer);
}

void Display::step(float seconds) {
  takeInput();
  if (onFrame) onFrame();
  ticker().advance(seconds);
  Node::clearRemoved();
  draw();
}

void Display::run() {
  running_ = true;
  uint64_t last = SDL_GetPerformanceCounter();
  while (running_) {
    takeInput();
    const float wanted = onFrame ? onFrame() : 60;
    const uint64_t now = SDL_GetPerformanceCounter();
    // After a pause (the phone slept) time goes on from where it stood.
    const float seconds = float(now - last) / float(SDL_GetPerformanceFrequency());
    last = now;
    ticker().advance(std::min(seconds, 1.f));
    Node::clearRemoved();
    draw();
    const float idle = std::min({wanted, ticker().idleFor(), 1.f});
    if (idle > 0.001f) SDL_WaitEventTimeout(nullptr, int(idle * 1000));
  }
}

void Display::savePicture(const std::filesystem::path& path) {
  drawn_ = ~0ull;
  draw();
  const Size pixels = window_->pixels();
  SDL_Surface* image = SDL_CreateRGBSurfaceWithFormat(0, int(pixels.width), int(pixels.height), 32,
                                                      SDL_PIXELFORMAT_ARGB8888);
  const bool saved = SDL_RenderReadPixels(window_->renderer, nullptr, SDL_PIXELFORMAT_ARGB8888,
                                          image->pixels, image->pitch) == 0 &&
                     IMG_SavePNG(image, path.c_str()) == 0;
  SDL_FreeSurface(image);
  if (!saved) throw std::runtime_error("The picture can't be saved: " + path.string());
}
