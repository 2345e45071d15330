/*
 * A MapActor for tests that keeps what it is told in public fields, where a test can read it.
 * setPosDir() moves it at once, without walking, and updateFrame() adds up the time and then calls
 * onUpdate. Changes of action and the remove calls have no effect.
 */
#pragma once

// For tests and measurements: a person without a will.

#include <functional>

#include "club/MapActor.h"
#include "runtime/display/Picture.h"

namespace velora {

/// Shows an opaque rectangle, 40 wide and 60 high, and counts the time that it is given.
class TestActor : public MapActor {
 public:
  explicit TestActor(std::uint32_t uin = 0) : uin_(uin) {}
  RoomTile getPos() const override { return tile; }
  void setPosDir(RoomTile to, int, rt::Container* layer) override {
    tile = to;
    const MapPoint at = tileToPoint(toMap(to));
    feet->setPosition(at.x, at.y);
    feet->add(figure);
    // Half the width to the left and the whole height up, so the middle of the lower edge stands
    // on the middle of the tile.
    figure->setPosition(-20, -60);
    layer->add(feet);
  }
  void setAction(const std::string&, int) override {}
  void updateFrame(int elapsedMs) override {
    time += elapsedMs;
    // Called after the sum is updated, so onUpdate sees the new time.
    if (onUpdate) onUpdate();
  }
  // The container that carries the position on the map; the picture's own position stays the same
  // on every tile.
  rt::DisplayObject* getCurrAction() const override { return feet.get(); }
  rt::Container* getWrapper() const override { return wrapper.get(); }
  std::uint32_t getUinKX() const override { return uin_; }
  bool isVampire() const override { return false; }
  void release() override {}
  void removeHeadIcon() override {}
  void removeActorName() override {}
  void removeActorData() override {}
  void killState() override { ++ended; }

  RoomTile tile;
  int time = 0, ended = 0;
  std::function<void()> onUpdate;
  Ref<rt::Container> feet = make<rt::Container>(), wrapper = make<rt::Container>();
  Ref<rt::Picture> figure = make<rt::Picture>(rt::PictureData::create(40, 60, 0xFFFFFFFF, 1));

 private:
  std::uint32_t uin_;
};

}  // namespace velora
