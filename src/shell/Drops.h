#pragma once

// What lies on the club's floor until the player picks it up: money, experience, things.
//
//   rt::the<Drops>().add(tile, dropMoney(100, {-40, 0}));
//
// A drop falls beside its tile. Touching it, dragging the club or ten seconds collect it, once: its gain
// counts, a number rises from it, and it flies to the HUD. What cannot be shown is collected at once.

#include <functional>
#include <map>
#include <string>

#include "actors/score.schema.h"
#include "club/Tiles.h"
#include "core/EventCenter.h"
#include "runtime/display/DisplayObject.h"
#include "shell/legacy/UIManager.h"

namespace velora {

struct Drop {
  Ref<rt::DisplayObject> picture;
  std::function<void()> collected;  // its gain is the player's now
  UIManager::FlyType flight = UIManager::FLYTYPE_MONEY;
  std::string digits = {};  // the skin of the number that rises; none without
  std::int64_t amount = 0;
  rt::Point fallsTo = {};                    // from the middle of its tile
  std::optional<rt::Point> thrownFrom = {};  // on the stage; otherwise from above the tile
  bool staysUntilTouched = false;
  std::function<void()> tapped =
      {};  // makes it a sign: it lies there from the beginning, and waits for a tap
};

// What players get everywhere. Money and experience were held as pending before (GameUser).
Drop dropMoney(std::uint32_t money, rt::Point fallsTo);
/// A large sum in bundles: tens of thousands, thousands, and the rest. There are never more than a hundred;
/// the last one holds what is left then.
std::vector<std::uint32_t> bundlesOf(std::uint32_t money);
Drop dropBundle(std::uint32_t money, rt::Point fallsTo);
Drop dropExp(int exp, rt::Point fallsTo);
Drop dropItem(const cspkg::CSDropMaterial& item, rt::Point fallsTo);

class Drops {
 public:
  Drops();
  void add(RoomTile tile, Drop drop);
  /// Picks up all that lies there.
  void collectAll();
  /// The same when the player leaves: nothing rises or flies over what is shown next.
  void takeAlong();
  std::size_t count() const { return lying_.size(); }

 private:
  struct Lying {
    Drop drop;
    Scope scope;
  };
  void collect(int number);
  /// It lies there no longer; none if it was picked up before.
  std::unique_ptr<Lying> pickUp(int number);

  std::map<int, std::unique_ptr<Lying>> lying_;
  int last_ = 0;
  Scope scope_;
};

}  // namespace velora
