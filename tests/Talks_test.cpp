// The chat with people from the shake: what is said on its tabs, kept, and kept away.

#include <SDL_keycode.h>

#include <atomic>
#include <fstream>

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/chat/ChatMsgMgr.h"
#include "features/chat/ChatSvrMgr.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UIShakeChat.h"
#include "features/chat/shake.schema.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Chats.h"
#include "sandbox/Lines.h"
#include "shell/Act.h"
#include "shell/legacy/UIManager.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using chatsvrpkg::CSChatSvrPkgBody;
using chatsvrpkg::CSShakeUnion;

// kStranger is the first of a run of numbers: tests add small offsets to it, up to 11, to get
// further partners.
constexpr std::uint32_t kPlayer = 88888, kOther = 55555, kStranger = 640330001;

// Plays both ends of a talk. The player acts through the real screen in game, while other speaks
// to the chat server as kOther without a screen. What one end does is checked at the other by
// polling with game.until(), since lines cross the server and take time.
class Talks : public testing::Test {
 protected:
  // Kept apart from begin() so that a test can call begin() again after game.restart().
  void SetUp() override { begin(); }
  void begin() {
    game.servers->game.change([](sandbox::World& world) { world.the<sandbox::Strangers>().come = false; });
    ASSERT_TRUE(game.enterClub(std::to_string(kPlayer)));
  }
  void connect() {
    rt::the<ChatSvrMgr>().connect(scope, [](bool connected) { EXPECT_TRUE(connected); });
    const auto isThere = [this] {
      bool there = false;
      game.servers->game.change(
          [&](sandbox::World& world) { there = world.the<sandbox::Lines<ChatWire>>().has(kPlayer); });
      return there;
    };
    // The client's own word that it is connected is not enough: a line written before the server
    // has listed the player could miss them, so this waits for the server's side as well.
    ASSERT_TRUE(game.until(isThere));
  }

  // --- the other one

  void write(const std::string& line) {
    other.say(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq, {.content = line, .toUin = kPlayer});
  }
  /// While the chat is closed.
  void writeFirst(const std::string& line) {
    connect();
    write(line);
    // Waits for exactly one line, so this helper fits only where nothing else is waiting for the
    // player.
    ASSERT_TRUE(game.until([] { return rt::the<ShakeMgr>().msgNum() == 1; }));
  }
  Playing::Outcome hears(const std::string& text) {
    std::string heard;
    // Keeps the last line that came and compares it as a whole, so earlier lines are passed over
    // until the wanted one arrives or the limit of 10 is reached.
    const auto hears = [&] {
      const auto* line = other.hears(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatRsp);
      if (line) heard = line->content;
      return heard == text;
    };
    return game.until(hears, 10);
  }

  // --- the player

  Playing::Outcome sees(const std::string& text) {
    const auto outcome = game.until([&] { return game.sees(text); }, 10);
    // On failure the bare outcome is replaced by one that lists what the screen did show.
    return outcome ? outcome : testing::AssertionFailure() << text << " is not among\n" << game.texts();
  }
  // Success means that the button could be tapped, not that the line was sent; use hears() for
  // that.
  Playing::Outcome say(const std::string& line) {
    game.type("labelInput", line);
    return game.tap("btn_send");
  }
  /// The oldest thing that waits, or the talks that were kept.
  void openMessages() {
    g_shakeMgr->openMessages();
    game.settle();
  }
  void greet(std::uint32_t uin) {
    UIShakeChat::open([=] { fire(EventDef::ON_ADD_CHAT_USER, ShakeUsrInfo{.uin = uin}); });
    game.settle();
  }
  void tapTab(int tab) {
    const rt::DisplayObject& skin = *UIShakeChat::shown()->getRes();
    // Tabs count from 0 and stand 102 apart in the skin's own coordinates, so tab 4 is at x = 242
    // + 408 = 650. The chat must be open, as shown() is dereferenced.
    game.tapAt(skin.toStage({242.0 + 102 * tab, 76}));
    game.settle();
  }

