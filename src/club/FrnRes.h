#pragma once

// The pictures of a kind of furniture, read from its pack.
//
// The pack holds pictures and a byte table that says how a piece is put together from them: for each
// direction a list of elements, each a picture or an animation at a place counted from the piece's front
// corner; and for each direction a mask that hides the people who sit or stand inside the piece.
//
// Tables come from outside: they are read within their bounds, and one that ends early or names more than
// there is counts as broken.

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/display/Picture.h"
#include "runtime/files/Pack.h"

namespace velora {

struct FrnResElement {
  int fileID = 0;       // above 0: a picture
  int animationID = 0;  // else an animation
  bool isFlip = false;  // mirrored left to right
  int xpos = 0, ypos = 0;
};

struct FrnResImg {
  int offsetX = 0, offsetY = 0;
  int offsetXRight = 0;  // in place of offsetX, when mirrored
  Ref<rt::PictureData> bd;
};

struct FrnResFrame {
  enum State { FRAMESTATE_NONE, FRAMESTATE_KEY, FRAMESTATE_COPY, FRAMESTATE_EMPTY };
  int frameState = FRAMESTATE_NONE;
  std::vector<FrnResElement> vecElement;
};

struct FrnRes {
  std::map<int, FrnResImg> images;
  std::map<int, std::vector<FrnResFrame>> animations;
  std::array<std::vector<FrnResElement>, 4> directions, masks;

  using PictureByName = std::function<Ref<rt::PictureData>(const std::string&)>;
  /// None for a broken table, or when a picture of it is missing.
  static std::shared_ptr<const FrnRes> read(const rt::Pack::Bytes& table, const PictureByName& picture);
  /// The same from a pack whose table has the name `symbol`.
  static std::shared_ptr<const FrnRes> read(const rt::Pack& pack, const std::string& symbol);

  /// An element's picture in its place; none for an animation.
  Ref<rt::Picture> picture(const FrnResElement& element) const;
  /// The mask of a direction, or none. Its place is the person's place taken from where the mask lies: who
  /// masks a person subtracts it.
  Ref<rt::Picture> mask(int direction) const;

  /// Furniture is drawn with thin edges: what is not opaque keeps two thirds of its opacity.
  static int thinAlpha(int alpha) { return alpha == 255 ? 255 : alpha * 2 / 3; }
};

}  // namespace velora
