#pragma once

// What somebody says, in a bubble above the head.

#include <string>
#include <vector>

#include "runtime/display/DisplayObject.h"

namespace velora {

/// A little picture for a code in what players write.
struct Emoticon {
  std::string code, symbol;
};
/// Those that the game knows. Empty until the chat brings them.
inline std::vector<Emoticon> emoticons;

/// As much of a text as a bubble has room for: fifteen characters, an emoticon's code whole or not at all.
std::string cutSpeech(const std::string& text);

/// Its origin is that of the speaker's feet.
Ref<rt::DisplayObject> speechBubble(const std::string& text);

}  // namespace velora
