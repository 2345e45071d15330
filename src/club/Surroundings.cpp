/*
 * Shows a large background as tiles that are loaded around the part in view and dropped once far
 * from it. change() picks the picture and look() asks for its tiles, so look() has to follow each
 * change() before any tile can come. What arrives goes through put(), which takes away the former
 * picture's children just before the first new one is added.
 */
#include "club/Surroundings.h"

#include <algorithm>

#include "app/GDef.h"
#include "core/MobileLoaderManager.h"

namespace velora {

namespace {

constexpr int kTile = 200;
constexpr int kColumns = GDef::BG_WIDTH / kTile, kRows = GDef::BG_HEIGHT / kTile;
constexpr double kAhead = 300;  // so far out of view tiles are loaded: what a fast finger uncovers in a frame
// Greater than kAhead, so a tile at the edge is not dropped and loaded again with each small move
// to and fro.
constexpr double kFar = 400;    // and so far they are kept
/// Where the small picture lies on the full one.
constexpr rt::Point kMiddle{612, 504};

std::string nameOf(int number) {
  return "res/bg/bg" + std::to_string(number);
}

rt::Rect areaOf(std::pair<int, int> place) {
  return {1.0 * place.first * kTile, 1.0 * place.second * kTile, kTile, kTile};
}

}  // namespace

void Surroundings::change(int number) {
  if (number == number_) return;
  number_ = number;
  // The callbacks check a tile's place but not the number, so loads of the former picture have to
  // end here.
  loading_.end();
  tiles_.clear();
  middle_ = nullptr;
  old_ = true;
  MobileLoaderManager::getBitmapLoader(loading_, nameOf(number) + "_m.jpg", [this](const auto& small) {
    // The small picture may come after the tiles and is then not needed. Index 0 puts it behind
    // those already there.
    if (!complete()) put(small, kMiddle, middle_, 0);
  });
}

bool Surroundings::complete() const {
  // With no tile asked for yet this is false, or the small picture would be turned away before the
  // first look().
  return !tiles_.empty() &&
         std::ranges::none_of(tiles_, [](const auto& tile) { return tile.second == nullptr; });
}

bool Surroundings::showsAll(const rt::Rect& part) const {
  return !tiles_.empty() && std::ranges::none_of(tiles_, [&](const auto& tile) {
    return !tile.second && !areaOf(tile.first).intersect(part).empty();
  });
}

void Surroundings::look(const rt::Rect& part) {
  const rt::Rect far = part.grown(kFar);
  std::erase_if(tiles_, [&](const auto& tile) {
    const bool gone = areaOf(tile.first).intersect(far).empty();
    if (gone && tile.second) tile.second->remove();
    return gone;
  });
  for (const rt::Rect& next : {part, part.grown(kAhead)}) {  // those in view come first
    for (int column = 0; column < kColumns; ++column) {
      for (int row = 0; row < kRows; ++row) {
        const Place place{column, row};
        if (!areaOf(place).intersect(next).empty() && !tiles_.count(place)) load(place);
      }
    }
  }
}

void Surroundings::load(Place place) {
  // The empty entry marks the tile as asked for, so look() does not load it a second time.
  tiles_[place] = nullptr;
  const auto& [column, row] = place;
  const std::string name =
      nameOf(number_) + "/" + std::to_string(column) + "_" + std::to_string(row) + ".jpg";
  MobileLoaderManager::getBitmapLoader(loading_, name, [this, place](const auto& data) {
    const auto tile = tiles_.find(place);
    if (tile == tiles_.end() || tile->second) return;  // it has been out of view meanwhile
    put(data, {1.0 * place.first * kTile, 1.0 * place.second * kTile}, tile->second, count());
    if (middle_ && complete()) std::exchange(middle_, nullptr)->remove();
  });
}

void Surroundings::put(const Ref<rt::PictureData>& data, rt::Point at, Ref<rt::Picture>& as, int index) {
  if (std::exchange(old_, false)) removeChildren();
  as = make<rt::Picture>(data);
  as->setPosition(at.x, at.y);
  addAt(as, index);
}

}  // namespace velora
