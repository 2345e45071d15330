/*
 * Keeps a list of figures and draws them in the order they were added. Figures enter through
 * add(), which also widens the shared bounds and asks for a redraw. Figure::path() holds the
 * geometry that ink(), outline() and contentCovers() build on; for plain filled rectangles,
 * paint() and contentCovers() go by the area alone.
 */
#include "runtime/display/Shape.h"

#include <cairo.h>

#include <memory>

namespace velora::rt {

void Shape::clear() {
  if (figures_.empty()) return;
  figures_.clear();
  bounds_ = {};
  redraw();
}

void Shape::add(Figure figure) {
  // These come without an area, so the smallest rectangle around their points is taken: (10, 10),
  // (30, 10) and (20, 40) give {10, 10, 20, 30}. Without points nothing is added.
  if (figure.kind == Figure::Kind::Polygon || figure.kind == Figure::Kind::Line) {
    if (figure.points.empty()) return;
    double left = figure.points[0].x, top = figure.points[0].y, right = left, bottom = top;
    for (const Point& p : figure.points) {
      left = std::min(left, p.x);
      top = std::min(top, p.y);
      right = std::max(right, p.x);
      bottom = std::max(bottom, p.y);
    }
    figure.area = {left, top, right - left, bottom - top};
  }
  // Half of a line lies outside the edge: a width of 4 needs 2 more.
  bounds_ = bounds_.unite(figure.area.grown(figure.paint.line / 2));
  figures_.push_back(std::move(figure));
  redraw();
}

void Shape::roundRect(const Rect& area, double radius, const Paint& paint) {
  // A radius beyond half the shorter side would make the arcs in path() overlap: 30 on an area of
  // 100 by 40 becomes 20.
  add({Figure::Kind::Rect, area, std::min({radius, area.width / 2, area.height / 2}), {}, paint});
}

void Shape::ellipse(const Rect& area, const Paint& paint) {
  add({Figure::Kind::Ellipse, area, 0, {}, paint});
}

void Shape::polygon(std::vector<Point> corners, const Paint& paint) {
  add({Figure::Kind::Polygon, {}, 0, std::move(corners), paint});
}

void Shape::line(std::vector<Point> points, double width, std::uint32_t colour, double alpha) {
  add({Figure::Kind::Line, {}, 0, std::move(points), {std::nullopt, 1, width, colour, alpha}});
}

void Shape::Figure::path(cairo_t* cairo) const {
  // Without this, cairo would join an arc to the end of the figure before it when outline() puts
  // several into one path.
  cairo_new_sub_path(cairo);
  switch (kind) {
    case Kind::Rect:
      if (radius <= 0) {
        cairo_rectangle(cairo, area.x, area.y, area.width, area.height);
        break;
      }
      cairo_arc(cairo, area.right() - radius, area.y + radius, radius, -M_PI / 2, 0);
      cairo_arc(cairo, area.right() - radius, area.bottom() - radius, radius, 0, M_PI / 2);
      cairo_arc(cairo, area.x + radius, area.bottom() - radius, radius, M_PI / 2, M_PI);
      cairo_arc(cairo, area.x + radius, area.y + radius, radius, M_PI, 3 * M_PI / 2);
      cairo_close_path(cairo);
      break;
    case Kind::Ellipse: {
      // Scaling by 0 would put the cairo context into an error state, and nothing after it would
      // be drawn.
      if (area.empty()) break;
      cairo_matrix_t before;
      cairo_get_matrix(cairo, &before);
      cairo_translate(cairo, area.x + area.width / 2, area.y + area.height / 2);
      cairo_scale(cairo, area.width / 2, area.height / 2);
      cairo_arc(cairo, 0, 0, 1, 0, 2 * M_PI);
      // The path keeps its shape. A stroke made under the scale would be thicker along the longer
      // side.
      cairo_set_matrix(cairo, &before);
      break;
    }
    case Kind::Polygon:
    case Kind::Line:
      for (const Point& p : points) cairo_line_to(cairo, p.x, p.y);
      if (kind == Kind::Polygon) cairo_close_path(cairo);
      break;
  }
}

void Shape::ink(cairo_t* cairo) const {
  const auto colour = [&](std::uint32_t rgb, double alpha) {
    cairo_set_source_rgba(cairo, (rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0,
                          alpha);
  };
  cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
  for (const Figure& figure : figures_) {
    figure.path(cairo);
    if (figure.paint.fill && figure.paint.fillAlpha > 0) {
      colour(*figure.paint.fill, figure.paint.fillAlpha);
      cairo_fill_preserve(cairo);
    }
    if (figure.paint.line > 0 && figure.paint.lineAlpha > 0) {
      colour(figure.paint.lineColour, figure.paint.lineAlpha);
      cairo_set_line_width(cairo, figure.paint.line);
      cairo_stroke_preserve(cairo);
    }
    cairo_new_path(cairo);
  }
}

void Shape::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  bool plain = true;
  for (const Figure& figure : figures_) plain = plain && figure.plain();
  if (!plain) return Drawing::paint(canvas, matrix, alpha);
  for (const Figure& figure : figures_) {
    // Both alphas are multiplied into the top byte: 0.5 and 0.5 make 0.25, times 255 is 63.75,
    // rounded to 64. The fill is there, since plain() asks for one.
    const auto opacity =
        static_cast<Pixel>(std::lround(std::clamp(figure.paint.fillAlpha * alpha, 0.0, 1.0) * 255));
    canvas.rectangle(figure.area, matrix, opacity << 24 | (*figure.paint.fill & 0xFFFFFF));
  }
}

bool Shape::contentCovers(Point local, bool /*exactly*/) const {
  struct Done {
    void operator()(cairo_t* c) const { cairo_destroy(c); }
  };
  for (const Figure& figure : figures_) {
    if (figure.plain()) {
      if (figure.area.contains(local)) return true;
      continue;
    }
    // The tests look at the path, not at pixels, so the smallest surface will do. The context
    // keeps its own reference to it.
    cairo_surface_t* none = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
    const std::unique_ptr<cairo_t, Done> cairo(cairo_create(none));
    cairo_surface_destroy(none);
    figure.path(cairo.get());
    // Alpha plays no part here, so a fill of alpha 0 is hit as well.
    if (figure.paint.fill && cairo_in_fill(cairo.get(), local.x, local.y)) return true;
    cairo_set_line_width(cairo.get(), figure.paint.line);
    if (figure.paint.line > 0 && cairo_in_stroke(cairo.get(), local.x, local.y)) return true;
  }
  return false;
}

void Shape::outline(cairo_t* path) const {
  for (const Figure& figure : figures_) figure.path(path);
}

}  // namespace velora::rt
