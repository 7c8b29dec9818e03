#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/Node.h"

class Canvas;
struct SDL_Keysym;

// The window, its frames and its input.
//
// Screens are designed on a canvas of 1080 by 720. The stage is the part of the screen that they
// lay themselves out in: always 720 high and 1080 to 1280 wide, whatever the device. Longer or
// higher screens show more around it, which only backgrounds fill.
class Display {
 public:
  struct Options {
    std::string title;
    int width = 1280, height = 720;
    bool hidden = false;  // no window: for scripts and tests
  };

  // Throws std::runtime_error, in one sentence, if there is no display.
  explicit Display(const Options& options);
  ~Display();

  static Display& get();  // the running instance; throws if there is none

  // Its children are layers, and theirs are screens, in drawing order.
  Node& stage() { return stage_; }
  Rect screen() const { return screen_; }     // the whole screen, in the stage's space
  float above() const { return -screen_.y; }  // how far the screen reaches above the stage
  Signal<> resized;

  // Escape, or the back button of a phone.
  std::function<void()> onBack;

  // Called each frame.
  std::function<void()> onFrame;

  // Shows frames until the player closes the window or quit() is called. Sleeps while nothing
  // moves; a touch, a timer or wake() begins the next frame.
  void run();
  void quit() { running_ = false; }
  // Ends run() as well, and asks whoever called it to start the game again.
  void restart() { quit(), wantsRestart_ = true; }
  bool wantsRestart() const { return wantsRestart_; }
  // One turn of run(), for a device that calls the game itself. Gives for how many seconds nothing
  // will move.
  float frame();
  static void wake();  // thread-safe; does nothing without a display

  // The two halves of a frame: time and input, then drawing if anything changed.
  void step(float seconds);
  bool draw();

  void resize(int width, int height);
  void savePicture(const std::filesystem::path& path);

 private:
  void fit();
  void takeInput();
  void press(SDL_Keysym key);
  void followFocus();
  float density() const;                  // pixels per window point
  Vec2 toScreen(float x, float y) const;  // from window points, the unit of input events

  struct Window;
  std::unique_ptr<Window> window_;
  std::unique_ptr<Canvas> canvas_;
  Node stage_{"stage"};
  Rect screen_;
  float scale_ = 1;
  bool running_ = true, wantsRestart_ = false;
  double begun_ = 0;        // when the last frame began
  float asleep_ = 0;        // for how long it let the game sleep
  uint64_t drawn_ = ~0ull;  // the state of the nodes that the last frame shows
};
