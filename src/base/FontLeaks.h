#pragma once

// For programs that draw text and are built with the address checks. To be included by one file of each.

#ifdef __SANITIZE_ADDRESS__
/// Fontconfig loses a few patterns while it reads the system's settings.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig";
}
#endif
