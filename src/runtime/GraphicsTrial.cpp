/*
 * Forks a child that opens a hidden window with an accelerated renderer and answers by its exit
 * code, 0 for a card that draws; the parent collects the code later.
 */
#include "runtime/GraphicsTrial.h"

#include <SDL.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string_view>

namespace velora::rt {

namespace {

bool cardDraws() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 64, 64, SDL_WINDOW_HIDDEN);
  SDL_Renderer* renderer = window ? SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED) : nullptr;
  if (!renderer) return false;
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer, &info);
  if (!std::string_view(info.name).starts_with("opengl")) return true;
  constexpr unsigned kRenderer = 0x1F01;
  const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  const char* found = getString ? getString(kRenderer) : nullptr;
  const std::string_view name = found ? found : "";
  return name.find("llvmpipe") == name.npos && name.find("softpipe") == name.npos &&
         name.find("Software Rasterizer") == name.npos;
}

}  // namespace

GraphicsTrial::GraphicsTrial() : process_(::fork()) {
  // _exit skips the exit handlers and static destructors copied from the parent.
  if (process_ == 0) ::_exit(cardDraws() ? 0 : 1);
}

bool GraphicsTrial::passed() {
  constexpr int kLongest = 5000, kStep = 5;  // ms
  int status = 1;
  for (int waited = 0; process_ > 0; waited += kStep) {
    // From 5000 ms on the child is killed and waited for without WNOHANG; a killed child fails
    // WIFEXITED, so the answer is no.
    if (waited >= kLongest) ::kill(process_, SIGKILL);
    if (::waitpid(process_, &status, waited >= kLongest ? 0 : WNOHANG) == 0) {
      ::usleep(kStep * 1000);
      continue;
    }
    // Ends the loop, and makes later calls, such as the destructor's, return the stored answer.
    process_ = -1;
    passed_ = WIFEXITED(status) && WEXITSTATUS(status) == 0;
  }
  return passed_;
}

}  // namespace velora::rt
