// Close friends and marriage: what the answers of the server change, and what the player is told.

#include "app/AppTest.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "features/friends/close/MarryMgr.h"
#include "features/friends/close/SummonTip.h"
#include "features/friends/close/UIVisitFriend.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "features/garden/IGardenHelp.h"
#include "features/messages/codes.schema.h"
#include "shell/legacy/LegacyTest.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIDefines.h"
#include "shell/legacy/UIManager.h"
#include "tests/OtherPlayer.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using cspkg::CSDearFriendCmd;
using cspkg::CSFrdMarryUnion;
using cspkg::CSPkgBody;

// Stands in for the friend list with friends 7 and 8. Their names are "<7>" and "<8>", so that a
// name put into a message unescaped would show up in the expected text.
struct TwoFriends : IFriendList {
  TwoFriends() {
    for (const std::uint32_t uin : {7, 8}) {
      all.push_back(make<BuddyInfo>());
      all.back()->uinKX = uin;
      all.back()->setName("<" + std::to_string(uin) + ">");
    }
  }
  const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const override { return all; }
  // Null for a uin that is neither 7 nor 8, which is how a stranger looks to the code under test.
  Ref<BuddyInfo> getBuddyInfo(std::uint32_t uin) const override {
    const auto found = std::ranges::find(all, uin, [](const auto& one) { return one->uinKX; });
    return found == all.end() ? nullptr : *found;
  }
  std::vector<Ref<BuddyInfo>> all;
};

// Runs the managers against a server played by the reply function. A test sets error, answered,
// marryError, failing or summoned before it acts, then waits with settle() until the answer has
// had its effect, and looks at told(), sent or deleted.
class Closeness : public AppTest {
 protected:
  Closeness() {
    g_friendList = &friends;
    auto tables = levels(1);
    // The intimacy at which each level begins: 99 is still level 1, 100 is level 2, and 350 is
    // level 3 because it lies between 300 and 600.
    const std::uint32_t needed[] = {0, 100, 300, 600, 1000};
    for (std::uint16_t id = 1; const std::uint32_t experience : needed) {
      // Each level has two titles, the first for a friend of the same sex and the second for one
      // of the other. The & in the second has to come out escaped in a message box.
      tables->closeFriend.push_back({.id = id,
                                     .experience = experience,
                                     .titile = "同" + std::to_string(id),
                                     .titile2 = "异&" + std::to_string(id)});
      ++id;
    }
    tables->closeFriendCount = 5;
    ResManager::onCSResource(tables);
    // The last club level with room for one close friend; at 20 there would be two.
    user.clubLevel = 19;
    // Plays the server for each request. The failing flag is looked at first, so it overrides
    // whatever error or marryError would have answered.
    reply = [this](const cspkg::CSPkg& package) {
      cspkg::CSPkg made;
      if (failing) {
        wire::choose(made, &CSPkgBody::errorResult).emplace();
      } else if (package.head.cmd == cspkg::CS_CMD_DEAR_FRIEND) {
        const auto& action = *wire::chosen(*package.body.dearFriend, &CSDearFriendCmd::actionReq);
        // Holds the uins of the latest action alone, as each request overwrites the ones before.
        sent = action.uin;
        auto& answer = wire::choose(made, &CSPkgBody::dearFriend).emplace();
        // The type of the request is echoed unless a test has set answered. The id is the first
        // uin, so an action has to name at least one.
        wire::choose(answer, &CSDearFriendCmd::actionRsp) = cspkg::CSDearFriendActionRsp{
            .type = answered ? answered : action.type, .errorCode = error, .id = action.uin.front()};
      } else if (package.head.cmd == cspkg::CS_CMD_FRD_MARRY) {
        auto& answer = wire::choose(made, &CSPkgBody::marry).emplace();
        if (marryError) {
          // A refusal comes as another member of the union than the one that was asked for,
          // whichever marriage request it was.
          wire::choose(answer, &CSFrdMarryUnion::errorRsp) = marryError;
        } else if (const auto* proposal = wire::chosen(*package.body.marry, &CSFrdMarryUnion::agreeReq)) {
          // Gives the player's own decision back: 1 leads to an engagement, 0 to a refusal that is
          // still a proper answer.
          wire::choose(answer, &CSFrdMarryUnion::agreeRsp) = proposal->agree;
        } else if (wire::chosen(*package.body.marry, &CSFrdMarryUnion::divorceReq)) {
          wire::choose(answer, &CSFrdMarryUnion::divorceRsp) = 1;
        } else {
          wire::choose(answer, &CSFrdMarryUnion::inviteRsp) = 1;
        }
      }
      // Deletions are only noted here and the answer gets no body for them, since the tests look
      // at which message was to go.
      if (package.head.cmd == cspkg::CS_CMD_MESSAGE) {
        deleted.push_back(wire::chosen(*package.body.message, &cspkg::CSMessageCmd::delMsgReq)->msgId);
      }
      if (package.head.cmd == cspkg::CS_CMD_TIPS) {
        auto& answer = wire::choose(made, &CSPkgBody::tips).emplace();
        wire::choose(answer, &cspkg::CSTipsUnion::tipsRsp) = cspkg::CSTipsRsp{.clubExpAdd = summoned};
      }
      return std::optional(wire::makeReady(made));
    };
  }
  // The list is a member of this fixture, so the global pointer must not outlive it.
  ~Closeness() override { g_friendList = nullptr; }

