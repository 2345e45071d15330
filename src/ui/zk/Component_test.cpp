// What all components of the older screens share: drawing once, skins, styles, labels, the focus.

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "ui/zk/ButtonUtil.h"
#include "ui/zk/FocusManager.h"
#include "ui/zk/Global.h"
#include "ui/zk/TestPack.h"

namespace velora::zk {
namespace {

// Counts layouts and can run a piece of code once in the middle of one. The call is taken out
// before it runs; otherwise a change made in it would cause another drawing each frame without
// end.
struct Counting : Component {
  int layouts = 0;
  std::function<void()> meanwhile;
  void drawLayout() override {
    ++layouts;
    if (const auto call = std::exchange(meanwhile, nullptr)) call();
  }
};

class ZkComponentTest : public testing::Test, protected rt::TestRuntime {
 protected:
  rt::Stage& stage = runtime.stage();
  Scope scope;
};

TEST_F(ZkComponentTest, DrawsOnceAFrameAndWhatADrawingChangesAFrameLater) {
  auto first = make<Counting>(), second = make<Counting>();
  first->setSize(10, 10);
  frames(2);
  EXPECT_EQ(first->layouts, 0) << "not on a stage yet";
  // Coming onto the stage takes up the drawing that was queued without one. Together with the
  // three new widths it makes a single layout.
  stage.add(first);
  stage.add(second);
  for (int width : {20, 30, 40}) first->setWidth(width);
  frames(1);
  EXPECT_EQ(first->layouts, 1);

  // Both changes are made inside a drawing, so they wait for the next frame, also for the second
  // component, which has not been drawn before. The total of 3 + 1 = 4 then stays, as nothing new
  // is asked for.
  first->meanwhile = [&] {
    first->setWidth(50);
    second->setWidth(50);
  };
  first->invalidate(Component::Size);
  frames(1);
  EXPECT_EQ(first->layouts, 2);
  EXPECT_EQ(second->layouts, 0);
  frames(1);
  EXPECT_EQ(first->layouts, 3);
  EXPECT_EQ(second->layouts, 1);
  frames(3);
  EXPECT_EQ(first->layouts + second->layouts, 4);
}

TEST_F(ZkComponentTest, TellsOnlyRealChangesOfItsSize) {
  auto component = make<Component>();
  int resized = 0;
  component->on(scope, rt::Event::Resize, [&] { ++resized; });
  // An unset width differs from 0, so this sends the first Resize and setSize() the second. The
  // two calls after it repeat the present numbers and send none.
  component->setWidth(0);  // from none to nothing is a change
  component->setSize(30, 20);
  component->setWidth(30);
  component->setHeight(20);
  EXPECT_EQ(resized, 2);
  // 10.5 + 0.5 is rounded down to 11, and 3.4 + 0.5 to 3.
  component->move(10.5, 3.4);
  EXPECT_EQ(component->x(), 11);
  EXPECT_EQ(component->y(), 3);
}

TEST_F(ZkComponentTest, TakesThePlaceOfAPlaceholder) {
  rt::Symbols::shared().add(packOf(areaClip("place", 60, 20)));
  auto screen = make<rt::Container>();
  for (const char* name : {"below", "place", "above"}) {
    screen->add(rt::Clip::create("place"));
    screen->childAt(screen->count() - 1)->setName(name);
  }
  // Held here because the placeholder leaves the screen and is looked at afterwards.
  const Ref<rt::DisplayObject> place(screen->child("place"));
  place->setPosition(40, 30);
  place->setRotation(90);
  auto component = make<Component>();
  component->setRectTarget(place.get());
  EXPECT_EQ(screen->indexOf(component.get()), 1);
  EXPECT_EQ(screen->count(), 3);
  EXPECT_EQ(place->parent(), nullptr);
  EXPECT_EQ(component->x(), 40);
  EXPECT_EQ(component->y(), 30);
  // Turned by 90 degrees the placeholder would measure about 20 by 60; the component must get the
  // upright 60 by 20.
  EXPECT_NEAR(component->width(), 60, 1e-9);
  EXPECT_NEAR(component->height(), 20, 1e-9);
  EXPECT_EQ(component->rotation(), 90);
}

TEST_F(ZkComponentTest, SkinsComeFromTheSharedPacksOrFromOne) {
  const Ref<rt::Pack> own = packOf(areaClip("own", 10, 10));
  rt::Symbols::shared().add(packOf(areaClip("common", 10, 10)));
  Global& global = Global::instance();
  EXPECT_TRUE(global.getClassInstance("common"));
  // The pack has not been added to the shared ones, so its symbol is found only when the pack is
  // named. A named pack is searched alone, without falling back on the shared ones.
  EXPECT_FALSE(global.getClass("own"));
  EXPECT_TRUE(global.getClass("own", own));
  EXPECT_FALSE(global.getClass("common", own));

  // A skin follows the component's size as soon as it has one.
  auto component = make<Component>();
  stage.add(component);
  component->setSkinClass(global.getClass("common"));
  frames(1);
  // The component has no size yet, so the skin keeps its own 10.
  EXPECT_EQ(component->skin()->width(), 10);
  component->setSize(30, 40);
  frames(1);
  EXPECT_EQ(component->skin()->bounds(), (rt::Rect{0, 0, 30, 40}));
  // An empty symbol creates nothing, and the old skin is still removed.
  component->setSkinClass({});
  EXPECT_EQ(component->count(), 0);
}

TEST_F(ZkComponentTest, TextFieldsLookAsTheirHolderDoes) {
  // Without a holder symbol there is still a field, an empty one. Once the symbol is loaded, the
  // field has the holder's format and is taken out of it, ready to be added elsewhere.
  EXPECT_EQ(Global::instance().getTextField()->text(), "");
  rt::Symbols::shared().add(packOf(R"({"kind":"clip","name":"TextFieldHolder","children":[
      {"name":"tf","text":true,"width":90,"height":20,"size":17}]})"));
  const auto field = Global::instance().getTextField();
  EXPECT_EQ(field->format().size, 17);
  EXPECT_EQ(field->parent(), nullptr);
}

TEST_F(ZkComponentTest, DefaultStylesAreMadeOnceWithWhatIsLoadedThen) {
  Global& global = Global::instance();
  // This first reading makes the default styles, before the button's symbol is loaded. That is why
  // the button gets no skin below until its style is added anew; with the two lines swapped the
  // test would show nothing.
  EXPECT_EQ(global.getStyle("ComboBox")["scrollBarStyle"]["scrollBarWidth"].number(), 13);
  rt::Symbols::shared().add(packOf(areaClip("ButtonSkin", 10, 10)));
  auto button = make<BaseButton>();
  button->setDefaultStyle();
  EXPECT_FALSE(button->skin());
  global.addStyles({{"BaseButton", Value::Record{{"skinClass", global.getClass("ButtonSkin")}}}});
  button->setDefaultStyle();
  EXPECT_TRUE(button->skin());
  EXPECT_FALSE(global.getStyle("TextInput").none()) << "the others stay";
}

TEST_F(ZkComponentTest, StylesThatComeFirstReplaceTheDefaultOnes) {
  // Has to come before any style is read, as reading would make the default ones first.
  Global::instance().addStyles({{"Mine", Value::Record{}}});
  EXPECT_FALSE(Global::instance().getStyle("Mine").none());
  EXPECT_TRUE(Global::instance().getStyle("BaseButton").none());
}

TEST_F(ZkComponentTest, LabelsAreFilledIn) {
  Global& global = Global::instance();
  global.addLabels(
      R"(<all><moduler name="bar"><label id="sold" value="param1 bought param2, param0!"/></moduler>
                      <moduler name="door"><label id="open" value="open"/></moduler></all>)");
  global.addLabels(R"(<moduler name="hall"><label id="rank" value="%2 of %1"/></moduler>)");
  // The numbers count from 1, so param0 is left as it stands. The text is filled in once: a value
  // that looks like a placeholder itself is not replaced again.
  EXPECT_EQ(global.getLabel("bar", "sold", {"param2", "tea"}), "param2 bought tea, param0!");
  // A placeholder without a value becomes empty.
  EXPECT_EQ(global.getLabel("bar", "sold", {"Anna"}), "Anna bought , param0!");
  EXPECT_EQ(global.getLabel("door", "open"), "open");
  EXPECT_EQ(global.getLabel("door", "sold"), "");
  EXPECT_EQ(global.getLabel("cellar", "open"), "");
  // Changes the mark before the number, so %2 takes the second value, 3, and %1 the first, 9.
  global.setParam("%");
  EXPECT_EQ(global.getLabel("hall", "rank", {"9", "3"}), "3 of 9");
}

TEST_F(ZkComponentTest, ThePressedComponentHasTheFocusAndTabMovesIt) {
  const std::string mark = R"(,{"name":"focus","area":true,"width":5,"height":5,"visible":false})";
  rt::Symbols::shared().add(packOf(areaClip("btn", 50, 20, 8, mark)));
  std::vector<Ref<BaseButton>> buttons;
  for (int i = 0; i < 3; ++i) {
    const auto skin = rt::Clip::create("btn");
    skin->setX(i * 100);
    stage.add(skin);
    buttons.push_back(ButtonUtil::toButton(skin.get()));
  }
  // Tab has to pass over this one, from the first button to the third, while it could still be
  // pressed.
  buttons[1]->focusEnabled = false;
  const auto marked = [&](int i) {
    return static_cast<rt::Clip*>(buttons[i]->skin())->child("focus")->visible();
  };
  const auto key = [&](int code) {
    runtime.input().keyDown(code);
    runtime.input().keyUp(code);
    frames(1);
  };
  key(SDLK_TAB);
  EXPECT_EQ(stage.focus(), nullptr) << "Tab begins nowhere";
  // A press gives the focus but does not show the mark; moving on with Tab does.
  runtime.input().press({10, 10});
  frames(1);
  EXPECT_EQ(stage.focus(), buttons[0].get());
  EXPECT_FALSE(marked(0));
  key(SDLK_TAB);
  EXPECT_EQ(stage.focus(), buttons[2].get());
  EXPECT_TRUE(marked(2));
  // After the last button Tab goes round to the first, and the mark leaves the third.
  key(SDLK_TAB);
  EXPECT_EQ(stage.focus(), buttons[0].get());
  EXPECT_FALSE(marked(2));
  runtime.input().release({10, 10});
  // The buttons end at x 250, so this press hits none of them and takes the focus away.
  runtime.input().press({400, 300});
  frames(1);
  EXPECT_EQ(stage.focus(), nullptr);
}

}  // namespace
}  // namespace velora::zk
