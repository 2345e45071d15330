/*
 * Gathers colour adjustments in one 5 × 5 matrix and hands its first four rows to a filter. Each
 * adjustment limits its value, returns at once when nothing is left to do, and otherwise builds a
 * small matrix that is multiplied onto the one kept. The order of calls therefore matters, since
 * the products differ when it changes.
 */
#include "core/ColorChange.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace velora {

// The ones stand at 0, 6, 12, 18 and 24, every sixth entry.
const ColorChange::Matrix ColorChange::IDENTITY_MATRIX{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1,
                                                       0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1};

namespace {

/// How much each step of contrast above 0 adds.
constexpr std::array<double, 101> DELTA_INDEX{
    0,    0.01, 0.02, 0.04, 0.05, 0.06, 0.07, 0.08, 0.1,  0.11, 0.12, 0.14, 0.15, 0.16, 0.17, 0.18, 0.2,
    0.21, 0.22, 0.24, 0.25, 0.27, 0.28, 0.3,  0.32, 0.34, 0.36, 0.38, 0.4,  0.42, 0.44, 0.46, 0.48, 0.5,
    0.53, 0.56, 0.59, 0.62, 0.65, 0.68, 0.71, 0.74, 0.77, 0.8,  0.83, 0.86, 0.89, 0.92, 0.95, 0.98, 1,
    1.06, 1.12, 1.18, 1.24, 1.3,  1.36, 1.42, 1.48, 1.54, 1.6,  1.66, 1.72, 1.78, 1.84, 1.9,  1.96, 2,
    2.12, 2.25, 2.37, 2.5,  2.62, 2.75, 2.87, 3,    3.2,  3.4,  3.6,  3.8,  4,    4.3,  4.7,  4.9,  5,
    5.5,  6,    6.5,  6.8,  7,    7.3,  7.5,  7.8,  8,    8.4,  8.7,  9,    9.4,  9.6,  9.8,  10};

/// Within the limit; what is no number counts as 0.
double cleanValue(double value, double limit) {
  // std::clamp would hand a NaN through, and it would then spread over the matrix.
  return std::isnan(value) ? 0 : std::clamp(value, -limit, limit);
}

ColorChange::Matrix rows(std::array<double, 9> rgb) {
  ColorChange::Matrix m = ColorChange::IDENTITY_MATRIX;
  for (int row = 0; row < 3; ++row) {
    // Only the 3 × 3 corner for red, green and blue is filled; alpha and the offsets stay those of
    // the identity.
    for (int column = 0; column < 3; ++column) m[row * 5 + column] = rgb[row * 3 + column];
  }
  return m;
}

}  // namespace

ColorChange::Matrix ColorChange::fixMatrix(const std::vector<double>& list) {
  Matrix matrix = IDENTITY_MATRIX;
  std::copy_n(list.begin(), std::min<std::size_t>(list.size(), LENGTH), matrix.begin());
  return matrix;
}

void ColorChange::multiplyMatrix(const Matrix& other) {
  // A copy, because the entries are overwritten while later sums still need the old ones. The new
  // matrix stands on the right, so it acts on a colour before those already gathered.
  const Matrix old = matrix_;
  for (int i = 0; i < 5; ++i) {
    for (int j = 0; j < 5; ++j) {
      double sum = 0;
      for (int k = 0; k < 5; ++k) sum += old[i * 5 + k] * other[k * 5 + j];
      matrix_[i * 5 + j] = sum;
    }
  }
}

void ColorChange::adjustColor(double p_brightness, double p_contrast, double p_saturation, double p_hue) {
  adjustHue(p_hue);
  adjustContrast(p_contrast);
  adjustBrightness(p_brightness);
  adjustSaturation(p_saturation);
}

void ColorChange::adjustBrightness(double p_val) {
  const double value = cleanValue(p_val, 100);
  if (value == 0) return;
  Matrix m = IDENTITY_MATRIX;
  m[4] = m[9] = m[14] = value;
  multiplyMatrix(m);
}

void ColorChange::adjustContrast(double p_val) {
  const double value = cleanValue(p_val, 100);
  if (value == 0) return;
  // Holds for negative values: -50 gives x = 63.5, hence a factor of 0.5 and an offset of 31.75.
  double x = 127 + value / 100 * 127;
  if (value > 0) {
    const int whole = static_cast<int>(value);
    const double part = value - whole;
    // Between two steps the table is interpolated: 50.5 gives 1 * 0.5 + 1.06 * 0.5 = 1.03, hence a
    // factor of 2.03. A whole value must not touch the next entry, as 100 has none.
    const double delta =
        part == 0 ? DELTA_INDEX[whole] : DELTA_INDEX[whole] * (1 - part) + DELTA_INDEX[whole + 1] * part;
    x = delta * 127 + 127;
  }
  Matrix m = IDENTITY_MATRIX;
  m[0] = m[6] = m[12] = x / 127;
  m[4] = m[9] = m[14] = 0.5 * (127 - x);
  multiplyMatrix(m);
}

void ColorChange::adjustSaturation(double p_val) {
  const double value = cleanValue(p_val, 100);
  if (value == 0) return;
  // From 0 at -100, which is grey, over 1 to 4 at 100. The three weights add up to 1, so each row
  // does too and greys keep their value.
  const double s = 1 + (value > 0 ? 3 * value : value) / 100;
  const double r = 0.3086 * (1 - s), g = 0.6094 * (1 - s), b = 0.082 * (1 - s);
  multiplyMatrix(rows({r + s, g, b, r, g + s, b, r, g, b + s}));
}

void ColorChange::adjustHue(double p_val) {
  const double value = cleanValue(p_val, 180);
  if (value == 0) return;
  const double c = std::cos(value / 180 * M_PI), s = std::sin(value / 180 * M_PI);
  // Here too each row adds up to 1 at every angle, so greys do not change.
  multiplyMatrix(
      rows({0.213 + 0.787 * c - 0.213 * s, 0.715 - 0.715 * c - 0.715 * s, 0.072 - 0.072 * c + 0.928 * s,
            0.213 - 0.213 * c + 0.143 * s, 0.715 + 0.285 * c + 0.140 * s, 0.072 - 0.072 * c - 0.283 * s,
            0.213 - 0.213 * c - 0.787 * s, 0.715 - 0.715 * c + 0.715 * s, 0.072 + 0.928 * c + 0.072 * s}));
}

std::string ColorChange::toString() const {
  std::ostringstream text;
  text << "ColorChange [ ";
  for (int i = 0; i < LENGTH; ++i) text << (i ? " , " : "") << matrix_[i];
  text << " ]";
  return text.str();
}

rt::ColourMatrix ColorChange::matrix() const {
  rt::ColourMatrix filter;
  // The constant fifth row is left out.
  std::copy_n(matrix_.begin(), 20, filter.entries.begin());
  return filter;
}

}  // namespace velora
