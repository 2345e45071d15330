/*
 * Decodes a GIF into whole pictures and plays them by the runtime's clock. Gif::read() pulls
 * pictures from a Reader, which keeps one canvas over the whole file: each step undoes the last
 * picture if that was asked for, reads the extensions ahead of the next and draws it on top. Since
 * every step builds on the canvas before it, pictures can only be read in order. A Gif then picks
 * its frame from the time alone, when it is created and, if it has several, at each frame start.
 */
#include "runtime/display/Gif.h"

#include <gif_lib.h>

#include <algorithm>

#include "runtime/Runtime.h"

namespace velora::rt {

namespace {

/// Steps through a file from picture to picture and draws each over what is there.
class Reader {
 public:
  // DGifOpen() reads the header at once through `rest_` and keeps its address. So `rest_` must be
  // declared before `gif_`, and a Reader must not move while it is in use.
  explicit Reader(ByteView file) : rest_(file), gif_(DGifOpen(&rest_, read, nullptr)) {}

  /// Draws the next picture. False at the end, and where the file is damaged.
  bool next() {
    if (!gif_) return false;
    // Must come first: it needs the control block and the image description of the last picture,
    // and both are overwritten below.
    clean();
    // A picture without a control block of its own must not inherit the transparent colour, time
    // or disposal of the one before.
    control_ = {.TransparentColor = NO_TRANSPARENT_COLOR};
    for (GifRecordType kind; DGifGetRecordType(gif_.get(), &kind) == GIF_OK;) {
      if (kind == IMAGE_DESC_RECORD_TYPE) return DGifGetImageDesc(gif_.get()) == GIF_OK && draw();
      if (kind != EXTENSION_RECORD_TYPE || !readExtension()) return false;
    }
    return false;
  }

  std::size_t pixels() const { return canvas_.size(); }
  Gif::Frame frame() const {
    // What asks for no time, or for less than a screen can show, gets what browsers give it.
    const int hundredths = control_.DelayTime > 1 ? control_.DelayTime : 10;
    return {PictureData::take(width_, height_, canvas_, 1), hundredths * 10};
  }

 private:
  struct Closer {
    void operator()(GifFileType* gif) const { DGifCloseFile(gif, nullptr); }
  };

  static int read(GifFileType* gif, GifByteType* to, int count) {
    auto& rest = *static_cast<ByteView*>(gif->UserData);
    // At the end of the bytes it hands over fewer than were asked for, which the library takes as
    // a failed read.
    const std::size_t read = std::min(rest.size(), static_cast<std::size_t>(count));
    std::copy_n(rest.begin(), read, to);
    rest = rest.subspan(read);
    return static_cast<int>(read);
  }

  bool readExtension() {
    int kind = 0;
    GifByteType* block = nullptr;  // its length, then its bytes
    if (DGifGetExtension(gif_.get(), &kind, &block) != GIF_OK) return false;
    // An extension is a chain of blocks ended by a null one. Unknown kinds are walked through as
    // well, or the next record would be read from their middle.
    while (block) {
      if (kind == GRAPHICS_EXT_FUNC_CODE) DGifExtensionToGCB(block[0], block + 1, &control_);
      if (DGifGetExtensionNext(gif_.get(), &block) != GIF_OK) return false;
    }
    return true;
  }

  /// Takes away the last picture when it asked for that.
  void clean() {
    // The copy was made by draw() before that picture touched the canvas.
    if (control_.DisposalMode == DISPOSE_PREVIOUS) canvas_ = before_;
    if (control_.DisposalMode != DISPOSE_BACKGROUND) return;
    const GifImageDesc& last = gif_->Image;
    // The picture may have stuck out of the canvas, so the area is cut to it as in draw().
    for (int y = last.Top; y < std::min(last.Top + last.Height, height_); ++y) {
      for (int x = last.Left; x < std::min(last.Left + last.Width, width_); ++x) at(x, y) = 0;
    }
  }

