// Requests to the game server: their ends, the eight senders, and sending again after the network was lost.

#include "core/NetClient.h"

#include "core/ServedTest.h"

namespace velora {
namespace {

using Outcome = NetClient::Outcome;
using testing::ElementsAre;
using testing::HasSubstr;

// Keeps what the server got apart from what callers were told, so that a package sent twice shows
// even if it is answered once. Addresses without an entry in `answers`, such as /data, are
// answered with "re " and the package.
class NetClientTest : public ServedTest {
 protected:
  NetClientTest() {
    server.other = [this](const std::string& body) {
      arrived.push_back(body);
      return rt::WebServer::ok("re " + body);
    };
    client.setServerIP(server.url("/data"));
  }

  void request(const std::string& text) {
    client.request(scope, rt::bytesOf(text), [this, text](const NetClient::Answer& answer) {
      // Indexed by the value of Outcome, so the order must be that of the enum. An empty body
      // leaves the space at the end, which the expected texts include.
      const char* names[] = {"reply", "refused", "not sent", "lost"};
      ends.push_back(text + ": " + names[static_cast<int>(answer.outcome)] + " " + rt::textOf(answer.body));
    });
  }
  NetEventDef::Code send(const std::string& text, std::function<void()> then = {}) {
    return client.sendMsg(scope, rt::bytesOf(text), [this, then](const rt::Bytes& reply) {
      ends.push_back(rt::textOf(reply));
      // Runs while end() is still telling the answer, so a test can send from inside a handler.
      if (then) then();
    });
  }

