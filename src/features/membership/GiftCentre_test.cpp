// Gifts and gold, played in the real game.

#include <gtest/gtest.h>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/GiftClaims.h"
#include "features/messages/IMsgGift.h"
#include "sandbox/Answers.h"
#include "tests/Balances.h"
#include "tests/Playing.h"
#include "ui/trelis/Clip.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

// Plays with the real client against the sandbox servers. The tests compare what the client shows
// with what the sandbox world holds, so that a gift paid twice, or shown but not paid, is noticed.
class Gifts : public testing::Test, protected Playing {
 protected:
  sandbox::GameServer& server() { return servers->game; }
  /// What the world says that the player has.
  struct Owned {
    std::uint32_t money, gold;
    bool operator==(const Owned&) const = default;
  };
  Owned owned(std::uint32_t uin) {
    Owned owned{};
    // change() is used here only to look into the world; nothing is altered.
    server().change([&](sandbox::World& world) {
      const auto& player = world.player(uin);
      owned = {player.money, player.gold};
    });
    return owned;
  }
  void expectAgreement(std::uint32_t uin) {
    // Gold is compared once more on its own, directly between the world and the client.
    EXPECT_TRUE(balancesAgree(*this, uin));
    EXPECT_EQ(owned(uin).gold, shown().gold);
  }
  static Owned shown() { return {user().clubMoney, user().clubGold}; }
  Outcome open() {
    const Outcome tapped = tap("button_lipin");
    settle();
    // A tap that worked but brought no window counts as a failure too, and lists the texts on the
    // screen to show what came instead.
    return tapped && !control("GiftMainWindow") ? testing::AssertionFailure() << texts() : tapped;
  }
  // Frame 1 is what the tests expect on a tab whose gift has been taken.
  int markOf(const std::string& tab) { return control<trelis::Clip>("tab_libaos/" + tab + "/clip")->frame(); }
};

