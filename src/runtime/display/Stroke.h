#pragma once

// What a canvas has been told to draw, in pixels of its target, and where two pictures made of such strokes
// differ.

#include <array>
#include <cstdint>
#include <vector>

#include "runtime/display/PictureData.h"

namespace velora::rt {

/// An area in whole pixels.
struct Box {
  int x = 0, y = 0, width = 0, height = 0;

  int right() const { return x + width; }
  int bottom() const { return y + height; }
  bool empty() const { return width <= 0 || height <= 0; }
  std::int64_t size() const { return empty() ? 0 : std::int64_t{width} * height; }
  Box intersect(const Box& other) const;
  /// The smallest one around both.
  Box unite(const Box& other) const;
  bool operator==(const Box&) const = default;
};

/// One thing drawn. Equal strokes leave equal pixels.
struct Stroke {
  enum Kind { Ground, Colour, Picture } kind = Ground;  // the ground replaces what was there
  Box to;                                               // where it draws
  Box clip;                                             // nothing outside it changes
  Pixel colour = 0xFFFFFFFF;                            // of a picture only the alpha counts

  const PictureData* picture = nullptr;
  std::uint64_t version = 0;  // of the picture
  int level = 0;              // the picture is halved so many times
  Box from;                   // the part of it that is shown, in the halved picture's pixels
  bool mirrored = false, upsideDown = false;

  /// For what isn't upright: each corner's place, and its place in the picture from 0 to 1.
  bool turned = false;
  std::array<std::array<float, 4>, 4> corners{};

  bool operator==(const Stroke&) const = default;
  Box area() const { return to.intersect(clip); }
};

/// The areas outside which both lists leave the same pixels. Few, so that each can be drawn by itself.
std::vector<Box> changedAreas(const std::vector<Stroke>& before, const std::vector<Stroke>& now);

}  // namespace velora::rt