  NetClient& client = NetClient::instance();
  std::vector<std::string> arrived;  // at the server
  std::vector<std::string> ends;     // of requests
};

TEST_F(NetClientTest, EveryRequestEndsOnce) {
  // The last one promises 50 bytes and sends 5. The server was reached, so it must end as lost and
  // not as not sent.
  server.answers = {{"/empty", rt::WebServer::ok("")},
                    {"/refused", "HTTP/1.1 503 Busy\r\nContent-Length: 4\r\n\r\nbusy"},
                    {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhello"}};
  const struct {
    std::string address, end, received;
  } cases[] = {{server.url("/data"), "a: reply re a", "re a"},
               {server.url("/empty"), "a: reply ", ""},
               {server.url("/refused"), "a: refused busy", ""},
               {server.url("/cut"), "a: lost ", ""},
               {kNowhere, "a: not sent ", ""},
               {"", "a: not sent ", ""}};
  // Each address is tried by request(), which tells every end, and by sendMsg(), which calls back
  // only for a reply with a body. Both must give their sender back.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.address);
    client.setServerIP(c.address);
    ends.clear();
    request("a");
    ASSERT_TRUE(settle());
    EXPECT_THAT(ends, ElementsAre(c.end));
    ends.clear();
    EXPECT_EQ(send("a"), NetEventDef::NET_EVENT_OK);  // whose callback is for replies only
    ASSERT_TRUE(settle());
    EXPECT_EQ(ends, c.received.empty() ? std::vector<std::string>{} : std::vector{c.received});
    EXPECT_EQ(client.underWay(), 0);
  }
}

TEST_F(NetClientTest, AnUnansweredRequestIsLostInTheEnd) {
  request("a");  // the server does not get to answer
  // 29 seconds and then 31 in all: one look on either side of the 30 second limit.
  pass(29'000);
  EXPECT_THAT(ends, ElementsAre());
  pass(2'000);
  EXPECT_THAT(ends, ElementsAre("a: lost "));
  EXPECT_EQ(client.underWay(), 0);
}

TEST_F(NetClientTest, TheNinthWaitsOrIsTurnedAway) {
  EXPECT_EQ(send(""), NetEventDef::NET_EVENT_DATA);
  std::vector<NetEventDef::Code> fromInside;
  const auto another = [&] { fromInside.push_back(send("inside")); };
  // Only the first reply sends another package. By then end() has lowered busy_ to 7 and nothing
  // waits, so it is accepted.
  for (int i = 0; i < 8; ++i) {
    EXPECT_EQ(send(std::to_string(i), i == 0 ? another : std::function<void()>()), NetEventDef::NET_EVENT_OK);
  }
  EXPECT_EQ(send("ninth"), NetEventDef::NET_EVENT_THREAD);
  ASSERT_TRUE(settle());
  EXPECT_THAT(fromInside, ElementsAre(NetEventDef::NET_EVENT_OK)) << "an ended request has freed its sender";
  EXPECT_THAT(arrived, testing::UnorderedElementsAre("0", "1", "2", "3", "4", "5", "6", "7", "inside"));
  // Eight and the one from inside; the empty package and the ninth were turned away and have no
  // end.
  EXPECT_EQ(ends.size(), 9u);

  fromInside.clear();
  ends.clear();
  // Now a request waits while all eight are busy. At the first reply 7 are busy and 1 waits, which
  // makes 8 again, so sendMsg() refuses.
  for (int i = 0; i < 8; ++i) send("x", another);
  request("held");
  ASSERT_TRUE(settle());
  EXPECT_EQ(fromInside[0], NetEventDef::NET_EVENT_THREAD) << "the free sender is for the one that waits";
  EXPECT_THAT(ends, testing::Contains("held: reply re held"));
}

TEST_F(NetClientTest, WhoFailsAtAnAnswerHoldsUpNobodyElse) {
  // These take all eight senders. The ninth request gets one only if end() still reaches next()
  // after a handler has thrown.
  for (int i = 0; i < 8; ++i) {
    client.request(scope, rt::bytesOf("x"), [](const NetClient::Answer&) { throw std::runtime_error("x"); });
  }
  request("waiting");
  ASSERT_TRUE(settle());
  EXPECT_THAT(ends, ElementsAre("waiting: reply re waiting"));
}

TEST_F(NetClientTest, ARequestKeepsTheAddressItWasSentTo) {
  server.answers = {{"/old", rt::WebServer::ok("old")}, {"/new", rt::WebServer::ok("new")}};
  client.setServerIP(server.url("/old"));
  // A sender is free, so it is posted at once with the address of that moment; the next
  // setServerIP() must not move it.
  request("a");
  client.setServerIP(server.url("/new"));
  request("b");
  ASSERT_TRUE(settle());
  EXPECT_THAT(ends, testing::UnorderedElementsAre("a: reply old", "b: reply new"));
  EXPECT_THAT(server.requests[0],
              testing::AllOf(testing::StartsWith("POST "), HasSubstr("XConnection: Close\r\n"),
                             HasSubstr("Content-Type: application/octet-stream\r\n")));
}

TEST_F(NetClientTest, ARequestStillRunsWhenNobodyWaitsForIt) {
  request("a");
  // Ends the caller's scope before the server has had a turn: the package must still arrive, but
  // the handler stay silent.
  scope.end();
  ASSERT_TRUE(settle());
  EXPECT_THAT(arrived, ElementsAre("a"));
  EXPECT_THAT(ends, ElementsAre());
}

/// Takes up every offer to send again, at once unless told to wait.
struct Eager : IActionListener {
  Eager() { EventCenter::instance().addActionListener(this, NetClient::SEND_AGAIN); }
  void onAction(const IEvent& event) override {
    const auto* last = event.context(NetClient::SEND_AGAIN);
    ASSERT_TRUE(last);
    offered.push_back(rt::textOf((*last)->buf));
    latest = *last;
    // Called while the event is still being told, so sendAgain() must work from inside onAction().
    if (!waits) NetClient::instance().sendAgain(latest);
  }
  bool waits = false;
  NetClient::LastRequest latest;
  std::vector<std::string> offered;
};

TEST_F(NetClientTest, NothingIsBoughtTwiceAfterTheNetworkWasLost) {
  Eager player;
  const auto change = [](bool wifi) { fire(NetEventDef::NET_WIFI_CLOSE, wifi); };
  change(false);
  EXPECT_THAT(player.offered, ElementsAre()) << "nothing was sent yet";

  request("on its way");  // and arrives after all
  change(true);
  // The request is still under way, so the yes only marks it. It arrives, and the mark has no
  // effect: one arrival, one end.
  change(false);
  ASSERT_TRUE(settle());
  change(false);  // it is answered now
  EXPECT_THAT(player.offered, ElementsAre("on its way"));
  EXPECT_THAT(arrived, ElementsAre("on its way"));
  EXPECT_THAT(ends, ElementsAre("on its way: reply re on its way"));

  arrived.clear();
  ends.clear();
  client.setServerIP(kNowhere);
  request("in vain");  // what becomes of it is not known when the player wants it again
  change(false);
  // Changed before the first try has ended. The second try takes the address that holds when it is
  // posted, so it reaches the server, and the caller hears of that one alone.
  client.setServerIP(server.url("/data"));
  ASSERT_TRUE(settle());
  EXPECT_THAT(arrived, ElementsAre("in vain"));
  EXPECT_THAT(ends, ElementsAre("in vain: reply re in vain"));

  arrived.clear();
  ends.clear();
  client.setServerIP(kNowhere);
  request("failed");
  ASSERT_TRUE(settle());
  // Without a yes in time the failure is told. Sending again later therefore calls the same
  // handler a second time.
  EXPECT_THAT(ends, ElementsAre("failed: not sent "));
  client.setServerIP(server.url("/data"));
  // The offer is only noted, so that the others can take all eight senders before the answer is
  // yes.
  player.waits = true;
  change(false);
  for (int i = 0; i < 8; ++i) send("others");
  // The first yes turns NeverArrived into Waiting and queues the request; the second finds it
  // waiting and does nothing. Hence one arrival and one reply.
  for (int yes = 0; yes < 2; ++yes) client.sendAgain(player.latest);  // has to wait for a sender
  ASSERT_TRUE(settle());
  EXPECT_EQ(std::count(arrived.begin(), arrived.end(), "failed"), 1);
  EXPECT_EQ(std::count(ends.begin(), ends.end(), "failed: reply re failed"), 1);

  player.offered.clear();
  // The server takes the package but gives no proper reply. It may have acted on it, so the
  // request counts as ended and is not offered.
  server.answers["/cut"] = "";
  client.setServerIP(server.url("/cut"));
  request("maybe bought");
  ASSERT_TRUE(settle());
  change(false);
  EXPECT_THAT(player.offered, ElementsAre());
}

}  // namespace
}  // namespace velora
