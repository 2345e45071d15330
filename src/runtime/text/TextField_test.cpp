#include "runtime/text/TextField.h"

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"
#include "runtime/input/Input.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {
namespace {

class TextFieldTest : public testing::Test {
 protected:
  TextFieldTest() {
    // Opaque black below white letters lets a test tell by colour what a pixel belongs to.
    stage->background = 0xFF000000;
    field->setFormat({.size = 20, .colour = 0xFFFFFF});
  }
  /// A field that wraps, showing as many lines as given.
  void fillPage(int lines, const std::string& text) {
    field->setWordWrap(true);
    field->setWidth(200);
    // 24 is one line of size 20, 20 * (0.98 + 0.22); 4 is the gutter above and below.
    field->setHeight(lines * 24 + 4);
    field->setText(text);
  }
  void tap(Point at) {
    input.press(at);
    input.release(at);
    input.deliver();
  }
  Point middleOf(std::string_view part) {
    // Takes the first occurrence of `part`, which has to be in the text, and of that its first
    // character.
    return field->toStage(field->characterBounds(field->text().find(part))->centre());
  }
  Ref<PictureData> shot(double density = 1) {
    // The picture grows and the stage's units stay: a density of 1.5 gives 1200 by 720 pixels.
    const int width = static_cast<int>(800 * density), height = static_cast<int>(480 * density);
    stage->fit(width, height);
    const auto canvas = Canvas::inMemory(width, height);
    stage->draw(*canvas);
    return canvas->read();
  }

