// Asking the game server by the members of a feature's union.

#include "app/GameServer.h"

#include "app/AppTest.h"
#include "features/messages/codes.schema.h"
#include "features/messages/messages.schema.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using cspkg::CSMessageCmd;
using End = ServerReply::End;

class AskTest : public AppTest {
 protected:
  /// Asks for the deletion of a message. What came back is its result, or none, and how it ended.
  std::pair<std::optional<int>, End> remove() {
    std::optional<std::pair<std::optional<int>, End>> got;
    ask(scope, &cspkg::CSPkgBody::message, &CSMessageCmd::delMsgReq, {.msgId = 7}, &CSMessageCmd::delMsgRsp,
        [&](const std::int32_t* result, End end) {
          got = {result ? std::optional(*result) : std::nullopt, end};
        });
    EXPECT_TRUE(settle([&] { return got.has_value(); }));
    return got.value_or(std::pair(std::nullopt, End::Lost));
  }
};

TEST_F(AskTest, GetsTheMemberThatAnswersOrNone) {
  std::optional<std::uint32_t> type = cspkg::CS_MESSAGE_CMD_DEL_RSP;
  reply = [&](const cspkg::CSPkg& asked) {
    EXPECT_EQ(asked.head.cmd, cspkg::CS_CMD_MESSAGE);
    EXPECT_EQ(asked.body.message->cmd, cspkg::CS_MESSAGE_CMD_DEL_REQ);
    EXPECT_EQ(asked.body.message->content.delMsgReq->msgId, 7u);
    auto made = command(cspkg::CS_CMD_MESSAGE);
    auto& message = made.body.message.emplace();
    message.cmd = *type;
    message.content.delMsgRsp = 0;
    message.content.getPriseRsp = 0;
    return made;
  };
  EXPECT_EQ(remove(), std::pair(std::optional(0), End::Answered));
  type = cspkg::CS_MESSAGE_CMD_GETPRISE_RSP;
  EXPECT_EQ(remove(), std::pair(std::optional<int>(), End::Answered)) << "it said something else";
}

TEST_F(AskTest, AReplyWithoutWhatItNamesIsNone) {
  // An old sender: the package is of version 1, which knows no messages yet.
  cspkg::CSPkg package = command(cspkg::CS_CMD_MESSAGE);
  package.head.version = 1;
  wire::ByteBuffer whole;
  cspkg::TWebPkg frame;
  frame.Head.Base.Magic = cspkg::TWEB_MAGIC;
  frame.Head.Base.Cmd = cspkg::TWEB_CMD_DOWNLOAD;
  frame.Body = package;
  ASSERT_EQ(frame.encode(whole, 1), 0);
  server.answers["/data"] = rt::WebServer::ok({whole.bytes().begin(), whole.bytes().end()});
  EXPECT_EQ(remove(), std::pair(std::optional<int>(), End::Unreadable));
}

}  // namespace
}  // namespace velora
