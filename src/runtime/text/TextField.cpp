/*
 * Lays out, measures, scrolls, selects and paints text, plain or marked up. Setters store their
 * value and end in layoutAgain() when measures may change, in redraw() when the letters alone do,
 * or in changed() when paint() draws the difference by itself. layoutAgain() marks the layout
 * stale, and the next call of layout() builds it from shown(), so that measures are right without
 * a stage. Lines, links, pictures and the selection are then found through that one layout, with
 * toShown() and fromShown() turning places in text_ into places in what is laid out and back.
 */
#include "runtime/text/TextField.h"

#include <SDL_keycode.h>
#include <cairo.h>

#include "base/Text.h"
#include "runtime/display/Stage.h"
#include "runtime/text/Clipboard.h"
#include "runtime/text/TextLayout.h"

namespace velora::rt {

namespace {

constexpr std::uint32_t kSelection = 0x4A90E2;
constexpr double kSelectionAlpha = 0.6;
constexpr int kWheelLines = 3;      // for each notch
constexpr double kOverhang = 0.25;  // how far letters may reach out of their line, for letters of size 1

/// Line breaks in one form, and nothing that cannot be shown.
std::string cleaned(std::string_view text) {
  // "a\r\nb" and "a\rb" both become "a\nb". Other control characters below the space are dropped,
  // except tabs.
  std::string clean;
  clean.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    char32_t c = readCodePoint(text, at);
    if (c == '\r') {
      if (at < text.size() && text[at] == '\n') ++at;
      c = '\n';
    }
    if (c >= ' ' || c == '\n' || c == '\t') appendCodePoint(clean, c);
  }
  return clean;
}

/// An amount, a price or a share: of these, a part would be another one.
bool isFigure(std::string_view text) {
  constexpr std::u32string_view kBetween = U" +-.,:/%xX×万亿";
  // Signs alone are no figure: "1,250" and "3/10" pass, while "--" and an empty text lack a digit
  // and "Lv 3" fails at its first letter.
  bool hasDigit = false;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = readCodePoint(text, at);
    const bool isDigit = c >= '0' && c <= '9';
    if (!isDigit && kBetween.find(c) == std::u32string_view::npos) return false;
    hasDigit |= isDigit;
  }
  return hasDigit;
}

Pixel opaque(std::uint32_t colour, double alpha) {
  // The colour's top byte is masked off, so it cannot disturb the alpha put there: 0x4A90E2 at 0.6
  // gives 153, that is 0x994A90E2.
  return static_cast<Pixel>(std::lround(std::clamp(alpha, 0.0, 1.0) * 255)) << 24 | (colour & 0xFFFFFF);
}

}  // namespace

TextField::TextField() = default;
TextField::~TextField() = default;

// ---- The text

void TextField::setText(std::string text) {
  // A marked-up field goes on even if its readable text is the same, since its markup has to go.
  // The second test catches texts that differ only before cleaning, such as in their line breaks.
  if (!markup_ && text == text_) return;
  std::string clean = cleaned(text);
  if (!markup_ && clean == text_) return;
  markup_.reset();
  text_ = std::move(clean);
  // markup_ is empty by now, so use() leaves text_ alone, and the empty MarkedText takes the old
  // links and pictures away.
  use({});
}

std::string TextField::markup() const {
  return markup_ ? *markup_ : escapeMarkup(text_);
}

void TextField::setMarkup(std::string markup) {
  if (markup_ == markup) return;
  markup_ = std::move(markup);
  // markup_ keeps the string as it was given, for markup() and for the comparison above; only the
  // parser sees the cleaned one.
  use(MarkedText::parse(cleaned(*markup_), format_));
}

void TextField::appendMarkup(std::string_view more) {
  // For a plain text markup() escapes what is there, so its signs are not read as tags once the
  // whole is parsed as markup.
  if (!more.empty()) setMarkup(markup() + std::string(more));
}