  // The order matters: other is built from game.servers, and members are destroyed in reverse, so
  // scope and other go before the game they depend on.
  Playing game;
  Scope scope;
  sandbox::Caller<ChatWire> other{game.servers->chat, game.servers->accounts, kOther};
};

TEST_F(Talks, GoOnAfterARestart) {
  // The line holds a tag and an entity on purpose: both must appear as they were typed, not be
  // taken as markup.
  writeFirst("<b>在吗</b> &lt;3");
  openMessages();
  EXPECT_TRUE(sees("<b>在吗</b> &lt;3"));
  ASSERT_TRUE(say("在 <i>的</i>"));
  EXPECT_TRUE(sees("在 <i>的</i>"));
  EXPECT_TRUE(hears("在 <i>的</i>"));

  game.restart();
  begin();
  // With this command failing, the partner's name below cannot come from a fresh friend list.
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, sandbox::GameServer::Manner::Failing);
  openMessages();
  EXPECT_TRUE(sees("半山腰  ")) << "the row names the partner, also above the player's own line";
  EXPECT_TRUE(sees("我：在 <i>的</i>"));
  ASSERT_TRUE(game.tap("btn_chakanjilu"));
  game.settle();
  EXPECT_TRUE(sees("<b>在吗</b> &lt;3"));
  write("你回来啦");
  EXPECT_TRUE(sees("你回来啦"));
}

TEST_F(Talks, ShowEachLineOnceWhenTheyAreGoneOnWith) {
  writeFirst("一");
  openMessages();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  openMessages();
  writeFirst("二");  // while the history is open
  ASSERT_TRUE(game.tap("btn_chakanjilu"));
  game.settle();
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 0);
  const std::string lines = game.control<rt::TextField>("label_liaotianneirong")->text();
  // Two messages make four lines, so three breaks; a message shown both from the record and as new
  // would add more.
  EXPECT_EQ(std::ranges::count(lines, '\n'), 3) << lines;
}

TEST_F(Talks, StandOnTheTabAsAWholeWheneverTheirPartnerIsGreeted) {
  writeFirst("一");
  openMessages();
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_xiaoxi/pic_num")) << "nothing waits";
  ASSERT_TRUE(game.tap("btn_qingpin"));
  // Clearing empties the view but not the record, from which openTalk() then brings the line back.
  EXPECT_FALSE(game.sees("一"));
  UIShakeChat::openTalk(kOther);
  EXPECT_TRUE(sees("一"));
}

TEST_F(Talks, CountOnTheirTabWhatComesWhileAnotherIsChosen) {
  greet(kOther);
  // The last one greeted is the chosen tab, so kOther's lines now arrive for tab 0 while tab 1 is
  // shown.
  greet(kStranger);
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_weidu"));
  connect();
  for (const char* line : {"在吗", "喂"}) write(line);
  const auto counts = [this] {
    const auto* unread = game.control<rt::TextField>("group_weidu/label_num");
    // The counter is absent while nothing is unread, so the pointer is checked before its text.
    return unread && unread->text() == "2";
  };
  EXPECT_TRUE(game.until(counts)) << game.texts();
  EXPECT_FALSE(game.sees("喂"));
  // A picture is saved only when PICTURES names a folder; the result of the test does not depend
  // on it.
  if (const char* folder = getenv("PICTURES")) game.save(std::string(folder) + "/unread.png");
  tapTab(0);
  EXPECT_TRUE(game.sees("喂"));
  tapTab(1);
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_weidu"));

  for (const char* line : {"走了", "晚安"}) write(line);
  EXPECT_TRUE(game.until(counts)) << game.texts();
  ASSERT_TRUE(game.tap("club_liaotian/btn_quxiao"));
  game.settle();
  // Both lines were unread on their tab, so closing the window hands them back to the waiting
  // messages instead of losing them.
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 2) << "they wait for the player again";
  openMessages();
  EXPECT_TRUE(game.sees("晚安"));
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 0);
}

