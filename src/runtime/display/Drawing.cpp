#include "runtime/display/Drawing.h"

#include <cairo.h>

#include "runtime/display/Stage.h"

namespace velora::rt {

void Drawing::redraw() {
  rendering_.picture = nullptr;
  changed();
}

void Drawing::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  const Rect area = inkBounds();
  if (area.empty() || !canvas.sees(matrix.bounds(area))) return;
  const double scale = Rendering::scaleFor(matrix, area);
  // In a picture that is kept, stretched letters would stay so, and the light around them.
  const bool kept = SDL_GetRenderTarget(canvas.renderer());
  if (!rendering_.fits(scale, kept ? nullptr : stage())) {
    // The picture begins on a whole pixel counted from the object's origin, so that letters fall on pixels.
    const double left = std::floor(area.x * scale), top = std::floor(area.y * scale);
    const int width = std::max(1, static_cast<int>(std::ceil(area.right() * scale) - left));
    const int height = std::max(1, static_cast<int>(std::ceil(area.bottom() * scale) - top));
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    cairo_translate(cairo, -left, -top);
    cairo_scale(cairo, scale, scale);
    ink(cairo);
    cairo_destroy(cairo);
    rendering_.keep(fromCairo(surface, scale), scale);
    cairo_surface_destroy(surface);
    corner_ = {left / scale, top / scale};
  }
  const PictureData& picture = *rendering_.picture;
  canvas.picture(picture, picture.rect(), matrix * Matrix::move(corner_.x, corner_.y), alpha);
}

}  // namespace velora::rt