void TextField::use(MarkedText marked) {
  // The order matters: text_, hasLinks_ and the pictures are drawn from marked_, listen() reads
  // hasLinks_, and the selection is cut to the new text before the layout is used. A caret at 12
  // goes to 5 in a text of 5 bytes.
  marked_ = std::move(marked);
  if (markup_) text_ = marked_.text;
  hasLinks_ =
      std::any_of(marked_.runs.begin(), marked_.runs.end(), [](const auto& r) { return !r.link.empty(); });
  listen();
  takePictures();
  anchor_ = std::min(anchor_, text_.size());
  caret_ = std::min(caret_, text_.size());
  layoutAgain();
}

MarkedText TextField::shown() const {
  return markup_ ? marked_ : MarkedText::plain(text_, format_);
}

// ---- Pictures

void TextField::takePictures() {
  // Once pictures_ exists, an empty list is handed on too, so that it learns that none are left.
  if (marked_.pictures.empty() && !pictures_) return;
  if (!pictures_) {
    pictures_ = make<InlinePictures>();
    pictures_->setStage(stage());
  }
  pictures_->take(marked_.pictures, pictureSource_);
}

void TextField::placePictures() {
  std::size_t begin = 0;
  for (const MarkedText::Run& run : marked_.runs) {
    // Runs store only their end, so each begins where the one before it ended. The exchange comes
    // before the test for a picture, or runs without one would not move the beginning on.
    const std::size_t at = std::exchange(begin, run.end);
    if (run.picture < 0) continue;
    const int number = lineAt(at);
    const TextLayout::Line& line = layout().lines()[number - 1];
    // A picture follows its character: it is hidden when the line is scrolled out of view or when
    // the layout has left that place out. Callers make sure that pictures_ exists.
    if (number < firstLine() || number > lastLine() || TextLayout::isLeftOut(line, at)) {
      pictures_->hide(run.picture);
      continue;
    }
    pictures_->place(run.picture, {lineLeft(number) + layout().xAt(line, at),
                                   lineTop(number) + line.ascent - layout().middleAt(line, at)});
  }
}

// ---- Looks

void TextField::setFormat(const TextFormat& format) {
  if (format == format_) return;
  format_ = format;
  // Parsing works the format into the runs, so markup must be parsed again. A plain text takes
  // format_ in shown(), whenever it is laid out.
  if (markup_) marked_ = MarkedText::parse(cleaned(*markup_), format_);
  layoutAgain();
}

void TextField::setColour(std::uint32_t colour) {
  TextFormat format = format_;
  format.colour = colour;
  setFormat(format);
}

void TextField::setOutline(std::optional<Outline> outline) {
  if (outline == outline_) return;
  outline_ = outline;
  // The outline is drawn by ink() but has no part in the layout, so the lines stay where they are.
  redraw();
}

void TextField::setBackground(std::optional<std::uint32_t> colour) {
  if (colour == background_) return;
  background_ = colour;
  changed();
}

void TextField::setBorder(std::optional<std::uint32_t> colour) {
  if (colour == border_) return;
  border_ = colour;
  changed();
}

// ---- The box

double TextField::boxWidth() const {
  return autoSize_ == AutoSize::None || wordWrap_ ? boxWidth_ : layout().width() + 2 * kGutter;
}
double TextField::boxHeight() const {
  return autoSize_ == AutoSize::None ? boxHeight_ : layout().height() + 2 * kGutter;
}
double TextField::width() const {
  return boxWidth() * std::abs(scaleX());
}
double TextField::height() const {
  return boxHeight() * std::abs(scaleY());
}

void TextField::setWidth(double width) {
  // The caller's width includes the scale, boxWidth_ does not: 200 at a scale of 2 is stored as
  // 100. Mirrored fields count by the absolute scale, and a scale of 0 gives 0 instead of a
  // division by zero.
  const double own = scaleX() == 0 ? 0 : std::max(0.0, width / std::abs(scaleX()));
  if (own == boxWidth_ || (autoSize_ != AutoSize::None && !wordWrap_)) return;
  boxWidth_ = own;
  layoutAgain();
}

