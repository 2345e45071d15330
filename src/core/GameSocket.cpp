/*
 * Keeps one connection to a stream server and reports what happens on it to handler_. start()
 * drops the previous connection and opens a new one; arriving bytes go through cutter_, which
 * gives whole frames to the handler. Closing ends scope_, to which the connection's callbacks and
 * the check in take() are bound. The handler may close or destroy this socket from within a call,
 * so calls to it come last or are followed by a check.
 */
#include "core/GameSocket.h"

#include "base/Log.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {
template <class Notice, class... Arguments>
void tell(const Notice& notice, const Arguments&... arguments) {
  if (notice) notice(arguments...);
}
}  // namespace

void GameSocket::connectByHost(const std::string& strHost, std::uint16_t nPort) {
  retried_ = false;
  start(strHost, nPort);
}

void GameSocket::retryConnect(const std::string& strHost, std::uint16_t nPort) {
  retried_ = true;
  start(strHost, nPort);
}

void GameSocket::start(const std::string& host, std::uint16_t port) {
  close();
  // Set only after close(), which clears pending_ while hiding the notice of the previous attempt.
  pending_ = shows_;
  stood_ = false;
  if (pending_) tell(rt::the<ConnectionNotices>().showPending, "连接中...");
  connection_ =
      rt::Runtime::current().tcp().connect(scope_, host, port,
                                           {.onConnected =
                                                [this] {
                                                  hidePending();
                                                  // Decides how fail() reports a later error: as a
                                                  // lost connection, or as one that never came about.
                                                  stood_ = true;
                                                  trace("onConnected");
                                                  handler_.onConnected();
                                                },
                                            .onData = [this](rt::ByteView bytes) { take(bytes); },
                                            .onClosed =
                                                [this] {
                                                  trace("onClosed");
                                                  handler_.onClosed();
                                                },
                                            .onFailed = [this](const std::string& reason) { fail(reason); }});
}

void GameSocket::take(rt::ByteView bytes) {
  // A frame may make the handler close this connection, or give it up altogether.
  Subscription alive = scope_.hold(Subscription::open());
  // Checked before each frame: once the handler has closed the connection, the remaining frames of
  // this batch are dropped.
  const bool sound = cutter_.take(bytes, [this, alive](rt::ByteView frame) {
    if (alive.active()) handler_.onServerMsg(frame);
  });
  // No member may be touched from here on if the scope has ended, as the socket itself may be
  // gone.
  if (!alive.active()) return;
  alive.end();
  if (sound) return;
  trace("a frame of an impossible length; the connection is closed");
  // The frames before the bad length have been delivered by now. close() does not call the handler
  // itself, so it is told afterwards.
  close();
  handler_.onClosed();
}

void GameSocket::fail(const std::string& reason) {
  trace("socket-onIOError：", reason);
  hidePending();
  stood_ ? handler_.onFailed() : handler_.onConnectFailed();
}

void GameSocket::hidePending() {
  // The exchange hides the notice once for each time it was shown, though connecting, failing and
  // closing all come through here.
  if (std::exchange(pending_, false)) tell(rt::the<ConnectionNotices>().hidePending);
}

void GameSocket::close() {
  hidePending();
  scope_.end();
  if (connection_) connection_->close();
  connection_ = nullptr;
  // The beginning of a frame from the old stream must not be joined to the bytes of the next one.
  cutter_ = {};
}

void GameSocket::sendPackage(rt::ByteView msg) {
  // Without a connection the message is dropped, and the caller is not told.
  if (connected() && !msg.empty()) connection_->send(msg);
}

}  // namespace velora
