// Messages, gifts, boards and notices as players use them: game and world agree, whatever becomes of the
// answers.

#include "app/GameUser.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisits.h"
#include "features/messages/ISysMessageMgr.h"
#include "features/messages/MessageBoard.h"
#include "features/messages/MsgGiftMgr.h"
#include "features/messages/SysMessageMgr.h"
#include "features/messages/UIMessage.h"
#include "features/messages/codes.schema.h"
#include "features/staff/hire.schema.h"
#include "runtime/text/InputField.h"
#include "sandbox/Answers.h"
#include "sandbox/Postbox.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "tests/OtherPlayer.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;
using Cmd = cspkg::CSMessageCmd;
using cspkg::CSPkgBody;

// Tests start in the club of player 10001, with the messages the world has laid ready. They act
// through manager() or the windows, choose by behave() what becomes of the server's answers, and
// compare both sides with expectAgreement().
class Messages : public testing::Test {
 protected:
  // A failed ASSERT in SetUp keeps the test body from running, so the tests can rely on being in
  // the club.
  void SetUp() override { ASSERT_TRUE(game.enterClub("10001")); }

  MsgGiftMgr& manager() { return rt::the<MsgGiftMgr>(); }
  sandbox::GameServer& server() { return game.servers->game; }
  // Works on the server's copy of the player. The running game does not see the change until it
  // asks again.
  void change(const std::function<void(sandbox::World&, sandbox::Player&)>& change) {
    server().change([&](sandbox::World& world) { change(world, world.player(10001)); });
  }
  /// What the world holds is what the game shows.
  void expectAgreement() {
    // Settling first lets answers arrive and money land. The sums below include the temporary
    // amounts, which the player owns on the server but which the game hasn't added to the balance
    // yet.
    game.settle();
    change([&](sandbox::World&, sandbox::Player& player) {
      EXPECT_EQ(user().clubMoney + user().clubTempMoney, player.money);
      EXPECT_EQ(user().clubGold, player.gold);
      EXPECT_EQ(user().clubExp + user().clubTempExp, static_cast<int>(player.exp));
      for (const auto& item : player.bag.items) {
        const auto* held = user().getBagItem(item.id);
        // An item the game doesn't hold counts as 0, so an entry with number 0 in the world's bag
        // does not disagree with it.
        EXPECT_EQ(held ? held->number : 0, item.number) << item.id;
      }
    });
  }
  void openWindow() {
    // The message button lies in a bar that may be folded away; the bar is opened only when the
    // button can't be found.
    ASSERT_TRUE(game.control("group_message") || game.tap("bottom/button_open"));
    game.settle();
    ASSERT_TRUE(game.tap("group_message"));
    ASSERT_TRUE(game.until([&] { return game.control("panel_messageItems") != nullptr; }));
    game.settle();
  }

  Playing game;
};

TEST_F(Messages, NameTheFriendsWhoSentThem) {
  openWindow();
  // A sender without a known name would be shown by number in brackets. The test looks for the
  // beginning that numbers such as 640320001 share.
  EXPECT_FALSE(game.sees("[6403200"));
}

TEST_F(Messages, NameWhoCameAfterTheListOfFriends) {
  constexpr std::uint32_t kNewcomer = 10002;
  // Makes sure that the name can't come from the list of friends, which was loaded before the
  // newcomer turned up.
  ASSERT_FALSE(g_friendList->getBuddyInfo(kNewcomer));
  OtherPlayer newcomer(*game.servers, kNewcomer);
  ASSERT_TRUE(newcomer.ask(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes));
  server().change([](sandbox::World& world) {
    // The name is given after the player has signed in, so the game has to ask for it when it
    // shows the message.
    world.player(kNewcomer).name = "晚来的人";
    world.player(kNewcomer).character.avatarId = 1;
  });
  ASSERT_TRUE(newcomer.ask(&CSPkgBody::hire, &cspkg::CSHireCmd::hireFriendReq,
                           {.jobType = 0, .Id = wire::UInt64(0, 10001)}, &cspkg::CSHireCmd::hireFriendRsp));
  openWindow();
  EXPECT_TRUE(game.sees("你被晚来的人雇佣为DJ!")) << game.texts();
}