void TextField::setHeight(double height) {
  const double own = scaleY() == 0 ? 0 : std::max(0.0, height / std::abs(scaleY()));
  // Unlike the width, the height follows the text in every mode but None, with word wrap or
  // without.
  if (own == boxHeight_ || autoSize_ != AutoSize::None) return;
  boxHeight_ = own;
  layoutAgain();
}

void TextField::setAutoSize(AutoSize side) {
  if (side == autoSize_) return;
  // Both sizes must be read before autoSize_ changes, as boxWidth() and boxHeight() depend on it.
  // A field that stops following its text thus keeps the size it had, and layoutAgain() has a
  // width to compare with.
  boxWidth_ = boxWidth();  // from here on the other side stays
  boxHeight_ = boxHeight();
  autoSize_ = side;
  layoutAgain();
}

void TextField::setWordWrap(bool wrap) {
  if (wrap == wordWrap_) return;
  // Read under the old setting, so a box that followed its text starts to wrap at the width it has
  // now.
  boxWidth_ = boxWidth();
  wordWrap_ = wrap;
  layoutAgain();
}

void TextField::setEndsEarly(bool early) {
  if (early == endsEarly_) return;
  endsEarly_ = early;
  layoutAgain();
}

const TextLayout& TextField::layout() const {
  if (!layoutStale_) return *layout_;
  if (!layout_) layout_ = std::make_unique<TextLayout>();
  // A copy, so the pictures are measured without touching marked_.
  MarkedText text = shown();
  if (pictures_) pictures_->measure(text.pictures, format_.size);
  const bool early = endsEarly_ && autoSize_ == AutoSize::None && !reactsToPointer();
  // Cleared before the layout is filled, because lastLine() below comes back into layout() and
  // would otherwise recurse without end.
  layoutStale_ = false;
  using Longer = TextLayout::Longer;
  // From boxWidth_ and not boxWidth(), which may itself ask for the layout. The lower limit of 1
  // keeps room positive in a box narrower than the gutter.
  const double room = std::max(1.0, boxWidth_ - kGutter);
  // Tested before word wrap, so a figure shrinks even in a field that wraps.
  if (early && isFigure(text.text)) {
    layout_->set(text, Longer::Shrinks, room);
  } else if (wordWrap_) {
    layout_->set(text, Longer::Wraps, std::max(1.0, room - kGutter));
    // The lines have to be there first: lastLine() counts how many of them fit the box's height.
    if (early) layout_->endAfter(static_cast<std::size_t>(lastLine()));
  } else if (early) {
    layout_->set(text, Longer::EndsEarly, room);
  } else {
    layout_->set(text);
  }
  return *layout_;
}

void TextField::layoutAgain() {
  layoutStale_ = true;
  // boxWidth_ still holds the width before the change, which tells how far to move x. A box that
  // grows from 100 to 120 at scale 1 moves left by 10 for Centre and by 20 for Right, so its
  // middle or its right edge stays. With Left, x need not change.
  if ((autoSize_ == AutoSize::Centre || autoSize_ == AutoSize::Right) && !wordWrap_) {
    const double now = boxWidth();
    const double grown = (now - boxWidth_) * scaleX();
    boxWidth_ = now;
    setX(x() - (autoSize_ == AutoSize::Centre ? grown / 2 : grown));
  }
  if (pictures_) placePictures();
  redraw();
  tellScroll();
}

// ---- Measures

double TextField::textWidth() const {
  return layout().width();
}
double TextField::textHeight() const {
  return layout().height();
}
int TextField::lineCount() const {
  return static_cast<int>(layout().lines().size());
}

