#pragma once

// Where the display tree is drawn: an SDL renderer, of the window or of memory.
//
// Everything is placed by a matrix from design units to the target's pixels. Pictures become textures when
// they are first drawn here and stay so until they change. A picture that is drawn much smaller than it is
// gets a halved texture, so that it stays smooth. Upright pictures are laid on whole pixels: they are crisp,
// and neighbours meet.
//
// A canvas without a graphics card remembers what it was told to draw since clear(), compares that with the
// last time when it is presented or read, and draws only the areas that differ.

#include <SDL.h>

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/display/Geometry.h"
#include "runtime/display/PictureData.h"

namespace velora::rt {

struct Box;
struct Stroke;

class Canvas {
 public:
  /// Draws with `renderer`, which the canvas takes over.
  explicit Canvas(SDL_Renderer* renderer);
  ~Canvas();
  Canvas(const Canvas&) = delete;
  Canvas& operator=(const Canvas&) = delete;

  /// A canvas of its own in memory, for drawing without a window.
  static std::unique_ptr<Canvas> inMemory(int pixelWidth, int pixelHeight);
  /// The one on which pictures of parts of the tree are composed.
  static Canvas& memory();

  int pixelWidth() const { return width_; }
  int pixelHeight() const { return height_; }
  /// To be told when the window has another size, even if it soon has the old one again.
  void resize(int pixelWidth, int pixelHeight);

  /// Begins a new picture of the whole target.
  void clear(Pixel colour);
  void present();

  /// Draws the part `source` of a picture with its upper left corner at the matrix's origin.
  void picture(const PictureData& data, const Rect& source, const Matrix& matrix, double alpha);
  void rectangle(const Rect& area, const Matrix& matrix, Pixel colour);

  /// Until popClip, nothing is drawn outside `area` (in pixels of the target), nor outside the clips below
  /// it.
  void pushClip(const Rect& area);
  void popClip();
  /// Whether anything drawn in this area (in pixels) can be seen.
  bool sees(const Rect& area) const;

  /// Everything drawn until endPicture goes into a picture of its own, clear at first.
  void beginPicture(int pixelWidth, int pixelHeight);
  Ref<PictureData> endPicture(double density);

  /// The present content of the whole target.
  Ref<PictureData> read();

  SDL_Renderer* renderer() { return renderer_; }

 private:
  friend class PictureData;
  struct Target {
    SDL_Texture* texture;
    int width, height;
    std::vector<Rect> clips;
  };

  Box all() const;
  Box clip() const;
  void stretched(const PictureData& data, const Matrix& matrix, double alpha);
  /// Remembers a stroke, or draws it at once.
  void put(const Stroke& stroke);
  void draw(const Stroke& stroke, const Box& area);
  void drawTurned(const Stroke& stroke);
  void drawChanges();
  SDL_Texture* texture(const PictureData& data, int level);
  static void release(std::vector<PictureData::Upload>& uploads);

  SDL_Renderer* renderer_;
  SDL_Surface* surface_ = nullptr;  // in memory only
  std::uint32_t id_;
  int width_ = 0, height_ = 0;
  std::vector<Rect> clips_;
  std::vector<Target> outer_;  // the targets beneath the picture being drawn

  struct Software;  // what a canvas without a graphics card has besides
  std::unique_ptr<Software> software_;
};

}  // namespace velora::rt
