#pragma once

// What other features tell and ask the vampires.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IVampires {
  virtual ~IVampires() = default;
  /// After the answer to a star was lost, and all has been read anew: the day's rating has grown from this.
  /// What those spend who have come by it is in the balance already.
  virtual void findUnheard(int /*ratingBefore*/) {}
  /// The evil one that is about, or 0.
  virtual void setEvil(std::uint32_t /*id*/) {}

  /// While the war is fought the club is its battlefield.
  virtual bool atWar() const { return false; }

  // The day's rating brings one vampire after another.

  /// From 1; 6 once every kind has come.
  virtual int getEvaluationLevel() const { return 1; }
  /// At which the next one comes.
  virtual int getEvaluationMax() const { return 0; }
};

inline Slot<IVampires> g_vampires;

}  // namespace velora
