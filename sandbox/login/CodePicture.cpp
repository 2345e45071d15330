/*
 * Draws each digit as one bent line, shifted and tilted in turn, into a cairo image and gives the
 * picture back as PNG bytes in memory.
 */
#include "sandbox/login/CodePicture.h"

#include <cairo.h>

namespace velora::sandbox {

namespace {

// Every digit is one line over six points: a b at the top, c d in the middle, e f at the bottom.
constexpr std::string_view kLines[] = {"abfea",  "bf",      "abdcef", "abdcdfe", "acdbf",
                                       "bacdfe", "bacefdc", "abf",    "abfeacd", "dcabfe"};

}  // namespace

// Takes the characters 0 to 9 and nothing else, since each one becomes an index into the ten
// lines.
rt::Bytes codePicture(std::string_view digits) {
  constexpr double kWidth = 30, kHeight = 48;
  cairo_surface_t* const surface = cairo_image_surface_create(
      CAIRO_FORMAT_RGB24, static_cast<int>(kWidth * static_cast<double>(digits.size())), kHeight);
  cairo_t* const pen = cairo_create(surface);
  cairo_set_source_rgb(pen, 0.98, 0.95, 0.88);
  cairo_paint(pen);
  cairo_set_source_rgb(pen, 0.35, 0.12, 0.32);
  cairo_set_line_width(pen, 3);
  cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
  for (std::size_t i = 0; i < digits.size(); ++i) {
    cairo_save(pen);
    cairo_translate(pen, kWidth * (static_cast<double>(i) + 0.5), kHeight / 2 + (i % 2 ? 3 : -3));
    cairo_rotate(pen, i % 2 ? 0.15 : -0.12);
    for (const char point : kLines[digits[i] - '0']) {
      // The letters count from a = 0: odd ones stand right at 7, even ones left at -7, and each
      // pair is 13 lower than the last. d is 3, so it lands at (7, 0). The first cairo_line_to of
      // a fresh path just sets the start.
      cairo_line_to(pen, (point - 'a') % 2 ? 7 : -7, ((point - 'a') / 2 - 1) * 13);
    }
    cairo_stroke(pen);
    cairo_restore(pen);
  }
  cairo_destroy(pen);
  rt::Bytes file;
  cairo_surface_write_to_png_stream(
      surface,
      [](void* to, const unsigned char* data, unsigned length) {
        auto& bytes = *static_cast<rt::Bytes*>(to);
        bytes.insert(bytes.end(), data, data + length);
        return CAIRO_STATUS_SUCCESS;
      },
      &file);
  cairo_surface_destroy(surface);
  return file;
}

}  // namespace velora::sandbox