  // The text of the newest box, or "" before the first one. Waiting for a text works only if the
  // box before it said something else.
  std::string told() { return boxes.shown.empty() ? "" : boxes.shown.back().content; }
  // Brings the tie in as state of the server, with the same two calls in the same order as
  // tellNoAnswer(). The server grants level 5, the top of the table, so that intimacy alone
  // decides what happens.
  void befriend(std::uint32_t uin, std::uint32_t degree) {
    close.initCloseFriends({.friendUin = {{.friendUin = uin, .value = degree, .upgradeLevel = 5}}});
    close.addDetails();
  }

  TwoFriends friends;
  CloseFriendsMgr& close = rt::the<CloseFriendsMgr>();
  // With answered at 0 the type is echoed, and with marryError at 0 marriage requests succeed.
  std::uint8_t answered = 0, error = 1, marryError = 0;
  bool failing = false;
  std::uint32_t summoned = 0;  // the experience for calling a friend back
  std::vector<std::uint32_t> sent, deleted;
};

// The room is the sum of what the club's level and the membership give.
TEST_F(Closeness, RoomGrowsWithTheClubAndTheMembership) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  tables->vipRights = {{.level = 2, .closeFriend = 1}, {.level = 3, .closeFriend = 2}};
  tables->vipRightsCount = 2;
  ResManager::onCSResource(tables);
  struct Case {
    int level, tier;
    std::uint32_t room;
  };
  // The club levels lie on both sides of the steps at 20 and 30. At level 20 with tier 2 it is 2 +
  // 1 = 3, and at level 30 with tier 3 it is 3 + 2 = 5.
  for (const Case& each : {Case{19, 0, 1}, {20, 2, 3}, {29, 0, 2}, {30, 0, 3}, {30, 3, 5}}) {
    user.clubLevel = each.level;
    user.vipRights.level = static_cast<std::uint8_t>(each.tier);
    user.vipRights.finishedTime = wire::UInt64(each.tier ? 9u : 0u);
    EXPECT_EQ(close.getMaxFriendsNum(), each.room) << each.level;
  }
}

// An application without picks is answered on the spot. One that the server refuses keeps its
// picks for another try, and only an accepted one clears them.
TEST_F(Closeness, PicksStayUntilTheServerTakesTheApplication) {
  close.reqBecomeCloseFriend();
  EXPECT_EQ(told(), "请选择1~5名好友");
  EXPECT_TRUE(close.addIntoApplyList(7));
  // Club level 19 and no membership leave room for one, which friend 7 has taken.
  EXPECT_FALSE(close.addIntoApplyList(8)) << "there is room for one";
  error = cspkg::CS_DEAR_FRIEND_ERROR_FULL;
  close.reqBecomeCloseFriend();
  ASSERT_TRUE(settle([&] { return told() == "您或TA的亲密好友已经达到上限"; }));
  EXPECT_TRUE(close.inApplyList(7));
  error = cspkg::CS_DEAR_FRIEND_ERROR_OK;
  close.reqBecomeCloseFriend();
  EXPECT_TRUE(settle([&] { return !close.inApplyList(7); }));
  EXPECT_EQ(sent, std::vector<std::uint32_t>{7});
}

