#pragma once

// Points, rectangles and transformations. All display coordinates are design units: the stage is 480 of them
// high, x runs right, y runs down.

#include <algorithm>
#include <cmath>

namespace velora::rt {

struct Point {
  double x = 0, y = 0;

  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  Point operator*(double factor) const { return {x * factor, y * factor}; }
  bool operator==(const Point&) const = default;
};

struct Rect {
  double x = 0, y = 0, width = 0, height = 0;

  double right() const { return x + width; }
  double bottom() const { return y + height; }
  Point centre() const { return {x + width / 2, y + height / 2}; }
  bool empty() const { return width <= 0 || height <= 0; }
  /// The left and upper edges belong to the rectangle, the right and lower ones do not.
  bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }
  bool operator==(const Rect&) const = default;

  /// The smallest rectangle around both; an empty one does not count.
  Rect unite(const Rect& other) const {
    if (empty()) return other;
    if (other.empty()) return *this;
    const double left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
  }
  Rect intersect(const Rect& other) const {
    const double left = std::max(x, other.x), top = std::max(y, other.y);
    const Rect both{left, top, std::min(right(), other.right()) - left,
                    std::min(bottom(), other.bottom()) - top};
    return both.empty() ? Rect{} : both;
  }
  Rect grown(double by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
};

/// An affine transformation: x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  static Matrix move(double x, double y) { return {1, 0, 0, 1, x, y}; }
  static Matrix scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
  static Matrix rotate(double degrees) {
    const double r = degrees * M_PI / 180;
    return {std::cos(r), std::sin(r), -std::sin(r), std::cos(r), 0, 0};
  }

  Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  /// First `inner`, then this one.
  Matrix operator*(const Matrix& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  bool operator==(const Matrix&) const = default;

  /// Whether it leaves no area: a width or height of 0.
  bool flat() const { return a * d - b * c == 0; }
  /// Undoes this one. What was flattened to a line or a point stays at the origin.
  Matrix inverse() const {
    const double det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
  }
  /// The smallest upright rectangle around the transformed one.
  Rect bounds(const Rect& r) const {
    const Point p[4] = {*this * Point{r.x, r.y}, *this * Point{r.right(), r.y},
                        *this * Point{r.x, r.bottom()}, *this * Point{r.right(), r.bottom()}};
    const auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    const auto [top, bottom] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {left, top, right - left, bottom - top};
  }
  /// Whether upright rectangles stay upright.
  bool upright() const { return b == 0 && c == 0; }
  double scaleX() const { return std::hypot(a, b); }
  double scaleY() const { return std::hypot(c, d); }
};

}  // namespace velora::rt
