/*
 * Checks that talks survive a restart, are written together after the pause, outlast damaged files
 * and stay within their limits. A restart is played by making another ChatMsgMgr over the same
 * files; the destructor of the earlier one writes what is still waiting.
 */
#include "features/chat/ChatMsgMgr.h"

#include <gmock/gmock.h>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "runtime/TestRuntime.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class ChatMsgMgrTest : public testing::Test, protected rt::TestRuntime {
 protected:
  ChatMsgMgrTest() {
    // Has to be set before a ChatMsgMgr is made, as the folder is named after it.
    user.userid = 10001;
    InterfaceMgr::g_user = &user;
  }
  ~ChatMsgMgrTest() override { InterfaceMgr::g_user = nullptr; }

  static ChatLine line(const std::string& text) { return {"小雨", "2026/12/24 21:03:12", 0xFFC600, text}; }

  GameUser user;
};

TEST_F(ChatMsgMgrTest, TalksGoOnAfterARestart) {
  ShakeUsrInfo rain{.uin = 20002, .name = "小雨", .birthMonth = 3, .birthDay = 21, .isCalixLuxury = true};
  {
    ChatMsgMgr talks;
    // Text that looks like markup has to come back exactly as it was typed.
    talks.addMsg(rain, line("<b>&lt;"));
    talks.addMsg({.uin = 20003, .name = "Kelly"}, line("hi"));
    talks.setFontColor(7);
  }
  ChatMsgMgr talks;
  // The changed profile has to replace the stored one when the next line is added.
  rain.charmLv = 12;
  talks.addMsg(rain, line("还在吗？"));
  // Kelly wrote last before the restart, so 20002 is in front only because of the new line.
  EXPECT_THAT(talks.getAllUsr(), ElementsAre(20002, 20003));
  EXPECT_EQ(talks.getFontColor(), 7);
  const auto kept = talks.getChatHistory(20002);
  ASSERT_TRUE(kept);
  EXPECT_THAT(kept->chatMsgRecord, ElementsAre(line("<b>&lt;"), line("还在吗？")));
  EXPECT_EQ(kept->usrInfo, rain);

  user.userid = 10002;
  EXPECT_THAT(ChatMsgMgr().getAllUsr(), IsEmpty()) << "somebody else's talks";
  EXPECT_FALSE(ChatMsgMgr().getChatHistory(20002));
}

TEST_F(ChatMsgMgrTest, WritesNewLinesTogetherAfterAMoment) {
  ChatMsgMgr talks;
  for (int i = 0; i < 3; ++i) talks.addMsg({.uin = 1}, line("hi"));
  // Nothing is on file yet: the three lines wait in the first manager's memory.
  EXPECT_FALSE(ChatMsgMgr().getChatHistory(1));
  pass(ChatMsgMgr::kPause);
  ChatMsgMgr later;
  ASSERT_TRUE(later.getChatHistory(1));
  EXPECT_EQ(later.getChatHistory(1)->chatMsgRecord.size(), 3u);
}

TEST_F(ChatMsgMgrTest, ADamagedFileTakesOnlyWhatItHolds) {
  // Each temporary writes as it is destroyed, and each new partner goes to the front: 3, 1, 2 ends
  // as 2, 1, 3.
  for (const std::uint32_t uin : {3, 1, 2}) ChatMsgMgr().addMsg({.uin = uin}, line("hi"));
  Scope scope;
  const auto damage = [&](const std::string& name) {
    runtime.files().write(scope, rt::Place::Player, "chat/10001/" + name, {1, 2, 3});
  };
  damage("chat_1");
  ChatMsgMgr talks;
  // The list is a file of its own, so the partner stays in it though the talk can't be read.
  EXPECT_THAT(talks.getAllUsr(), ElementsAre(2, 1, 3));
  EXPECT_FALSE(talks.getChatHistory(1));
  talks.addMsg({.uin = 1}, line("again"));
  EXPECT_EQ(talks.getChatHistory(1)->chatMsgRecord.size(), 1u);
  damage("chatList");
  // The partners are found again by the names of their files, which tell no order. The new line of
  // 1 is still only in the memory of `talks`.
  EXPECT_THAT(ChatMsgMgr().getAllUsr(), UnorderedElementsAre(2, 3));
  EXPECT_TRUE(ChatMsgMgr().getChatHistory(3));
}

TEST_F(ChatMsgMgrTest, KeepsTheLatestHundredLinesAndPartners) {
  ChatMsgMgr talks;
  // Makes 101 lines, "0" to "100", so "0" is dropped and "1" becomes the oldest.
  for (int i = 0; i <= 100; ++i) talks.addMsg({.uin = 1}, line(std::to_string(i)));
  const auto full = talks.getChatHistory(1);
  ASSERT_TRUE(full);
  EXPECT_EQ(full->chatMsgRecord.size(), 100);
  EXPECT_EQ(full->chatMsgRecord.front().text, "1");

  // Adds 99 partners to the first, which fills the list to exactly 100.
  for (std::uint32_t uin = 2; uin <= 100; ++uin) talks.addMsg({.uin = uin}, line("hi"));
  talks.addMsg({.uin = 1}, line("again"));  // now 2 has been silent the longest
  talks.addMsg({.uin = 101}, line("new"));
  EXPECT_EQ(talks.getAllUsr().size(), 100);
  EXPECT_FALSE(talks.getChatHistory(2));
  EXPECT_TRUE(talks.getChatHistory(1));
  EXPECT_TRUE(talks.getChatHistory(101));
}

TEST(ShakeUsrInfoTest, HasNoStarSignWithoutABirthday) {
  EXPECT_EQ((ShakeUsrInfo{.birthMonth = 3, .birthDay = 21}.zodiac()), "白羊");
  EXPECT_EQ(ShakeUsrInfo{}.zodiac(), "");
}

}  // namespace
}  // namespace velora
