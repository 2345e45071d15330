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

/// Pixels that can be written in place, row by row.
struct Pixels {
  Pixel* first = nullptr;
  std::size_t pitch = 0;  // from row to row

  explicit operator bool() const { return first; }
  Pixel* at(int x, int y) const { return first + y * pitch + x; }
};

/// Lays a line of pixels over another one, to the bit as SDL's renderer does.
void layOver(Pixel* ground, const Pixel* line, int count);

class Pieces {
 public:
  explicit Pieces(SDL_Renderer* renderer) : renderer_(renderer) {}
  ~Pieces() { keep(0); }
  Pieces(const Pieces&) = delete;
  Pieces& operator=(const Pieces&) = delete;

  /// Draws the part `seen` of an upright picture's stroke: a plain one at once into `target`, or by the
  /// renderer, which has to leave alone what lies outside.
  void draw(const Stroke& stroke, const Box& seen, const Pixels& target);
  /// The whole picture of a stroke, as it is.
  SDL_Texture* whole(const Stroke& stroke);

  /// Called after each picture: forgets what was not used for the longest time until the rest takes no more
  /// than so many bytes, once it takes a quarter more. What was used for the last picture stays.
  void keep(std::size_t bytes);

 private:
  struct Key {
    std::uint64_t version;
    int level;
    Box from;
    int width, height;  // of the whole part as it is shown, like those of the stroke
    bool mirrored, upsideDown;
    int column, row;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    std::size_t operator()(const Key& key) const;
  };
  struct Piece {
    SDL_Texture* texture;
    Pixels pixels;  // of the texture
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
