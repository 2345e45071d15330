/*
 * Turns marked text into lines and draws them. set() cuts the text at its line breaks into
 * paragraphs, has Pango shape each one that changed, and lists their lines from top to bottom;
 * endAfter() may then shorten that list. The other methods take a line from this list. A line's
 * `begin` and `end` count bytes in the whole text, while Pango counts from the start of the
 * paragraph, so the methods convert between the two. Lines point into the paragraphs' layouts and
 * hold only until the next set() or endAfter().
 */
#include "runtime/text/TextLayout.h"

#include <hb-ot.h>
#include <pango/pangocairo.h>

#include <algorithm>

#include "runtime/text/TextField.h"

#ifdef __SANITIZE_ADDRESS__
/// Fontconfig loses a few patterns while it reads the system's settings.
extern "C" const char* __lsan_default_suppressions() {
  // LeakSanitizer asks for this by name and passes over leaks whose call stack matches the
  // pattern.
  return "leak:libfontconfig";
}
#endif

namespace velora::rt {

namespace {

// A line for letters of size 1. Chinese characters and capitals stand in its middle.
constexpr double kAscent = 0.98, kDescent = 0.22, kMiddle = (kAscent - kDescent) / 2;
constexpr double kUnderlineTop = 0.14, kUnderlineHeight = 0.06;
constexpr const char* kEvenFamily = "Noto Sans Mono CJK SC";

/// Fonts and settings that all layouts share.
PangoContext* context() {
  // Made at the first call and kept until the program ends.
  static PangoContext* const shared = [] {
    PangoFontMap* fonts = pango_cairo_font_map_new();
    PangoContext* made = pango_font_map_create_context(fonts);
    // The context holds its own reference to the font map.
    g_object_unref(fonts);
    // Letters keep their exact widths, so that lines break alike at every density; only their horizontal
    // strokes are fitted to the pixels.
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    pango_cairo_context_set_font_options(made, options);
    cairo_font_options_destroy(options);
    // Pango would otherwise round letters to whole units, and widths would change with it.
    pango_context_set_round_glyph_positions(made, FALSE);
    // Chinese and Japanese share code points for characters they draw differently; the language
    // settles which forms are preferred.
    pango_context_set_language(made, pango_language_from_string("zh-cn"));
    PangoFontDescription* font = pango_font_description_from_string(TextField::kFamily);
    pango_context_set_font_description(made, font);
    pango_font_description_free(font);
    return made;
  }();
  return shared;
}

double units(int pango) {
  return static_cast<double>(pango) / PANGO_SCALE;
}
int toPango(double units) {
  // Rounds to the nearest of PANGO_SCALE steps in a unit instead of cutting off.
  return static_cast<int>(std::lround(units * PANGO_SCALE));
}

/// A line on whole pixels.
void underline(cairo_t* cairo, Point at, double width, double size) {
  // Only top and height are rounded, in device pixels, then turned back. For size 20 at scale 2.25
  // the top goes from 6.3 to 6 and the height from 2.7 to 3. The sides keep their exact places, so
  // the lines of neighbouring runs meet.
  double x = 0, top = at.y + kUnderlineTop * size, right = 0, height = kUnderlineHeight * size;
  cairo_user_to_device(cairo, &x, &top);
  cairo_user_to_device_distance(cairo, &right, &height);
  top = std::round(top);
  // Small letters would round to no line at all: size 8 gives 0.48.
  height = std::max(1.0, std::round(height));
  cairo_device_to_user(cairo, &x, &top);
  cairo_device_to_user_distance(cairo, &right, &height);
  cairo_rectangle(cairo, at.x, top, width, height);
}

/// Whether the font brings its own colours, as emoji do.
bool coloured(PangoFont* font) {
  hb_face_t* face = hb_font_get_face(pango_font_get_hb_font(font));
  return hb_ot_color_has_png(face) || hb_ot_color_has_layers(face);
}

}  // namespace

const TextLayout::Piece& TextLayout::Paragraph::pieceAt(std::size_t offset) const {
  // Ends are exclusive and ascending. With pieces ending at 3 and 9, offset 2 is in the first and
  // 3 in the second; 9, behind the text, falls to the last piece, as does offset 0 of an empty
  // paragraph.
  const auto found = std::upper_bound(pieces.begin(), pieces.end(), offset,
                                      [](std::size_t at, const Piece& piece) { return at < piece.end; });
  return found == pieces.end() ? pieces.back() : *found;
}

void TextLayout::Paragraph::layOut() {
  // The first pass measures at full size. If 200 units meet a room of 150, the second pass shapes
  // everything again at 0.75.
  shape();
  if (longer != Longer::Shrinks) return;
  int width = 0;
  pango_layout_get_size(layout.get(), &width, nullptr);
  if (units(width) <= room) return;
  scale = room / units(width);
  shape();
}

void TextLayout::Paragraph::shape() {
  layout = std::shared_ptr<PangoLayout>(pango_layout_new(context()), g_object_unref);
  PangoAttrList* attributes = pango_attr_list_new();
  std::size_t begin = 0;
  // Covers the bytes from `begin` up to `end`; the list takes over the attribute.
  const auto add = [&](PangoAttribute* attribute, std::size_t end) {
    attribute->start_index = static_cast<guint>(begin);
    attribute->end_index = static_cast<guint>(end);
    pango_attr_list_insert(attributes, attribute);
  };
  for (const Piece& piece : pieces) {
    const TextFormat& format = piece.format;
    // Absolute, because Pango's ordinary sizes are points and depend on the resolution.
    add(pango_attr_size_new_absolute(toPango(std::max(format.size * scale, 1.0))), piece.end);
    if (format.bold) add(pango_attr_weight_new(PANGO_WEIGHT_BOLD), piece.end);
    if (format.italic) add(pango_attr_style_new(PANGO_STYLE_ITALIC), piece.end);
    if (format.family == "monospace") add(pango_attr_family_new(kEvenFamily), piece.end);
    if (format.letterSpacing != 0)
      add(pango_attr_letter_spacing_new(toPango(format.letterSpacing)), piece.end);
    // Read back by draw(), which gets the letters in runs of one colour this way.
    const auto channel = [&](int shift) {
      // Pango's channels have 16 bits: 255 * 257 is 65535, full strength.
      return static_cast<guint16>((format.colour >> shift & 255) * 257);
    };
    add(pango_attr_foreground_new(channel(16), channel(8), channel(0)), piece.end);
    if (format.underline) add(pango_attr_underline_new(PANGO_UNDERLINE_SINGLE), piece.end);
    if (piece.pictureWidth >= 0) {
      // Reserves the width and draws nothing. The height is 0 here because addLines() works it
      // out.
      const PangoRectangle box{0, 0, toPango(piece.pictureWidth), 0};
      add(pango_attr_shape_new(&box, &box), piece.end);
    }
    begin = piece.end;
  }
  // Holds for the whole paragraph; without it Pango puts a hyphen where it breaks inside a word.
  pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(FALSE));
  pango_layout_set_attributes(layout.get(), attributes);
  pango_attr_list_unref(attributes);
  // The other two get no width, so their paragraph stays one line however long it is.
  if (longer == Longer::Wraps || longer == Longer::EndsEarly) {
    pango_layout_set_width(layout.get(), toPango(room));
    if (longer == Longer::Wraps) pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    // With no height set, Pango keeps an ellipsized paragraph to one line.
    if (longer == Longer::EndsEarly) pango_layout_set_ellipsize(layout.get(), PANGO_ELLIPSIZE_END);
    pango_layout_set_indent(layout.get(), toPango(pieces.front().format.indent));
  }
  // Keeps the paragraph's direction from following its first letters.
  pango_layout_set_auto_dir(layout.get(), FALSE);
  pango_layout_set_text(layout.get(), text.data(), static_cast<int>(text.size()));
}