TEST_F(Gifts, NewPlayersCollectGoldOnceADay) {
  ASSERT_TRUE(enterClub("10001"));
  const std::uint32_t before = user().clubGold;
  EXPECT_TRUE(control("label_lipinLingQu"));
  ASSERT_TRUE(open());
  ASSERT_TRUE(tap("vs_libaos/item1"));  // tomorrow's
  settle();
  EXPECT_EQ(user().clubGold, before);
  // Tapped twice on purpose: the gold may rise by 5 only once, and the comparison after settling
  // would show a second payment.
  ASSERT_TRUE(tap("vs_libaos/item0/item0"));
  ASSERT_TRUE(tap("vs_libaos/item0/item0"));
  EXPECT_TRUE(until([&] { return user().clubGold == before + 5; }));
  settle();
  expectAgreement(10001);
  EXPECT_EQ(markOf("item0"), 1);
  ASSERT_TRUE(tap("btn_close"));
  settle();
  EXPECT_FALSE(control("label_lipinLingQu"));

  clock.advance(24 * 3'600'000);
  // The clock has jumped a day; this lets the running game go on for 61 s, so that it can notice.
  pass(61'000);
  ASSERT_TRUE(open()) << "the next day comes without a new sign-in";
  ASSERT_TRUE(tap("vs_libaos/item0/item1"));
  // 5 from the first day and 10 from the second.
  EXPECT_TRUE(until([&] { return user().clubGold == before + 15; }));
}

TEST_F(Gifts, PackagesComeOneAfterAnother) {
  ASSERT_TRUE(enterClub("10001"));
  // The same tab offers the second package only after the first has been taken and the window
  // opened anew.
  for (const char* package : {"开业大礼包", "掌柜补给包"}) {
    ASSERT_TRUE(open());
    ASSERT_TRUE(tap("tab_libaos/item1"));
    settle();
    EXPECT_TRUE(sees(package)) << texts();
    ASSERT_TRUE(tap("vs_libaos/button_ok"));
    EXPECT_TRUE(until([&] { return sees("领取成功"); }));
    EXPECT_EQ(markOf("item1"), 1);
    ASSERT_TRUE(tap("button_ok"));
    ASSERT_TRUE(tap("btn_close"));
    settle();
  }
  ASSERT_TRUE(open());
  // Both packages are gone, and their tab with them.
  EXPECT_FALSE(sees("礼包活动"));

  ASSERT_TRUE(tap("vs_libaos/item0/item0"));
  settle();
  ASSERT_TRUE(tap("btn_close"));
  settle();
  ASSERT_TRUE(open());
  // The gold was the last thing to take, so the window now has only this to say.
  EXPECT_TRUE(sees("今天的礼品都领完了"));
  clock.advance(24 * 3'600'000);
  EXPECT_TRUE(until([&] { return sees("新手金币"); }, 70)) << "the next day's gold comes while it is open";
  EXPECT_FALSE(sees("今天的礼品都领完了"));
  EXPECT_TRUE(tap("vs_libaos/item0/item1"));
}

TEST_F(Gifts, APackageLiesUnderTheMessagesWhoeverHeardOfIt) {
  ASSERT_TRUE(enterClub("10001"));
  const int messages = g_msgGift->getMsgNum();
  // The server carries out the request but its answer is lost. The message about the package has
  // to appear all the same.
  server().behave(cspkg::CS_CMD_TMP_ACT, Manner::Unheard);
  rt::the<GiftClaims>().fetchPackage(1);
  EXPECT_TRUE(until([&] { return g_msgGift->getMsgNum() == messages + 1; }));
  settle();
  server().behave(cspkg::CS_CMD_TMP_ACT, Manner::Answering);
  // Now the other way round: the package is answered, but the messages cannot be fetched.
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Failing);
  rt::the<GiftClaims>().fetchPackage(2);
  // The failure must really have happened before the server is mended, or the test would pass
  // without it.
  ASSERT_TRUE(until([&] { return server().asked(cspkg::CS_CMD_MESSAGE) > 0; }));
  settle();
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Answering);
  // Counted from the start, so the first package's message must still be there and the second must
  // come without another claim.
  EXPECT_TRUE(until([&] { return g_msgGift->getMsgNum() == messages + 2; }));
}