double TextField::lineLeft(int number) const {
  const TextLayout::Line& line = layout().lines()[number - 1];
  // A 40 wide centred line without indent in a 100 wide box has 56 to spare and begins at 2 + 28 =
  // 30. When a line is longer than the box the room is 0, so it begins at the left gutter whatever
  // its alignment.
  const double room = std::max(0.0, boxWidth() - 2 * kGutter - line.width - line.indent);
  const double share = line.align == TextAlign::Left ? 0 : line.align == TextAlign::Centre ? 0.5 : 1;
  return kGutter + line.indent + room * share - scrollX_;
}

double TextField::lineTop(int number) const {
  const auto& lines = layout().lines();
  return kGutter + lines[number - 1].top - lines[firstLine() - 1].top;
}

TextField::Line TextField::line(int number) const {
  number = std::clamp(number, 1, lineCount());
  const TextLayout::Line& line = layout().lines()[number - 1];
  return {lineLeft(number), lineTop(number),       line.width,         line.height,
          line.ascent,      fromShown(line.begin), fromShown(line.end)};
}

int TextField::lineOfShown(std::size_t offset) const {
  const auto& lines = layout().lines();
  const auto after = std::upper_bound(lines.begin(), lines.end(), offset,
                                      [](std::size_t at, const auto& line) { return at < line.begin; });
  return std::max(1, static_cast<int>(after - lines.begin()));
}

int TextField::lineAt(std::size_t offset) const {
  return lineOfShown(toShown(std::min(offset, text_.size())));
}

std::optional<Rect> TextField::characterBounds(std::size_t offset) const {
  if (offset >= text_.size()) return std::nullopt;
  const std::size_t begin = toShown(offset), end = toShown(nextCharacter(text_, offset));
  const int number = lineOfShown(begin);
  const TextLayout::Line& line = layout().lines()[number - 1];
  const double from = layout().xAt(line, begin), to = layout().xAt(line, end);
  // The end may lie to the left of the beginning, so the smaller x is the left edge and the width
  // stays positive.
  return Rect{lineLeft(number) + std::min(from, to), lineTop(number), std::abs(to - from), line.height};
}

std::optional<std::size_t> TextField::characterAt(Point local) const {
  if (!box().contains(local)) return std::nullopt;
  for (int number = firstLine(); number <= lastLine(); ++number) {
    const TextLayout::Line& line = layout().lines()[number - 1];
    const double x = local.x - lineLeft(number), y = local.y - lineTop(number);
    if (y < 0 || y >= line.height || x < 0 || x >= line.width) continue;
    return fromShown(layout().offsetAt(line, x, false));
  }
  return std::nullopt;
}

std::string TextField::linkAt(Point local) const {
  if (!hasLinks_) return {};
  const auto offset = characterAt(local);
  if (!offset) return {};
  for (const MarkedText::Run& run : marked_.runs) {
    // Runs are in order, so the first one that ends after the offset holds it: with ends at 5 and
    // 9, offset 5 is in the second. Its link is empty for ordinary text.
    if (*offset < run.end) return run.link;
  }
  return {};
}

Rect TextField::caretBounds(std::size_t shownOffset) const {
  const int number = lineOfShown(shownOffset);
  const TextLayout::Line& line = layout().lines()[number - 1];
  return {lineLeft(number) + layout().xAt(line, shownOffset), lineTop(number), 0, line.height};
}

std::size_t TextField::nearest(Point local) const {
  // The walk may leave the shown lines in both directions, so a drag above or below the box
  // reaches lines that are scrolled out. It stops at the first and the last line.
  int number = firstLine();
  while (number < lineCount() && local.y >= lineTop(number + 1)) ++number;
  while (number > 1 && local.y < lineTop(number)) --number;
  return fromShown(layout().offsetAt(layout().lines()[number - 1], local.x - lineLeft(number), true));
}

// ---- Scrolling

bool TextField::fits(int number, int first) const {
  const auto& lines = layout().lines();
  const TextLayout::Line& line = lines[number - 1];
  return kGutter + line.top + line.ascent - lines[first - 1].top <= boxHeight() + 0.01;
}

