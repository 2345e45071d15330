// Who may write, read, answer and delete on the boards of the clubs.

#include "app/club.schema.h"
#include "features/messages/messages.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using Cmd = cspkg::CSMessageCmd;
constexpr std::uint32_t kSelf = 10001, kOther = 10002, kThird = 10003, kNeighbour = 640320001;

class MessageBoard : public AskingTest {
 protected:
  // Looks each of them up once so that the world knows them; the board refuses to take entries for
  // an owner it doesn't know.
  MessageBoard() {
    server.change([](World& world) {
      for (const std::uint32_t uin : {kSelf, kOther, kThird}) world.player(uin);
    });
  }
  // Later requests come from this user, until the next call.
  void be(std::uint32_t uin) { JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin)); }
  template <class Request, class Answer>
  auto message(Request Cmd::*request, typename Request::Value value, Answer Cmd::*member) {
    return answer(&cspkg::CSPkgBody::message, request, std::move(value), member);
  }
  // Besides returning the entries, this sets the list to which the places in reply and remove
  // refer.
  std::vector<cspkg::CSNewMsgContect> read(std::uint32_t owner) {
    return message(&Cmd::getFrdMsgReq, owner, &Cmd::getFrdMsgRsp)->message;
  }
  std::uint32_t write(std::uint32_t owner, const std::string& text, bool hidden = false) {
    return *message(&Cmd::writeFrdMsgReq, {.uin = owner, .msg = text, .hidden = hidden},
                    &Cmd::writeFrdMsgRsp);
  }
  std::uint32_t reply(std::uint32_t index, std::uint32_t writer) {
    return *message(&Cmd::replyFrdMsgReq, {.index = index, .uin = writer, .msg = "谢谢"},
                    &Cmd::replyFrdMsgRsp);
  }
  std::uint32_t remove(cspkg::CSNewDelFrdMsg what) {
    return *message(&Cmd::delFrdMsgReq, what, &Cmd::delFrdMsgRsp);
  }
  std::size_t notices() {
    return message(&Cmd::msgInfoReq, 1, &Cmd::msgInfoRsp)->messageIn.frdmsgInfo.message.size();
  }
};

TEST_F(MessageBoard, ShowsPrivateNotesToWriterAndOwnerAlone) {
  // The board may hold entries from visitors already, so the counts are compared with this one.
  const std::size_t before = read(kOther).size();
  EXPECT_EQ(write(kOther, "大家好"), 0u);
  EXPECT_EQ(write(kOther, "只给你看", true), 0u);
  EXPECT_NE(write(kSelf, "自言自语"), 0u);
  EXPECT_NE(write(kOther, "   "), 0u);
  EXPECT_EQ(read(kOther).size(), before + 2);
  be(kThird);
  EXPECT_EQ(read(kOther).size(), before + 1);
  be(kOther);
  EXPECT_EQ(read(kOther).size(), before + 2);
}

TEST_F(MessageBoard, TakesPlacesAsThePlayerSawThem) {
  write(kOther, "一");
  write(kOther, "二");
  be(kOther);
  // The place of the first of the two new entries. The third is written after this reading, so it
  // has no place in the list yet.
  const std::size_t first = read(kOther).size() - 2;
  be(kThird);
  write(kOther, "三");
  be(kOther);
  EXPECT_NE(reply(first, kThird), 0u) << "somebody else wrote that";
  EXPECT_EQ(reply(first, kSelf), 0u);
  // Type 1 deletes the whole entry, here the second; type 2, used below, takes away the reply
  // alone.
  EXPECT_EQ(remove({.type = 1, .index = static_cast<std::uint32_t>(first) + 1}), 0u);
  const auto board = read(kOther);
  // There were first + 3 entries and one is gone. The unseen third has moved up to first + 1.
  ASSERT_EQ(board.size(), first + 2);
  EXPECT_EQ(board[first].reply.msg, "谢谢");
  EXPECT_EQ(board[first + 1].msg, "三");
  EXPECT_EQ(remove({.type = 2, .index = static_cast<std::uint32_t>(first)}), 0u);
  EXPECT_EQ(read(kOther)[first].count, 0u);
  be(kSelf);
  EXPECT_EQ(notices(), 1u);
  // Makes the other board the last one sent, so that place 0 no longer means anything on one's
  // own.
  read(kOther);
  EXPECT_NE(remove({.type = 1, .index = 0}), 0u) << "on somebody else's board";
}

TEST_F(MessageBoard, NeighboursAnswer) {
  EXPECT_FALSE(read(kNeighbour).empty());
  write(kNeighbour, "你好");
  EXPECT_EQ(read(kNeighbour).back().count, 0u);
  // Six minutes, one more than the neighbours take.
  clock.advance(6 * 60'000);
  EXPECT_EQ(notices(), 1u);
  EXPECT_EQ(read(kNeighbour).back().count, 1u);
}

}  // namespace
}  // namespace velora::sandbox