TEST_F(Gifts, TheBonusOfTheSceneIsNeverLost) {
  ASSERT_TRUE(enterClub("55555"));
  clock.advance(3'600'000);  // the guests drink
  pass(61'000);
  ASSERT_TRUE(open());
  // Both are read before the window closes, since closing moves the bonus into the player's money
  // and sets it to 0.
  const std::uint32_t bonus = rt::the<GiftClaims>().bonus(), before = user().clubMoney;
  EXPECT_GT(bonus, 0u);
  EXPECT_GE(user().clubTempMoney, bonus);
  ASSERT_TRUE(tap("btn_close"));
  settle();
  // At least, not exactly, as other income may arrive meanwhile.
  EXPECT_GE(user().clubMoney, before + bonus) << "closing the window takes it";
  EXPECT_EQ(rt::the<GiftClaims>().bonus(), 0u);
}

TEST_F(Gifts, TheGameEndsWithABonusOnTheScreen) {
  ASSERT_TRUE(enterClub("55555"));
  clock.advance(3'600'000);
  pass(61'000);
  ASSERT_TRUE(open());
  ASSERT_GT(rt::the<GiftClaims>().bonus(), 0u);
  // Ends the game while the bonus is still held by the open window. What counts is that it closes
  // down and that the player can enter again.
  restart();
  EXPECT_TRUE(enterClub("55555"));
}

TEST_F(Gifts, ABonusThatIsRefusedIsAskedForOnce) {
  ASSERT_TRUE(enterClub("55555"));
  server().behave(cspkg::CS_CMD_CHANGE_SCENE, Manner::Failing);
  ASSERT_TRUE(open());
  pass(10'000);
  // Ten seconds with the window open leave time for repeated requests, and a single one is
  // allowed.
  EXPECT_EQ(server().asked(cspkg::CS_CMD_CHANGE_SCENE), 1) << "the bonus is not asked for again and again";
  ASSERT_TRUE(tap("button_ok"));
  settle();
  EXPECT_FALSE(sees("领取失败"));
  // Choosing the tab is the player's own wish, so this time the refusal is told.
  ASSERT_TRUE(tap("tab_libaos/item2"));
  ASSERT_TRUE(until([&] { return sees("领取失败"); }));
  settle();
  ASSERT_TRUE(tap("button_ok"));
  settle();

  server().behave(cspkg::CS_CMD_CHANGE_SCENE, Manner::Answering);
  clock.advance(3'600'000);
  // The first tap fetches the bonus and the second takes it, which brings it back to 0.
  ASSERT_TRUE(tap("vs_libaos/button_ok")) << "it can be had later";
  ASSERT_TRUE(until([&] { return rt::the<GiftClaims>().bonus() > 0; }));
  ASSERT_TRUE(tap("vs_libaos/button_ok"));
  EXPECT_EQ(rt::the<GiftClaims>().bonus(), 0u);
}

TEST_F(Gifts, ABonusOfNothingIsNotTheBonusOfTheDay) {
  ASSERT_TRUE(enterClub("10001"));
  // The scene is changed in the world behind the client's back, so the game is restarted to sign
  // in with it.
  server().change([](sandbox::World& world) { world.player(10001).scene = 2; });
  restart();
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(open());
  ASSERT_TRUE(tap("tab_libaos/item2"));
  EXPECT_TRUE(until([&] { return sees("+ 0"); }));
  EXPECT_FALSE(control("tab_libaos/item2/clip")) << "nothing to collect, and nothing collected";
  // A bonus of 0 must not use up the day's claim.
  EXPECT_TRUE(GiftClaims::hasBonus());
}

TEST_F(Gifts, GoldOfALostAnswerIsShown) {
  ASSERT_TRUE(enterClub("10001"));
  const std::uint32_t before = user().clubGold;
  server().behave(cspkg::CS_CMD_DAY_FREEZB, Manner::Unheard);
  ASSERT_TRUE(open());
  ASSERT_TRUE(tap("vs_libaos/item0/item0"));
  // No second tap is made: the game has to find out by itself that the gold was paid.
  ASSERT_TRUE(until([&] { return user().clubGold == before + 5; }, 120));
  settle();
  expectAgreement(10001);
  EXPECT_EQ(markOf("item0"), 1);
}

TEST_F(Gifts, SaysWhenTheServerDoesNotAnswer) {
  ASSERT_TRUE(enterClub("10001"));
  server().behave(cspkg::CS_CMD_TMP_ACT, Manner::Silent);
  // A plain tap, since open() would fail without the window, which is not expected here.
  ASSERT_TRUE(tap("button_lipin"));
  EXPECT_TRUE(until([&] { return sees("没有连上服务器，请再试一次。"); }, 120));
  ASSERT_TRUE(tap("button_ok"));
  server().behave(cspkg::CS_CMD_TMP_ACT, Manner::Answering);
  EXPECT_TRUE(open());
}

TEST_F(Gifts, GoldIsBoughtAndPaidForOnce) {
  ASSERT_TRUE(enterClub("10001"));
  const std::uint32_t before = user().clubGold;
  ASSERT_TRUE(tap("grou_rec"));
  ASSERT_TRUE(until([&] { return control("button_chongzhi"); }));
  ASSERT_TRUE(tap("tab_money/item3"));
  ASSERT_TRUE(tap("textInput_num"));
  // Zero is tried first, and the button that is still there shows that the form was not left.
  type("textInput_num", "0");
  ASSERT_TRUE(tap("button_chongzhi"));
  EXPECT_TRUE(control("button_chongzhi")) << "nothing is sent for no gold";
  type("textInput_num", "10");
  // Ten gold cost one Z币, the rate on which the sums in this test and the next rest.
  EXPECT_TRUE(sees("应付 1.00 Z币(不足自动扣除Z点，1Z币=10Z点)")) << texts();

  // None of these three may change a balance. An answer that cannot be read is told in the same
  // words as none.
  for (const Manner manner : {Manner::Silent, Manner::Failing, Manner::Rubbish}) {
    server().behave(cspkg::CS_CMD_CHARGE, manner);
    ASSERT_TRUE(tap("button_chongzhi"));
    // Checked only for the silent server; the others may have answered by now and brought the
    // button back.
    EXPECT_TRUE(manner != Manner::Silent || !control("button_chongzhi")) << "not twice";
    const char* says = manner == Manner::Failing ? "没有成功" : "没有连上服务器";
    ASSERT_TRUE(until([&] { return sees(says); }, 120));
    ASSERT_TRUE(control("button_chongzhi")) << "it can be tried again";
    expectAgreement(10001);
  }
  // Unheard: what was bought is told all the same, or it would be paid for again.
  server().behave(cspkg::CS_CMD_CHARGE, Manner::Unheard);
  ASSERT_TRUE(tap("button_chongzhi"));
  // The sum also proves that the three failed attempts bought nothing: only 10 have been added.
  ASSERT_TRUE(
      until([&] { return sees("您获得了10金币，您现在拥有" + std::to_string(before + 10) + "金币"); }, 120));
  server().behave(cspkg::CS_CMD_CHARGE, Manner::Answering);
  ASSERT_TRUE(tap("button_chakan"));
  EXPECT_EQ(user().clubGold, before + 10);
  expectAgreement(10001);
  // The only Z币 is spent, which is why the next purchase has to be refused.
  EXPECT_TRUE(until([&] { return sees("Z币:0.00"); })) << texts();

  ASSERT_TRUE(tap("btn_fanhuixiugai1"));
  ASSERT_TRUE(tap("button_chongzhi"));
  EXPECT_TRUE(until([&] { return sees("[1]Z币不足，夜店每升一级送1个Z币"); })) << texts();
  expectAgreement(10001);
}

TEST_F(Gifts, TheFirstLargePurchaseBringsAGift) {
  ASSERT_TRUE(enterClub("88888"));
  const Owned before = shown();
  ASSERT_TRUE(tap("grou_rec"));
  ASSERT_TRUE(until([&] { return control("button_chongzhi"); }));
  ASSERT_TRUE(tap("button_chongzhi"));
  ASSERT_TRUE(
      until([&] { return sees("充值有礼，100万钞票+钢管舞女郎已经发放到您的账户和仓库中，请查收哦"); }));
  // Gold is compared exactly. Money only has to reach the gift's million, as the club may earn
  // besides.
  EXPECT_EQ(user().clubGold, before.gold + 300);
  EXPECT_GE(user().clubMoney, before.money + 1'000'000);
  EXPECT_TRUE(user().isInStorage(30019));

  const auto expectSame = [&] {
    expectAgreement(88888);
    // Compares the whole storage, so an item granted on one side only is found.
    server().change(
        [&](sandbox::World& world) { EXPECT_EQ(world.player(88888).storage.items, user().buildItems); });
  };
  expectSame();
  // With the servers started anew, the gift has to come from what they saved and not from what
  // they remember.
  restartServers();
  ASSERT_TRUE(enterClub("88888"));
  EXPECT_TRUE(user().isInStorage(30019));
  expectSame();
  ASSERT_TRUE(tap("grou_rec"));
  ASSERT_TRUE(until([&] { return control("button_chakan"); }));
  ASSERT_TRUE(tap("button_chakan"));
  // At ten gold for one Z币 the 300 gold cost 30, and 2080 - 30 leaves 2050.
  EXPECT_TRUE(until([&] { return sees("Z币:2050.00"); })) << "30 of 2080 are spent\n" << texts();
}

}  // namespace
}  // namespace velora
