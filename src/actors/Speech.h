#pragma once

// What somebody says, in a bubble above the head.

#include <string>
#include <vector>

#include "core/Emoticons.h"

namespace velora {

/// As much of a text as a bubble has room for: fifteen characters, an emoticon's code whole or not at all.
std::string cutSpeech(const std::string& text, const std::vector<Emoticons::Icon>& emoticons);

/// Its origin is that of the speaker's feet.
Ref<rt::DisplayObject> speechBubble(const std::string& text);

}  // namespace velora
