#pragma once

// Work on the pixels of composed pictures: what the renderer cannot do itself.

#include <functional>

#include "runtime/display/Geometry.h"
#include "runtime/display/Look.h"
#include "runtime/display/PictureData.h"

typedef struct _cairo cairo_t;
typedef struct _cairo_surface cairo_surface_t;

namespace velora::rt {

class Stage;

/// Something that was drawn once and is kept until it changes, at the scale at which it is shown.
///
/// While the scale keeps changing (a zoom, a pop-up animation) the kept one is stretched; it is made anew
/// when the scale has settled, or has gone too far.
struct Rendering {
  Ref<PictureData> picture;
  double scale = 0;  // the scale it was asked for

  /// Pixels for each unit, as the matrix shows it; less for what would grow out of all bounds.
  static double scaleFor(const Matrix& matrix, const Rect& area);
  bool fits(double wanted, Stage* stage);
  void keep(Ref<PictureData> made, double forScale) {
    picture = std::move(made);
    scale = asked_ = forScale;
  }

 private:
  double asked_ = 0;
};

/// What was blended onto a clear ground holds colours multiplied by alpha; this divides them again.
void divideByAlpha(std::vector<Pixel>& pixels);
/// The pixels of an ARGB surface as a picture.
Ref<PictureData> fromCairo(cairo_surface_t* surface, double density);

void applyFilter(PictureData& picture, const Filter& filter);
void applyOffset(PictureData& picture, const ColourOffset& offset);
/// Leaves only what lies in the area drawn as a path by `outline`, which `matrix` places on the picture's
/// pixels.
void cutByArea(PictureData& picture, const std::function<void(cairo_t*)>& outline, const Matrix& matrix);
/// Takes as much from the opacity of `picture` as `mask` is clear. Both have the same size.
void multiplyAlpha(PictureData& picture, const PictureData& mask);

}  // namespace velora::rt
