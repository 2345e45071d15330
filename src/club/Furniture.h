#pragma once

// A piece of furniture that stands in the club, or is about to.
//
// It is built from its row in the decoration table. The pictures come later, from the pack that the row
// names; until then the piece is there and shows nothing, and when they can't be had it shows its ground. Its
// x and y are those of its front corner. Floors, walls and the club's own door are rows of the same table but
// no pieces: see GameFloor and GameWall.
//
// Direction: a row says in how many ways the piece can stand. Asked for another one, it takes 0.

#include <memory>
#include <string>
#include <vector>

#include "club/DepthOrder.h"
#include "club/FrnRes.h"
#include "club/FurnitureRow.h"
#include "club/FurnitureUse.h"
#include "runtime/display/Picture.h"

namespace velora {

class BusinessIcons;
struct BusinessFrn;
class FrnAnimation;

class Furniture : public rt::Container, public FurnitureRow {
 public:
  static constexpr int SERVICE_XOFFSET_NONE = -99, SERVICE_YOFFSET_NONE = -99;  // any free place

  // Building and releasing

  /// Only with make<Furniture>().
  Furniture();
  ~Furniture() override;
  /// Builds it and puts it on its tile.
  void create(const Row& row, RoomTile tile, int direction);
  /// Builds it without a place.
  void createNoPos(const Row& row, int direction);
  /// Makes anew what serves guests and holds workers.
  void createWorkService();
  /// It leaves the club. With `realRelease` for good, else to be put down again; it keeps its pictures then.
  void release(bool realRelease = true);
  /// Whether its pictures are there, or known not to come.
  bool IsResLoaded() const { return loaded_; }

  // Place and direction

  /// Moves and turns it. Pieces for the wall turn as their wall asks. With `rb` its blocks move too.
  void updatePosDir(RoomTile tile, int direction, bool rb = true);
  /// False when it has no pictures of that direction.
  bool changeDir(int direction);
  /// The direction after the present one, which is the present one when there is no other.
  int getNextDir() const;
  int getDir() const { return dir_; }
  bool hasPos() const { return placed_; }
  RoomTile getPos() const { return pos_; }
  int getWidth() const { return size_.width; }
  int getHeight() const { return size_.height; }
  TileSize getSize() const { return size_; }
  bool isWallObject() const { return row_.IsStickToWall == 1; }
  /// Whether it lies flat, so that people walk over it.
  bool isUnderMost() const;
  /// What it covers, for the order in which things hide each other.
  Ground getGround() const;
  /// Its front corner on the stage.
  rt::Point getPosInScreen() const;

  /// Writes what it makes of its tiles into the map's grid, or takes that away again. A piece that stands
  /// where it may not blocks nothing.
  void setBlock();
  void removeBlock();
  void setMisplaced(bool misplaced) { misplaced_ = misplaced; }

  // Data

  const Row& row() const { return row_; }
  int getID() const { return static_cast<int>(row_.ID); }
  int getTypeID() const { return static_cast<int>(row_.TypeID); }
  int getServiceType() const { return static_cast<int>(row_.SubTypeID); }
  int getComfort() const { return static_cast<int>(row_.ComfortAddition); }
  std::uint32_t getUID() const { return uid_; }  // the server's number of this very piece, or 0
  void setUID(std::uint32_t uid) { uid_ = uid; }
  std::uint32_t getEndUseTime() const { return endUseTime_; }  // server time in seconds; 0 for ever
  void setEndUseTime(std::uint32_t time) { endUseTime_ = time; }
  /// What hides a part of the people who are drawn in the piece, or none.
  Ref<rt::Picture> getMask(int direction) const;

  // Guests and workers; see FurnitureUse.h

  /// Answers "no" for a piece that serves nobody.
  IFrnService& service() const;
  IFrnWork& work() const;
  bool canServiceActor(int guests = 1) const { return service().canServiceActor(guests); }
  bool serviceActor(const Ref<MapActor>& guest) const {
    return service().serviceActor(guest, SERVICE_XOFFSET_NONE, SERVICE_YOFFSET_NONE);
  }

  // Looks

  /// Moves its animations on, unless effects are switched off.
  void onEnterFrame();
  /// Lights one of the four tiles of a dance floor: 0 behind, 1 left, 2 right, 3 in front.
  void setDanceState(int index, bool lightOn);
  /// Out of sight and out of the way, and back.
  void hide();
  void unHide();

  // The wrapper: what is shown above the piece and everything else in the club

  rt::Container& getWrapper() const { return *wrapper_; }
  void addWrapper(const Ref<rt::DisplayObject>& icon);
  void delWrapper(const Ref<rt::DisplayObject>& icon);

  /// Shows how the business of a piece that earns money stands.
  void updateBusiness(const BusinessFrn& state);

 private:
  void loadPictures();
  void takePack(const Ref<rt::Pack>& pack);
  void build();
  void buildPlaceholder();
  void addElement(const FrnResElement& element, int list);
  void show(int direction);
  void place();
  bool hasPictures(int direction) const { return !shown_[direction].empty(); }

  struct Blocked {  // what was written into the grid
    RoomTile tile;
    TileSize size;
  };

  Row row_;
  bool placed_ = false, misplaced_ = false, loaded_ = false, flat_ = false;
  RoomTile pos_;
  int dir_ = 0;
  TileSize size_;
  std::uint32_t uid_ = 0, endUseTime_ = 0;
  std::optional<Blocked> blocked_;

  std::shared_ptr<const FrnRes> res_;
  std::array<std::vector<Ref<rt::DisplayObject>>, 4> shown_;  // of each direction, or of each dance tile
  std::array<std::vector<Ref<FrnAnimation>>, 4> moving_;      // those of them that move
  int onDisplay_ = 0;
  Ref<rt::Container> wrapper_ = make<rt::Container>();
  std::unique_ptr<IFrnService> service_;
  std::unique_ptr<IFrnWork> work_;
  std::unique_ptr<BusinessIcons> business_;
  Scope loading_;
};

}  // namespace velora
