#pragma once

// The system's clipboard. Without a window it lives in memory.

#include <string>

namespace velora::rt {

std::string clipboardText();
void setClipboardText(const std::string& text);

}  // namespace velora::rt
