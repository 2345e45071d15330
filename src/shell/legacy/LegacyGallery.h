#pragma once

// A page for looking at the older half of the shell: a message box, bars, numbers and tips.

namespace velora {

void showLegacy();

}  // namespace velora