  // The order counts: `input` is built from the stage and the clock, so both have to stand before
  // it.
  ManualClock clock;
  Ref<Stage> stage = make<Stage>();
  Input input{*stage, clock};
  Ref<TextField> field = make<TextField>();
  Scope scope;
};

TEST_F(TextFieldTest, LinesAreAsHighAsTheirLettersAskWhateverTheyAre) {
  field->setText("Ag");
  const double height = field->textHeight();
  EXPECT_GT(height, 20);
  // The empty text is among them because a line without letters takes its height from the format.
  for (const char* text : {"", "酒", "🍸", "Ag酒🍸é"}) {
    field->setText(text);
    EXPECT_EQ(field->textHeight(), height) << text;
  }
  field->setText("酒吧");
  EXPECT_DOUBLE_EQ(field->textWidth(), 40);  // Chinese characters are as wide as they are large
  field->setMarkup("小<font size='40'>大</font>\n小");
  EXPECT_EQ(field->lineCount(), 2);
  // The largest letter decides: size 40 asks for 48, twice the 24 of the line below.
  EXPECT_DOUBLE_EQ(field->line(1).height, 2 * height);
  EXPECT_DOUBLE_EQ(field->line(2).height, height);
}

TEST_F(TextFieldTest, MeasuresAreTheSameAtEveryDensity) {
  stage->add(field);
  fillPage(9, "The quick brown fox 访问了您的酒吧，shook a cocktail 🍸 and left 12,500 coins.");
  const auto measured = [&] {
    std::vector<double> all{field->textWidth(), field->textHeight()};
    // This asks at each byte, so offsets inside a character of several bytes need an answer too.
    for (std::size_t i = 0; i < field->text().size(); ++i) all.push_back(field->characterBounds(i)->x);
    return all;
  };
  const auto before = measured();
  for (const double density : {1.0, 1.5, 2.25}) {
    shot(density);
    // A paragraph that has not changed keeps its layout. Adding a space and taking it away changes
    // it twice, so the measures come from a layout made after drawing at this density.
    field->setText(field->text() + " ");
    field->setText(field->text().substr(0, field->text().size() - 1));
    EXPECT_EQ(measured(), before) << density;
  }
}

TEST_F(TextFieldTest, TheBoxGrowsFromTheSideThatIsAnchored) {
  struct Case {
    TextField::AutoSize side;
    double left, right;  // how the edges move, for each unit that the text grows
  };
  for (const Case& c :
       {Case{TextField::AutoSize::None, 0, 0}, Case{TextField::AutoSize::Left, 0, 1},
        Case{TextField::AutoSize::Centre, -0.5, 0.5}, Case{TextField::AutoSize::Right, -1, 0}}) {
    auto label = make<TextField>();
    label->setFormat({.size = 10});
    label->setText("酒吧");
    label->setAutoSize(c.side);
    label->setX(100);
    const double right = label->x() + label->width();
    label->setText("酒吧酒吧酒吧");
    // The text grows from 20 to 60. When centred, the left edge goes from 100 to 80 and the right
    // one moves 20 the other way.
    EXPECT_DOUBLE_EQ(label->x(), 100 + 40 * c.left);
    EXPECT_DOUBLE_EQ(label->x() + label->width(), right + 40 * c.right);
  }
}

TEST_F(TextFieldTest, SettingTheSizeMovesTheEdgesAndNeverStretches) {
  fillPage(3, "酒吧酒吧酒吧酒吧酒吧酒吧");
  // Twelve characters of 20 in 200 - 4 = 196 units: nine fit, three go below. A width of 104
  // leaves 100, so they stand as 5, 5 and 2.
  EXPECT_EQ(field->lineCount(), 2);
  field->setWidth(104);
  EXPECT_EQ(field->lineCount(), 3);
  EXPECT_EQ(field->width(), 104);
  EXPECT_EQ(field->scaleX(), 1);
  field->setAutoSize(TextField::AutoSize::Left);  // with word wrap the width stays
  EXPECT_EQ(field->width(), 104);
  EXPECT_DOUBLE_EQ(field->height(), 3 * 24 + 2 * TextField::kGutter);
}

TEST_F(TextFieldTest, CharactersAreFoundWhereTheyStand) {
  fillPage(5, "Aé酒🍸 👩‍👩‍👧 right, 再来一杯吧好不好呀 last");
  field->setFormat({.size = 20, .align = TextAlign::Right});
  // The family is several code points joined into one picture. A point in its middle has to give
  // the offset of its first byte, not of a part.
  for (const char* part : {"A", "é", "酒", "🍸", "👩‍👩‍👧", "r", "杯", "呀", "t"}) {
    const std::size_t offset = field->text().find(part);
    const Rect box = *field->characterBounds(offset);
    EXPECT_EQ(field->characterAt(box.centre()), offset) << part;
    EXPECT_GT(box.width, 3) << part;
    EXPECT_LE(box.right(), field->width()) << part;
  }
  EXPECT_EQ(field->characterBounds(field->text().size()), std::nullopt);
  EXPECT_EQ(field->characterAt({-1, 5}), std::nullopt);
}

TEST_F(TextFieldTest, ScrollingShowsWholeLinesAndStopsAtTheLast) {
  int scrolls = 0;
  field->on(scope, Event::Scroll, [&] { ++scrolls; });
  fillPage(3, "1\n2\n3\n4\n5");
  EXPECT_EQ(scrolls, 1);  // the range is another one
  // Five lines with room for three: 5 - 3 + 1 = 3 is the last first line that leaves no gap below.
  EXPECT_EQ(field->highestFirstLine(), 3);
  EXPECT_EQ(field->lastLine(), 3);
  field->setFirstLine(99);
  EXPECT_EQ(field->firstLine(), 3);
  EXPECT_EQ(field->lastLine(), 5);
  EXPECT_EQ(field->line(3).top, TextField::kGutter);
  // Tops count from the field's box, so a line scrolled out above has a negative one.
  EXPECT_LT(field->line(2).top, 0);
  EXPECT_EQ(scrolls, 2);
  field->setText("1\n2");
  EXPECT_EQ(field->firstLine(), 1);
  // The shorter text takes the first line back from 3 to 1, which is a scroll as well.
  EXPECT_EQ(scrolls, 3);
}

TEST_F(TextFieldTest, TheSameTextAgainDrawsNothing) {
  stage->add(field);
  for (const bool marked : {false, true}) {
    const auto set = [&] { marked ? field->setMarkup("<b>a</b>\r\nb") : field->setText("a\r\nb"); };
    set();
    EXPECT_EQ(field->text(), "a\nb");
    shot();
    // Without this the check below could not tell a new request to draw from an old one.
    ASSERT_FALSE(stage->needsDrawing());
    set();
    // The text given has a \r that the stored one lacks, and still it has to count as the same.
    EXPECT_FALSE(stage->needsDrawing());
  }
}

TEST_F(TextFieldTest, OnlyLinksAndSelectableTextAnswerThePointer) {
  auto panel = make<Container>();
  panel->add(field);
  stage->add(panel);
  field->setWidth(300);
  std::string heard;
  panel->on(scope, LinkEvent::Link, [&](LinkEvent& e) { heard += "event " + e.text + ";"; });
  panel->on(scope, LinkEvent::Address, [&](LinkEvent& e) { heard += "page " + e.text + ";"; });
  field->setText("plain");
  // Plain text lets the pointer through to the container behind it.
  EXPECT_EQ(stage->hit({10, 10}), panel.get());
  field->setMarkup("不 <a href='event:visit 7'>去酒吧</a> <a href='http://a/b'>看</a>");
  EXPECT_EQ(stage->hit({10, 10}), field.get());
  // With a link in it the whole field is hit, but a tap beside the link stays silent.
  tap(middleOf("不"));
  EXPECT_EQ(heard, "");
  tap(middleOf("酒"));
  tap(middleOf("看"));
  EXPECT_EQ(heard, "event visit 7;page http://a/b;");
}

TEST_F(TextFieldTest, DraggingSelectsAndTheClipboardTakesIt) {
  stage->add(field);
  field->setWidth(300);
  field->setSelectable(true);
  field->setMarkup("请<b>欢迎</b><img src='x' width='9'/>光临");
  const auto leftOf = [&](const char* part) {
    const Rect box = *field->characterBounds(field->text().find(part));
    // One unit inside the left edge is in the character's first half, so the selection's end falls
    // before it.
    return Point{box.x + 1, box.centre().y};
  };
  input.press(leftOf("欢"));
  input.move(leftOf("临"));
  input.release(leftOf("临"));
  input.setModifiers(true, false, false);
  input.keyDown(SDLK_c);
  input.deliver();
  // 临 is left out since the drag ended before it, and the picture between the words adds nothing
  // to the copy.
  EXPECT_EQ(clipboardText(), "欢迎光");
  input.press({500, 300});  // elsewhere
  input.deliver();
  EXPECT_EQ(stage->focus(), nullptr);
}

TEST_F(TextFieldTest, PicturesStandInTheirLineAndAreAskedForOnce) {
  std::vector<Ref<DisplayObject>> made;
  field->setPictureSource([&](const std::string& source) -> Ref<DisplayObject> {
    if (source == "missing") return nullptr;
    auto shape = make<Shape>();
    shape->rect({-5, -5, 30, 60}, {.fill = 0xFF0000});  // not drawn from its origin
    made.push_back(shape);
    return shape;
  });
  fillPage(3, "");
  stage->add(field);
  field->setMarkup("酒<img src='face' hspace='3'/>吧<img src='missing'/>");
  ASSERT_EQ(made.size(), 1u);
  EXPECT_EQ(made[0]->stage(), stage.get());
  // Left gutter, 酒, margin, picture, margin: 58.
  EXPECT_DOUBLE_EQ(field->characterBounds(field->text().find("吧"))->x, 2 + 20 + 3 + 30 + 3);
  EXPECT_GE(field->line(1).height, 60);
  // The middle of the picture: 15 of its 30 across, 30 of its 60 down.
  EXPECT_EQ(shot()->at(2 + 20 + 3 + 15, 2 + 30), 0xFFFF0000);

  field->appendMarkup("<br>2<br>3<br>4<img src='face' height='20'/>");
  ASSERT_EQ(made.size(), 2u);  // the first one goes on
  // The height of 20 is a third of 60, so the width shrinks from 30 to 10.
  EXPECT_DOUBLE_EQ(made[1]->bounds().width, 10);
  field->setFirstLine(2);
  EXPECT_FALSE(made[0]->visible());
  field->setText("");
  EXPECT_EQ(made[0]->stage(), nullptr);

  field->setEndsEarly(true);
  field->setWordWrap(false);
  field->setWidth(100);
  field->setMarkup("<img src='face' height='20'/>一一一一一一<img src='face' height='20'/>");
  // The first picture's 10 and six characters of 20 make 130, more than a field of 100 holds. The
  // second picture comes after them.
  EXPECT_TRUE(made[2]->visible());
  EXPECT_FALSE(made[3]->visible()) << "it is in what the ellipsis stands for";
}

TEST_F(TextFieldTest, LettersAreOutlinedAndEndAtTheBox) {
  stage->add(field);
  field->setPosition(50, 50);
  field->setWidth(60);
  field->setHeight(10);  // lower than its line, which is shown whole all the same
  field->setText("一一一一一一");
  field->setOutline(TextField::Outline{.colour = 0x0000FF, .width = 2});
  for (const int density : {1, 2}) {
    const auto picture = shot(density);
    // Blended pixels at the edges of letters match no colour and are skipped, and repeats are
    // merged, so only the order of pure colours is left.
    const auto column = [&](double x) {  // which colours a vertical line meets
      std::string met;
      // Half a unit is one pixel at density 2, so no row is missed.
      for (double y = 0; y < 100; y += 0.5) {
        const Pixel p = picture->at(x * density, y * density);
        const char c = (p & 0xFFFFFF) == 0xFFFFFF ? 'w'
                       : (p & 0xFFFFFF) == 0xFF   ? 'b'
                       : p == 0xFF000000          ? '.'
                                                  : '\0';
        if (c && (met.empty() || met.back() != c)) met += c;
      }
      return met;
    };
    // The first character stands from 52 to 72, and 62 crosses the middle of its stroke.
    EXPECT_EQ(column(62), ".bwb.") << density;
    EXPECT_EQ(column(49), ".") << density;
    // The box ends at 110, though the text alone is 120 wide.
    EXPECT_EQ(column(112), ".") << density;
  }
}

TEST_F(TextFieldTest, FiguresGetSmallerWhereOtherTextsEndEarly) {
  field->setText("1");
  const double digit = field->characterBounds(0)->width, height = field->textHeight(), room = 5 * digit;
  field->setEndsEarly(true);
  field->setWidth(room);
  const struct {
    const char* text;
    bool shrinks;
  } cases[] = {{"4294967295", true},    {"8888888 / 9999999", true}, {"429496.7万", true},
               {"100000人都来", false}, {"1WWWWWWWWW", false},       {"123", false}};
  for (const auto& [text, shrinks] : cases) {
    field->setText(text);
    // Each text begins with a digit, so its first character shows whether the letters shrank.
    EXPECT_EQ(field->characterBounds(0)->width < digit, shrinks) << text;
    EXPECT_LE(field->textWidth(), room) << text;
    EXPECT_EQ(field->textHeight(), height) << text;
  }
}

TEST_F(TextFieldTest, LongWordsGoOnBelowWithoutHyphens) {
  field->setText("WWWW");
  const double four = field->textWidth();
  fillPage(3, "WWWWWWWWWW");
  field->setWidth(four + 2 * TextField::kGutter + 1);
  // Ten letters in room for four and one unit more: a hyphen would have to push a letter out.
  EXPECT_DOUBLE_EQ(field->line(1).width, four);
}

}  // namespace
}  // namespace velora::rt