void TextLayout::set(const MarkedText& text, Longer longer, double room) {
  // The old paragraphs lend their finished layouts to the new ones further down.
  std::vector<Paragraph> before = std::move(paragraphs_);
  paragraphs_.clear();
  lines_.clear();
  width_ = 0;
  std::size_t run = 0;
  // Runs at least once, so even an empty text has a line, which height() relies on. "a\n" gives
  // two paragraphs, the second one empty.
  for (std::size_t begin = 0, end;; begin = end + 1) {
    end = std::min(text.text.find('\n', begin), text.text.size());
    Paragraph made{text.text.substr(begin, end - begin), {}, longer, room, nullptr};
    while (run < text.runs.size() && text.runs[run].end <= begin) ++run;
    for (std::size_t i = run; i < text.runs.size(); ++i) {
      const MarkedText::Run& source = text.runs[i];
      // The end is cut to the paragraph and counted from its start: a run up to 10 in a paragraph
      // from 4 to 8 gives 4.
      Piece piece{std::min(source.end, end) - begin, source.format};
      if (source.picture >= 0) {
        const MarkedText::Picture& picture = text.pictures[source.picture];
        piece.pictureWidth = picture.width + 2 * picture.marginX;
        piece.pictureHeight = picture.height + 2 * picture.marginY;
      }
      made.pieces.push_back(std::move(piece));
      // A run that reaches past the line break is not used up; the next paragraph starts with it
      // again.
      if (source.end >= end) break;
    }
    // An empty paragraph behind the last run still needs a format to get its height from.
    if (made.pieces.empty()) made.pieces.push_back({0, text.format});
    // Mostly text is added at the end, so that the others stand where they stood.
    const std::size_t index = paragraphs_.size();
    // Compared by position, so a line put in at the top has the ones below laid out again. A
    // paragraph that endAfter() cut never matches, since `ended` differs.
    if (index < before.size() && before[index].same(made)) {
      made = std::move(before[index]);
    } else {
      made.layOut();
    }
    paragraphs_.push_back(std::move(made));
    // Done for kept paragraphs too, because their tops depend on what is above them.
    addLines(index, begin);
    if (end == text.text.size()) break;
  }
}

