/*
 * Makes a text field editable by keys, typed text and an input method. Typing, pasting and erasing
 * all end in replace(), which saves a state for undo, changes the text and sends the event. Text
 * still being composed is no part of text(): shown() only inserts it at the caret, so that offsets
 * in the text and in what is shown differ, and toShown() and fromShown() convert them. Edits, undo
 * and composing call selectionMoved(), which brings the caret into view and tells the input method
 * its place.
 */
#include "runtime/text/InputField.h"

#include <SDL.h>

#include "base/Text.h"
#include "runtime/display/Stage.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {

namespace {

constexpr std::string_view kDot = "•";
constexpr double kDotSpacing = -0.45;  // for dots of size 1, which are as wide as a Chinese character
constexpr std::size_t kUndoSteps = 100;
constexpr double kCaretWidth = 1;

// One dot for each step of nextCharacter(), so that dots and characters can be counted against
// each other. A dot has three bytes in UTF-8, whatever it stands for.
std::string dots(std::string_view text) {
  std::string made;
  for (std::size_t at = 0; at < text.size(); at = nextCharacter(text, at)) made += kDot;
  return made;
}

}  // namespace

InputField::InputField() {
  setSelectable(true);
  on(scope_, TextEvent::Input, [this](TextEvent& event) {
    // The composed text goes first, or it would still be shown beside the final text that replaces
    // it.
    compose("", 0);
    type(event.text);
  });
  on(scope_, TextEvent::Compose, [this](TextEvent& event) { compose(event.text, event.caret); });
  on(scope_, Event::FocusIn, [this] {
    keepCaretInView();
    tellInputMethod();
  });
  on(scope_, Event::FocusOut, [this] {
    compose("", 0);
    setScrollX(0);
    // Another field has begun its own input already, or will.
    if (SDL_WasInit(SDL_INIT_VIDEO) && stage() && !dynamic_cast<InputField*>(stage()->focus()))
      SDL_StopTextInput();
  });
}

void InputField::setText(std::string text) {
  const std::string before = this->text();
  // Edits call the base's method directly, because this one drops the history and moves the caret
  // to the end. Setting the same text again does neither.
  TextField::setText(std::move(text));
  if (this->text() == before) return;
  undo_.clear();
  redo_.clear();
  select(this->text().size(), this->text().size());
  keepCaretInView();
}

void InputField::setEditable(bool editable) {
  if (editable == editable_) return;
  editable_ = editable;
  compose("", 0);
  changed();
  tellInputMethod();
}

void InputField::setPassword(bool password) {
  if (password == password_) return;
  password_ = password;
  layoutAgain();
}

// Being empty for a password, this also keeps Ctrl+X from cutting one, since that does nothing
// without selected text.
std::string InputField::selectedText() const {
  return password_ ? "" : TextField::selectedText();
}

// ---- What is shown

MarkedText InputField::shown() const {
  if (!password_ && composed_.empty()) return TextField::shown();
  const std::string whole = password_ ? dots(text()) : text();
  const std::size_t at = toShown(caret());
  TextFormat letters = format();
  if (password_) letters.letterSpacing = kDotSpacing * letters.size;
  TextFormat underlined = letters;
  underlined.underline = true;
  MarkedText made = MarkedText::plain(whole.substr(0, at), letters);
  made.append(composed_, underlined);
  made.append(whole.substr(at), letters);
  return made;
}

// The caret itself maps to where the composed text begins, and only what is behind it moves. With
// the caret at 2 and 3 composed bytes, 2 stays 2 and 3 becomes 6. In a password, "é" has two bytes
// but its dot has three.
std::size_t InputField::toShown(std::size_t offset) const {
  const std::size_t behind = offset > caret() ? composed_.size() : 0;
  return behind + (password_ ? dots(text().substr(0, offset)).size() : offset);
}

// The reverse of toShown(). A place within the composed text gives the caret: with the caret at 2
// and 3 composed bytes, 4 becomes 2 and 6 becomes 3.
std::size_t InputField::fromShown(std::size_t offset) const {
  const std::size_t composed = toShown(caret());
  if (offset > composed) offset -= std::min(offset - composed, composed_.size());
  if (!password_) return offset;
  std::size_t at = 0;
  for (std::size_t dot = kDot.size(); dot <= offset; dot += kDot.size()) at = nextCharacter(text(), at);
  return at;
}

