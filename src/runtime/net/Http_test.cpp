/*
 * Runs Http against a scripted web server and checks how requests end: whole replies, failures,
 * redirections, posts, timeouts, progress and ended scopes. The server's answers map a path to the
 * raw text of its reply. The fixture moves server and client on by turns: step() does one round,
 * until() repeats it up to a limit, and fetch() sends one request and waits for its single reply.
 * Http's time stands still unless a test advances the clock. The WebAddress tests at the end need
 * no server and check the address rules directly.
 */
#include "runtime/net/Http.h"

#include <gmock/gmock.h>

#include "runtime/net/TestWebServer.h"
#include "runtime/net/WebAddress.h"

using namespace velora;
using namespace velora::rt;
using testing::ElementsAre;
using End = HttpReply::End;

namespace {

struct HttpTest : testing::Test {
  WebServer server;
  ManualClock clock;
  Scope scope;
  Http http{clock};

  // The server goes first, so that what it writes can arrive during the wait and be told by the
  // poll of the same round.
  void step() {
    server.step();
    http.wait(1);
    http.poll();
  }
  // Gives up after 3000 rounds, so a reply that never comes fails the test instead of hanging it.
  // The condition is tested once more at the end, because the last round may have fulfilled it.
  bool until(const std::function<bool()>& condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) step();
    return condition();
  }
  // Sends one request and returns its reply, or a default one, with the end Cut, if none came; the
  // caller's checks can then go on after the failed expectation.
  HttpReply fetch(HttpRequest request) {
    std::vector<HttpReply> replies;
    http.send(scope, std::move(request), [&](HttpReply reply) { replies.push_back(std::move(reply)); });
    EXPECT_TRUE(replies.empty());  // never from inside send()
    EXPECT_TRUE(until([&] { return http.underWay() == 0; }));
    // These rounds come after the request has ended: a second reply to it would be counted below.
    for (int i = 0; i < 3; ++i) step();
    EXPECT_EQ(replies.size(), 1u);
    return replies.empty() ? HttpReply() : std::move(replies[0]);
  }
};