void TextLayout::endAfter(std::size_t count) {
  if (count == 0 || count >= lines_.size()) return;
  const std::size_t last = lines_[count - 1].paragraph;
  const auto first =
      std::find_if(lines_.begin(), lines_.end(), [&](const Line& l) { return l.paragraph == last; });
  // With paragraphs of two and four lines and a count of 4, two lines stand before the second one,
  // which may keep 4 - 2 = 2.
  const std::size_t begin = first->begin, before = first - lines_.begin();
  // These go first, since changing the layout below makes Pango replace the lines they point to.
  lines_.resize(before);
  paragraphs_.resize(last + 1);
  PangoLayout* layout = paragraphs_[last].layout.get();
  // A negative height is a number of lines to Pango, a positive one a measure.
  pango_layout_set_height(layout, -static_cast<int>(count - before));  // in lines
  pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
  paragraphs_[last].ended = true;
  addLines(last, begin);
}

void TextLayout::addLines(std::size_t index, std::size_t begin) {
  const Paragraph& paragraph = paragraphs_[index];
  const TextFormat& first = paragraph.pieces.front().format;
  for (GSList* i = pango_layout_get_lines_readonly(paragraph.layout.get()); i; i = i->next) {
    auto* letters = static_cast<PangoLayoutLine*>(i->data);
    const auto from = static_cast<std::size_t>(letters->start_index);
    const auto to = from + static_cast<std::size_t>(letters->length);

    double ascent = 0, descent = 0;
    // Goes from piece to piece and runs once even for an empty line. `at + 1` keeps it moving when
    // the last piece ends at or before `at`.
    for (std::size_t at = from; at < to || at == from;) {
      const Piece& piece = paragraph.pieceAt(at);
      double up = piece.format.size * kAscent, down = piece.format.size * kDescent;
      if (piece.pictureWidth >= 0) {  // in the middle of the letters around it
        const double middle = piece.format.size * kMiddle;
        // A picture 60 high beside size 20 has its middle 7.6 above the base line: 37.6 go up and
        // 22.4 down, 60 together.
        up = std::max(up, middle + piece.pictureHeight / 2);
        down = std::max(down, piece.pictureHeight / 2 - middle);
      }
      ascent = std::max(ascent, up);
      descent = std::max(descent, down);
      at = std::max(piece.end, at + 1);
    }

    PangoRectangle extents;
    pango_layout_line_get_extents(letters, nullptr, &extents);
    // Only the line that opens the paragraph is indented.
    const double indent = from == 0 ? first.indent : 0;
    const double top = lines_.empty() ? 0 : lines_.back().top + lines_.back().height + first.leading;
    // Shrunken letters keep the middle of the full-size line. At size 20 and scale 0.5 the base
    // line rises by 3.8, from 19.6 to 15.8 below the top; the middle stays at 12.
    const double raised = first.size * kMiddle * (1 - paragraph.scale);
    lines_.push_back({begin + from, begin + to, top, units(extents.width), ascent + descent, ascent - raised,
                      indent, first.align, index, letters});
    width_ = std::max(width_, lines_.back().width + indent);
  }
}