// Follows friend 7 from 99 up to level 4. Each step up to level 3 opens a box, and the way to
// level 4 opens a question instead.
TEST_F(Closeness, IntimacyRaisesOneLevelAtATimeAndAsksForTheFourthOnce) {
  befriend(7, 99);
  EXPECT_EQ(close.getMaxCloseFriendLevel(), 1);
  // 99 + 400 = 499 would be enough for level 3, yet one gain raises the tie by one level. The next
  // point, making 500, brings the third.
  close.addExp(7, 400);
  EXPECT_EQ(close.getMaxCloseFriendLevel(), 2);
  // Both the name "<7>" and the & of the title are escaped, as the text of a box is markup.
  EXPECT_EQ(told(), "【&lt;7&gt;】与您亲密等级达到：2\n 获得亲密称号 异&amp;2");
  close.addExp(7, 1);
  // 501 to 700 in effect: 500 + 200 passes the 600 of level 4, so the question appears. The point
  // after it must not bring a second one.
  close.addExp(7, 200);
  close.addExp(7, 1);
  ASSERT_EQ(boxes.shown.size(), 3u) << "the question comes once";
  // The request behind the answer "yes" fails, so the friend has not been asked and the question
  // may come again. The failure is box four, the repeated question box five.
  failing = true;
  boxes.shown.back().yes();
  ASSERT_TRUE(settle([&] { return told() == "操作失败"; }));
  failing = false;
  close.addExp(7, 1);
  ASSERT_EQ(boxes.shown.size(), 5u) << "and again when nobody has heard the answer";
  // Makes the answer say that the friend agrees, and only then does the level become 4.
  answered = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_AGREE;
  boxes.shown.back().yes();
  ASSERT_TRUE(settle([&] { return close.getMaxCloseFriendLevel() == 4; }));
  // Friend 8 is on the friend list but has no tie, and gaining intimacy must not create one.
  close.addExp(8, 100);
  EXPECT_FALSE(close.getCloseFriend(8));
}

// With 350 the tie is at level 3, which began at 300: 50 are gained since, the next level is at
// 600, and 250 are missing.
TEST_F(Closeness, TitlesAndWhatIsMissingFollowTheTable) {
  befriend(7, 350);
  EXPECT_EQ(std::tuple(close.getMaxExp(7), close.getNeedExpBy(7), close.getCurLvDegree(3, 350)),
            std::tuple(600, 250, 50u));
  EXPECT_EQ(close.getRelationName(7), "异&3");
  // 5000 is far beyond the last threshold of 1000 and stays at level 5.
  EXPECT_EQ(close.getRelationByDegree(false, 5, 5000), "同5");
  EXPECT_EQ(close.getRelationByDegree(true, 2, 5000), "异&2") << "no more than the server grants";
  EXPECT_EQ(close.getRelationName(8), "");
  // Friend 8 has no tie, so there is nothing to reach and the result is below 0.
  EXPECT_EQ(close.getNeedExpBy(8), -1);
  // 350 is short of 600, so asking for the next level changes nothing.
  close.levelUp(7);
  EXPECT_EQ(close.getMaxCloseFriendLevel(), 3);
}

// The tie is begun and ended twice. An empty list before the second round must not count as the
// first time again.
TEST_F(Closeness, TheFirstCloseFriendEverUnlocksTheGarden) {
  struct : IGardenHelp {
    void initFirstGarden() override { ++unlocked; }
    int unlocked = 0;
  } flowers;
  // The helper lives on the stack of this test, so the pointer is cleared at the end.
  g_gardenHelp = &flowers;
  for (int i = 0; i < 2; ++i) {
    close.addNewFrd(7);
    EXPECT_TRUE(close.rmvCloseFriend(7));
  }
  EXPECT_EQ(flowers.unlocked, 1);
  g_gardenHelp = nullptr;
}

// The server refuses the deletion because the other side was quicker. The tie has to go here as
// well, though the answer is an error.
TEST_F(Closeness, WhoHasEndedTheTieIsNoCloseFriendAnyMore) {
  befriend(7, 0);
  error = cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED;
  close.delCloseFriend(7);
  ASSERT_TRUE(settle([&] { return !close.getCloseFriend(7); }));
  EXPECT_EQ(told(), "您要删除的对象已将您从亲密好友中删除");
}