TEST_F(Talks, AskWhoTheirPartnersAreOnceForEachPage) {
  writeFirst("在吗");
  openMessages();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  openMessages();
  // Counted after the page has opened; a page that kept asking would raise the number during the
  // pass below.
  const int asked = game.servers->game.asked(cspkg::CS_CMD_FRIEND_LIST);
  game.pass(3000);
  EXPECT_EQ(game.servers->game.asked(cspkg::CS_CMD_FRIEND_LIST), asked);
}

TEST_F(Talks, HaveFiveTabsWithTheirOwnLines) {
  greet(kOther);
  ASSERT_TRUE(say("第一句"));
  // Together with kOther on tab 0 these four fill tabs 1 to 4, so the next greeting is the one too
  // many.
  for (std::uint32_t uin = kStranger; uin < kStranger + 4; ++uin) greet(uin);
  EXPECT_FALSE(game.sees("第一句"));
  greet(kStranger + 4);
  EXPECT_TRUE(sees("当前聊天窗口已经到上限"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();

  // What comes for another tab leaves the shown one alone.
  ASSERT_TRUE(say("在哪儿？"));  // strangers answer after a moment
  tapTab(0);
  // Twenty lines overflow the field, which leaves something to scroll; the view then stands at its
  // end.
  for (int i = 0; i < 20; ++i) ASSERT_TRUE(say("很长的故事"));
  const auto& text = *game.control<rt::TextField>("label_liaotianneirong");
  const int end = text.firstLine();
  ASSERT_TRUE(game.tap("btn_gundongtiaoup"));
  EXPECT_EQ(text.firstLine(), end - 1);
  ASSERT_TRUE(game.tap("btn_gundongtiaodown"));
  EXPECT_EQ(text.firstLine(), end);
  game.runtime->input().wheel(text.toStage({50, 50}), 1);
  game.pass(100);
  EXPECT_LT(text.firstLine(), end);
  // Pulled far beyond its track, the knob stops at the first line.
  ASSERT_TRUE(game.drag("btn_gundongtiao", {0, -200}));
  EXPECT_EQ(text.firstLine(), 1);
  // A finger moves the text itself, so the direction is the reverse of the knob's: dragging up
  // leads to later lines.
  ASSERT_TRUE(game.drag("label_liaotianneirong", {0, -100}));
  EXPECT_GT(text.firstLine(), 3) << "a finger pushes the text up";
  ASSERT_TRUE(game.drag("label_liaotianneirong", {0, 200}));
  EXPECT_EQ(text.firstLine(), 1);
  game.pass(3000);
  EXPECT_EQ(text.firstLine(), 1);
  tapTab(4);
  // The player's line and the stranger's answer take two lines each. The same text field serves
  // every tab, so the reference is still good here.
  EXPECT_EQ(text.lineCount(), 4) << text.text();

  // Greeting somebody who has a tab speaks to them.
  greet(kStranger);
  EXPECT_EQ(game.control<rt::TextField>("label_yonghuchengni")->text(), "白羊不咩");

  // Five talks less these four endings leave one, the first that was greeted.
  for (const char* ending : {"btn_guanbixiao", "btn_guanbi", "btn_guanbixiao", "btn_guanbi"}) {
    ASSERT_TRUE(game.tap(ending));
    game.settle();
  }
  EXPECT_EQ(game.control<rt::TextField>("label_yonghuchengni")->text(), "半山腰");
  ASSERT_TRUE(game.tap("btn_guanbixiao"));
  EXPECT_FALSE(UIShakeChat::shown()) << "it closes with its last tab";
}

TEST_F(Talks, GoOnBeingWrittenAfterWhatWasTapped) {
  greet(kOther);
  const auto write = [this](const std::string& text) {
    // Types without tapping the field first, so the text arrives only if the field has the
    // keyboard again.
    game.runtime->input().text(text);
    game.pass(game.runtime->frameLength());
    return game.control<rt::TextField>("labelInput")->text();
  };
  ASSERT_TRUE(say("你好"));
  EXPECT_TRUE(hears("你好"));
  EXPECT_EQ(write("在吗"), "在吗");
  ASSERT_TRUE(game.tap("btn_biaoqing"));
  game.settle();
  const auto* faces = game.control<rt::DisplayObject>("group_biaoqin");
  ASSERT_TRUE(faces);
  // Taken in stage coordinates, because the input expects its points there.
  const rt::Rect panel = faces->boundsIn(game.runtime->stage());
  game.runtime->input().move({panel.x + 30, panel.y + 30});
  game.settle();
  const std::string tip = game.texts();
  // The tip is the last text on screen, so this cuts from its bracket to the end, including the
  // line break that texts() puts there. That is why the comparison below adds a break to the
  // field's text. Without a bracket on the screen, substr() would throw and fail the test.
  const std::string code = tip.substr(tip.rfind('['));
  game.tapAt({panel.x + 30, panel.y + 30});
  const std::string withFace = game.control<rt::TextField>("labelInput")->text();
  EXPECT_EQ(withFace + "\n", "在吗" + code);
  EXPECT_EQ(write("！"), withFace + "！");
}

TEST_F(Talks, BringALineBackThatCannotBeSent) {
  greet(kOther);
  // Sends the client to port 1 and keeps the real port, which is put back further down for the
  // retry.
  const std::uint16_t port = std::exchange(rt::the<Servers>().chat.port, 1);
  ASSERT_TRUE(say("听得到吗"));
  EXPECT_TRUE(sees(kNoServer));
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_EQ(game.control<rt::TextField>("labelInput")->text(), "听得到吗");
  EXPECT_EQ(game.control<rt::TextField>("label_liaotianneirong")->text(), "");
  game.type("labelInput", "");
  // Said directly, one after another without a pause, so three lines are pending when the
  // connection fails. They come back in their order as one line, joined by blanks.
  for (const char* line : {"一", "二", "三"}) UIShakeChat::shown()->say(line);
  EXPECT_TRUE(sees(kNoServer));
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_EQ(game.control<rt::TextField>("labelInput")->text(), "一 二 三");
  rt::the<Servers>().chat.port = port;
  ASSERT_TRUE(game.tap("btn_send"));
  EXPECT_TRUE(hears("一 二 三"));

  std::string longest;
  // The limit lies between 84 and 85 of these characters. Each takes three bytes in UTF-8, so 252
  // bytes pass and 255 do not.
  for (int i = 0; i < 84; ++i) longest += "长";
  ASSERT_TRUE(say(longest + "长"));
  EXPECT_TRUE(sees("聊天信息过长，请减少长度后重新尝试发送聊天信息"));
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_EQ(game.control<rt::TextField>("labelInput")->text(), longest + "长");
  ASSERT_TRUE(say(longest));
  EXPECT_TRUE(hears(longest));
}

TEST_F(Talks, KeepTheKeyboardForTheLineWhateverWasTapped) {
  for (std::uint32_t uin = kStranger; uin < kStranger + 4; ++uin) greet(uin);
  const auto write = [this] {
    rt::Input& input = game.runtime->input();
    // A real space bar gives a key press as well as a text. A button that still had the focus
    // would take the press as a click, and the blank would be missing from the field.
    input.keyDown(SDLK_SPACE);
    input.text(" ");
    input.keyUp(SDLK_SPACE);
    input.text("a");
    game.settle();
    const std::string written = game.control<rt::TextField>("labelInput")->text();
    game.type("labelInput", "");
    return written;
  };
  // Ends the talk with kStranger + 3; a blank that pressed the button again would end kStranger +
  // 2 as well.
  ASSERT_TRUE(game.tap("btn_guanbi"));
  EXPECT_EQ(write(), " a");
  EXPECT_TRUE(UIShakeChat::shown()->findUser(kStranger + 2)) << "a blank ends no talk";
  ASSERT_TRUE(game.drag("btn_guanbi", {60, 200}));
  EXPECT_EQ(write(), " a") << "the finger has slipped off the chat";
  tapTab(0);
  EXPECT_EQ(write(), " a");
}

TEST_F(Talks, KeepTheirOwnBegunLines) {
  const auto begun = [this] { return game.control<rt::TextField>("labelInput")->text(); };
  greet(kStranger);
  game.type("labelInput", "给白羊");
  greet(kOther);
  EXPECT_EQ(begun(), "");
  game.type("labelInput", "给半山腰");
  tapTab(0);
  EXPECT_EQ(begun(), "给白羊");
  ASSERT_TRUE(game.tap("btn_guanbi"));
  EXPECT_EQ(begun(), "给半山腰");
  ASSERT_TRUE(game.tap("btn_quxiao"));
  greet(kOther);
  // Nothing is typed before this tap, so what the partner hears is the line that outlived the
  // closed window.
  ASSERT_TRUE(game.tap("btn_send"));
  EXPECT_TRUE(hears("给半山腰"));
  EXPECT_EQ(begun(), "");
}

TEST_F(Talks, StayWhenAnotherOneIsClosed) {
  for (std::uint32_t uin = kStranger; uin < kStranger + 3; ++uin) greet(uin);
  tapTab(1);
  ASSERT_TRUE(say("我还在看"));
  ASSERT_TRUE(sees("我还在看"));
  // One goes from before the shown tab and one from after it. The first moves the shown talk from
  // place 1 to place 0, which must not change what is displayed.
  for (const std::uint32_t other : {kStranger, kStranger + 2}) {
    fire(EventDef::ON_DEL_CHAT_USER, other);
    game.settle();
    EXPECT_TRUE(game.sees("我还在看"));
  }
  ASSERT_TRUE(game.tap("btn_guanbi"));
  EXPECT_FALSE(UIShakeChat::shown()) << "it was the last one";
}

TEST_F(Talks, EndOneAtATimeWithADoubleClick) {
  for (std::uint32_t uin = kStranger; uin < kStranger + 3; ++uin) greet(uin);
  // There is no settle() between the two taps, so they count as a double click and end one talk;
  // after the settle() below, the next tap ends another.
  for (const char* half : {"first", "second"}) ASSERT_TRUE(game.tap("btn_guanbi")) << half;
  EXPECT_FALSE(UIShakeChat::shown()->findUser(kStranger + 2));
  EXPECT_TRUE(UIShakeChat::shown()->findUser(kStranger + 1));
  game.settle();
  ASSERT_TRUE(game.tap("btn_guanbi"));
  EXPECT_FALSE(UIShakeChat::shown()->findUser(kStranger + 1));
}

TEST_F(Talks, AreHeardAgainAfterTheirLinkHasBroken) {
  greet(kOther);
  connect();
  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::Lines<ChatWire>>().end(kPlayer, sandbox::Stop::Silent);
  });
  ASSERT_TRUE(game.until([] { return !rt::the<ChatSvrMgr>().isConnected(); }));
  // The test does nothing to reconnect: the client has to find its way back alone.
  ASSERT_TRUE(game.until([] { return rt::the<ChatSvrMgr>().isConnected(); }));
  game.pass(1000);
  write("还在吗");
  EXPECT_TRUE(sees("还在吗"));
}

