// Membership, the daily draw and members' gifts, played.

#include "sandbox/Members.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "club/GameMap.h"
#include "features/building/ClubExpand.h"
#include "features/friends/IFriendList.h"
#include "features/membership/DailyLottery.h"
#include "features/membership/GiftRules.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/Recharge.h"
#include "features/membership/rights.schema.h"
#include "shell/GameScreen.h"
#include "tests/Balances.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// A lower bound for a single win; the exact sum is left to chance.
constexpr std::uint32_t kLeastPrize = 1000;

using Manner = sandbox::GameServer::Manner;

// The tests act through the game's windows and then compare two accounts of the same thing: what
// the game shows, by user(), and what the server holds, by world() or balancesAgree().
class MembersPlayed : public testing::Test {
 protected:
  // The account number is stored first because change() looks the player up by it. What is given
  // goes into the world before signing in, so the game starts with it and needs no update.
  void enter(const char* account, const std::function<void(sandbox::Player&)>& given = {}) {
    uin = static_cast<std::uint32_t>(std::stoul(account));
    if (given) change(given);
    ASSERT_TRUE(game.enterClub(account));
    fire(EventDef::GENERATOR_GUEST_STOP);  // nobody else pays meanwhile
    InterfaceMgr::g_map->removeAllActor();
    game.settle();
  }
  // Changes the server's side alone. A game that is already running learns of it when it next
  // asks.
  void change(const std::function<void(sandbox::Player&)>& change) {
    game.servers->game.change([&](sandbox::World& world) { change(world.player(uin)); });
  }
  // Waits for the window to exist before settling, since it may open some time after the screen is
  // called.
  void open(std::string_view screen) {
    GameScreen::all().at(std::string(screen))();
    ASSERT_TRUE(game.until([&] { return bool(InterfaceMgr::g_ui->getUI(screen)); }));
    game.settle();
  }
  void tap(const char* name) {
    ASSERT_TRUE(game.tap(name));
    game.settle();
  }
  // The buttons depend on whether the player has ever had a level: a newcomer opens a membership,
  // others renew it. The window starts at one month, so three months take two taps on the plus
  // button.
  void buyMonths(int months) {
    open(UIDefines::UIID_VIP);
    tap(user().vipRights.level ? "btn_xufei" : "btn_kaitongvip");
    for (int i = 1; i < months; ++i) tap("btn_jiayi");
    tap(user().vipRights.level ? "btn_xufeivip" : "btn_kaitong");
    tap("button_ok");
  }
  /// What the world has: "VIP1, 198 gold".
  std::string world() {
    std::string all;
    game.servers->game.change([&](sandbox::World& world) {
      sandbox::Player& player = world.player(uin);
      // Level and gold are put into one string, so that a single comparison covers both what was
      // paid and what came of it.
      all = "VIP" + std::to_string(world.the<sandbox::Members>().levelOf(player)) + ", " +
            std::to_string(player.gold) + " gold";
    });
    return all;
  }

  Playing game;
  std::uint32_t uin = 0;
};

TEST_F(MembersPlayed, WhatIsBoughtHoldsAtOnce) {
  enter("10001", [](sandbox::Player& player) { player.gold = 1000; });
  // Remembered before the purchase, as the rule below must be applied to the same step of
  // expansion both times.
  const auto* next = ClubExpand::next();
  ASSERT_TRUE(next);
  const int before = ClubExpand::requiredLevel(*next);
  buyMonths(3);
  EXPECT_TRUE(game.sees("成功开通VIP\n您的VIP还有90天到期")) << game.texts();
  // One month costs 198, so 1000 - 3 × 198 = 406 gold remain.
  EXPECT_EQ(world(), "VIP1, 406 gold");
  EXPECT_EQ(user().clubGold, 406u);
  EXPECT_EQ(ClubExpand::requiredLevel(*next), before - 1);
  tap("button_ok");
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_BUY_VIP));
  EXPECT_TRUE(game.sees("当前级别:VIP1  升级还需30天"));
  // The day passes while the device sleeps. The window is still open and must count down from 90
  // to 89.
  game.sleep(24 * 3600 * 1000LL);
  EXPECT_TRUE(game.until([&] { return game.sees("您的VIP还有89天到期"); }));

  // The player's own entry in the list of friends has to follow as well, not just the balance.
  EXPECT_EQ(g_friendList->getMyInfo()->nVipLv, 1u);

  tap("btn_xiala");
  EXPECT_TRUE(game.control<rt::DisplayObject>("group_tanchu")->visible());
  tap("group_tanchu/btn_vip55");
  EXPECT_TRUE(game.sees("创建派对房间最大人数直接增加到60人"));
}

