#pragma once

// Builds colour matrices: brightness, contrast, saturation, hue, one after the other.
//
//   ColorChange grey;
//   grey.adjustColor(0, 0, -100, 0);
//   picture->setFilters({grey.matrix()});

#include <array>
#include <string>
#include <vector>

#include "runtime/display/Look.h"

namespace velora {

/// 5 × 5, row by row: red, green, blue, alpha and a constant row; the last column is the offset, in 0..255.
class ColorChange {
 public:
  static constexpr int LENGTH = 25;
  using Matrix = std::array<double, LENGTH>;
  static const Matrix IDENTITY_MATRIX;

  /// The identity, or a list; what is missing of it comes from the identity, what is too much is cut.
  explicit ColorChange(const std::vector<double>& p_matrix = {}) : matrix_(fixMatrix(p_matrix)) {}

  void reset() { matrix_ = IDENTITY_MATRIX; }
  /// Hue, contrast, brightness and saturation, in this order. Each from -100 to 100, the hue in degrees to
  /// ±180.
  void adjustColor(double p_brightness, double p_contrast, double p_saturation, double p_hue);
  void adjustBrightness(double p_val);
  void adjustContrast(double p_val);
  void adjustSaturation(double p_val);
  void adjustHue(double p_val);
  /// This matrix times another one.
  void concat(const std::vector<double>& p_matrix) { multiplyMatrix(fixMatrix(p_matrix)); }

  double operator[](int index) const { return matrix_[index]; }
  ColorChange clone() const { return *this; }
  std::string toString() const;
  /// The 20 entries that a filter takes.
  std::vector<double> toArray() const { return {matrix_.begin(), matrix_.begin() + 20}; }
  rt::ColourMatrix matrix() const;

 private:
  static Matrix fixMatrix(const std::vector<double>& list);
  void multiplyMatrix(const Matrix& other);

  Matrix matrix_;
};

}  // namespace velora