TEST_F(Messages, AreAnsweredOneByOne) {
  openWindow();
  EXPECT_TRUE(game.sees("好友动态(2)"));
  EXPECT_TRUE(game.sees("礼物信息(3)"));
  EXPECT_EQ(manager().getMsgNum(), 6);

  // Loops over a copy, because answered messages leave the manager's own list.
  for (const auto& news : std::vector(manager().friendsMsg())) {
    manager().sendFetchMsg(news);
    // The repeated request must not count twice: two messages of friends are answered, and 6
    // becomes 4.
    manager().sendFetchMsg(news);  // a second tap
  }
  game.settle();
  EXPECT_EQ(manager().getMsgNum(), 4);
  EXPECT_TRUE(game.sees("好友动态(0)"));

  const auto isGift = [](const auto& each) { return each.msgType == cspkg::CS_MSGTYPE_SENDPRESENT; };
  // A copy again. The gift chosen from it is needed after the manager's list has changed.
  const auto gifts = manager().giftsMsg();
  const auto gift = *std::ranges::find_if(gifts, isGift);
  manager().sendFetchMsg(gift);
  game.settle();
  EXPECT_TRUE(game.sees("您获得了礼物！"));
  EXPECT_TRUE(game.sees("回赠"));
  manager().sendReturnMsg(gift);
  // The rest is one message that is no present. Returning the gift and deleting this one bring 4
  // down to 2; fetching alone leaves a present in the list, so that it can be returned.
  manager().sendDelMsg(*std::ranges::find_if(gifts, std::not_fn(isGift)));
  game.settle();
  EXPECT_EQ(manager().getMsgNum(), 2);
  // Returning a present uses up one of the day's gifts, yet the same item may still be given to
  // the same friend, as the next line checks.
  EXPECT_EQ(manager().leftToGive(), MsgGiftMgr::kMostADay - 1);
  EXPECT_TRUE(manager().mayGive(gift.opUin.low(), gift.itemId));
  expectAgreement();
}

TEST_F(Messages, CanBeLeftWhileAnAnsweredOneFades) {
  openWindow();
  manager().sendDelMsg(manager().friendsMsg().front());
  ASSERT_TRUE(game.until([&] { return game.sees("已忽略!"); }));
  // The window goes while the entry is still fading out. The time that follows lets whatever was
  // due at the end of the fading happen without it.
  ASSERT_TRUE(game.tap("btn_close"));
  game.pass(3000);
  EXPECT_FALSE(game.control("panel_messageItems"));
}

TEST_F(Messages, PackagesOpenWithABoxFromWhichMoneyFlies) {
  const std::uint32_t money = user().clubMoney;
  manager().sendFetchMsg(manager().giftBagMsg()[0]);
  game.settle();
  EXPECT_EQ(user().clubMoney, money) << "it is still in the box";
  ASSERT_TRUE(game.tap("GiftTip/button_ok"));
  game.settle();
  EXPECT_EQ(user().clubMoney, money + 2000);
  expectAgreement();
}

TEST_F(Messages, AllAtOnceLeavesTheOthers) {
  // A friend wishes for a rose, on top of the messages already there. The level is raised on the
  // server, and the running game is told separately further down.
  change([](sandbox::World& world, sandbox::Player& player) {
    player.level = 5;
    world.the<sandbox::Postbox>().post(player, {.opUin = wire::UInt64(0, 640320012),
                                                .msgType = cspkg::CS_MSGTYPE_WANTPRESENT,
                                                .itemType = 1,
                                                .itemId = 12013});
  });
  openWindow();
  ASSERT_TRUE(game.tap("button_finishAll"));
  game.settle();
  EXPECT_TRUE(game.sees("成功帮助好友"));
  // Everything that is free has been answered; the wish that costs gold is left and announced.
  EXPECT_TRUE(game.sees("还剩1条礼物信息")) << game.texts();
  ASSERT_TRUE(game.tap("GiftRecvTip/btn_close"));
  game.settle();
  EXPECT_EQ(manager().giftsMsg().size(), 1u) << "a rose costs gold";
  EXPECT_TRUE(manager().giftBagMsg().empty()) << "the day's package comes with the others";
  expectAgreement();
  const std::uint32_t gold = user().clubGold;
  // The game's own copy has to match the level set on the server above, since that change was not
  // passed on to it.
  user().clubLevel = 5;
  // Asked for singly, the rose is offered with a question first. Gold goes and the wish disappears
  // only after the confirmation.
  manager().sendHelpMsg(manager().giftsMsg()[0]);
  game.settle();
  EXPECT_EQ(user().clubGold, gold) << "the player is asked first";
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_LT(user().clubGold, gold);
  EXPECT_TRUE(manager().giftsMsg().empty());
  expectAgreement();
}