void InputField::keepCaretInView() {
  if (!focused()) return;
  if (const int number = lineAt(caret()); number < firstLine() || number > lastLine()) {
    setFirstLine(number < firstLine() ? number : firstLine() + number - lastLine());
  }
  const double room = contentBounds().width - 2 * kGutter;
  if (wordWrap() || textWidth() <= room) return setScrollX(0);
  const double caret = caretBounds(shownCaret()).x - kGutter + scrollX();  // from the line's beginning
  // The caret has to lie between the left edge and the right one. With a room of 100 and the caret
  // at 250, scrollX may be 151 to 250, so coming from 0 it becomes 151.
  setScrollX(std::clamp(scrollX(), caret + kCaretWidth - room, caret));
}

void InputField::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  TextField::paint(canvas, matrix, alpha);
  if (!focused() || !editable_ || anchor() != caret()) return;
  Rect bar = caretBounds(shownCaret());
  bar.width = kCaretWidth;
  const auto opacity = static_cast<Pixel>(std::lround(std::clamp(alpha, 0.0, 1.0) * 255));
  canvas.rectangle(bar.intersect(contentBounds()), matrix, opacity << 24 | format().colour);
}

// ---- Editing

void InputField::type(std::string_view text) {
  if (!editable_) return;
  std::string taken;
  bool gap = false;  // where a break or tab has no place, words stay apart
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = readCodePoint(text, at);
    if (c == '\n' && multiline()) {
      taken += '\n';
    } else if (c == '\n' || c == '\t') {
      // Nothing is added yet, so breaks at the beginning or the end leave no blank: in a single
      // line, "\na\n\nb\n" becomes "a b".
      gap = !taken.empty();
    } else if (c >= ' ' && allowed_.allows(c)) {
      if (std::exchange(gap, false) && allowed_.allows(' ')) taken += ' ';
      appendCodePoint(taken, c);
    }
  }
  // The limit counts UTF-16 units, and the selection is left out because the new text replaces it.
  // With a limit of 10 and 8 kept, 2 are left, enough for one character outside the basic plane.
  if (mostCharacters_ > 0) {
    const std::string_view all = this->text();
    const std::size_t kept =
        utf16Length(all.substr(0, selectionBegin())) + utf16Length(all.substr(selectionEnd()));
    const auto most = static_cast<std::size_t>(mostCharacters_);
    taken = cutToUtf16(taken, most > kept ? most - kept : 0);
  }
  // When nothing is left to insert, the selected text stays too.
  if (taken.empty()) return;
  replace(selectionBegin(), selectionEnd(), taken, nextCharacter(taken, 0) == taken.size());
}

// Undo takes back a run of single typed characters at once: only the first of them saves a state,
// as the others find joining_ set.
void InputField::replace(std::size_t begin, std::size_t end, std::string_view with, bool joins) {
  if (!joins || !joining_) {
    if (undo_.size() == kUndoSteps) undo_.erase(undo_.begin());
    undo_.push_back({text(), anchor(), caret()});
  }
  redo_.clear();
  std::string changed = text();
  changed.replace(begin, end - begin, with);
  TextField::setText(std::move(changed));
  select(begin + with.size(), begin + with.size());
  selectionMoved();
  // After selectionMoved(), which ends a run by clearing this.
  joining_ = joins;
  send(Event(Event::Change.name));
}

// Serves undo and redo alike, with the two lists exchanged. The present state goes to the other
// list, so that the step can be reversed. The base's setText() is called because this class's own
// would clear both lists.
void InputField::restore(std::vector<State>& from, std::vector<State>& to) {
  if (from.empty()) return;
  to.push_back({text(), anchor(), caret()});
  const State state = std::move(from.back());
  from.pop_back();
  TextField::setText(state.text);
  select(state.anchor, state.caret);
  selectionMoved();
  send(Event(Event::Change.name));
}

void InputField::compose(const std::string& text, int caret) {
  if (!editable_ && !text.empty()) return;
  // The handler for typed text calls this before every input. Going on without a composition would
  // reach selectionMoved() and so break the run that undo joins.
  if (text.empty() && composed_.empty()) return;
  // Composing replaces the selection as typing does, and this is an undo step of its own.
  if (!text.empty() && anchor() != this->caret()) replace(selectionBegin(), selectionEnd(), "");
  std::size_t at = 0;
  while (caret-- > 0 && at < text.size()) readCodePoint(text, at);
  composed_ = password_ ? dots(text) : text;
  composedCaret_ = password_ ? dots(text.substr(0, at)).size() : at;
  layoutAgain();
  selectionMoved();
}

// Scrolling comes first, since it changes the place that the input method is told.
void InputField::selectionMoved() {
  joining_ = false;
  keepCaretInView();
  tellInputMethod();
}

// ---- Keys