TEST_F(MembersPlayed, NobodyPaysTwice) {
  const struct {
    Manner manner;
    const char* text;
    const char* world;
  } cases[] = {{Manner::Failing, "购买失败", "VIP0, 1000 gold"},
               {Manner::Unheard, "成功开通VIP\n您的VIP还有30天到期", "VIP1, 802 gold"}};
  enter("10001", [](sandbox::Player& player) { player.gold = 1000; });
  for (const auto& each : cases) {
    game.servers->game.behave(cspkg::CS_CMD_VIP_RIGHTS, each.manner);
    buyMonths(1);
    EXPECT_TRUE(game.until([&] { return game.sees(each.text); })) << game.texts();
    EXPECT_EQ(world(), each.world);
    // Written in the same form as world(), so that game and server are held against one expected
    // text.
    EXPECT_EQ(
        "VIP" + std::to_string(user().vipRights.level) + ", " + std::to_string(user().clubGold) + " gold",
        each.world);
    // Only the purchase itself was to go wrong; what the game asks from here on is answered again.
    game.servers->game.behave(cspkg::CS_CMD_VIP_RIGHTS, Manner::Answering);
    tap("button_ok");
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_VIP);
    game.settle();
  }
}

TEST_F(MembersPlayed, ThePresentOfTheFirstPurchaseIsToldWhateverBecomesOfTheAnswer) {
  enter("10001", [](sandbox::Player& player) { player.level = 60; });
  // The payment goes through but the game never hears so. It has to find out by itself, within the
  // limit of 120 below, that the present has come.
  game.servers->game.behave(cspkg::CS_CMD_CHARGE, Manner::Unheard);
  rt::the<Recharge>().pay(Recharge::Coins, FirstCharge::kFrom);
  EXPECT_TRUE(game.until([&] { return game.sees("充值有礼"); }, 120));
  // At least the present, as the player had money before.
  EXPECT_GE(user().clubMoney, FirstCharge::kMoney);
}

TEST_F(MembersPlayed, AMembershipToTryEndsByItself) {
  constexpr std::uint32_t kVoucher = 12041;
  enter("55555");
  InterfaceMgr::g_bag->useItem(kVoucher);
  game.settle();
  EXPECT_TRUE(game.sees("成功使用VIP体验券(7天)\n您的VIP还有7天到期")) << game.texts();
  // The voucher brings back the level the player had reached earlier, not the first one.
  EXPECT_EQ(memberLevel(), 2) << "the level of before";
  open(UIDefines::UIID_VIP);
  EXPECT_TRUE(game.sees("当前VIP体验券,无成长值"));
  // Seven days are just the length of the voucher. The limit below leaves the game some time after
  // waking to notice the end.
  game.sleep(7 * 24 * 3600 * 1000LL);
  EXPECT_TRUE(game.until([&] { return game.sees("您的VIP已过期，再续费VIP可享受特权"); }, 90));
  EXPECT_EQ(memberLevel(), 0);
  tap("club_vip/btn_quxiao");
  GameScreen::all().at("MessageMain")();
  EXPECT_TRUE(game.until([&] { return game.sees("您的VIP已经到期"); })) << game.texts();
}

TEST_F(MembersPlayed, AfterMonthsAsleepTheGameSoonKnowsHowThingsStand) {
  enter("66666");
  // One day more than the membership still had. The product is 17,366,400,000 ms, too much for an
  // int, so the LL is needed.
  game.sleep(201 * 24 * 3600 * 1000LL);
  EXPECT_TRUE(game.until([] { return memberLevel() == 0; }, 90)) << "it ran for 200 days";
  // Two different things: memberLevel() is what holds now and falls to 0, while the level reached
  // is kept for a later renewal.
  EXPECT_EQ(user().vipRights.level, 4u) << "to which it has grown";
}

// --- the daily draw ---

TEST_F(MembersPlayed, TheReelsStopOnTheWinThatThenFliesIn) {
  enter("66666");
  ASSERT_TRUE(balancesAgree(game, uin)) << "what guests paid on the screen is settled";
  // Noted once game and server agree, so that a difference later on comes from the draw and from
  // what guests pay meanwhile.
  const std::uint32_t money = user().clubMoney;
  GameScreen::all().at(std::string(UIDefines::UIID_LOTTO))();
  ASSERT_TRUE(game.until([&] { return rt::the<MemberGifts>().lottoTime == 1; }));
  // The server has decided already. The win waits in clubTempMoney until the reels have stopped
  // and the money has flown in.
  const std::uint32_t win = user().clubTempMoney;
  EXPECT_GE(win, kLeastPrize);
  // No way to close the window while the reels turn; the button comes back at the end of a draw.
  EXPECT_FALSE(game.control<rt::DisplayObject>("club_meirichoujiang/btn_quxiao"));
  ASSERT_TRUE(game.until([&] { return game.sees("  X  1 = " + std::to_string(win)); }));
  game.settle();
  EXPECT_EQ(user().clubTempMoney, 0u);
  // Not an exact sum, since guests may have paid something in the meantime. The exact comparison
  // is the next one, with the server.
  EXPECT_GE(user().clubMoney, money + win);
  EXPECT_TRUE(balancesAgree(game, uin));

  // Level 3 has two more draws. One is left half way, and comes all the same.
  tap("btn_vipzaichouyici");
  ASSERT_TRUE(game.until([&] { return rt::the<MemberGifts>().lottoTime == 2; }));
  EXPECT_FALSE(game.sees("  X  1 = ")) << "the sum of the first one";
  // The close button tells that the second draw is over, and with it that another one may begin.
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("club_meirichoujiang/btn_quxiao"); }));
  ASSERT_TRUE(game.tap("btn_vipzaichouyici"));
  ASSERT_TRUE(game.until([&] { return rt::the<MemberGifts>().lottoTime == 3; }));
  // The answer has come, as the count is 3, but the reels still turn. Hiding the window must not
  // lose the win, so clubTempMoney has to be emptied all the same.
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_LOTTO);
  game.settle();
  EXPECT_EQ(user().clubTempMoney, 0u);
  EXPECT_TRUE(balancesAgree(game, uin));

  open(UIDefines::UIID_LOTTO);
  EXPECT_TRUE(game.sees("已经领取过"));
  tap("button_ok");
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_vipzaichouyici"));
  tap("club_meirichoujiang/btn_quxiao");
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_LOTTO));

  game.sleep(24 * 3600 * 1000LL);
  // The draws are counted anew on the next day, which the game has to notice after waking.
  EXPECT_TRUE(game.until([] { return DailyLottery::drawsLeft() == 3; }, 90)) << "another day";
  open(UIDefines::UIID_LOTTO);
  EXPECT_TRUE(game.until([&] { return game.sees("  X  1.1 = "); })) << game.texts();
}