// The limit counts UTF-16 units, not bytes: 119 of these characters are 357 bytes in UTF-8 and
// still fit. One more is refused before a request is made, which the empty asked shows.
TEST_F(Closeness, AProposalTextThatIsTooLongIsNotSent) {
  std::string text;
  for (int i = 0; i < 119; ++i) text += "爱";
  rt::the<MarryMgr>().sendProposal(7, text + "你");
  EXPECT_EQ(told(), "最多只能写119个字哦");
  EXPECT_TRUE(asked.empty());
  marryError = cspkg::CS_MARRY_ERROR_LOW_CLOSE;
  rt::the<MarryMgr>().sendProposal(7, text);
  EXPECT_TRUE(settle([&] { return told() == "你们的亲密度不够哦"; }));
}

// Refusing and accepting both have to delete the proposal from the messages, but only accepting
// changes the status.
TEST_F(Closeness, AProposalLeavesTheMessagesWithAnyAnswer) {
  trelis::App::init();
  const auto layer = make<UIManager>();
  ModuleLoader loader;
  // MarryMgr loads the message window before it deletes anything, so this test needs a window
  // manager, a loader and a bare skin for that window.
  InterfaceMgr::g_ui = layer.get();
  InterfaceMgr::g_mdLoader = &loader;
  rt::Symbols::shared().add(zk::packOf(zk::areaClip(std::string(UIDefines::UIID_MSG_GIFT), 40, 40)));
  MarryMgr& marriage = rt::the<MarryMgr>();
  for (const std::uint32_t agree : {0, 1}) {
    // The refusal has message id 30 and the agreement 31, so that each deletion can be told from
    // the other.
    marriage.sendAgreeProposal(7, agree, {.msgType = cspkg::CS_MSGTYPE_MARRY_PROPOSAL, .msgId = 30 + agree});
    ASSERT_TRUE(settle([&] { return deleted.size() == agree + 1; }));
    EXPECT_EQ(deleted.back(), 30 + agree);
    EXPECT_EQ(marriage.marryStatus, agree ? cspkg::CS_MARRY_PROPOSAL : cspkg::CS_MARRY_SINGLE);
  }
  EXPECT_EQ(boxes.shown.size(), 1u) << "a refusal needs no words";
  // Loader and window manager are locals of this test, so the globals let go of them first.
  InterfaceMgr::g_mdLoader = nullptr;
  InterfaceMgr::g_ui = nullptr;
}

// A refused divorce leaves the 500 of intimacy alone. An accepted one makes the player single and
// sets the tie back to intimacy 0 and level 1.
TEST_F(Closeness, ADivorceTakesItsItemAndTheIntimacy) {
  MarryMgr& marriage = rt::the<MarryMgr>();
  befriend(7, 500);
  marriage.marryStatus = cspkg::CS_MARRY_MARRIED;
  marryError = cspkg::CS_MARRY_ERROR_NO_SELF_MARRIED;
  marriage.sendDivorce(7);
  ASSERT_TRUE(settle([&] { return told() == "你已经离过婚啦"; }));
  EXPECT_EQ(close.getCloseFriend(7)->degree, 500u);
  marryError = 0;
  marriage.sendDivorce(7);
  ASSERT_TRUE(settle([&] { return marriage.marryStatus == cspkg::CS_MARRY_SINGLE; }));
  EXPECT_EQ(close.getCloseFriend(7)->degree, 0u);
  EXPECT_EQ(close.getCloseFriend(7)->level, 1u);
}

// Picking friend 7 twice counts once. The answer moves the pick to the invited ones, so a second
// sending finds nobody picked.
TEST_F(Closeness, InvitationsGoToThePickedFriendsOnce) {
  MarryMgr& marriage = rt::the<MarryMgr>();
  marriage.sendInvite();
  EXPECT_EQ(told(), "当前没有选中任何好友哦");
  EXPECT_TRUE(asked.empty());
  marriage.addIntoApplyList(7);
  marriage.addIntoApplyList(7);
  marriage.sendInvite();
  ASSERT_TRUE(settle([&] { return marriage.hasInvited(7); }));
  marriage.sendInvite();
  EXPECT_EQ(told(), "当前没有选中任何好友哦");
}

// The same field carries either experience or the mark for being too late. The mark must not be
// added as experience, so the total stays 0 until the 30 arrive.
TEST_F(Closeness, CallingAFriendBackBringsExperienceToTheFirst) {
  SummonTip tip;
  summoned = SummonTip::kTooLate;
  tip.sendTip(7);
  ASSERT_TRUE(settle([&] { return told() == "手慢了哦，好友已被召唤过了哦"; }));
  EXPECT_EQ(user.clubExp, 0);
  summoned = 30;
  tip.sendTip(7);
  EXPECT_TRUE(settle([&] { return user.clubExp == 30; }));
}

