/*
 * Keeps a crop frame's geometry in the stage's units. Dragging, key steps and resizing change just
 * the corner and the zoom, and part() works out from these what is cut, in the picture's own
 * units. The frame may overhang the photograph by its border, so that the window itself can reach
 * the edges.
 */
#include "features/profile/CropFrame.h"

#include <algorithm>
#include <cmath>

namespace velora {

rt::Rect CropFrame::part() const {
  return {(x + BOUND_THICKNESS - photo.x) / photoScale, (y + BOUND_THICKNESS - photo.y) / photoScale,
          PHOTO_WIDTH * zoom / photoScale, PHOTO_HEIGHT * zoom / photoScale};
}

void CropFrame::centre() {
  zoom = 1;
  x = photo.x + (photo.width - width()) / 2;
  y = photo.y + (photo.height - height()) / 2;
}

bool CropFrame::hitInCorner(rt::Point local) const {
  constexpr double kLeast = 32;  // a finger finds it at every zoom
  // The smaller bound wins, so the corner is at least 32 units wide: at width 84 it starts at 52,
  // not at 70.8.
  return local.x >= std::min(width() * 172 / 204, width() - kLeast) &&
         local.y >= std::min(height() * 242 / 274, height() - kLeast);
}

void CropFrame::dragTo(rt::Point corner) {
  const auto within = [](double at, double first, double room) {
    // A frame larger than the photograph has negative room, and clamp needs an upper bound that is
    // not below the lower one.
    return std::clamp(at, first, first + std::max(room, 0.0));
  };
  x = within(corner.x, photo.x - BOUND_THICKNESS, photo.width + 2 * BOUND_THICKNESS - width());
  y = within(corner.y, photo.y - BOUND_THICKNESS, photo.height + 2 * BOUND_THICKNESS - height());
}

void CropFrame::scaleTo(rt::Point pointer) {
  constexpr double kBeyond = 25;  // of the frame's edge, to the right of the pointer
  const bool near = pointer.x >= photo.x - BOUND_THICKNESS && pointer.x <= photo.right() + BOUND_THICKNESS &&
                    pointer.y >= photo.y - BOUND_THICKNESS && pointer.y <= photo.bottom() + BOUND_THICKNESS;
  // Solved for a width of the distance plus 25: 229 gives (229 + 25 - 54) / 150 = 1.33, hence
  // width 254.
  if (near) setZoom((std::abs(pointer.x - x) + kBeyond - 2 * BOUND_THICKNESS) / PHOTO_WIDTH);
}

void CropFrame::setZoom(double wanted) {
  const double across = (photo.right() - x - BOUND_THICKNESS) / PHOTO_WIDTH;
  const double down = (photo.bottom() - y - BOUND_THICKNESS) / PHOTO_HEIGHT;
  // The photograph's edges outrank the lower limits, so the zoom can end below those.
  zoom = std::min({std::max({wanted, photoScale, kSmallestZoom}), across, down});
}

void CropFrame::moveBy(double dx, double dy) {
  const auto moved = [](double at, double by, double first, double last) {
    return by < 0 ? std::max(at + by, first) : at + by > last ? last - 1 : at + by;
  };
  if (dx != 0) {
    x = moved(x, dx, photo.x - BOUND_THICKNESS, photo.right() + BOUND_THICKNESS - width());
  }
  if (dy != 0) {
    y = moved(y, dy, photo.y - BOUND_THICKNESS, photo.bottom() + BOUND_THICKNESS - height());
  }
}

void CropFrame::shrink(double by) {
  zoom = std::max(zoom - by, photoScale);
}

}  // namespace velora