TEST_F(Messages, AllAtOnceSaysSoWhenThereIsNothingToGet) {
  // The copy keeps the iterator below valid while the manager removes messages from its own lists.
  const auto gifts = manager().giftsMsg();
  const auto gift =
      std::ranges::find(gifts, std::uint32_t{cspkg::CS_MSGTYPE_SENDPRESENT}, &cspkg::CSMessage::msgType);
  manager().sendFetchMsg(*gift);  // it stays, to be returned
  for (const auto& list : {manager().friendsMsg(), gifts, manager().giftBagMsg()}) {
    for (const auto& each : list) {
      // A message is told apart by its number and its type together; the number alone is not
      // relied on. The fetched present is spared and is the single one left.
      if (each.msgId != gift->msgId || each.msgType != gift->msgType) manager().sendDelMsg(each);
    }
  }
  openWindow();
  ASSERT_EQ(manager().getMsgNum(), 1);
  ASSERT_TRUE(game.tap("button_finishAll"));
  game.settle();
  EXPECT_TRUE(game.sees("没有可以领取的奖励")) << game.texts();
}

TEST_F(Messages, ALongListOfGiftsCanBeReadToItsEnd) {
  change([](sandbox::World& world, sandbox::Player& player) {
    // The index stops at 29, so rounds 0 to 28 post 29 different gifts and rounds 29 to 35 post
    // the thirtieth seven times. They are summed up as ×7 at the end of the list.
    for (int i = 0; i < 36; ++i) {  // seven of the last one
      world.the<sandbox::Postbox>().post(player, {.opUin = wire::UInt64(0, 640320019),
                                                  .msgType = cspkg::CS_MSGTYPE_SENDPRESENT,
                                                  .itemType = 1,
                                                  .itemId = world.tables().resPackage[std::min(i, 29)].id});
    }
  });
  openWindow();
  ASSERT_TRUE(game.tap("button_finishAll"));
  game.settle();
  EXPECT_TRUE(game.sees("×1"));
  // The last entry lies outside the visible part as yet, which shows that the dragging below is
  // what brings it up.
  EXPECT_FALSE(game.sees("×7"));
  // Six drags of 150 upwards move the list by at most 900.
  for (int i = 0; i < 6; ++i) ASSERT_TRUE(game.drag("GiftRecvTip/list", {0, -150}));
  game.settle();
  EXPECT_TRUE(game.sees("×7"));
}

TEST_F(Messages, RefusedAndLostAnswersCountNothingTwice) {
  const auto wage = manager().friendsMsg()[0];
  // Refused, garbled or not answered at all: in each case the message has to stay in the list and
  // nothing may be booked.
  for (const Manner manner : {Manner::Failing, Manner::Rubbish, Manner::Silent}) {
    server().behave(cspkg::CS_CMD_MESSAGE, manner);
    manager().sendFetchMsg(wage);
    // While a request is open the message is marked as waiting. The mark must go when the game
    // gives up, or the message could never be tried again.
    EXPECT_TRUE(manager().isWaiting(wage));
    EXPECT_TRUE(game.until([&] { return !manager().isWaiting(wage); }, 120));
    EXPECT_EQ(manager().friendsMsg().size(), 2u);
    expectAgreement();
  }
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Answering);
  // After three failures the same message is answered normally, and just once.
  manager().sendFetchMsg(wage);
  game.settle();
  EXPECT_EQ(manager().friendsMsg().size(), 1u);
  expectAgreement();
}

