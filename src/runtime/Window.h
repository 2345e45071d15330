#pragma once

// The game's window on a desktop: shows the stage, and reports mouse, fingers and keys to the input.
//
// Some of what a phone has is stood in for by keys: Escape is the back key, F5 a shake of the device.

#include <memory>

#include "runtime/Runtime.h"

struct SDL_Window;
union SDL_Event;

namespace velora::rt {

class Window {
 public:
  /// Opens the window. With a graphics card, which GraphicsTrial finds, that draws, else the processor.
  /// Throws std::runtime_error, with SDL's reason, when there is no screen.
  Window(Runtime& runtime, const char* title, int width = 1280, int height = 720, bool card = false);
  ~Window();

  /// Runs the game until it quits: a frame twelve times a second, and between two of them what glides. A
  /// drawing comes only when something has changed.
  void run();

 private:
  void take(const SDL_Event& event);
  void takeFinger(const SDL_Event& event);
  void draw();
  Point place(double windowX, double windowY) const;
  void fillScreen(bool whole);
  void fit();

  Runtime& runtime_;
  SDL_Window* window_;
  int windowWidth_ = 0, windowHeight_ = 0;  // while it fills the screen: its size before
  std::unique_ptr<Canvas> canvas_;
  Scope scope_;
};

}  // namespace velora::rt