TEST_F(Talks, BringALineBackFromAServerThatHangsUpAtOnce) {
  greet(kOther);
  // Declared before the server, whose callback holds it by reference, so that it outlives the
  // server.
  std::atomic<int> connections = 0;
  sandbox::StreamServer hangingUp({.onFrame = [&](const auto& session, rt::ByteView) {
    ++connections;
    // Hangs up on the first frame and answers nothing, so the connection is made but the line
    // never gets through.
    session->end();
  }});
  const std::uint16_t port = std::exchange(rt::the<Servers>().chat.port, hangingUp.port());
  ASSERT_TRUE(say("听得到吗"));
  EXPECT_TRUE(sees(kNoServer));
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_EQ(game.control<rt::TextField>("labelInput")->text(), "听得到吗");
  EXPECT_EQ(game.control<rt::TextField>("label_liaotianneirong")->text(), "");
  game.pass(60'000);
  // More than 2 shows that it keeps trying; fewer than 10 shows that the pauses grow.
  EXPECT_GT(connections, 2);
  EXPECT_LT(connections, 10) << "each attempt waits longer than the one before";
  EXPECT_FALSE(game.sees(kNoServer)) << "nobody has asked for these";
  rt::the<Servers>().chat.port = port;
  ASSERT_TRUE(game.tap("btn_send"));
  EXPECT_TRUE(hears("听得到吗"));
}

TEST_F(Talks, KeepALineThatWasOnItsWayWhenTheyClose) {
  greet(kOther);
  game.type("labelInput", "等等我");
  ASSERT_FALSE(rt::the<ChatSvrMgr>().isConnected());
  // There is no link yet, and no frame passes before hideUI(), so the window closes while the line
  // still waits for a connection.
  UIShakeChat::shown()->say("等等我");
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_SHAKE_CHAT);
  EXPECT_TRUE(hears("等等我"));
  openMessages();
  EXPECT_TRUE(sees("我：等等我"));
}