using VisitBox = LegacyTest;

// The portrait does not exist and the skin has little more than its frame, yet the box must close
// by itself: it is there after 1800 and gone by 2200.
TEST_F(VisitBox, GoesByItselfAlsoWithoutItsPictures) {
  const auto id = UIDefines::UIID_VISIT_FRIEND;
  addSkins(zk::areaClip(std::string(id), 200, 100, 1, child("pic_touxiang", 0, 0, 50, 50)));
  const auto box = layer->showUI(id).as<UIVisitFriend>();
  ASSERT_TRUE(box);
  box->setContext({.portrait = "res/actor/nobody.png", .energy = 1});
  pass(1800);
  EXPECT_TRUE(layer->getUI(id));
  pass(400);
  EXPECT_FALSE(layer->getUI(id));
}

// Plays the real windows against the sandbox server, with a second player on the same server,
// because a tie needs the consent of both.
class CloseFriendsInTheGame : public testing::Test {
 protected:
  static constexpr std::uint32_t kOther = 55555, kNeighbour = 640320005;

  CloseFriendsInTheGame() {
    other.ask(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
  }
  void SetUp() override {
    ASSERT_TRUE(game.enterClub("10001"));
    // The window and tick() work from the friend list, so it has to be there before the window
    // opens.
    ASSERT_TRUE(game.until([] { return g_friendList->getBuddyInfo(kOther) != nullptr; }));
    open();
  }
  void open() {
    ASSERT_TRUE(InterfaceMgr::g_ui->showUI(UIDefines::UIID_CLOSEFRIENDS_APPLY));
    game.pass(600);
  }
  /// The other player does something about the tie with the game's.
  std::uint32_t act(std::uint32_t type) {
    // 10001 is the player that SetUp() enters with. The result is 0 when no answer comes.
    const auto answer = other.ask(&CSPkgBody::dearFriend, &CSDearFriendCmd::actionReq,
                                  {.type = type, .uin = {10001}}, &CSDearFriendCmd::actionRsp);
    return answer ? answer->errorCode : 0;
  }
  // Takes over what the server has by now, such as a tie that the other player has just agreed to.
  // Without a club the callback leaves early, done stays false and the wait fails.
  void learn() {
    bool done = false;
    InterfaceMgr::g_client->askOwned(scope, [&](const cspkg::CSClubRsp* club) {
      ASSERT_TRUE(club);
      close.initCloseFriends(club->dearFriendInfo);
      close.addDetails();
      done = true;
    });
    EXPECT_TRUE(game.until([&] { return done; }));
  }

  /// Turns to the page where this friend is, and taps their box.
  Playing::Outcome tick(std::uint32_t uin) {
    // The place in the friend list gives page and box: place 17 is box 2 of page 1, both counted
    // from 0.
    const auto& friends = g_friendList->getBuddiesInfo();
    const auto place = std::ranges::find(friends, uin, [](const auto& one) { return one->uinKX; });
    const auto index = static_cast<std::size_t>(place - friends.begin());
    // Goes back at least as many pages as there are, so that counting forward starts at the first
    // page wherever the window was.
    for (std::size_t page = 0; page <= friends.size() / kOfPage; ++page) game.tap("btn_shangyiye");
    for (std::size_t page = 0; page < index / kOfPage; ++page) game.tap("btn_xiayiye");
    const auto boxes = boxesInOrder();
    if (index % kOfPage >= boxes.size()) return testing::AssertionFailure() << "no box for " << uin;
    game.tapAt(boxes[index % kOfPage]->boundsIn(game.runtime->stage()).centre());
    return testing::AssertionSuccess();
  }
  // Walks the window depth first. The order in which children were added is taken for the order of
  // the friends on the page.
  std::vector<rt::Clip*> boxesInOrder() {
    std::vector<rt::Clip*> boxes;
    const std::function<void(rt::DisplayObject*)> collect = [&](rt::DisplayObject* in) {
      if (in->name() == "btn_duoxuankuang") boxes.push_back(dynamic_cast<rt::Clip*>(in));
      if (auto* container = dynamic_cast<rt::Container*>(in)) {
        for (const auto& child : container->children()) collect(child.get());
      }
    };
    collect(InterfaceMgr::g_ui->getUI(UIDefines::UIID_CLOSEFRIENDS_APPLY)->getRes());
    return boxes;
  }

  static constexpr std::size_t kOfPage = 15;
  Playing game;
  // Uses the servers of the game and therefore has to be declared after it.
  OtherPlayer other{*game.servers, kOther};
  CloseFriendsMgr& close = rt::the<CloseFriendsMgr>();
  Scope scope;
};

// Goes the whole way from the tap to the tie: the second pick is turned away as there is room for
// one, the application is sent, the other player agrees, and the state read afterwards holds the
// tie with its first title.
TEST_F(CloseFriendsInTheGame, AreAskedInTheWindowAndAgree) {
  ASSERT_TRUE(tick(kOther));
  EXPECT_TRUE(close.inApplyList(kOther));
  ASSERT_TRUE(tick(kNeighbour));
  ASSERT_TRUE(game.until([&] { return game.sees("您当前只能选择1位亲密好友"); }));
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.tap("btn_fasongshenqin"));
  ASSERT_TRUE(game.until([&] { return game.sees("亲密好友申请发送成功"); }));
  EXPECT_FALSE(close.inApplyList(kOther));

