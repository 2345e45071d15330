#pragma once

// A text field that a person writes into.
//
// It gets the keyboard by Stage::setFocus, or when it is pressed, and gives it back when something else is
// pressed. Typed text comes as TextEvents, keys as KeyEvents; the field acts on both and lets them go on, so
// that whoever listens to it, or to the stage, hears of Enter, Tab and all others. What an input method is
// still composing is shown underlined at the caret and is no part of text() yet.
//
// Event::Change is sent after each edit by the person, never for a text that the program sets.

#include "runtime/text/AllowedCharacters.h"
#include "runtime/text/TextField.h"

namespace velora::rt {

class InputField : public TextField {
 public:
  InputField();

  void setText(std::string text) override;

  /// Whether the text can be changed; else it can only be selected.
  bool editable() const { return editable_; }
  void setEditable(bool editable);
  /// Shows dots. Such a text cannot be copied.
  bool password() const { return password_; }
  void setPassword(bool password);
  /// The most characters that can be entered, counted like utf16Length() does; 0 for no limit.
  void setMostCharacters(int most) { mostCharacters_ = most; }
  /// What can be entered, see AllowedCharacters; "" for everything.
  void setAllowed(std::string_view pattern) { allowed_ = AllowedCharacters(pattern); }

  /// Puts text in place of the selection as if it were typed: only what is allowed and fits, with
  /// Event::Change.
  void type(std::string_view text);

  std::string selectedText() const override;

 protected:
  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  bool reactsToPointer() const override { return editable_ || TextField::reactsToPointer(); }
  MarkedText shown() const override;
  std::size_t toShown(std::size_t offset) const override;
  std::size_t fromShown(std::size_t offset) const override;
  void selectionMoved() override;
  void keyPressed(KeyEvent& event) override;

 private:
  struct State {
    std::string text;
    std::size_t anchor, caret;
  };

  void moveCaret(const KeyEvent& event);
  void erase(const KeyEvent& event);
  void replace(std::size_t begin, std::size_t end, std::string_view with, bool joins = false);
  void restore(std::vector<State>& from, std::vector<State>& to);
  void compose(const std::string& text, int caret);
  std::size_t shownCaret() const { return toShown(caret()) + composedCaret_; }
  void keepCaretInView();
  void tellInputMethod();

  bool editable_ = true, password_ = false;
  int mostCharacters_ = 0;
  AllowedCharacters allowed_;
  std::string composed_;  // as it is shown
  std::size_t composedCaret_ = 0;
  std::vector<State> undo_, redo_;
  bool joining_ = false;  // the next letter belongs to the same step of undo
  Scope scope_;
};

/// Tab leads from each of these fields to the next, and Shift+Tab back. What is typed there then takes the place
/// of what it held.
void tabThrough(Scope& scope, const std::vector<InputField*>& fields);

}  // namespace velora::rt
