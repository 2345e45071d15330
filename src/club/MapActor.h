#pragma once

// A person as the club scene sees one: guests, staff, friends, vampires and the figures of a party.
//
// The map keeps people in its list, moves them on once a frame, sorts and shows them among the furniture, and
// finds the one under a finger. What they look like and what they want is theirs alone.
//
// A person has two displays. The figure of the present action stands on the map's object layer, with its feet
// at its x and y; the map reads these to know what hides what. The wrapper carries name, head icon and speech
// above everything that stands in the club.

#include <cstdint>
#include <string>

#include "base/Ref.h"
#include "club/Tiles.h"
#include "runtime/display/Container.h"

namespace velora {

class MapActor : public Counted {
 public:
  // Where it is, and what it does there

  virtual RoomTile getPos() const = 0;
  /// Takes a place, without moving the figure that is shown. Actions show their figures on `layer`.
  virtual void setPosDir(RoomTile tile, int direction, rt::Container* layer) = 0;
  /// Shows the figure of this action at its tile: "stand", "walk" and so on.
  virtual void setAction(const std::string& name, int direction) = 0;
  /// Goes on with what it does. `elapsedMs` is the time since the last call; a walk covers as much ground in
  /// one call as in several that take as long together. It may leave the map meanwhile.
  virtual void updateFrame(int elapsedMs) = 0;

  // What is seen

  /// The figure of the present action, or none.
  virtual rt::DisplayObject* getCurrAction() const = 0;
  virtual rt::Container* getWrapper() const = 0;
  /// What the player sees of it and can tap: the figure, unless something else is shown in its place.
  virtual const rt::DisplayObject* getLooks() const { return getCurrAction(); }

  // Who it is

  /// The account number of the player whom it stands for, 0 for nobody's.
  virtual std::uint32_t getUinKX() const = 0;
  virtual bool isVampire() const = 0;

  // How it leaves. Each may be called twice.

  /// Lets go of figure, health bar and listeners; its place and state stay, so that it can come back.
  virtual void release() = 0;
  virtual void removeHeadIcon() = 0;
  virtual void removeActorName() = 0;
  /// Gives back its share in the pictures that people of one kind have in common.
  virtual void removeActorData() = 0;
  virtual void killState() = 0;
};

}  // namespace velora
