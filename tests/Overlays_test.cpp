// What is shown at a person in the club: name, speech, health, a costume.

#include "actors/Actor.h"
#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "tests/Playing.h"

namespace velora {
namespace {

class Overlays : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.enterClub("10001"));
    fire(EventDef::GENERATOR_GUEST_STOP);
    person = InterfaceMgr::g_map->addActor(20, {5, 5}, 0).as<Actor>();
    game.settle();
  }

  Playing game;
  Ref<Actor> person;
};

TEST_F(Overlays, ANameIsShownAsItIsAndGoesWithAnEmptyOne) {
  person->setActorName("<b>小鱼儿&花无缺</b>", 0xFF0000, {.text = "夜店之王"});
  // The tags are seen as typed, so the name is not read as markup.
  EXPECT_TRUE(game.sees("<b>小鱼儿&花无缺</b>"));
  EXPECT_TRUE(game.sees("夜店之王"));
  person->setActorName("阿宝");
  EXPECT_FALSE(game.sees("小鱼儿"));
  EXPECT_FALSE(game.sees("夜店之王"));
  person->setActorName("");
  EXPECT_FALSE(game.sees("阿宝"));
  // Counting children tells a removed label from one that is merely blank, which a search for text
  // could not.
  EXPECT_EQ(person->getWrapper()->count(), 0);
}

TEST_F(Overlays, EachSentenceHasItsFourSeconds) {
  person->addChatInfo("你好 <b>");
  game.pass(3500);
  // This one starts at 3500. At 4700 the first sentence is over; at 7200 the second is 3700 old
  // and still shown, at 8100 it is 4600 old and gone.
  person->addChatInfo("再见");
  EXPECT_TRUE(game.sees("你好 <b>")) << "it fades";
  game.pass(1200);
  EXPECT_FALSE(game.sees("你好"));
  game.pass(2500);
  EXPECT_TRUE(game.sees("再见"));
  game.pass(900);
  EXPECT_FALSE(game.sees("再见"));
}

TEST_F(Overlays, HealthReadsFromTheLeftAlsoOverAMirroredFigure) {
  person->addHP(-60);
  for (const int direction : {0, 1, 2, 3}) {
    person->setShowHP(true);
    person->setAction("stand", direction);
    const ActorAction& figure = *person->getCurrAction();
    // The bar is expected as the last child. A positive a in the matrix up to the root means that
    // no mirroring is left over, whichever way the figure faces.
    const rt::DisplayObject* bar = figure.childAt(figure.count() - 1);
    EXPECT_GT(bar->rootMatrix().a, 0) << direction;
  }
  const int with = person->getCurrAction()->count();
  person->setShowHP(false);
  EXPECT_EQ(person->getCurrAction()->count(), with - 1);
}

TEST_F(Overlays, ACostumeStandsInForTheFigureUntilItIsTakenOff) {
  person->changePicView(1);
  EXPECT_FALSE(person->getCurrAction()->visible());
  // Changing the action must not bring the figure back into view beneath the costume.
  person->setAction("walk", 1);
  EXPECT_FALSE(person->getCurrAction()->visible());
  game.settle();
  const int dressed = person->getWrapper()->count();
  person->clearPicView();
  EXPECT_TRUE(person->getCurrAction()->visible());
  EXPECT_LT(person->getWrapper()->count(), dressed);

  person->changePicView(1);
  person->clearPicView();  // before it has come
  // Settling gives the late costume time to arrive, and it must not be put on any more.
  game.settle();
  EXPECT_LT(person->getWrapper()->count(), dressed);
}

}  // namespace
}  // namespace velora