// Takes each kind of end through fetch(), which also proves that only one reply comes. The answers
// are raw HTTP, so that broken, short and oversized ones can be written down like the good ones.
TEST_F(HttpTest, EveryEndIsToldOnce) {
  server.answers = {
      {"/good", "HTTP/1.1 200 OK\r\nContent-Length: 5\r\nX-Kind:  Tea \r\n\r\nhello"},
      {"/open-end", "HTTP/1.1 200 OK\r\n\r\nhello"},
      {"/empty", "HTTP/1.1 204 No Content\r\n\r\n"},
      {"/missing", "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone"},
      {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhello"},
      {"/nothing", ""},
      {"/no-http", "\x01\x02\x03 what\r\n"},
      {"/long", "HTTP/1.1 200 OK\r\nContent-Length: 11\r\n\r\nhello world"},
      {"/long-head", "HTTP/1.1 200 OK\r\nX: " + std::string(90'000, 'x') + "\r\n\r\n"},
      {"/moved", "HTTP/1.1 302 Found\r\nLocation: /good\r\nContent-Length: 3\r\nX-Old: 1\r\n\r\nold"},
      {"/to-disk", "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n"},
      {"/round", "HTTP/1.1 302 Found\r\nLocation: /round\r\nContent-Length: 0\r\n\r\n"},
      {"/%E6%B8%B8%20a?b=%E6%88%8F", "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"},
  };
  // The status is that of the last reply that began, even when the request fails later: /cut
  // promises 50 bytes and delivers 5, which gives Cut with 200, while /nothing and /no-http never
  // reach a status line and leave 0.
  const struct {
    std::string url;
    End end;
    int status;
    std::string body;
  } cases[] = {
      {server.url("/good"), End::Ok, 200, "hello"},
      {server.url("/open-end"), End::Ok, 200, "hello"},
      {server.url("/empty"), End::Ok, 204, ""},
      {server.url("/missing"), End::Status, 404, "gone"},
      {server.url("/cut"), End::Cut, 200, ""},
      {server.url("/nothing"), End::Cut, 0, ""},
      {server.url("/no-http"), End::Cut, 0, ""},
      {server.url("/long"), End::TooLarge, 200, ""},
      {server.url("/long-head"), End::TooLarge, 200, ""},
      {server.url("/moved"), End::Ok, 200, "hello"},
      {server.url("/to-disk"), End::BadAddress, 302, ""},
      {server.url("/round"), End::BadAddress, 302, ""},
      {server.url("/游 a?b=戏"), End::Ok, 200, "ok"},
      {"http://127.0.0.1:1/", End::Unreachable, 0, ""},
      {"file:///etc/passwd", End::BadAddress, 0, ""},
      {"res/picture.png", End::BadAddress, 0, ""},
  };
  for (const auto& each : cases) {
    // With a limit of 10 bytes, "hello" passes and the 11 bytes of "hello world" are one too many.
    // The head is bounded as well: /long-head has no body, yet its header of 90,000 characters
    // ends as TooLarge.
    const HttpReply reply = fetch({.url = each.url, .largest = 10});
    EXPECT_EQ(reply.end, each.end) << each.url << ": " << reply.error;
    EXPECT_EQ(reply.status, each.status) << each.url;
    EXPECT_EQ(textOf(reply.body), each.body) << each.url;
    EXPECT_EQ(reply.error.empty(), reply.ok()) << each.url;
  }
  // After a redirection only the last reply counts: the headers are those of /good, with the name
  // in lower case and the spaces around "Tea" gone, and nothing of the 302 is left.
  const HttpReply reply = fetch({.url = server.url("/moved")});
  EXPECT_EQ(reply.headers.at("x-kind"), "Tea");
  EXPECT_FALSE(reply.headers.contains("x-old"));
}

TEST_F(HttpTest, PostsBytesWithHeaders) {
  server.answers["/data"] = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
  Bytes body(2'000'000, 7);
  // A zero near the start shows that the body goes by its length and isn't cut off like a C
  // string.
  body[1] = 0;
  const HttpReply reply =
      fetch({.url = server.url("/data"),
             .headers = {{"Content-Type", "application/octet-stream"}, {"XConnection", "Close"}},
             .body = body});
  EXPECT_TRUE(reply.ok()) << reply.error;
  ASSERT_EQ(server.requests.size(), 1u);
  const std::string& request = server.requests[0];
  EXPECT_TRUE(request.starts_with("POST /data HTTP/1.1\r\n"));
  EXPECT_THAT(request, testing::HasSubstr("\r\nContent-Type: application/octet-stream\r\n"));
  // The name merely contains "Connection", so it must go out as an ordinary header.
  EXPECT_THAT(request, testing::HasSubstr("\r\nXConnection: Close\r\n"));
  EXPECT_TRUE(request.ends_with("\r\n\r\n" + textOf(body)));

  // An empty body is still a body: what makes the request a POST is that the optional is set, not
  // that there are bytes in it.
  fetch({.url = server.url("/data"), .body = Bytes()});
  EXPECT_TRUE(server.requests.at(1).starts_with("POST "));
  // A line break in a value would begin a header of its own, here "C: d", so the whole request is
  // refused.
  EXPECT_EQ(fetch({.url = server.url("/data"), .headers = {{"A", "b\r\nC: d"}}}).end, End::BadAddress);
}

// A client that sends on a kept connection may repeat a request when that connection turns out to
// be dead. For a purchase that would mean buying twice, so the test offers a connection for reuse,
// lets the next post be cut off and counts what reached the server.
TEST_F(HttpTest, NothingIsPostedTwice) {
  server.answers = {{"/page", WebServer::ok("page")}, {"/buy", WebServer::ok("bought")}, {"/cut", ""}};
  for (const char* before : {"/page", "/buy"}) {  // leave a connection behind that can be used again
    // The first round leaves the connection of a GET behind, the second that of a POST with one
    // byte.
    fetch({.url = server.url(before),
           .body = before == std::string("/buy") ? std::optional(Bytes(1)) : std::nullopt});
    server.requests.clear();
    const HttpReply reply = fetch({.url = server.url("/cut"), .body = bytesOf("a sofa")});
    EXPECT_EQ(reply.end, End::Cut);
    EXPECT_EQ(server.requests.size(), 1u) << "after " << before;
  }
}

// Two requests to a path without an answer, with the default timeout of 30,000 ms and with 2000
// ms. Real time passes in each step but must not count.
TEST_F(HttpTest, SilenceEndsByTheClockAlone) {
  std::vector<End> ends;
  http.send(scope, {.url = server.url("/silent")},
            [&](const HttpReply& reply) { ends.push_back(reply.end); });
  http.send(scope, {.url = server.url("/silent"), .timeout = 2000},
            [&](const HttpReply& reply) { ends.push_back(reply.end); });
  ASSERT_TRUE(until([&] { return server.requests.size() == 2; }));
  // One more round after the server has both requests, so that the client has settled before the
  // clock moves.
  step();
  clock.advance(1999);
  step();
  EXPECT_THAT(ends, testing::IsEmpty());
  // 1999 + 1 = 2000 ms: the timeout takes effect when it is reached, not only once it is exceeded.
  clock.advance(1);
  step();
  EXPECT_THAT(ends, ElementsAre(End::TimedOut));
  // 2000 + 28,001 = 30,001 ms in all, just past the default timeout of the first request.
  clock.advance(28'001);
  step();
  EXPECT_THAT(ends, ElementsAre(End::TimedOut, End::TimedOut));
}

TEST_F(HttpTest, ManyRunAtOnceAndEndedScopesHearNothing) {
  server.answers["/a"] = server.answers["/b"] = "HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\nx";
  std::vector<std::string> heard;
  auto owner = std::make_unique<Scope>();
  const auto hear = [&](std::string name) {
    return [&heard, name](const HttpReply&) { heard.push_back(name); };
  };
  http.send(scope, {.url = server.url("/silent")}, hear("silent"));
  http.send(*owner, {.url = server.url("/a")}, hear("owned"));
  http.send(scope, {.url = server.url("/a")}, [&](const HttpReply&) {
    heard.push_back("first");
    // Destroys the scope of "owned" from inside another request's callback, while poll() is still
    // at work; sending a new request from there has to work too.
    owner = nullptr;  // ends what may have arrived in the same moment
    http.send(scope, {.url = server.url("/b")}, hear("second"));
  });
  const Subscription ended = http.send(scope, {.url = server.url("/b")}, hear("ended"));
  Subscription(ended).end();
  // Four were sent, and the one ended by its subscription no longer counts, even before the next
  // poll().
  EXPECT_EQ(http.underWay(), 3u);
  ASSERT_TRUE(until([&] { return !heard.empty() && heard.back() == "second"; }));
  // Only the silent request remains.
  EXPECT_EQ(http.underWay(), 1u);
  std::erase(heard, "owned");  // may or may not have come first
  EXPECT_THAT(heard, ElementsAre("first", "second"));
}

// The reply is large enough to arrive in several pieces, yet stays below the default limit of 64
// MiB. The amounts may never fall, and the last one has to be the full size.
TEST_F(HttpTest, TellsProgress) {
  const std::size_t size = 12'000'000;
  server.answers["/large"] = "HTTP/1.1 200 OK\r\nContent-Length: 12000000\r\n\r\n" + std::string(size, 'x');
  std::vector<std::int64_t> seen;
  const HttpReply reply =
      fetch({.url = server.url("/large"), .onProgress = [&](std::int64_t got, std::int64_t all) {
               EXPECT_EQ(all, 12'000'000);
               seen.push_back(got);
             }});
  EXPECT_EQ(reply.body.size(), size);
  EXPECT_GT(seen.size(), 1u);
  EXPECT_TRUE(std::is_sorted(seen.begin(), seen.end()));
  EXPECT_EQ(seen.back(), 12'000'000);
}

// The result is the address in a form that can be passed on: characters that don't belong in a
// path are escaped, such as a line break as %0A, while escapes already there stay as they are. In
// the host nothing is escaped: a space or a "$" there refuses the address.
TEST(WebAddressTest, TakesWebAddressesOnly) {
  const std::pair<std::string, std::optional<std::string>> cases[] = {
      {"http://host", "http://host"},
      {"HTTPS://Host:80/a%20b?c=d&e#f", "HTTPS://Host:80/a%20b?c=d&e#f"},
      {"http://host/\"<`\\^\n", "http://host/%22%3C%60%5C%5E%0A"},
      {"http://[::1]:80/", "http://[::1]:80/"},
      {"http://", {}},
      {"http:///path", {}},
      {"http://ho st/", {}},
      {"http://$(x)/", {}},
      {"javascript:alert(1)", {}},
      {"file:///etc/passwd", {}},
      {"--help", {}},
      {"", {}},
  };
  for (const auto& [address, expected] : cases) EXPECT_EQ(webAddress(address), expected) << address;
}

// The refused ones only look like this machine: 127.0.0.1.host is a name under another domain, and
// whatever stands before an "@" is a user name, so the real host is the one after it. The short
// form 127.1 isn't accepted either.
TEST(WebAddressTest, OnlyHttpsAndThisMachineAreProtected) {
  for (const char* address :
       {"https://host/", "http://127.0.0.1:80/a", "http://localhost/", "http://[::1]:80/"})
    EXPECT_TRUE(isProtected(address)) << address;
  for (const char* address :
       {"http://host/", "http://127.0.0.1.host/", "http://127.0.0.1@host/", "http://localhost:80@host/",
        "http://127.1/", "ftp://localhost/", "localhost", ""})
    EXPECT_FALSE(isProtected(address)) << address;
}

// From http a redirection may go to http or https, from https only to https. The scheme counts in
// any case of letters, so "HTTP:" is no way around the rule.
TEST(WebAddressTest, RedirectionsStayInTheWebAndNeverLoseTheirProtection) {
  EXPECT_TRUE(mayRedirect("http://a/", "http://b/"));
  EXPECT_TRUE(mayRedirect("http://a/", "https://a/"));
  EXPECT_TRUE(mayRedirect("https://a/", "HTTPS://b/"));
  EXPECT_FALSE(mayRedirect("https://a/", "http://a/"));
  EXPECT_FALSE(mayRedirect("HTTPS://a/", "HTTP://a/"));
  EXPECT_FALSE(mayRedirect("http://a/", "ftp://a/"));
}

}  // namespace