TEST_F(Messages, SayWhatWasDoneWhenNobodyHeardTheAnswer) {
  const auto wage = manager().friendsMsg()[0], package = manager().giftBagMsg()[0];
  // The server does what it is asked but its answers are lost. The game has to find out what was
  // done and report it as done, instead of offering it again.
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Unheard);
  manager().sendFetchMsg(wage);
  EXPECT_TRUE(game.until([&] { return game.sees("处理成功"); }));
  EXPECT_EQ(manager().friendsMsg().size(), 1u);
  expectAgreement();
  manager().sendFetchMsg(package);
  EXPECT_TRUE(game.until([&] { return manager().giftBagMsg().empty(); }));
  expectAgreement();
  EXPECT_TRUE(manager().sendNewSendMsg({640320001}, *ResManager::row<cspkg::CSResPackage>(10601)));
  EXPECT_TRUE(game.until([&] { return game.sees("发送信息成功！"); }));
  // The present that was sent unheard still uses up one of the day's gifts.
  EXPECT_EQ(manager().leftToGive(), MsgGiftMgr::kMostADay - 1);
}

TEST_F(Messages, AnswersGoToTheEntryThatWasChosen) {
  for (const char* text : {"第一条", "第二条", "第三条"}) {
    OtherPlayer guest(*game.servers, 640320002);
    guest.ask(&CSPkgBody::message, &Cmd::writeFrdMsgReq, {.uin = 10001, .msg = text}, &Cmd::writeFrdMsgRsp);
    game.pass(2000);
  }
  MessageBoard& board = rt::the<MessageBoard>();
  board.reqAllMsg(10001);
  game.settle();
  // Finds an entry by its text, because places in the list shift when something is deleted. It
  // searches anew at each call.
  const auto entry = [&](const std::string& text) {
    return std::ranges::find(board.getMsgRecord(), text, [](const auto& each) { return each.topic.content; });
  };
  // As a tap on one of the links behind it.
  const std::function<void(rt::Container&, const std::string&)> tell = [&](rt::Container& in,
                                                                           const std::string& link) {
    // Goes through a copy of the children, as following a link may rebuild the list in the middle
    // of the loop.
    for (const auto& child : std::vector(in.children().begin(), in.children().end())) {
      if (auto* field = dynamic_cast<rt::TextField*>(child.get())) field->send(rt::LinkEvent(link));
      if (auto* inside = dynamic_cast<rt::Container*>(child.get())) tell(*inside, link);
    }
  };
  const auto follow = [&](const char* does, const std::string& text) {
    // The link is made of the action, the entry's number and a 1. Action "2" on an entry with
    // index 7 gives "2-7-1".
    tell(*game.control<rt::Container>("xw_liuyan"),
         std::string(does) + "-" + std::to_string(entry(text)->topic.index) + "-1");
  };
  // Chooses the second entry to be answered. Deleting the first then shifts the places, and the
  // answer must still reach the entry chosen, not its place.
  follow("1", "第二条");
  follow("2", "第一条");  // deleted, which moves all others
  game.settle();
  game.type("liuyanputin", "给第二条");
  ASSERT_TRUE(game.tap("btn_liuyan"));
  game.settle();
  ASSERT_TRUE(entry("第二条")->reply);
  EXPECT_EQ(entry("第二条")->reply->content, "给第二条");

  // The board accepts nothing new until this delay is over; without the wait the next text would
  // be turned away for being too early.
  game.pass(UIMessage::SEND_DELAY);
  game.type("liuyanputin", "还有");
  ASSERT_TRUE(game.tap("btn_liuyan"));
  game.settle();
  // Sending ended the answering, so further text counts as a message of its own, which the owner
  // can't leave on the own board.
  EXPECT_TRUE(game.sees("不能给自己发留言信息")) << "nothing is being answered any more";
  EXPECT_EQ(entry("第二条")->reply->content, "给第二条");
}

