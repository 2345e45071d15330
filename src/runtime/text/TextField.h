#pragma once

// Text on the stage, plain or marked up (Markup.h).
//
//   auto title = make<TextField>();
//   title->setFormat({.size = 28, .colour = 0xFFFFFF, .bold = true});
//   title->setOutline(TextField::Outline{.colour = 0x170702});
//   title->setAutoSize(TextField::AutoSize::Centre);
//   title->setText("调酒大师");
//   title->setX((panelWidth - title->width()) / 2);   // measured at once, on a stage or not
//
// The box is the field's place: width() and height() are its size, and setting them moves its edges and never
// stretches letters. The text stands kGutter inside it. Letters are cut off at the box's sides, unless lines
// end early. A line is shown whole when its base line lies in the box, else not at all; the first one is
// always shown.
//
// All measures are design units in the field's own coordinates, and the same at any density of the window.
// Lines are counted from 1. A place in the text is a byte offset into text(), at the beginning of a
// character.
//
// The field takes the pointer only when it holds links, is selectable, can be edited, or somebody listens.

#include <memory>
#include <optional>

#include "runtime/display/Drawing.h"
#include "runtime/text/InlinePictures.h"
#include "runtime/text/Markup.h"

namespace velora::rt {

class TextLayout;

class TextField : public Drawing {
 public:
  static constexpr const char* kFamily = "Noto Sans CJK SC";
  static constexpr double kGutter = 2;

  /// Which side of the box stays where it is while the box follows the size of the text. With word wrap only
  /// the height follows.
  enum class AutoSize { None, Left, Centre, Right };
  struct Outline {
    std::uint32_t colour = 0;
    double alpha = 1;
    double width = 1.25;  // how far it reaches beyond the letters
    bool operator==(const Outline&) const = default;
  };
  struct Line {
    double x, top, width, height;
    double ascent;           // from the top to the base line
    std::size_t begin, end;  // the part of the text, without its line break
  };
  using PictureSource = InlinePictures::Source;

  TextField();
  ~TextField() override;

  // The text.
  /// What can be read, also of a marked-up text; a picture is one MarkedText::kPicture in it.
  const std::string& text() const { return text_; }
  virtual void setText(std::string text);
  /// The marked-up text as it was set; a plain text is escaped.
  std::string markup() const;
  void setMarkup(std::string markup);
  /// Pictures that are shown already stay as they are.
  void appendMarkup(std::string_view more);
  /// To be set before the text. It is asked once for each picture.
  void setPictureSource(PictureSource source) { pictureSource_ = std::move(source); }

  // Looks.
  const TextFormat& format() const { return format_; }
  void setFormat(const TextFormat& format);
  void setColour(std::uint32_t colour);
  /// A stroke around the letters, none unless set.
  void setOutline(std::optional<Outline> outline);
  /// The box's colour and that of its edge; none is clear.
  void setBackground(std::optional<std::uint32_t> colour);
  void setBorder(std::optional<std::uint32_t> colour);

  // The box.
  double width() const override;
  double height() const override;
  void setWidth(double width) override;
  void setHeight(double height) override;
  AutoSize autoSize() const { return autoSize_; }
  void setAutoSize(AutoSize side);
  bool wordWrap() const { return wordWrap_; }
  void setWordWrap(bool wrap);
  /// Whether a text that is longer than the box ends with an ellipsis; a figure gets smaller letters, as half
  /// of it would be another one. Texts that can be selected don't, nor do those with links.
  bool endsEarly() const { return endsEarly_; }
  void setEndsEarly(bool early);
  /// Whether a person can enter line breaks. Those of a text that the program sets are always shown.
  bool multiline() const { return multiline_; }
  void setMultiline(bool multiline) { multiline_ = multiline; }

  // Measures.
  double textWidth() const;
  double textHeight() const;
  int lineCount() const;
  /// Where a line stands, with the first shown one at the top. A number out of range is clamped.
  Line line(int number) const;
  int lineAt(std::size_t offset) const;
  /// The box of a character, none behind the last one. Its line may be out of view.
  std::optional<Rect> characterBounds(std::size_t offset) const;
  /// The character at a point, or none.
  std::optional<std::size_t> characterAt(Point local) const;
  /// The address of the link at a point, "" for none.
  std::string linkAt(Point local) const;