TEST_F(Talks, GoOnAlsoWhenTheirFileIsDamaged) {
  writeFirst("在吗");
  openMessages();
  game.restart();
  // Written between restart() and begin(), before the player enters again; the temporary stream
  // closes at the end of the statement, so the text is in the file by then.
  std::ofstream(game.folder.path() / "player/chat/88888/chat_55555") << "?";
  begin();
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, sandbox::GameServer::Manner::Late);
  openMessages();
  ASSERT_TRUE(game.tap("btn_chakanjilu"));
  ASSERT_TRUE(say("还在吗"));
  EXPECT_TRUE(hears("还在吗"));
}

TEST_F(Talks, StayOnTheirPageWhenOneOfThemGoesOrGoesOn) {
  constexpr int kTalks = 12;
  for (int i = 0; i < kTalks; ++i) {
    // Twelve talks at five a page, newest first, make three pages: 11 to 7, 6 to 2, then 1 and 0.
    // Taking one from the second page pulls talk 1 up onto it.
    rt::the<ChatMsgMgr>().addMsg({.uin = kStranger + i}, {.text = "第" + std::to_string(i) + "句"});
  }
  openMessages();
  ASSERT_TRUE(game.tap("btn_xiayiye"));
  game.settle();
  EXPECT_TRUE(game.sees("2/3") && game.sees("第2句")) << game.texts();
  ASSERT_TRUE(game.tap("btn_yizhiheimingdan"));
  EXPECT_TRUE(game.until([this] { return game.sees("第1句"); }, 10)) << game.texts();
  EXPECT_TRUE(game.sees("2/3"));
  game.servers->game.change([](sandbox::World& world) {
    // Talk 5 is on the second page; its new line must show there, without the player being moved
    // to another page.
    world.the<sandbox::Chats>().say(world.player(kStranger + 5), kPlayer, "还有一句", 0);
  });
  EXPECT_TRUE(sees("还有一句"));
}

TEST_F(Talks, EndForWhomThePlayerPutsOnTheBlackList) {
  writeFirst("买不买？");
  openMessages();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  openMessages();
  ASSERT_TRUE(game.tap("btn_yizhiheimingdan"));
  EXPECT_TRUE(game.until([this] { return !game.sees("买不买？"); })) << "it has gone to the other tab";
  write("便宜！");
  // Gives the line time to arrive, since its absence would prove nothing at once.
  game.pass(1000);
  EXPECT_FALSE(game.sees("便宜！"));

  // The list is the server's: it is there on a new device, too.
  std::filesystem::remove_all(game.folder.path() / "player");
  game.restart();
  begin();
  openMessages();
  ASSERT_TRUE(game.tap("btn_heimingdan"));
  game.settle();
  ASSERT_TRUE(game.tap("btn_jiechuheimingdan"));
  EXPECT_TRUE(game.until([this] { return !game.sees("半山腰"); }));
  ASSERT_TRUE(game.tap("btn_quxiao"));
  // Needs the new line to be counted as waiting, which shows that the partner is heard again.
  writeFirst("我改了");
  openMessages();
  EXPECT_TRUE(sees("我改了"));
}

}  // namespace
}  // namespace velora
