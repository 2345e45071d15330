#pragma once

// Pictures of the screen, for whoever lets the player share one:
//
//   g_screenPrinter->printScreen();

#include "app/InterfaceMgr.h"

namespace velora {

struct IScreenPrinter {
  virtual ~IScreenPrinter() = default;
  /// Holds the picture still and lets the player cut out what to share.
  virtual void printScreen() {}
  virtual bool isPrinting() const { return false; }
  /// Shares this part of the stage as it looks now. Within two seconds of the last one nothing happens.
  virtual void shareUI(double /*x*/, double /*y*/, double /*width*/, double /*height*/,
                       const std::string& /*msg*/) {}
};

inline Slot<IScreenPrinter> g_screenPrinter;

}  // namespace velora