  ASSERT_EQ(act(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE), cspkg::CS_DEAR_FRIEND_ERROR_OK);
  learn();
  ASSERT_TRUE(close.getCloseFriend(kOther));
  EXPECT_EQ(close.getRelationName(kOther), "点头之交");
}

// The answer to the deletion never arrives, so the tie can only disappear by reading the server's
// state anew.
TEST_F(CloseFriendsInTheGame, AreNoneAnyMoreWhenNobodyHeardTheEnd) {
  close.addIntoApplyList(kOther);
  close.reqBecomeCloseFriend();
  ASSERT_TRUE(game.until([&] { return game.sees("亲密好友申请发送成功"); }));
  act(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE);
  learn();
  ASSERT_TRUE(close.getCloseFriend(kOther));
  game.servers->game.behave(cspkg::CS_CMD_DEAR_FRIEND, sandbox::GameServer::Manner::Unheard);
  close.delCloseFriend(kOther);
  EXPECT_TRUE(game.until([&] { return !close.getCloseFriend(kOther); }));
}

// Three rounds without success must each leave the pick in place, which the next round checks
// before it sends. Only the last round, with a proper answer, removes it.
TEST_F(CloseFriendsInTheGame, KeepThePicksUntilAnAnswerComes) {
  using Manner = sandbox::GameServer::Manner;
  ASSERT_TRUE(tick(kOther));
  for (const auto& [manner, told] : {std::pair(Manner::Failing, "操作失败"),
                                     {Manner::Rubbish, "服务器没有回答。"},
                                     {Manner::Unheard, "服务器没有回答。"},
                                     {Manner::Answering, "亲密好友申请发送成功"}}) {
    game.servers->game.behave(cspkg::CS_CMD_DEAR_FRIEND, manner);
    EXPECT_TRUE(close.inApplyList(kOther));
    ASSERT_TRUE(game.tap("btn_fasongshenqin"));
    ASSERT_TRUE(game.until([&, text = told] { return game.sees(text); })) << told;
    game.settle();
    // A box that is still open is closed before the window is opened for the next round.
    if (game.control("button_ok")) game.tap("button_ok");
    open();
  }
  EXPECT_FALSE(close.inApplyList(kOther));
}

// The badge must follow each move: there at the close friend's, gone at another club, there again
// on return, and gone at home.
TEST(CloseFriendsClub, HasABadgeForAsLongAsThePlayerIsThere) {
  constexpr std::uint32_t kClose = 640320005, kOther = 640320006;
  Playing game;
  ASSERT_TRUE(game.enterClub("88888"));
  ASSERT_TRUE(game.until([] { return g_friendList->getBuddyInfo(kClose) != nullptr; }));
  rt::the<CloseFriendsMgr>().addNewFrd(kClose);
  const auto badge = [] { return InterfaceMgr::g_ui->getUI(UIDefines::UIID_CLOSEFRIEND_HOME) != nullptr; };
  ASSERT_TRUE(visit(game, kClose));
  EXPECT_TRUE(game.until(badge));
  ASSERT_TRUE(visit(game, kOther));
  EXPECT_TRUE(game.until([&] { return !badge(); }));
  ASSERT_TRUE(visit(game, kClose));
  EXPECT_TRUE(game.until(badge));
  ASSERT_TRUE(goHome(game));
  EXPECT_TRUE(game.until([&] { return !badge(); }));
}

}  // namespace
}  // namespace velora
