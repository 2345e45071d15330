/*
 * Drives an InputField on a Stage through Input, so that keys, typed text, composed text and
 * presses reach it the way a person's do, and then compares what the field holds. type() and
 * keys() deliver their events at once, and these go to whatever has the stage's focus, which in
 * the Tab test is a second field. state() folds text, caret and selection into one string to
 * compare. The constructor's Change listener counts in changes, which tells the person's edits
 * from texts set by the program.
 */
#include "runtime/text/InputField.h"

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include "runtime/display/Stage.h"
#include "runtime/input/Input.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {
namespace {

/// Types like a person: keys and letters go to the stage's focus.
class InputFieldTest : public testing::Test {
 protected:
  // Later tests count on these sizes. A full-width character is 20 wide at size 20, so 104 holds
  // five of them and 4 to spare; 28 is one line of 24 and 4 to spare, as 2 * 24 + 4 is for two
  // lines.
  InputFieldTest() {
    field->setFormat({.size = 20});
    field->setWidth(104);
    field->setHeight(28);
    stage->add(field);
    stage->setFocus(field.get());
    field->on(scope, Event::Change, [this] { ++changes; });
  }
  void type(const std::string& text) {
    input.text(text);
    input.deliver();
  }
  /// "c+x" holds Ctrl, "s+Left" holds Shift.
  void keys(std::initializer_list<const char*> pressed) {
    for (std::string_view key : pressed) {
      bool control = false, shift = false;
      // Strips one prefix after another, so "c+s+Left" holds both Ctrl and Shift and leaves
      // "Left". Any prefix letter but c counts as Shift.
      for (; key.size() > 2 && key[1] == '+'; key.remove_prefix(2)) (key[0] == 'c' ? control : shift) = true;
      input.setModifiers(control, shift, false);
      const std::pair<std::string_view, int> named[] = {
          {"Left", SDLK_LEFT},    {"Right", SDLK_RIGHT}, {"Up", SDLK_UP},          {"Down", SDLK_DOWN},
          {"Home", SDLK_HOME},    {"End", SDLK_END},     {"Back", SDLK_BACKSPACE}, {"Delete", SDLK_DELETE},
          {"Enter", SDLK_RETURN}, {"Tab", SDLK_TAB}};
      // A single letter is its own key code in SDL; a name such as "Left" starts with its first
      // letter here and is then replaced from the table.
      int code = key[0];
      for (const auto& [name, value] : named) {
        if (key == name) code = value;
      }
      input.keyDown(code);
      input.keyUp(code);
      input.deliver();
      input.setModifiers(false, false, false);
    }
  }
  /// The text with | for the caret and [] around the selection.
  std::string state() const {
    std::string text = field->text();
    if (field->anchor() == field->caret()) return text.insert(field->caret(), "|");
    // The end goes in first: a "[" put in before it would shift the offset of the end by one.
    text.insert(field->selectionEnd(), "]");
    return text.insert(field->selectionBegin(), "[");
  }