  // Scrolling by lines. Event::Scroll tells when one of these has changed, also with the text.
  int firstLine() const;
  int lastLine() const;
  int highestFirstLine() const;
  void setFirstLine(int number);
  /// Whether the wheel moves the lines. It does until this is turned off.
  void setWheelScrolls(bool scrolls) { wheelScrolls_ = scrolls; }

  // Selecting with the pointer, and Ctrl+C.
  bool selectable() const { return selectable_; }
  void setSelectable(bool selectable);
  /// The end that moves lies at `caret`; without a selection both are the same.
  std::size_t anchor() const { return anchor_; }
  std::size_t caret() const { return caret_; }
  std::size_t selectionBegin() const { return std::min(anchor_, caret_); }
  std::size_t selectionEnd() const { return std::max(anchor_, caret_); }
  /// Out of range is clamped.
  void select(std::size_t anchor, std::size_t caret);
  void selectAll() { select(0, text().size()); }
  virtual std::string selectedText() const;

 protected:
  void ink(cairo_t* cairo) const override;
  Rect inkBounds() const override;
  Rect contentBounds() const override;
  DisplayObject* hitInside(Point local, Point stage, Cover& cover) override;
  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  void noticeEdits() override;
  bool reactsToPointer() const override { return selectable_ || hasLinks_; }
  void setStage(Stage* stage) override;
  void offStage() override;

  /// What is laid out in place of the text, and how places in both belong together.
  virtual MarkedText shown() const;
  virtual std::size_t toShown(std::size_t offset) const { return offset; }
  virtual std::size_t fromShown(std::size_t offset) const { return offset; }
  /// shown() gives something else now, or there is more or less room for it.
  void layoutAgain();

  /// Where a caret stands in front of the character at a place of what is shown; it is 0 wide.
  Rect caretBounds(std::size_t shownOffset) const;
  /// The place in the text nearest to a point.
  std::size_t nearest(Point local) const;
  /// How far a line that is longer than the box has been moved to the left.
  double scrollX() const { return scrollX_; }
  void setScrollX(double x);

  /// Begins to hear the pointer and the keys. Fields that only show text do not.
  void listen();
  bool focused() const;
  /// The selection or the caret has moved, by whatever.
  virtual void selectionMoved() {}
  virtual void keyPressed(KeyEvent& event);

 private:
  void use(MarkedText marked);
  void pressed(PointerEvent& event);
  const TextLayout& layout() const;
  Rect box() const { return {0, 0, boxWidth(), boxHeight()}; }
  double boxWidth() const;
  double boxHeight() const;
  bool fits(int line, int first) const;
  double lineLeft(int line) const;
  double lineTop(int line) const;
  int lineOfShown(std::size_t offset) const;
  void takePictures();
  void placePictures();
  void tellScroll();

  std::string text_;
  std::optional<std::string> markup_;  // none for a plain text
  MarkedText marked_;
  TextFormat format_;
  std::optional<Outline> outline_;
  std::optional<std::uint32_t> background_, border_;
  double boxWidth_ = 100, boxHeight_ = 100;  // while it does not follow the text
  AutoSize autoSize_ = AutoSize::None;
  bool wordWrap_ = false, endsEarly_ = false, multiline_ = false, selectable_ = false, wheelScrolls_ = true,
       hasLinks_ = false;
  int firstLine_ = 1;
  std::pair<int, int> scrollTold_{1, 1};
  double scrollX_ = 0;
  std::size_t anchor_ = 0, caret_ = 0;
  mutable std::unique_ptr<TextLayout> layout_;
  mutable bool layoutStale_ = true;
  PictureSource pictureSource_;
  Ref<InlinePictures> pictures_;  // made for the first one
  bool listening_ = false;
  Scope scope_, focusScope_, dragScope_;
};

}  // namespace velora::rt
