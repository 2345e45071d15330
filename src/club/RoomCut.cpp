/*
 * Fits pictures to the size of the room. cutToRoom() cuts a floor or grid along the room's
 * diamond, and lastPiece() draws the closing line on a wall or edge piece; both work on a copy and
 * leave the source as it was.
 */
#include "club/RoomCut.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>

#include "runtime/display/Compose.h"

namespace velora {

Ref<rt::Picture> cutToRoom(const rt::PictureData& whole, TileSize room) {
  constexpr double kHalf = GDef::TILESIZE / 2.0;
  const double middle = whole.width() / 2, right = room.width * GDef::TILESIZE,
               left = room.height * GDef::TILESIZE;
  const rt::Rect area{middle - left, 0, left + right, (room.width + room.height) * kHalf};
  const rt::Rect part = area.intersect(whole.rect());
  // Without any overlap the caller gets an empty picture, not null.
  if (part.empty()) return make<rt::Picture>();
  Ref<rt::PictureData> cut = whole.cut(part);
  // The path is given in the whole picture's coordinates; the matrix moves it to the part's corner
  // first and then scales it to pixels.
  rt::cutByArea(
      *cut,
      [&](cairo_t* path) {
        cairo_move_to(path, middle, 0);
        cairo_line_to(path, middle + right, room.width * kHalf);
        cairo_line_to(path, middle + right - left, area.height);
        cairo_line_to(path, middle - left, room.height * kHalf);
        cairo_close_path(path);
      },
      rt::Matrix::scale(cut->density(), cut->density()) * rt::Matrix::move(-part.x, -part.y));
  auto picture = make<rt::Picture>(std::move(cut));
  picture->setPosition(part.x, part.y);
  return picture;
}

Ref<rt::PictureData> lastPiece(const rt::PictureData& piece, End end) {
  constexpr double kLine = 1.5;
  constexpr rt::Pixel kInk = 0x2A1038, kAlpha = 0xFF000000;
  Ref<rt::PictureData> closed = piece.clone();
  // Density 1 gives 2 pixels, density 2 gives 3; a narrower piece is inked across its full width.
  const int width = closed->pixelWidth(), line = std::min<int>(width, std::lround(kLine * closed->density()));
  std::vector<rt::Pixel>& pixels = closed->edit();
  for (int y = 0; y < closed->pixelHeight(); ++y) {
    rt::Pixel* outer = &pixels[y * width + (end == End::Left ? 0 : width - line)];
    // The alpha stays, so the line follows the piece's shape.
    std::transform(outer, outer + line, outer, [](rt::Pixel pixel) { return (pixel & kAlpha) | kInk; });
  }
  closed->changed();
  return closed;
}

}  // namespace velora