double TextLayout::xAt(const Line& line, std::size_t offset) const {
  // Where the paragraph begins in the whole text: a line from 12 with start index 4 gives 8.
  const std::size_t begin = line.begin - static_cast<std::size_t>(line.letters->start_index);
  int x = 0;
  pango_layout_line_index_to_x(line.letters,
                               static_cast<int>(std::clamp(offset, line.begin, line.end) - begin), FALSE, &x);
  return units(x);
}

bool TextLayout::isLeftOut(const Line& line, std::size_t offset) {
  const int index = static_cast<int>(offset - line.begin) + line.letters->start_index;
  for (GSList* i = line.letters->runs; i; i = i->next) {
    const PangoItem& item = *static_cast<PangoLayoutRun*>(i->data)->item;
    // The ellipsis is a run whose item spans the bytes it replaces, so the flag tells for each of
    // them.
    if (index >= item.offset && index < item.offset + item.length)
      return (item.analysis.flags & PANGO_ANALYSIS_FLAG_IS_ELLIPSIS) != 0;
  }
  return false;
}

std::size_t TextLayout::offsetAt(const Line& line, double x, bool nearest) const {
  int index = 0, trailing = 0;
  pango_layout_line_x_to_index(line.letters, toPango(x), &index, &trailing);
  const std::size_t begin = line.begin - static_cast<std::size_t>(line.letters->start_index);
  std::size_t offset = begin + static_cast<std::size_t>(index);
  if (nearest) {
    const char* text = pango_layout_get_text(line.letters->layout);
    // `trailing` counts characters, not bytes: in the right half of 酒 it is 1, and the offset
    // moves on by three bytes.
    offset = begin + static_cast<std::size_t>(g_utf8_offset_to_pointer(text + index, trailing) - text);
  }
  return std::clamp(offset, line.begin, line.end);
}

double TextLayout::middleAt(const Line& line, std::size_t offset) const {
  const std::size_t begin = line.begin - static_cast<std::size_t>(line.letters->start_index);
  return paragraphs_[line.paragraph].pieceAt(offset - begin).format.size * kMiddle;
}

template <class Call>
void TextLayout::eachRun(const Line& line, Point at, Call call) const {
  for (GSList* i = line.letters->runs; i; i = i->next) {
    auto* run = static_cast<PangoLayoutRun*>(i->data);
    // The item's offset already counts from the start of the paragraph, as pieceAt() wants it.
    const Piece& piece = paragraphs_[line.paragraph].pieceAt(static_cast<std::size_t>(run->item->offset));
    const double width = units(pango_glyph_string_get_width(run->glyphs));
    call(*run, piece, at, width);
    at.x += width;
  }
}

void TextLayout::trace(cairo_t* cairo, const Line& line, Point at) const {
  eachRun(line, at, [&](const PangoLayoutRun& run, const Piece& piece, Point place, double width) {
    if (piece.pictureWidth >= 0) return;
    // Comes before the test for colours, so that an emoji's underline is traced as well.
    if (piece.format.underline) underline(cairo, place, width, piece.format.size);
    if (coloured(run.item->analysis.font)) return;
    cairo_move_to(cairo, place.x, place.y);
    pango_cairo_glyph_string_path(cairo, run.item->analysis.font, run.glyphs);
  });
}

void TextLayout::draw(cairo_t* cairo, const Line& line, Point at) const {
  eachRun(line, at, [&](const PangoLayoutRun& run, const Piece& piece, Point place, double width) {
    if (piece.pictureWidth >= 0) return;
    const std::uint32_t colour = piece.format.colour;
    cairo_set_source_rgb(cairo, (colour >> 16 & 255) / 255.0, (colour >> 8 & 255) / 255.0,
                         (colour & 255) / 255.0);
    if (piece.format.underline) {
      // Filled first, so that the letters lie over it. Filling also empties the path, hence the
      // move afterwards.
      underline(cairo, place, width, piece.format.size);
      cairo_fill(cairo);
    }
    cairo_move_to(cairo, place.x, place.y);
    pango_cairo_show_glyph_string(cairo, run.item->analysis.font, run.glyphs);
  });
}

}  // namespace velora::rt
