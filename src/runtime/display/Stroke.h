#pragma once

// What a canvas has been told to draw, in pixels of its target, and where two pictures made of such strokes
// differ.

#include <array>
#include <cstdint>
#include <span>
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
  /// The size to which that part is scaled, in kParts of a pixel. `to` may leave out what covers no whole
  /// one: a picture that moves has now a pixel more, now one less.
  static constexpr int kParts = 64;
  int width = 0, height = 0;
  bool mirrored = false, upsideDown = false;

  /// For what isn't upright: each corner's place, and its place in the picture from 0 to 1.
  bool turned = false;
  std::array<std::array<float, 4>, 4> corners{};

  bool operator==(const Stroke&) const = default;
  /// Whether a picture's own pixels are laid over what is there.
  bool isPlain() const { return kind == Picture && !turned && colour >> 24 == 255; }
  Box area() const { return to.intersect(clip); }
};

/// The areas outside which both lists leave the same pixels. Few, so that each can be drawn by itself.
std::vector<Box> changedAreas(std::span<const Stroke> before, std::span<const Stroke> now);
/// How many strokes both begin with.
std::size_t commonStart(std::span<const Stroke> one, std::span<const Stroke> other);

}  // namespace velora::rt
