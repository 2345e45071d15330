#pragma once

// A plain person for looking at the scene and for measuring it: shows one figure, and walks about if told to.

#include "club/MapActor.h"
#include "core/Animation.h"
#include "runtime/files/Pack.h"

namespace velora {

class SampleGuest : public MapActor {
 public:
  /// A figure from its pack, such as "guest_lin"; `action` is "stand", "walk" and so on.
  SampleGuest(const std::string& figure, std::string action);

  /// Goes from one tile of the room to another, for ever.
  void wander() { wandering_ = true; }

  RoomTile getPos() const override { return tile_; }
  void setPosDir(RoomTile tile, int direction, rt::Container* layer) override;
  void setAction(const std::string& name, int direction) override;
  void updateFrame(int elapsedMs) override;
  rt::DisplayObject* getCurrAction() const override { return figure_.get(); }
  rt::Container* getWrapper() const override { return wrapper_.get(); }
  std::uint32_t getUinKX() const override { return 0; }
  bool isVampire() const override { return false; }
  void release() override { figure_->remove(); }
  void removeHeadIcon() override {}
  void removeActorName() override {}
  void removeActorData() override {}
  void killState() override {}

 private:
  static constexpr int kTileTime = 500;  // ms

  void place();

  const std::string name_, action_;
  Ref<rt::Pack> pack_;
  Ref<rt::Container> figure_ = make<rt::Container>(), wrapper_ = make<rt::Container>();
  RoomTile tile_;
  int direction_ = 0;
  bool wandering_ = false;
  std::vector<RoomTile> path_;  // what is still ahead
  int underWay_ = 0;            // ms since it left its tile
  Scope scope_;
};

}  // namespace velora
