#pragma once

// A sign above a person's head that the player can tap: the rating star of a guest, the drink that it orders.
//
//   class Heart : public HeadIcon {
//    public:
//     Heart() : HeadIcon("pic_hart") {}
//     void onClick() override { ... }
//   };
//   guest->addHeadIcon(make<Heart>());
//
// A person has one icon at a time; a new one takes the place of the old. Icons don't hear the pointer: a
// press on the club asks all of them (HeadIconMgr), so that a finger needs not hit the picture exactly.

#include <string_view>
#include <vector>

#include "app/InterfaceMgr.h"
#include "runtime/display/DisplayObject.h"

namespace velora {

class MapActor;

class HeadIcon : public Counted {
 public:
  /// Shows a symbol of the game's packs; without it the icon is there, but can't be seen or tapped.
  explicit HeadIcon(std::string_view symbol);
  explicit HeadIcon(Ref<rt::DisplayObject> picture);

  /// Its origin is that of the person's feet.
  const Ref<rt::DisplayObject>& getRes() const { return picture_; }
  /// None when nobody has it, or has it any more.
  MapActor* getActor() const { return actor_; }
  /// For the person. Whoever loses an icon ends what the icon waits for.
  void setActor(MapActor* actor);

  /// The icon was tapped.
  virtual void onClick() {}

  /// What a shake of the device collects, the dearest first.
  enum Collected { Heart, BigStar, SmallStar, Nothing };
  virtual Collected collected() const { return Nothing; }

  /// Rises and fades away.
  void flyup();

 protected:
  Scope scope_;  // ends when the person loses it

 private:
  Ref<rt::DisplayObject> picture_;
  MapActor* actor_ = nullptr;
};

/// Knows all icons that somebody has.
class HeadIconMgr : public IHeadIconMgr {
 public:
  HeadIconMgr();
  void collectAll(int stamina) override;

 private:
  friend class HeadIcon;
  std::vector<HeadIcon*> icons_;
  Scope scope_;
};

}  // namespace velora
