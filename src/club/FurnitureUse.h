#pragma once

// What a piece of furniture does for people: serve guests, or hold a hired worker.
//
// A piece has at most one of each, made for it when it is built (GameMap::Makers) and told when it moves,
// turns, gets its pictures or goes. The functions here answer for a piece that serves nobody.

#include <memory>
#include <vector>

#include "club/MapActor.h"
#include "club/TileGrid.h"

namespace velora {

struct HireInfo;

class IFrnService {
 public:
  virtual ~IFrnService() = default;

  virtual bool canServiceActor(int /*guests*/) { return false; }
  /// Books a place: the one at these offsets, or any (Furniture::SERVICE_XOFFSET_NONE).
  virtual bool serviceActor(const Ref<MapActor>&, int /*xOffset*/, int /*yOffset*/) { return false; }
  virtual void endServiceActor(const Ref<MapActor>&) {}
  virtual int getFreeServiceNum() { return 0; }
  /// The tiles from which the piece is used, and those of them that are free.
  virtual std::vector<MapTile> getServiceEnterPoint() { return {}; }
  virtual std::vector<MapTile> getFreeEnterPoint() { return {}; }
  /// The way of a guest to a free place; without a guest, from the club's entrance.
  virtual Path getServicePath(const MapActor* /*guest*/) { return {}; }
  /// Those who are served; an empty place holds none.
  virtual std::vector<Ref<MapActor>> getServiceActor() { return {}; }

  virtual void doService(const Ref<MapActor>&) {}
  virtual void updateService(const Ref<MapActor>&) {}
  virtual void stopService() {}
  /// The piece has its pictures now.
  virtual void doAllService() {}
  /// The piece stands elsewhere, or otherwise.
  virtual void updatePos() {}
};

class IFrnWork {
 public:
  virtual ~IFrnWork() = default;
  /// None for somebody without a name.
  virtual void addWorker(const HireInfo* /*who*/, int /*jobType*/) {}
  virtual void removeWorker() {}
};

}  // namespace velora
