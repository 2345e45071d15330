#pragma once

// Pieces of furniture that earn money, for who furnishes the club.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSCommericalFurnitureList;
}  // namespace cspkg

namespace velora {

struct IBusinessFurniture {
  virtual ~IBusinessFurniture() = default;
  virtual void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList&) {}
  /// Whether the piece waits for a repair.
  virtual bool isBroken(std::uint32_t /*uid*/) const { return false; }
};

inline Slot<IBusinessFurniture> g_businessFurniture;

}  // namespace velora