void InputField::keyPressed(KeyEvent& event) {
  if (!composed_.empty()) return;  // they are the input method's
  switch (event.key) {
    case SDLK_LEFT:
    case SDLK_RIGHT:
    case SDLK_UP:
    case SDLK_DOWN:
    case SDLK_HOME:
    case SDLK_END:
      return moveCaret(event);
    case SDLK_BACKSPACE:
    case SDLK_DELETE:
      return erase(event);
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      if (multiline()) type("\n");
      return;
    default:
      break;
  }
  TextField::keyPressed(event);
  if (!event.control || !editable_) return;
  switch (event.key) {
    case SDLK_x:
      if (selectedText().empty()) return;
      setClipboardText(selectedText());
      return replace(selectionBegin(), selectionEnd(), "");
    case SDLK_v:
      return type(clipboardText());
    case SDLK_z:
      return event.shift ? restore(redo_, undo_) : restore(undo_, redo_);
    case SDLK_y:
      return restore(redo_, undo_);
    default:
      return;
  }
}

void InputField::moveCaret(const KeyEvent& event) {
  const int number = lineAt(caret());
  const auto onLine = [&](int other) {
    // The caret keeps its horizontal place and looks for the nearest offset at the middle of the
    // other line.
    const Line target = line(other);
    return nearest({caretBounds(toShown(caret())).x, target.top + target.height / 2});
  };
  std::size_t to = caret();
  switch (event.key) {
    case SDLK_LEFT:
      // Without Shift, an arrow key only collapses a selection to its side, unless Control makes
      // it go by words from the caret.
      to = event.control                        ? previousWord(text(), to)
           : event.shift || anchor() == caret() ? previousCharacter(text(), to)
                                                : selectionBegin();
      break;
    case SDLK_RIGHT:
      to = event.control                        ? nextWord(text(), to)
           : event.shift || anchor() == caret() ? nextCharacter(text(), to)
                                                : selectionEnd();
      break;
    case SDLK_UP:
      // Lines count from 1. Up from the first goes to the beginning of the text, and Down from the
      // last to its end.
      to = number > 1 ? onLine(number - 1) : 0;
      break;
    case SDLK_DOWN:
      to = number < lineCount() ? onLine(number + 1) : text().size();
      break;
    case SDLK_HOME:
      to = event.control ? 0 : line(number).begin;
      break;
    case SDLK_END:
      to = event.control ? text().size() : line(number).end;
      if (lineAt(to) != number) to = previousCharacter(text(), to);  // the same place begins the next line
      break;
    default:
      break;
  }
  // With Shift the anchor stays, so the selection spans from there to the new caret.
  select(event.shift ? anchor() : to, to);
}

void InputField::erase(const KeyEvent& event) {
  if (!editable_) return;
  std::size_t begin = selectionBegin(), end = selectionEnd();
  if (begin == end) {
    if (event.key == SDLK_BACKSPACE) {
      begin = event.control ? previousWord(text(), begin) : previousCharacter(text(), begin);
    } else {
      end = event.control ? nextWord(text(), end) : nextCharacter(text(), end);
    }
  }
  if (begin != end) replace(begin, end, "");
}

void InputField::tellInputMethod() {
  if (!SDL_WasInit(SDL_INIT_VIDEO) || !focused() || !editable_) return;
  int height = 0;
  if (SDL_Window* window = SDL_GetKeyboardFocus()) SDL_GetWindowSize(window, nullptr, &height);
  const double scale = height / Stage::kHeight;
  // From the field's coordinates to the stage's; the scale then leads to those of the window,
  // which SDL expects.
  const Rect caret = rootMatrix().bounds(caretBounds(shownCaret()));
  const SDL_Rect place{static_cast<int>(caret.x * scale), static_cast<int>(caret.y * scale), 1,
                       static_cast<int>(caret.height * scale)};
  SDL_SetTextInputRect(&place);
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void tabThrough(Scope& scope, const std::vector<InputField*>& fields) {
  for (std::size_t i = 0; i < fields.size(); ++i) {
    // The remainder closes the circle. For the field before, the size is added first, so that the
    // index can't fall below 0: of three fields, the first gets (0 + 3 - 1) % 3 = 2, the last.
    const auto at = [&](std::size_t place) { return fields[place % fields.size()]; };
    fields[i]->on(scope, KeyEvent::Down,
                  [next = at(i + 1), last = at(i + fields.size() - 1)](KeyEvent& event) {
                    if (event.key != SDLK_TAB) return;
                    InputField* const to = event.shift ? last : next;
                    to->stage()->setFocus(to);
                    to->selectAll();
                  });
  }
}

}  // namespace velora::rt
