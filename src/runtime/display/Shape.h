#pragma once

// Rectangles, rounded ones, ellipses, polygons and lines, drawn one over the other.
//
//   shape->rect({0, 0, 100, 40}, {.fill = 0x5B3685});
//   shape->roundRect({2, 2, 96, 36}, 8, {.fill = {}, .line = 2, .lineColour = 0xFFC94D});
//
// A clear shape (alpha 0) shows nothing, yet it takes taps and serves as a mask.

#include <optional>
#include <vector>

#include "runtime/display/Drawing.h"

namespace velora::rt {

class Shape : public Drawing {
 public:
  struct Paint {
    std::optional<std::uint32_t> fill = 0xFFFFFF;
    double fillAlpha = 1;
    double line = 0;  // its width, around the edge's middle; 0 for none
    std::uint32_t lineColour = 0;
    double lineAlpha = 1;
  };

  void clear();
  void rect(const Rect& area, const Paint& paint) { roundRect(area, 0, paint); }
  void roundRect(const Rect& area, double radius, const Paint& paint);
  void ellipse(const Rect& area, const Paint& paint);
  void polygon(std::vector<Point> corners, const Paint& paint);
  void line(std::vector<Point> points, double width, std::uint32_t colour, double alpha = 1);

 protected:
  void ink(cairo_t* cairo) const override;
  Rect inkBounds() const override { return bounds_; }
  Rect contentBounds() const override { return bounds_; }
  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  bool contentCovers(Point local, bool exactly) const override;
  void outline(cairo_t* path) const override;
  bool coversItsBounds() const override { return figures_.size() == 1 && figures_[0].plain(); }

 private:
  struct Figure {
    enum class Kind { Rect, Ellipse, Polygon, Line } kind;
    Rect area;
    double radius = 0;
    std::vector<Point> points;
    Paint paint;
    bool plain() const { return kind == Kind::Rect && radius == 0 && paint.line == 0 && paint.fill; }
    void path(cairo_t* cairo) const;
  };
  void add(Figure figure);

  std::vector<Figure> figures_;
  Rect bounds_;
};

}  // namespace velora::rt
