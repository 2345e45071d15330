/*
 * Builds the two back walls and the door out of decoration packs. createWall() and addDoor() take
 * a row's comfort at once and load its pack; the callback then stores the frames and calls
 * build(), which lays everything out again for the present room. As build() goes by whatever is
 * stored, the packs may come in either order, but the door isn't shown before there are wall
 * pieces.
 */
#include "club/GameWall.h"

#include <cmath>

#include "club/Furniture.h"
#include "core/MobileLoaderManager.h"
#include "runtime/display/Clip.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

constexpr RoomTile kDoor{-1, 2};
constexpr int kDoorFrame = 1, kOpeningFrame = 5;

std::string packOf(const Furniture::Row& row) {
  return "res/furniture_new/" + row.Type + "/" + Furniture::symbolOf(row) + ".pack";
}

}  // namespace

void GameWall::reset(TileSize room) {
  // Both loads end before the fields are cleared, so that a pack meant for the former room doesn't
  // fill them again.
  wallLoad_.end();
  doorLoad_.end();
  pieces_.clear();
  door_ = opening_ = {};
  wallComfort_ = doorComfort_ = 0;
  expandWall(room);
}

void GameWall::expandWall(TileSize room) {
  room_ = room;
  build();
}

void GameWall::createWall(int wallID) {
  const Furniture::Row* row = wallID ? ResManager::row<cspkg::CSResDecoration>(wallID) : nullptr;
  if (!row) return;
  wallComfort_ = static_cast<int>(row->ComfortAddition);
  wallLoad_.end();
  MobileLoaderManager::getAppDomainLoader(
      wallLoad_, packOf(*row), [this, symbol = Furniture::symbolOf(*row)](const Ref<rt::Pack>& pack) {
        pieces_.clear();
        const auto clip = pack->clip(symbol);
        // An odd last frame is dropped, so that both walls get equally many: 5 frames give 4, two
        // for each wall.
        const int frames = clip ? clip->frames / 2 * 2 : 0;
        for (int frame = 1; frame <= frames; ++frame) pieces_.push_back(frameOf(pack, symbol, frame));
        build();
      });
}

void GameWall::addDoor(int doorID) {
  const Furniture::Row* row = doorID ? ResManager::row<cspkg::CSResDecoration>(doorID) : nullptr;
  if (!row) return;
  doorComfort_ = static_cast<int>(row->ComfortAddition);
  doorLoad_.end();
  MobileLoaderManager::getAppDomainLoader(
      doorLoad_, packOf(*row), [this, symbol = Furniture::symbolOf(*row)](const Ref<rt::Pack>& pack) {
        door_ = frameOf(pack, symbol, kDoorFrame);
        opening_ = frameOf(pack, symbol, kOpeningFrame);
        build();
      });
}

GameWall::Piece GameWall::frameOf(const Ref<rt::Pack>& pack, const std::string& symbol, int frame) {
  const auto clip = rt::Clip::create(symbol, pack);
  if (!clip || clip->frames() < frame) return {};
  clip->gotoAndStop(frame);
  const rt::DisplayObject* anchor = clip->child("a");
  if (!anchor) return {};
  // The child's size, rounded up so that no fraction is cut off, is the picture's; its position
  // becomes the anchor.
  auto picture = rt::PictureData::create(std::ceil(anchor->width()), std::ceil(anchor->height()));
  picture->draw(*clip);
  return {std::move(picture), {anchor->x(), anchor->y()}};
}

GameWall::Piece GameWall::withoutDoor(const Piece& piece, rt::Point shift) const {
  if (!piece.picture || !opening_.picture) return piece;
  // The picture is shared with pieces_, so the cut goes into a copy; otherwise each repeat of the
  // piece would have the hole.
  Ref<rt::PictureData> cut = piece.picture->clone();
  // Leads from the wall picture's upper left corner to the same spot on the opening's picture.
  const rt::Point corner = shift - piece.anchor + opening_.anchor;
  const double unit = 1 / cut->density();
  auto pixel = cut->edit().begin();
  for (int y = 0; y < cut->pixelHeight(); ++y) {
    for (int x = 0; x < cut->pixelWidth(); ++x, ++pixel) {
      // The opening's alpha tells how much of the wall stays: 255 keeps a pixel, 0 clears it, and
      // 128 turns an alpha of 200 into 100.
      const rt::Pixel kept = opening_.picture->at(corner.x + x * unit, corner.y + y * unit) >> 24;
      *pixel = (*pixel & 0xFFFFFF) | (*pixel >> 24) * kept / 255 << 24;
    }
  }
  cut->changed();
  return {std::move(cut), piece.anchor};
}

GameWall::Piece GameWall::pieceAt(int index, bool last, End end) const {
  const Piece& piece = pieces_[index];
  return last && piece.picture ? Piece{lastPiece(*piece.picture, end), piece.anchor} : piece;
}

void GameWall::build() {
  removeChildren();
  // With 4 pieces the cycle is 2: tile 3 of the left wall takes piece 1, tile 3 of the right one
  // piece 2 + 1 = 3.
  const int cycle = static_cast<int>(pieces_.size()) / 2;
  if (cycle == 0) return;
  const MapPoint door = tileToPoint(toMap(kDoor));
  for (int y = 0; y < room_.height; ++y) {
    const RoomTile tile{-1, y};
    const MapPoint at = tileToPoint(toMap(tile));
    const bool besideDoor = y == kDoor.y || y == kDoor.y - 1;  // the door covers two tiles
    const Piece piece = pieceAt(y % cycle, y == room_.height - 1, End::Left);
    put(besideDoor ? withoutDoor(piece, {at.x - door.x, at.y - door.y}) : piece, tile);
  }
  for (int x = 0; x < room_.width; ++x) {
    put(pieceAt(cycle + x % cycle, x == room_.width - 1, End::Right), {x, -1});
  }
  // Added last, so that it lies over the walls.
  put(door_, kDoor);
}

void GameWall::put(const Piece& piece, RoomTile tile) {
  if (!piece.picture) return;
  const MapPoint at = tileToPoint(toMap(tile));
  auto picture = make<rt::Picture>(piece.picture);
  picture->setPosition(at.x - piece.anchor.x, at.y - piece.anchor.y);
  add(picture);
}

}  // namespace velora
