#include "features/hall/RoomLink.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Servers.h"
#include "features/hall/codes.schema.h"
#include "runtime/Runtime.h"
#include "wire/TcpJVTUtil.h"

namespace velora {

void RoomLink::ask(Question question) {
  released_ = false;
  waiting_.push_back(std::move(question));
  if (waiting_.size() == 1) await();
  if (state_ == Up) return send(waiting_.back());
  if (std::exchange(state_, Connecting) == Connecting) return;
  const Servers& servers = Servers::current();
  RmSrvTcpJVTUtil::instance().setUserInfo(InterfaceMgr::g_user->userid, servers.roomKey);
  socket_.connectByHost(servers.rooms.host, servers.rooms.port);
}

void RoomLink::send(Question& question) {
  if (const auto* frame = RmSrvTcpJVTUtil::instance().encode(&wire::makeReady(question.package))) {
    socket_.sendPackage(frame->bytes());
  }
}

void RoomLink::await() {
  patience_.end();
  if (waiting_.empty()) return;
  patience_ = rt::Runtime::current().timers().after(scope_, kPatience, [this] { fail(); });
}

void RoomLink::release() {
  released_ = true;
  if (!waiting_.empty()) return;
  state_ = Down;
  socket_.close();
}

/// Nothing is asked again by itself.
void RoomLink::fail() {
  state_ = Down;
  socket_.close();
  patience_.end();
  for (auto& each : std::exchange(waiting_, {})) each.answer(nullptr);
}

void RoomLink::onConnected() {
  state_ = Up;
  for (Question& each : waiting_) send(each);
}

void RoomLink::onConnectFailed() {
  if (socket_.retried()) return fail();
  const Servers::Address& server = Servers::current().rooms;
  socket_.retryConnect(server.host, server.port);
}

void RoomLink::onServerMsg(rt::ByteView frame) {
  wire::ByteBuffer buffer(frame);
  const auto package = RmSrvTcpJVTUtil::instance().decode(&buffer);
  if (!package || package->head.cmd == rmpkg::CS_ROOM_CMD_NONE) return;
  const bool isRefusal = package->head.cmd == rmpkg::CS_ROOM_CMD_ERROR_RESULT;
  const auto meant = std::ranges::find_if(
      waiting_, [&](const Question& each) { return isRefusal || each.isAnswer(*package); });
  if (meant == waiting_.end()) return;
  // What the server has passed over gets no answer any more.
  const std::vector<Question> over(std::make_move_iterator(waiting_.begin()),
                                   std::make_move_iterator(meant + 1));
  waiting_.erase(waiting_.begin(), meant + 1);
  await();
  for (const Question& each : over) {
    each.answer(&each == &over.back() && !isRefusal ? package.get() : nullptr);
  }
  if (released_) release();
}

}  // namespace velora