TEST_F(MembersPlayed, ADrawWithoutAnAnswerIsCountedOnce) {
  enter("10001");
  // Refused, the draw doesn't count and the count stays 0. Carried out without being heard, it
  // counts as 1. The refusal comes first because this account has one draw a day, which it leaves
  // unused.
  for (const Manner manner : {Manner::Failing, Manner::Unheard}) {
    game.servers->game.behave(cspkg::CS_CMD_DAY_GIFT, manner);
    open(UIDefines::UIID_LOTTO);
    ASSERT_TRUE(game.until([&] { return game.sees(manner == Manner::Failing ? "领取失败" : "抽奖已完成"); }))
        << game.texts();
    EXPECT_EQ(rt::the<MemberGifts>().lottoTime, manner == Manner::Failing ? 0u : 1u);
    EXPECT_TRUE(balancesAgree(game, uin));
    game.servers->game.behave(cspkg::CS_CMD_DAY_GIFT, Manner::Answering);
    tap("button_ok");
    tap("club_meirichoujiang/btn_quxiao");
  }
}

TEST_F(MembersPlayed, ADrawThatFailedCanBeTriedAgain) {
  enter("10001");
  game.servers->game.behave(cspkg::CS_CMD_DAY_GIFT, Manner::Failing);
  open(UIDefines::UIID_LOTTO);
  ASSERT_TRUE(game.until([&] { return game.sees("领取失败"); })) << game.texts();
  game.servers->game.behave(cspkg::CS_CMD_DAY_GIFT, Manner::Answering);
  tap("button_ok");
  // The same button that offers members another draw serves to repeat the failed one. Afterwards
  // it has to be gone.
  tap("btn_vipzaichouyici");
  EXPECT_TRUE(game.until([&] { return game.sees("  X  1 = "); })) << game.texts();
  game.settle();
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_vipzaichouyici")) << "one a day";
}

// --- gifts ---

TEST_F(MembersPlayed, GiftsOfTheTierComeOnce) {
  enter("66666");
  open(UIDefines::UIID_VIP_KX_VIP);
  tap("group_1/btn_lijilingquhuiyuan");
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_VIP_KX_VIP));
  // The gift is already the player's but stays in clubTempMoney while its box is open; the tap on
  // the button below lets it go.
  EXPECT_GE(user().clubTempMoney, 5000u) << "until it is put away";
  tap("button_ok");
  game.settle();
  EXPECT_TRUE(balancesAgree(game, uin));

  // The second gift is handed out without the game hearing of it. It must still report success,
  // and the button must be gone when the window is opened again.
  game.servers->game.behave(cspkg::CS_CMD_VIP_GIFT, Manner::Unheard);
  open(UIDefines::UIID_VIP_KX_VIP);
  tap("group_2/btn_lijilingquhuiyuan");
  EXPECT_TRUE(game.until([&] { return game.sees("领取成功"); }));
  game.servers->game.behave(cspkg::CS_CMD_VIP_GIFT, Manner::Answering);
  EXPECT_TRUE(balancesAgree(game, uin));
  open(UIDefines::UIID_VIP_KX_VIP);
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_2/btn_lijilingquhuiyuan"));
  tap("club_huiyuan/btn_quxiao");

  open(UIDefines::UIID_KXVIP_PROGRAM);
  // Tapped by the game's own tap() and not by the helper, so that no settling comes between the
  // tap and the wait for the message.
  ASSERT_TRUE(game.tap("btn_yijianlingqu"));
  EXPECT_TRUE(game.until([&] { return game.sees("领取成功，礼品已发送到您的礼包中"); }, 10));
  // The second tap asks for the same gifts again and has to be told that they are taken.
  ASSERT_TRUE(game.tap("btn_yijianlingqu"));
  EXPECT_TRUE(game.until([&] { return game.sees("您已经领取过该奖励"); }, 10));
}

}  // namespace
}  // namespace velora