TEST_F(Messages, GiftsGoFromClientToClient) {
  constexpr std::uint32_t kOther = 10002;
  change([](sandbox::World& world, sandbox::Player&) { world.player(kOther); });
  manager().showGiftUI();
  game.settle();
  const auto* gift = game.control<rt::DisplayObject>("UIItemGift");
  ASSERT_TRUE(gift);
  // The third child in the row of gifts. The description that appears under the mouse confirms
  // that it is the lemon.
  const rt::DisplayObject* lemons = gift->parent()->childAt(2);
  game.runtime->input().move(lemons->boundsIn(game.runtime->stage()).centre());
  game.settle();
  EXPECT_TRUE(game.sees("新鲜的柠檬"));
  ASSERT_TRUE(game.tap("groud_xuanzheliwu/btn_fasongliwu")) << game.texts();
  game.settle();
  ASSERT_TRUE(game.tap("group_zengsongduixiang/btn_fasongliwu")) << game.texts();
  game.settle();
  EXPECT_TRUE(game.sees("发送信息成功！"));
  // One sending went to ten friends, and each of them counts.
  EXPECT_EQ(manager().leftToGive(), MsgGiftMgr::kMostADay - 10);
  expectAgreement();

  const auto* lemon = ResManager::row<cspkg::CSResPackage>(10601);
  EXPECT_TRUE(manager().sendNewSendMsg({kOther}, *lemon));
  // Refused at once because the first sending has not been answered yet.
  EXPECT_FALSE(manager().sendNewSendMsg({kOther}, *lemon)) << "one at a time";
  game.settle();
  OtherPlayer other(*game.servers, kOther);
  // The other player reads the inbox as a client of its own, so this checks what really arrived,
  // not what the sender's game believes.
  const auto inbox = other.ask(&CSPkgBody::message, &Cmd::msgInfoReq, 1, &Cmd::msgInfoRsp);
  ASSERT_TRUE(inbox);
  ASSERT_EQ(inbox->messageIn.sendMsg.msgs.size(), 1u);
  const cspkg::CSMessageID id{.msgType = inbox->messageIn.sendMsg.msgs[0].msgType,
                              .msgId = inbox->messageIn.sendMsg.msgs[0].msgId};
  EXPECT_EQ(other.ask(&CSPkgBody::message, &Cmd::getPriseReq, id, &Cmd::getPriseRsp), 0);
  // The present has to be fetched before it is returned; 0 stands for success in both answers.
  EXPECT_EQ(other.ask(&CSPkgBody::message, &Cmd::returnReq, {.uin = 10001, .msgId = id}, &Cmd::returnRsp), 0);

  constexpr std::uint32_t kRose = 12013;
  change([](sandbox::World&, sandbox::Player& player) { player.gold = 5, player.level = 5; });
  // The gold was changed on the server alone. The wait lasts until the game has learned of it by
  // its regular questions.
  ASSERT_TRUE(game.until([] { return user().clubGold == 5; }, 70));
  manager().sendNewSendMsg({640320003, 640320004}, *ResManager::row<cspkg::CSResPackage>(kRose));
  game.settle();
  EXPECT_TRUE(game.sees("给2位好友送出玫瑰需要花费金币")) << game.texts();
  EXPECT_EQ(user().clubGold, 5u);
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  // Two roses to two friends cost 5 - 3 = 2 gold, taken after the confirmation and not before.
  EXPECT_EQ(user().clubGold, 3u);

  manager().sendGetAllMsg();
  game.settle();
  // The lemon that came back from the other player stands first after fetching the messages anew.
  const auto returned = manager().giftsMsg()[0];
  EXPECT_EQ(returned.msgType, static_cast<std::uint32_t>(cspkg::CS_MSGTYPE_RETURNPRESENT));
  manager().sendFetchMsg(returned);
  expectAgreement();
}