  bool draw() {
    const GifImageDesc& image = gif_->Image;
    const ColorMapObject* colours = image.ColorMap ? image.ColorMap : gif_->SColorMap;
    if (!colours || image.Width < 1 || image.Height < 1) return false;
    // The first picture settles the size for good: the larger of the screen the file states and
    // the picture itself, so a file that states 0 by 0 still shows.
    if (canvas_.empty()) {
      width_ = std::max(gif_->SWidth, image.Width);
      height_ = std::max(gif_->SHeight, image.Height);
      // Multiplied in 64 bits, as 65535 * 65535 does not fit an int, and checked before any memory
      // is taken.
      if (std::int64_t{width_} * height_ > PictureData::kMostInFile) return false;
      canvas_.resize(static_cast<std::size_t>(width_) * height_);
    }
    if (image.Width > width_ || image.Height > height_) return false;
    if (control_.DisposalMode == DISPOSE_PREVIOUS) before_ = canvas_;

    std::vector<GifPixelType> row(image.Width);
    struct Rows {
      int first, step;
    };
    // Interlaced rows come in four passes: with a height of 5 the order is 0, 4, 2, 1, 3.
    const auto passes =
        image.Interlace ? std::vector<Rows>{{0, 8}, {4, 8}, {2, 4}, {1, 2}} : std::vector<Rows>{{0, 1}};
    for (const auto [first, step] : passes) {
      for (int y = first; y < image.Height; y += step) {
        // Rows below the canvas are read too, since the rows after them, and the next picture,
        // follow in the same stream.
        if (DGifGetLine(gif_.get(), row.data(), image.Width) != GIF_OK) return false;
        if (image.Top + y >= height_) continue;
        for (int x = 0; x < std::min(image.Width, width_ - image.Left); ++x) {
          // Skipped pixels keep what earlier pictures left there. An index beyond the colour table
          // is treated like a transparent one.
          if (row[x] == control_.TransparentColor || row[x] >= colours->ColorCount) continue;
          const GifColorType& colour = colours->Colors[row[x]];
          at(image.Left + x, image.Top + y) =
              0xFF000000 | Pixel{colour.Red} << 16 | Pixel{colour.Green} << 8 | colour.Blue;
        }
      }
    }
    return true;
  }

  // Checks no bounds; callers cut their loops to the canvas first.
  Pixel& at(int x, int y) { return canvas_[static_cast<std::size_t>(y) * width_ + x]; }

  ByteView rest_;
  std::unique_ptr<GifFileType, Closer> gif_;
  GraphicsControlBlock control_{};  // of the last picture
  int width_ = 0, height_ = 0;
  std::vector<Pixel> canvas_, before_;
};

}  // namespace

std::vector<Gif::Frame> Gif::read(ByteView file, std::size_t most) {
  std::vector<Frame> frames;
  Reader reader(file);
  // The count is tested before next(), so nothing beyond `most` is decoded. Damage ends the loop,
  // and the pictures before it are kept.
  for (std::size_t pixels = 0; frames.size() < most && reader.next();) {
    pixels += reader.pixels();
    if (pixels > PictureData::kMostInFile) break;
    frames.push_back(reader.frame());
  }
  return frames;
}

Gif::Gif(std::vector<Frame> frames) : frames_(std::move(frames)) {
  for (const Frame& frame : frames_) length_ += frame.milliseconds;
}

void Gif::created() {
  showNow();
  if (frames_.size() > 1) Runtime::current().frameStart.listen(scope_, [this] { showNow(); });
}

void Gif::showNow() {
  // `left` is below the sum of all frames, so the loop ends before the last one is passed. With
  // frames of 500 and 1000 ms a clock at 2800 gives 1300, then 800 in the second. No start time is
  // kept, which is what holds several Gifs in step.
  std::int64_t left = Runtime::current().clock().now() % length_;
  auto frame = frames_.begin();
  while (left >= frame->milliseconds) left -= (frame++)->milliseconds;
  setData(frame->picture);
}

}  // namespace velora::rt
