#pragma once

// Pictures as textures of exactly the size at which they are shown, for a renderer that draws on the
// processor: it need not scale them each time, and large pictures take no more memory than what is seen of
// them.

#include <SDL.h>

#include <unordered_map>

#include "runtime/display/Stroke.h"

namespace velora::rt {

/// A part of a picture that was halved `level` times, each time one pixel for each block of two by two.
std::vector<Pixel> halved(const PictureData& picture, int level, const Box& part);

class Pieces {
 public:
  explicit Pieces(SDL_Renderer* renderer) : renderer_(renderer) {}
  ~Pieces() { keep(0); }
  Pieces(const Pieces&) = delete;
  Pieces& operator=(const Pieces&) = delete;

  /// Copies the part `seen` of an upright picture's stroke, and whatever else belongs to the same pieces.
  void draw(const Stroke& stroke, const Box& seen);
  /// The whole picture of a stroke, as it is.
  SDL_Texture* whole(const Stroke& stroke);

  /// Called after each picture: forgets what was not used for the longest time until the rest takes no more
  /// than so many bytes. What was used for the last picture stays.
  void keep(std::size_t bytes);

 private:
  struct Key {
    std::uint64_t version;
    int level;
    Box from;
    int width, height;  // of the whole part as it is shown
    bool mirrored, upsideDown;
    int column, row;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    std::size_t operator()(const Key& key) const;
  };
  struct Piece {
    SDL_Texture* texture;
    std::size_t bytes;
    bool opaque;
    std::uint64_t used;  // when
  };

  const Piece& piece(const PictureData& picture, const Key& key, const Box& place);

  SDL_Renderer* renderer_;
  std::unordered_map<Key, Piece, Hash> pieces_;
  std::size_t bytes_ = 0;
  std::uint64_t now_ = 1;  // counts the pictures
};

}  // namespace velora::rt
