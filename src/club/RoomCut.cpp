#include "club/RoomCut.h"

#include <cairo.h>

#include "runtime/display/Compose.h"

namespace velora {

Ref<rt::Picture> cutToRoom(const rt::PictureData& whole, TileSize room) {
  constexpr double kHalf = GDef::TILESIZE / 2.0;
  const double middle = whole.width() / 2, right = room.width * GDef::TILESIZE,
               left = room.height * GDef::TILESIZE;
  const rt::Rect area{middle - left, 0, left + right, (room.width + room.height) * kHalf};
  const rt::Rect part = area.intersect(whole.rect());
  if (part.empty()) return make<rt::Picture>();
  Ref<rt::PictureData> cut = whole.cut(part);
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

}  // namespace velora