  ManualClock clock;
  Ref<Stage> stage = make<Stage>();
  // Built from the stage and the clock, so both have to be declared above it.
  Input input{*stage, clock};
  Ref<InputField> field = make<InputField>();
  Scope scope;
  int changes = 0;
};

TEST_F(InputFieldTest, KeysMoveSelectAndEdit) {
  struct Case {
    const char* text;
    std::initializer_list<const char*> keys;
    const char* after;
  };
  // Each case starts with the caret at the end of its text. In "one two", c+Left goes to offset 4
  // and c+s+Left selects from there back to 0, hence "[one ]two". The family emoji is several code
  // points, yet one Delete takes it whole.
  const Case cases[] = {
      {"酒吧🍸", {"Left"}, "酒吧|🍸"},
      {"酒吧🍸", {"Back", "Back"}, "酒|"},
      {"a👩‍👩‍👧b", {"Home", "Right", "Delete"}, "a|b"},
      {"one two", {"s+Left", "s+Left"}, "one t[wo]"},
      {"one two", {"s+Left", "s+Left", "Left"}, "one t|wo"},
      {"one two", {"s+Left", "s+Left", "Right"}, "one two|"},
      {"one two", {"c+Left", "c+s+Left"}, "[one ]two"},
      {"one two", {"c+Back"}, "one |"},
      {"one two", {"Home", "c+Delete"}, "|two"},
      {"one", {"c+a", "Back"}, "|"},
      {"one", {"Home", "s+End", "Delete"}, "|"},
      {"one", {"c+a", "c+x", "c+v", "c+v"}, "oneone|"},
      {"one", {"c+a", "c+c", "End", "c+v"}, "oneone|"},
      {"one", {"Home", "Back", "Left"}, "|one"},
      {"one", {"Enter", "Tab"}, "one|"},
      {"", {"Left", "Right", "Delete", "c+x", "Up", "Down", "c+z"}, "|"},
  };
  for (const Case& c : cases) {
    field->setText("");
    field->setText(c.text);
    keys(c.keys);
    // Names the last key of the case, so no case may have an empty list of keys.
    EXPECT_EQ(state(), c.after) << c.text << " then " << *(c.keys.end() - 1);
  }
}

TEST_F(InputFieldTest, OnlyThePersonsEditsAreTold) {
  field->setText("program");
  field->select(0, 3);
  // Left folds the selection 0 to 3 to its beginning, so the "a" below is typed at offset 0 and
  // the first Back takes it away again.
  keys({"Left", "c+c"});
  EXPECT_EQ(changes, 0);
  type("a");
  EXPECT_EQ(changes, 1);
  keys({"Back"});
  EXPECT_EQ(changes, 2);
  keys({"Back"});  // at the beginning: nothing to take away
  EXPECT_EQ(changes, 2);
  // A listener may correct the text while it is told.
  field->on(scope, Event::Change, [this] { field->setText("99"); });
  // The listener's setText sends no Change of its own: the count goes from 2 to 3 only, and the
  // listener is not called again from within itself.
  type("1");
  EXPECT_EQ(state(), "99|");
  EXPECT_EQ(changes, 3);
}

TEST_F(InputFieldTest, TakesOnlyWhatIsAllowedAndFits) {
  struct Case {
    const char* allowed;
    int most;
    const char* before;
    const char* typed;
    const char* after;
  };
  // The limit counts UTF-16 units: 酒吧 takes 2 of 4 and leaves room for "ab", while 酒吧a takes 3 and
  // the emoji's 2 no longer fit. Characters that are not allowed use up no room, so "1a2b3c4d"
  // still gives "abc". A text set by the program may be longer than the limit and stays.
  const Case cases[] = {
      {"0-9", 0, "", "1a2 3", "123|"},     {"", 4, "酒吧", "abc", "酒吧ab|"},
      {"", 4, "酒吧a", "🍸", "酒吧a|"},  // counts as two
      {"", 2, "program", "x", "program|"}, {"", 0, "a", "b\r\nc\td", "ab c d|"},
      {"a-z", 3, "", "1a2b3c4d", "abc|"},
  };
  for (const Case& c : cases) {
    field->setAllowed(c.allowed);
    field->setMostCharacters(c.most);
    field->setText(c.before);
    type(c.typed);
    EXPECT_EQ(state(), c.after) << c.typed;
  }
  field->setAllowed("");
  field->setMostCharacters(3);
  field->setText("abc");
  field->select(0, 2);
  // Without the selected "ab" only "c" counts, so 3 - 1 = 2 units are free: 酒吧 fits and the x is
  // dropped.
  type("酒吧x");  // takes the selection's room
  EXPECT_EQ(state(), "酒吧|c");
  field->setEditable(false);
  type("z");
  keys({"Back"});
  EXPECT_EQ(field->text(), "酒吧c");
}

TEST_F(InputFieldTest, SeveralLinesAreWrittenAndWalkedThrough) {
  field->setMultiline(true);
  field->setHeight(2 * 24 + 4);
  type("酒吧ab");
  keys({"Enter"});
  type("c");
  keys({"Enter"});
  type("大师d");
  EXPECT_EQ(field->text(), "酒吧ab\nc\n大师d");
  EXPECT_EQ(field->firstLine(), 2);  // the caret's line is in view
  keys({"Up"});
  EXPECT_EQ(state(), "酒吧ab\nc|\n大师d");
  keys({"Home", "Up", "End"});
  EXPECT_EQ(state(), "酒吧ab|\nc\n大师d");
  EXPECT_EQ(field->firstLine(), 1);
  field->setWordWrap(true);  // five characters to a line
  field->setText("酒吧酒吧酒大师大师");
  // The line breaks after the fifth character, an offset that is also where the second line
  // begins. Home after End must still lead to the beginning of the first line.
  keys({"Up", "End", "Home"});
  EXPECT_EQ(state(), "|酒吧酒吧酒大师大师");
}

TEST_F(InputFieldTest, ATapMovesNoLineUnderTheFinger) {
  field->setMultiline(true);
  field->setHeight(2 * 24 + 4);
  stage->setFocus(nullptr);
  field->setText("1\n2\n3\n4\n5");
  ASSERT_EQ(field->firstLine(), 1);
  // The press gives the field the focus while its caret is still at the end of the text. Scrolling
  // to that caret first would put another line under the point.
  input.press({3, 30});
  input.release({3, 30});
  input.deliver();
  EXPECT_EQ(state(), "1\n|2\n3\n4\n5");
  EXPECT_EQ(field->firstLine(), 1);
}

TEST_F(InputFieldTest, UndoGoesBackByWordsTypedAndForwardAgain) {
  for (const char* letter : {"a", "b", "c"}) type(letter);
  keys({"Left"});
  type("x");
  // The selection is part of what undo brings back, hence the brackets. The Left above had ended
  // the step "abc", so "x" is a step of its own.
  keys({"c+a", "Delete", "c+z"});
  EXPECT_EQ(state(), "[abxc]");
  keys({"c+z"});
  EXPECT_EQ(state(), "ab|c");
  keys({"c+z"});
  EXPECT_EQ(state(), "|");
  keys({"c+y", "c+s+z"});
  EXPECT_EQ(state(), "[abxc]");
  type("n");  // from here on there is nothing to go forward to
  keys({"c+y", "c+z"});
  EXPECT_EQ(state(), "[abxc]");
}

TEST_F(InputFieldTest, PastedLinesBecomeOneWithoutSticking) {
  const struct {
    const char *pasted, *line;
    const char* allowed = "";
  } cases[] = {{"first line\r\nsecond\tword", "first line second word"},
               {"55555\n", "55555"},
               {"12\n\n34", "1234", "0-9"}};
  for (const auto& each : cases) {
    field->setText("");
    field->setAllowed(each.allowed);
    setClipboardText(each.pasted);
    keys({"c+v"});
    EXPECT_EQ(field->text(), each.line);
  }
}

TEST_F(InputFieldTest, TabLeadsToTheNextField) {
  auto next = make<InputField>();
  stage->add(next);
  next->setText("old");
  tabThrough(scope, {field.get(), next.get()});
  type("55555");
  keys({"Tab"});
  type("secret");
  EXPECT_EQ(field->text(), "55555");
  EXPECT_EQ(next->text(), "secret");
  keys({"s+Tab"});
  EXPECT_EQ(state(), "[55555]");
}

TEST_F(InputFieldTest, APasswordIsHiddenAndNeverCopied) {
  field->setPassword(true);
  type("酒i🍸");
  EXPECT_EQ(field->text(), "酒i🍸");
  const double width = field->textWidth();
  // Offset 4 is the emoji, behind the 3 bytes of 酒 and 1 of i. Its place among the dots has to be
  // translated there and back.
  EXPECT_EQ(field->characterAt(field->characterBounds(4)->centre()), 4u);
  setClipboardText("before");
  keys({"c+a", "c+c", "c+x"});
  EXPECT_EQ(clipboardText(), "before");
  EXPECT_EQ(field->text(), "酒i🍸");
  field->setText("lll");  // looks the same
  EXPECT_DOUBLE_EQ(field->textWidth(), width);
}

TEST_F(InputFieldTest, ComposedTextIsShownButNotYetThere) {
  field->setText("去");
  const double before = field->textWidth();
  input.compose("jiu ba", 3);
  input.deliver();
  EXPECT_EQ(field->text(), "去");
  EXPECT_GT(field->textWidth(), before + 30);
  keys({"Back"});  // belongs to the input method
  EXPECT_EQ(field->text(), "去");
  type("酒吧");
  EXPECT_EQ(state(), "去酒吧|");
  EXPECT_EQ(changes, 1);
  // Three characters of 20: nothing of the composed text is left in the line.
  EXPECT_DOUBLE_EQ(field->textWidth(), 60);
}

TEST_F(InputFieldTest, ALongLineFollowsTheCaret) {
  const auto seen = [&](std::size_t character) {
    // Each of these characters has 3 bytes in UTF-8, so character 7 begins at byte 21.
    const Rect box = *field->characterBounds(character * 3);
    return box.x >= 0 && box.right() <= field->width();
  };
  type("一二三四五六七八");
  EXPECT_TRUE(seen(7));
  EXPECT_FALSE(seen(0));
  keys({"Home"});
  EXPECT_TRUE(seen(0));
  keys({"End"});
  EXPECT_TRUE(seen(7));
  stage->setFocus(nullptr);  // left alone it shows how it begins
  EXPECT_TRUE(seen(0));
}

TEST_F(InputFieldTest, AListenerHearsEnterAndTheFieldMayGoAway) {
  std::vector<int> heard;
  stage->on(scope, KeyEvent::Down, [&](KeyEvent& event) { heard.push_back(event.key); });
  keys({"Enter", "Tab"});
  EXPECT_EQ(heard, (std::vector<int>{SDLK_RETURN, SDLK_TAB}));
  // Gives up both the stage's hold on the field and the fixture's while the field is still busy
  // with its own edit. From then on field is null, so state() cannot be used.
  field->on(scope, Event::Change, [&] {
    field->remove();
    field = nullptr;
  });
  type("x");
  EXPECT_EQ(stage->focus(), nullptr);
}

}  // namespace
}  // namespace velora::rt