int TextField::highestFirstLine() const {
  // Goes up from the last line for as long as that one stays in view. In the example of fits(),
  // three lines give 2.
  int first = lineCount();
  while (first > 1 && fits(lineCount(), first - 1)) --first;
  return first;
}

int TextField::firstLine() const {
  // firstLine_ may be too high after the text or the box has changed. It is limited here and not
  // overwritten, so the field returns to it when there are enough lines again. At 1 no lines need
  // to be measured.
  return firstLine_ == 1 ? 1 : std::min(firstLine_, highestFirstLine());
}

int TextField::lastLine() const {
  const int first = firstLine(), count = lineCount();
  // Starts at the first line without asking fits(), so one line is shown even in a box too low for
  // it.
  int last = first;
  while (last < count && fits(last + 1, first)) ++last;
  return last;
}

void TextField::setFirstLine(int number) {
  const int before = firstLine();
  firstLine_ = std::clamp(number, 1, highestFirstLine());
  // Compared with the line really shown before, since the stored number may have been beyond the
  // limit.
  if (firstLine_ == before) return;
  if (pictures_) placePictures();
  redraw();
  tellScroll();
}

void TextField::setScrollX(double x) {
  if (x == scrollX_) return;
  scrollX_ = x;
  if (pictures_) placePictures();
  redraw();
}

void TextField::tellScroll() {
  // Tested first, as the line numbers would force a layout that nobody may need yet.
  if (!hears(Event::Scroll.name)) return;
  const std::pair<int, int> now{firstLine(), highestFirstLine()};
  // The new pair is stored before the event goes out, so a listener that scrolls the field again
  // is compared with the current state.
  if (std::exchange(scrollTold_, now) != now) send(Event(Event::Scroll.name));
}

// ---- Selecting

void TextField::setSelectable(bool selectable) {
  selectable_ = selectable;
  listen();
}

void TextField::select(std::size_t anchor, std::size_t caret) {
  anchor = std::min(anchor, text_.size());
  caret = std::min(caret, text_.size());
  if (anchor == anchor_ && caret == caret_) return;
  anchor_ = anchor;
  caret_ = caret;
  // The selection is painted behind the letters by paint(), so the letters need not be drawn
  // again.
  changed();
  selectionMoved();
}

std::string TextField::selectedText() const {
  std::string selected = text_.substr(selectionBegin(), selectionEnd() - selectionBegin());
  // A picture's place holder is part of text() but is no text to copy.
  for (std::size_t at; (at = selected.find(MarkedText::kPicture)) != std::string::npos;) {
    selected.erase(at, MarkedText::kPicture.size());
  }
  return selected;
}

bool TextField::focused() const {
  return stage() && stage()->focus() == this;
}

void TextField::listen() {
  // Does nothing unless the need to listen has changed, so repeated calls from use() and
  // setSelectable() add no second set of listeners.
  if (listening_ == (selectable_ || hasLinks_)) return;
  listening_ = !listening_;
  if (!listening_) {
    focusScope_.end();
    return scope_.end();
  }
  on(scope_, PointerEvent::Press, [this](PointerEvent& event) { pressed(event); });
  on(scope_, PointerEvent::DoubleClick, [this](PointerEvent& event) {
    if (!selectable_) return;
    const std::size_t at = nearest(event.local());
    std::size_t end = nextWord(text_, at);
    // Going back from the word's end finds its beginning, wherever in the word the click fell.
    // Spaces taken in behind the word are then left out.
    const std::size_t begin = previousWord(text_, end);
    while (end > begin && text_[end - 1] == ' ') --end;
    select(begin, end);
  });
  on(scope_, PointerEvent::Click, [this](PointerEvent& event) {
    const std::string link = linkAt(event.local());
    constexpr std::string_view kEvent = "event:";
    // A click that ends a drag over some text has selected it and must not follow the link too.
    if (link.empty() || anchor_ != caret_) return;
    // "event:buy" sends "buy"; another link is sent whole and marked as an address.
    if (link.starts_with(kEvent)) {
      send(LinkEvent(link.substr(kEvent.size())));
    } else {
      send(LinkEvent(link, LinkEvent::Address));
    }
  });
  on(scope_, PointerEvent::Wheel, [this](PointerEvent& event) {
    if (!wheelScrolls_ || highestFirstLine() == 1) return;
    setFirstLine(firstLine() - static_cast<int>(std::lround(event.wheel * kWheelLines)));
    event.stop();  // or a list around it would move too
  });
  on(scope_, KeyEvent::Down, [this](KeyEvent& event) { keyPressed(event); });
  on(scope_, Event::FocusIn, [this] {
    changed();
    if (!stage()) return;
    // The stage is heard because a press elsewhere does not reach this field. The listener lasts
    // until the focus goes or the field leaves the stage.
    stage()->pointer.listen(focusScope_, [this](const PointerEvent& event) {
      const bool elsewhere = event.type() == PointerEvent::Press.name && event.target() != this;
      if (elsewhere && focused()) stage()->setFocus(nullptr);
    });
  });
  on(scope_, Event::FocusOut, [this] {
    focusScope_.end();
    changed();
  });
}

