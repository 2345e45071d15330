#pragma once

// Marked-up text, put into lines by Pango and drawn by Cairo. TextField decides where the lines go.
//
// Everything is measured in design units, without rounding to pixels. Lines are as high as their largest
// letter asks, whatever font it comes from, so that an emoji does not push a line down.
//
// Each paragraph is kept until it changes: adding a line to a long text costs one line.

#include <cairo.h>
#include <pango/pango.h>

#include <memory>
#include <vector>

#include "runtime/display/Geometry.h"
#include "runtime/text/Markup.h"

namespace velora::rt {

class TextLayout {
 public:
  struct Line {
    std::size_t begin, end;  // the part of the text, without its line break
    double top;              // from the top of the text
    double width, height;
    double ascent;  // from the top to the base line
    double indent;
    TextAlign align;
    std::size_t paragraph;
    PangoLayoutLine* letters;
  };

  /// What happens to a line that is longer than the room for it.
  /// EndsEarly: with an ellipsis. Shrinks: with smaller letters, in the middle of a line as high as before.
  enum class Longer { Stays, Wraps, EndsEarly, Shrinks };
  /// The pictures' sizes in the text replace those asked for in it.
  void set(const MarkedText& text, Longer longer = Longer::Stays, double room = 0);

  /// Lets the text end after that many lines, with an ellipsis.
  void endAfter(std::size_t count);

  const std::vector<Line>& lines() const { return lines_; }
  double width() const { return width_; }
  double height() const { return lines_.back().top + lines_.back().height; }

  /// From the left end of a line to the left side of the character at `offset`.
  double xAt(const Line& line, std::size_t offset) const;
  /// Whether an ellipsis stands for the character.
  static bool isLeftOut(const Line& line, std::size_t offset);
  /// The character at `x`, moved behind it when `nearest` and the point lies in its second half.
  std::size_t offsetAt(const Line& line, double x, bool nearest) const;

  /// How far the middle of the letters at `offset` is above the base line; pictures stand around it.
  double middleAt(const Line& line, std::size_t offset) const;

  /// The letters' shapes, added to the path with the line's base line beginning at a point. What has colours
  /// of its own has no shape.
  void trace(cairo_t* cairo, const Line& line, Point at) const;
  void draw(cairo_t* cairo, const Line& line, Point at) const;

 private:
  struct Piece {  // of a paragraph, in one format
    std::size_t end;
    TextFormat format;
    double pictureWidth = -1, pictureHeight = 0;  // negative for letters
    bool operator==(const Piece&) const = default;
  };
  struct Paragraph {
    std::string text;
    std::vector<Piece> pieces;  // at least one
    Longer longer;
    double room;
    std::shared_ptr<PangoLayout> layout;
    bool ended = false;  // before its time
    double scale = 1;    // of the letters

    bool same(const Paragraph& other) const {
      return text == other.text && pieces == other.pieces && longer == other.longer && room == other.room &&
             ended == other.ended;
    }
    const Piece& pieceAt(std::size_t offset) const;
    void layOut();

   private:
    void shape();
  };

  void addLines(std::size_t paragraph, std::size_t begin);
  /// Calls with each run of letters and the place where it begins.
  template <class Call>
  void eachRun(const Line& line, Point at, Call call) const;

  std::vector<Paragraph> paragraphs_;
  std::vector<Line> lines_;
  double width_ = 0;
};

}  // namespace velora::rt