TEST_F(Messages, ABoardIsReadWrittenAndCleaned) {
  OtherPlayer guest(*game.servers, 640320002);
  // The server answers 1 for a text with angle brackets and does not take it. The next one,
  // without them, is taken with 0.
  ASSERT_EQ(guest.ask(&CSPkgBody::message, &Cmd::writeFrdMsgReq,
                      {.uin = 10001, .msg = "<b>[微笑]来玩", .hidden = 1, .color = 5}, &Cmd::writeFrdMsgRsp),
            1u)
      << "no brackets";
  ASSERT_EQ(
      guest.ask(&CSPkgBody::message, &Cmd::writeFrdMsgReq,
                {.uin = 10001, .msg = "[微笑]来玩&amp;", .hidden = 1, .color = 5}, &Cmd::writeFrdMsgRsp),
      0u);
  MessageBoard& board = rt::the<MessageBoard>();
  board.reqAllMsg(640320001);
  game.settle();
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_MESSAGE)) << "that club is not shown";
  board.reqAllMsg(10001);
  game.settle();
  // The text appears letter for letter: "&amp;" must not turn into "&" on its way to the board.
  EXPECT_TRUE(game.sees("来玩&amp;"));
  EXPECT_TRUE(game.sees("悄悄话"));
  const std::size_t before = board.getMsgRecord().size();

  game.type("liuyanputin", "谢谢");
  ASSERT_TRUE(game.tap("btn_liuyan"));
  EXPECT_TRUE(game.sees("不能给自己发留言信息"));
  // The owner can't leave messages on the own board but can answer one that a guest has left.
  board.replyToFriend(board.getMsgRecord()[0], "谢谢", 3, false);
  game.settle();
  EXPECT_TRUE(game.sees("主人回复说:谢谢"));

  const std::uint32_t newest = board.getMsgRecord()[0].topic.index;
  // Deleting goes by the entry's number, not its place. The repeated request finds nothing more,
  // so one entry disappears and not two.
  board.delMsg(MessageBoard::GIVE_MSG, newest);
  board.delMsg(MessageBoard::GIVE_MSG, newest);  // places move
  game.settle();
  EXPECT_EQ(board.getMsgRecord().size(), before - 1);
  board.clearAll();
  game.settle();
  EXPECT_TRUE(board.getMsgRecord().empty());
}

/// The player is away from home, in a neighbour's club.
struct Visit : IVisits, IGameBuddy {
  // Puts itself in the place of the real visits and neighbours. The destructor clears both
  // pointers, so none is left to an object that has gone with the end of the test.
  Visit() {
    g_visits = this;
    InterfaceMgr::g_buddy = this;
  }
  ~Visit() override {
    g_visits = nullptr;
    InterfaceMgr::g_buddy = nullptr;
  }
  bool isAtHome() const override { return false; }
  std::uint32_t clubUinKX() const override { return 640320001; }
};

TEST_F(Messages, ANoticeLeadsToTheBoardThatHoldsTheAnswer) {
  change([](sandbox::World& world, sandbox::Player& player) {
    // Two neighbours have answered. One notice is followed below, the other must remain.
    for (const std::uint32_t uin : {640320003, 640320005}) {
      world.the<sandbox::Postbox>().postNotice(player, uin);
    }
  });
  manager().sendGetAllMsg();
  game.settle();
  manager().showGiftUI();
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_xiaoxizhongxin"); }));
  game.settle();
  ASSERT_TRUE(game.tap("btn_xiaoxizhongxin"));
  ASSERT_TRUE(game.until([&] { return game.sees("草莓味的夏天家的留言板有给您的回复"); }));
  ASSERT_TRUE(game.tap("label_mingzihebiaoti"));
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("liuyanputin"); }));
  // Read from the visit itself, as which of the two notices is on top is not fixed here.
  const std::uint32_t club = g_visits->clubUinKX();
  EXPECT_FALSE(InterfaceMgr::g_buddy->isAtHome());
  EXPECT_EQ(rt::the<MessageBoard>().owner(), club);
  game.settle();
  ASSERT_EQ(manager().msgBoardMsg().size(), 1u) << "the other one waits";
  EXPECT_NE(manager().msgBoardMsg()[0].opUin.low(), club);
}