void TextField::pressed(PointerEvent& event) {
  if (!selectable_ || !stage()) return;
  // The focus brings the caret into view, so the caret goes first: the text must not move under the finger.
  const std::size_t at = nearest(event.local());
  // With shift the old anchor stays and the selection is stretched to the pressed place.
  select(event.shift ? anchor_ : at, at);
  stage()->setFocus(this);
  // Listeners to the change of focus may have taken the field off the stage.
  if (!stage()) return;
  dragScope_.end();
  // Heard on the stage, so the selection follows the pointer beyond the field's edges until the
  // release.
  stage()->pointer.listen(dragScope_, [this](const PointerEvent& event) {
    if (event.type() == PointerEvent::Move.name) select(anchor_, nearest(fromStage(event.stage)));
    if (event.type() == PointerEvent::Release.name) dragScope_.end();
  });
}

void TextField::keyPressed(KeyEvent& event) {
  if (!event.control || !selectable_) return;
  if (event.key == SDLK_a) selectAll();
  if (event.key == SDLK_c || event.key == SDLK_INSERT) {
    // An empty selection leaves the clipboard as it was.
    if (const std::string selected = selectedText(); !selected.empty()) setClipboardText(selected);
  }
}

// ---- The stage

void TextField::setStage(Stage* stage) {
  if (this->stage() == stage) return;
  // Listeners may drop the last reference to the field while it changes stages; this one keeps it
  // alive to the end of the method.
  const Ref<DisplayObject> self(this);
  if (pictures_ && !stage) pictures_->setStage(nullptr);
  Drawing::setStage(stage);
  // Pictures leave before the field and enter after it. The stage is compared again, as listeners
  // may have moved the field in the meantime.
  if (pictures_ && this->stage() == stage) pictures_->setStage(stage);
}

void TextField::offStage() {
  dragScope_.end();
  focusScope_.end();
}

void TextField::noticeEdits() {
  if (pictures_) pictures_->noticeEdits();
}

// ---- Drawing

Rect TextField::contentBounds() const {
  return box();
}

/// Letters cover nothing: a button on which they are written is tapped through them.
DisplayObject* TextField::hitInside(Point local, Point stage, Cover& cover) {
  DisplayObject* const found = Drawing::hitInside(local, stage, cover);
  if (cover == Cover::Solid) cover = Cover::Through;
  return found;
}

