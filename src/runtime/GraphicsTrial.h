#pragma once

// Finds out whether a graphics card draws, and not a program that imitates one. It is tried in another
// process, because such a program stays in memory once it has been asked, with 80 MB.
//
//   rt::GraphicsTrial card;                       // goes on by itself; begin it before there are threads
//   ...
//   rt::Window window(runtime, "Velora", 1280, 720, card.passed());

#include <sys/types.h>

namespace velora::rt {

class GraphicsTrial {
 public:
  GraphicsTrial();
  GraphicsTrial(const GraphicsTrial&) = delete;
  GraphicsTrial& operator=(const GraphicsTrial&) = delete;
  ~GraphicsTrial() { passed(); }

  /// Waits for the end, for a few seconds at most.
  bool passed();

 private:
  pid_t process_;  // -1 once it has ended
  bool passed_ = false;
};

}  // namespace velora::rt