TEST_F(Messages, AGuestWritesInColourAndInPrivate) {
  // Has to exist before the board is asked for, so that the board is opened as a guest's.
  const Visit visit;
  MessageBoard& board = rt::the<MessageBoard>();
  board.reqAllMsg(visit.clubUinKX());
  game.settle();
  const std::size_t before = board.getMsgRecord().size();
  EXPECT_GT(before, 0u);
  // Clearing and deleting belong to the owner and are not offered to a guest.
  EXPECT_FALSE(game.control("btn_qingkong"));
  EXPECT_FALSE(game.sees("删除"));

  // Blanks alone and angle brackets are turned down with a message that has to be closed, and the
  // board stays as it was.
  for (const char* refused : {"   ", "a<b"}) {
    game.type("liuyanputin", refused);
    ASSERT_TRUE(game.tap("btn_liuyan"));
    game.settle();
    ASSERT_TRUE(game.tap("button_ok")) << game.texts();
    game.settle();
  }
  EXPECT_EQ(board.getMsgRecord().size(), before);

  g_friendList->getMyInfo()->setName("月光");
  ASSERT_TRUE(game.tap("btn_zise"));
  ASSERT_TRUE(game.tap("btn_clor5"));
  ASSERT_TRUE(game.tap("btn_duoxuankuang"));
  game.type("liuyanputin", "只给你看[干杯]");
  ASSERT_TRUE(game.tap("btn_liuyan"));
  // Falls within the delay after the first tap and is dropped, so the board grows by one entry and
  // not by two.
  ASSERT_TRUE(game.tap("btn_liuyan"));  // too soon
  game.settle();
  EXPECT_TRUE(game.sees("月光说:")) << game.texts();
  ASSERT_EQ(board.getMsgRecord().size(), before + 1);
  const Message& written = board.getMsgRecord()[0].topic;
  EXPECT_TRUE(written.isPrivate);
  EXPECT_EQ(written.colorIndex, 5u);
  EXPECT_TRUE(game.sees("悄悄话"));

  game.pass(6 * 60'000);  // the neighbour answers
  board.reqAllMsg(visit.clubUinKX());
  game.settle();
  ASSERT_TRUE(board.getMsgRecord()[0].reply);
  // The answer has arrived in the game's records but must not be shown, since it belongs to a
  // private message.
  EXPECT_FALSE(game.sees(board.getMsgRecord()[0].reply->content)) << "private answers are for the owner";
}

TEST_F(Messages, WhatIsWrittenStaysUntilItStandsOnTheBoard) {
  using Manner = sandbox::GameServer::Manner;
  const Visit visit;
  MessageBoard& board = rt::the<MessageBoard>();
  board.reqAllMsg(visit.clubUinKX());
  game.settle();
  const auto field = [&] { return game.control<rt::InputField>("liuyanputin")->text(); };
  // The flag tells whether the text reaches the board. A refused or garbled answer goes with
  // nothing written; an unheard one with a text that was written all the same.
  for (const auto& [manner, written] :
       {std::pair(Manner::Failing, false), {Manner::Rubbish, false}, {Manner::Unheard, true}}) {
    SCOPED_TRACE(static_cast<int>(manner));
    const std::size_t before = board.getMsgRecord().size();
    game.type("liuyanputin", "第一句");
    game.servers->game.behave(cspkg::CS_CMD_MESSAGE, manner);
    const int asked = game.servers->game.asked(cspkg::CS_CMD_MESSAGE);
    ASSERT_TRUE(game.tap("btn_liuyan"));
    // Waits until the request has reached the server, so the next check falls between sending and
    // knowing how it ended.
    ASSERT_TRUE(game.until([&] { return game.servers->game.asked(cspkg::CS_CMD_MESSAGE) > asked; }));
    EXPECT_EQ(field(), "第一句");
    game.pass(10'000);  // the board can't be read either
    game.servers->game.behave(cspkg::CS_CMD_MESSAGE, Manner::Answering);
    game.pass(10'000);
    game.settle();
    EXPECT_EQ(field(), written ? "" : "第一句");
    // The flag counts as 0 or 1: the board grows by one entry if the text was written, and
    // otherwise stays as long as before.
    EXPECT_EQ(board.getMsgRecord().size(), before + written);
    if (game.control("button_ok")) game.tap("button_ok");
    game.settle();
  }
}

TEST_F(Messages, WhatIsWrittenWaitsBehindAClosedBoard) {
  const Visit visit;
  MessageBoard& board = rt::the<MessageBoard>();
  const auto open = [&] {
    board.reqAllMsg(visit.clubUinKX());
    return game.settle() && game.control<rt::InputField>("liuyanputin");
  };
  const auto field = [&] { return game.control<rt::InputField>("liuyanputin")->text(); };
  // Waits until the window is really gone; opening it earlier could meet the one that is still
  // closing.
  const auto close = [&] {
    return game.tap("btn_quxiao") &&
           game.until([&] { return !game.control<rt::DisplayObject>("btn_quxiao"); });
  };
  ASSERT_TRUE(open());
  game.type("liuyanputin", "第一句");
  ASSERT_TRUE(close());
  ASSERT_TRUE(open());
  EXPECT_EQ(field(), "第一句");
  // The answer comes after the board has been closed. Until then the text has to be kept, and once
  // it is known to be written the field must be emptied, or the player might send it again.
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Late);
  ASSERT_TRUE(game.tap("btn_liuyan"));
  ASSERT_TRUE(close());
  // Shows the window without asking for the board again, so that nothing but the late answer can
  // tell the game what happened.
  InterfaceMgr::g_ui->showUI(UIDefines::UIID_MESSAGE);
  game.pass(1000);
  EXPECT_EQ(field(), "第一句") << "nobody knows yet";
  server().behave(cspkg::CS_CMD_MESSAGE, Manner::Answering);
  game.settle();
  EXPECT_EQ(field(), "") << "it is not sent twice";
}

TEST_F(Messages, NoticesCountUntilTheyAreSeen) {
  ASSERT_TRUE(game.tap("button_gonggao"));
  ASSERT_TRUE(game.until([&] { return game.control("list_notices") != nullptr; }));
  game.settle();
  const SysMessageMgr& notices = rt::the<SysMessageMgr>();
  // Opening the list does not count as having seen the notices.
  EXPECT_EQ(notices.getUnClickedNum(), 5);
  // Each drag to the left turns one notice on; after five of them none may be left over.
  for (int i = 0; i < 5; ++i) {
    ASSERT_TRUE(game.drag("list_notices", {-200, 0}));
    game.settle();
  }
  EXPECT_EQ(notices.getUnClickedNum(), 0);
  EXPECT_TRUE(game.native.calls.empty());
}

TEST_F(Messages, NewsAreTakenInOnce) {
  // One time for all entries. The same list is handed in again after the restart, where these
  // times are what the game has already taken in.
  const auto now = server().now();
  const cspkg::CSBroadcastMsgList list{
      .items = {
          {.msgType = cspkg::CS_BROCAST_TYPE_FLOWER, .broadcastTime = now, .name = "小雨", .nameTo = "阿杰"},
          {.msgType = cspkg::CS_BROCAST_TYPE_CHARGE, .broadcastTime = now, .name = "无话"},
          {.msgType = cspkg::CS_BROCAST_TYPE_GIVEGIFT,
           .broadcastTime = now,
           .rewardsType = 3,
           .rewardsID = 10601,
           .name = "12345678"},
      }};
  rt::the<SysMessageMgr>().onBoardMessage(list);
  game.pass(2000);
  // Of the three news two are shown, the flower and the gift. The one in between produces no text
  // and is passed over.
  EXPECT_EQ(rt::the<SysMessageMgr>().getNextShowingMessage()->content,
            "【小雨】送【阿杰】 520朵玫瑰，祝福他们有缘终成眷属");
  EXPECT_EQ(rt::the<SysMessageMgr>().getNextShowingMessage()->content,
            "【12345***】与酒保畅快豪饮获得了柠檬");
  EXPECT_FALSE(rt::the<SysMessageMgr>().getNextShowingMessage());
  // The player's own win goes into the same store and stands before the one from the broadcast,
  // whose name keeps its first five characters.
  g_sysMessageMgr->addMixerLuckyMsg(4, 30019);  // the player's own
  const auto wins = g_sysMessageMgr->getMixerLuckyStore();
  ASSERT_EQ(wins.size(), 2u);
  EXPECT_EQ(wins[0].rewardsID, 30019u);
  EXPECT_EQ(wins[1].name, "12345***");
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  // What was taken in before the restart must be remembered across it, so the repeated list brings
  // nothing to show.
  rt::the<SysMessageMgr>().onBoardMessage(list);
  game.pass(2000);
  EXPECT_FALSE(rt::the<SysMessageMgr>().getNextShowingMessage());
}

}  // namespace
}  // namespace velora
