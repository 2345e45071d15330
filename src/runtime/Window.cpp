#include "runtime/Window.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "runtime/Glide.h"
#include "runtime/KeptPicture.h"
#include "runtime/input/LastLook.h"

namespace velora::rt {

namespace {

constexpr int kPictures = 36;  // a second, while something moves

constexpr Point kAway{-1e6, -1e6};  // where a pointer is that has left the window

/// A key that is held counts once, but for those that change a text or move something step by step. Letters
/// come as text.
bool goesOnWhileHeld(SDL_Keycode key) {
  constexpr SDL_Keycode kKeys[] = {SDLK_LEFT,      SDLK_RIGHT,  SDLK_UP, SDLK_DOWN,
                                   SDLK_BACKSPACE, SDLK_DELETE, SDLK_z};
  return std::ranges::find(kKeys, key) != std::end(kKeys);
}

SDL_Renderer* rendererFor(SDL_Window* window, bool card) {
  SDL_Renderer* renderer = card ? SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED) : nullptr;
  if (renderer) return renderer;
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");  // else an imitated card would still show the result
  return SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
}

}  // namespace

Window::Window(Runtime& runtime, const char* title, int width, int height, bool card) : runtime_(runtime) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is reported once, as a finger
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // or long compositions come cut off
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // who stops the program from outside means it
  if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0) throw std::runtime_error(SDL_GetError());
  // Where there is no window system SDL draws for nobody, unseen.
  if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
    throw std::runtime_error("there is no window system that could show it");
  }
  window_ = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                             SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window_) throw std::runtime_error(SDL_GetError());
  SDL_SetWindowMinimumSize(window_, 480, 288);
  SDL_Renderer* renderer = rendererFor(window_, card);
  if (!renderer) throw std::runtime_error(SDL_GetError());
  SDL_StopTextInput();  // until a text field has the focus
  canvas_ = std::make_unique<Canvas>(renderer);
  runtime.stage().fullScreenAsked.listen(scope_, [this](bool whole) { fillScreen(whole); });
  fit();
}

Window::~Window() {
  canvas_ = nullptr;
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

void Window::run() {
  const Clock& clock = runtime_.clock();
  std::int64_t frame = clock.now(), picture = frame;  // when the next ones are due
  while (!runtime_.quitting()) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event);
    LastLook::at = clock.now();
    std::int64_t wait = picture - clock.now();
    if (wait > 0) {
      // Requests go on between the frames; their replies wait for the next.
      if (runtime_.http().underWay() > 0) {
        wait = std::min<std::int64_t>(wait, 10);
        runtime_.http().wait(0);
      }
      if (SDL_WaitEventTimeout(&event, static_cast<int>(wait))) take(event);
      continue;
    }
    const std::int64_t length = runtime_.frameLength();
    if (clock.now() < frame) {
      the<Glide>().run();
    } else {
      // After a long pause the game goes on from now, it does not make up for the frames.
      frame = std::max(frame + length, clock.now());
      runtime_.frame();
    }
    if (runtime_.stage().needsDrawing()) draw();
    // Pictures divide a frame evenly. Those for which there was no time are left out.
    const std::int64_t parts = std::max(1, kPictures / runtime_.frameRate());
    const std::int64_t left = std::max<std::int64_t>(0, frame - clock.now() - 1) * parts / length;
    picture = frame - left * length / parts;
  }
  LastLook::at.reset();
}

void Window::draw() {
  if (runtime_.service<KeptPicture>().until) return;
  runtime_.stage().draw(*canvas_);
  canvas_->present();
}

void Window::fillScreen(bool whole) {
  if (whole == runtime_.stage().fullScreen()) return;
  if (whole) SDL_GetWindowSize(window_, &windowWidth_, &windowHeight_);
  SDL_SetWindowFullscreen(window_, whole ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  // Not every window system remembers it.
  if (!whole && !(SDL_GetWindowFlags(window_) & SDL_WINDOW_MAXIMIZED)) {
    SDL_SetWindowSize(window_, windowWidth_, windowHeight_);
  }
  fit();
}

void Window::fit() {
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(canvas_->renderer(), &width, &height);
  canvas_->resize(width, height);
  runtime_.stage().fit(width, height);
  runtime_.stage().reportFullScreen(SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN);
  runtime_.stage().drawAgain();  // even at the old size: the window has forgotten its picture
}

Point Window::place(double windowX, double windowY) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(window_, &width, &height);
  return {windowX * runtime_.stage().stageWidth() / width, windowY * Stage::kHeight / height};
}

void Window::take(const SDL_Event& event) {
  Input& input = runtime_.input();
  const SDL_Keymod held = SDL_GetModState();
  input.setModifiers(held & KMOD_CTRL, held & KMOD_SHIFT, held & KMOD_ALT);
  switch (event.type) {
    case SDL_QUIT:
      runtime_.askToClose();
      break;
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          fit();
          break;
        case SDL_WINDOWEVENT_EXPOSED:
          runtime_.stage().drawAgain();
          break;
        case SDL_WINDOWEVENT_LEAVE:
          if (SDL_GetMouseState(nullptr, nullptr) == 0) input.move(kAway);
          break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
          input.letGo();
          break;
        case SDL_WINDOWEVENT_MINIMIZED:
          runtime_.deactivated.send();
          break;
        case SDL_WINDOWEVENT_RESTORED:
          runtime_.activated.send();
          break;
        default:
          break;
      }
      break;
    case SDL_RENDER_TARGETS_RESET:
    case SDL_RENDER_DEVICE_RESET:
      runtime_.stage().drawAgain();
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) break;
      event.type == SDL_MOUSEBUTTONDOWN ? input.press(place(event.button.x, event.button.y))
                                        : input.release(place(event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION:
      input.move(place(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEWHEEL:
      input.wheel(place(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      takeFinger(event);
      break;
    case SDL_KEYDOWN:
      if (event.key.repeat && !goesOnWhileHeld(event.key.keysym.sym)) break;
      if (event.key.keysym.sym == SDLK_F5) input.accelerate(30, 0, 9.8);
      input.keyDown(event.key.keysym.sym == SDLK_ESCAPE ? SDLK_AC_BACK : event.key.keysym.sym);
      break;
    case SDL_KEYUP:
      if (event.key.keysym.sym == SDLK_F5) input.accelerate(0, 0, 9.8);
      input.keyUp(event.key.keysym.sym == SDLK_ESCAPE ? SDLK_AC_BACK : event.key.keysym.sym);
      break;
    case SDL_TEXTINPUT:
      input.text(event.text.text);
      break;
    case SDL_TEXTEDITING:
      input.compose(event.edit.text, event.edit.start);
      break;
    case SDL_TEXTEDITING_EXT:
      input.compose(event.editExt.text, event.editExt.start);
      SDL_free(event.editExt.text);
      break;
    default:
      break;
  }
}

void Window::takeFinger(const SDL_Event& event) {
  const Point at{event.tfinger.x * runtime_.stage().stageWidth(), event.tfinger.y * Stage::kHeight};
  const std::int64_t finger = event.tfinger.fingerId + 1;  // 0 is the mouse
  Input& input = runtime_.input();
  if (event.type == SDL_FINGERDOWN) input.press(at, finger);
  if (event.type == SDL_FINGERMOTION) input.move(at, finger);
  if (event.type == SDL_FINGERUP) input.release(at, finger);
}

}  // namespace velora::rt
