/*
 * Uses SDL's clipboard while its video subsystem runs and a string in memory otherwise. Nothing is
 * carried over from one to the other.
 */
#include "runtime/text/Clipboard.h"

#include <SDL.h>

namespace velora::rt {

namespace {
std::string kept;  // while there is no window
}

std::string clipboardText() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return kept;
  char* text = SDL_GetClipboardText();
  std::string made = text ? text : "";
  SDL_free(text);
  return made;
}

void setClipboardText(const std::string& text) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetClipboardText(text.c_str());
  } else {
    kept = text;
  }
}

}  // namespace velora::rt