Rect TextField::inkBounds() const {
  Rect all;
  double overhang = 0;
  for (int number = firstLine(), last = lastLine(); number <= last; ++number) {
    const TextLayout::Line& line = layout().lines()[number - 1];
    all = all.unite({lineLeft(number), lineTop(number), line.width, line.height});
    overhang = std::max(overhang, line.height * kOverhang);
  }
  if (all.empty()) return {};
  const double stroke = outline_ ? outline_->width : 0;
  const Rect ink = all.grown(overhang + stroke);
  // Lines that lie within the box may let their overhang and outline reach past its sides. Once
  // one is too long, the ink is cut there, inside the border if there is one: a 100 wide box with
  // a border keeps 1 to 99. The height is not cut.
  if (all.x >= 0 && all.right() <= boxWidth() + 0.01) return ink;
  const double edge = border_ ? 1 : 0;
  return ink.intersect({edge, ink.y, boxWidth() - 2 * edge, ink.height});
}

void TextField::ink(cairo_t* cairo) const {
  const auto eachLine = [&](auto call) {
    for (int number = firstLine(), last = lastLine(); number <= last; ++number) {
      const TextLayout::Line& line = layout().lines()[number - 1];
      // The base line falls on a whole pixel, or letters of the same line would look different.
      double x = 0, y = lineTop(number) + line.ascent;
      cairo_user_to_device(cairo, &x, &y);
      y = std::round(y);
      cairo_device_to_user(cairo, &x, &y);
      call(line, Point{lineLeft(number), y});
    }
  };
  if (outline_ && outline_->width > 0) {
    // The lines make one path, stroked before the first letter is drawn. So no outline covers the
    // letters of a neighbouring line, and a translucent one does not get darker where strokes
    // meet.
    eachLine([&](const auto& line, Point at) { layout().trace(cairo, line, at); });
    const std::uint32_t c = outline_->colour;
    cairo_set_source_rgba(cairo, (c >> 16 & 255) / 255.0, (c >> 8 & 255) / 255.0, (c & 255) / 255.0,
                          outline_->alpha);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    // Half of a stroke falls inside the letters and is covered by them, so a width of 1.25 needs a
    // stroke of 2.5.
    cairo_set_line_width(cairo, outline_->width * 2);
    // Under the letters nobody sees the difference, and it takes a quarter of the time.
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_FAST);
    cairo_set_tolerance(cairo, 0.3);
    cairo_stroke(cairo);
    // Both settings go back to cairo's defaults, or the letters would be drawn with the coarser
    // ones.
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_DEFAULT);
    cairo_set_tolerance(cairo, 0.1);
  }
  eachLine([&](const auto& line, Point at) { layout().draw(cairo, line, at); });
}

void TextField::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  const Rect area = box();
  if (background_) canvas.rectangle(area, matrix, opaque(*background_, alpha));
  if (border_) {
    const Pixel colour = opaque(*border_, alpha);
    canvas.rectangle({0, 0, area.width, 1}, matrix, colour);
    canvas.rectangle({0, area.height - 1, area.width, 1}, matrix, colour);
    // The sides leave out the first and the last unit, which the top and bottom edges have
    // painted; twice over, a translucent corner would be darker.
    canvas.rectangle({0, 1, 1, area.height - 2}, matrix, colour);
    canvas.rectangle({area.width - 1, 1, 1, area.height - 2}, matrix, colour);
  }
  if (anchor_ != caret_ && focused()) {
    const std::size_t begin = toShown(selectionBegin()), end = toShown(selectionEnd());
    for (int number = firstLine(), last = lastLine(); number <= last; ++number) {
      const TextLayout::Line& line = layout().lines()[number - 1];
      if (line.end < begin || line.begin > end) continue;
      const double from = layout().xAt(line, std::max(begin, line.begin));
      const double to = layout().xAt(line, std::min(end, line.end));
      const Rect part{lineLeft(number) + std::min(from, to), lineTop(number), std::abs(to - from),
                      line.height};
      canvas.rectangle(part.intersect(area), matrix, opaque(kSelection, kSelectionAlpha * alpha));
    }
  }
  // Letters go over the box and the selection, and pictures over the letters.
  Drawing::paint(canvas, matrix, alpha);
  if (pictures_) pictures_->paint(canvas, matrix, alpha);
}

}  // namespace velora::rt
