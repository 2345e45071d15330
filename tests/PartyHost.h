/*
 * Runs a stream server within the test and plays the party's side of the conversation with the
 * game. Each frame that decodes goes from the server's callback through take() into a queue, and
 * the connection it came on is kept. asks() searches that queue while the game runs on, and the
 * say() overloads answer on the connection last heard. So a test waits for a request before it
 * answers, or there may be no connection to speak on. One mutex guards the queue and the
 * connection, which the callback and the test both use.
 */
#pragma once

// A party server that does what a test says, for what the built-in one does not do on demand:
//
//   PartyHost host(game);
//   host.invite(host.room());                                   // the player goes there, and is let in
//   host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::leaveEvent, {...});
//   EXPECT_TRUE(host.heard(&CSTcpPkgBody::player, &CSPlayerUnion::sitReq));

#include <deque>
#include <mutex>

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/room.schema.h"
#include "sandbox/StreamServer.h"
#include "tests/Playing.h"

namespace velora {

class PartyHost {
 public:
  explicit PartyHost(Playing& game) : game_(game) {}

  Servers::Address address() const { return {"127.0.0.1", server_.port()}; }

  /// A room furnished like the club that is shown, with the player and two others in it.
  rtppkg::CSRoomData room(std::uint32_t id = 100238) const {
    // Scene, expansion and pieces are read from the running game, so the result depends on which
    // club is shown at the time of the call.
    const GameUser& user = *InterfaceMgr::g_user;
    rtppkg::CSRoomData data;
    data.roomInfo = {.id = id,
                     .name = "周末通宵狂欢派对",
                     .roomType = rtppkg::ROOM_TYPE_PRIVATE,
                     .createTime = 1000,
                     .currentTime = 1700,
                     .creatorUin = wire::UInt64(kHost),
                     .expansionId = static_cast<std::uint32_t>(user.clubExpandLevel),
                     .masterName = "小雨",
                     .maxMemberCount = 20};
    data.sceneId = static_cast<std::uint32_t>(user.sceneID);
    for (const auto& item : InterfaceMgr::g_map->getDecoration().items) {
      // The uids count from 1: the first piece is numbered while the list is empty, 0 + 1, the
      // next 1 + 1.
      data.decorationList.items.push_back(
          {.uid = static_cast<std::uint32_t>(data.decorationList.items.size() + 1),
           .id = item.id,
           .xpos = item.xpos,
           .ypos = item.ypos,
           .direction = item.direction});
    }
    data.memberList.player = {player(user.userid, "我", {6, 6}), player(kHost, "小雨", {8, 6}),
                              player(kGuest, "阿杰", {4, 9})};
    return data;
  }
  static constexpr std::uint32_t kHost = 640320005, kGuest = 640320006;
  static rtppkg::CSPlayer player(std::uint32_t uin, const std::string& name, RoomTile tile) {
    rtppkg::CSPlayer made{.uin = wire::UInt64(uin), .name = name, .avatarId = 3};
    wire::choose(made.status, &rtppkg::CSPlayerStatusUnion::standStatus).emplace().curLocation = {
        .xpos = static_cast<std::uint32_t>(tile.x), .ypos = static_cast<std::uint32_t>(tile.y)};
    return made;
  }

  /// From the moment at which the player sets out until everything has been loaded.
  Playing::Outcome invite(const rtppkg::CSRoomData& room) {
    // The player must not be in a party yet: leaving one takes a leaveRoomReq and its answer
    // first, which this neither awaits nor gives.
    g_partyManager->enterParty({.room = room.roomInfo.id, .server = address()});
    if (const auto asked = asks(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::enterRoomReq); !asked)
      return asked;
    say(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::enterRoomRsp, {.roomData = room});
    const auto entered = game_.until([&] { return g_partyManager->room().id == room.roomInfo.id; });
    game_.settle();
    return entered;
  }

  template <class Family, class Cmd, class Member>
  void say(wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Member Cmd::*member,
           typename Member::Value value) {
    rtppkg::CSTcpPkg package;
    wire::choose(wire::choose(package, family).emplace(), member) = std::move(value);
    say(package);
  }
  void say(rtppkg::CSTcpPkg& package, int stop = 0) {
    rtppkg::TcpWebPkg frame;
    PartyWire::stampHead(frame);
    auto& user = PartyWire::user(frame).KXUserSimple.emplace();
    user.Uin = InterfaceMgr::g_user->userid;
    user.SKey = InterfaceMgr::g_user->skey;
    frame.tcpBody = wire::makeReady(package);
    if (stop) wire::choose(frame.tcpHead, &rtppkg::TcpWebExt::StopExt).emplace().Reason = stop;
    wire::ByteBuffer buffer;
    // A failure here returns from this function only: nothing is sent, and the calling test goes
    // on.
    ASSERT_EQ(frame.encode(buffer), 0);
    say({buffer.bytes().begin(), buffer.bytes().end()});
  }
  /// A frame that need not be whole.
  void say(rt::Bytes frame) {
    const std::lock_guard lock(mutex_);
    if (session_) session_->send(std::move(frame));
  }
  /// Ends the connection, with a reason (TWEB_ERR_) or without a word.
  void hangUp(int reason = 0) {
    rtppkg::CSTcpPkg nothing;
    // Must come before the lock: say() takes the same mutex, which is not recursive.
    if (reason) say(nothing, reason);
    const std::lock_guard lock(mutex_);
    if (session_) session_->end();
  }

  /// Waits until the game has asked for this, and forgets what it asked before.
  template <class Family, class Cmd, class Member>
  Playing::Outcome asks(wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Member Cmd::*member,
                        typename Member::Value* what = nullptr) {
    // Lives outside the condition, so a request that was found in one poll still counts in the
    // next, although it has left the queue.
    bool asked = false;
    return game_.until([&] {
      const std::lock_guard lock(mutex_);
      while (!asked && !heard_.empty()) {
        const Family* package = wire::chosen(heard_.front(), family);
        const auto* request = package ? wire::chosen(*package, member) : nullptr;
        asked = request != nullptr;
        // Copied before pop_front(), since request points into the front entry. Requests behind
        // the match stay queued for the next call.
        if (asked && what) *what = *request;
        heard_.pop_front();
      }
      return asked;
    });
  }

 private:
  void take(const sandbox::StreamServer::Ref& session, rt::ByteView bytes) {
    wire::ByteBuffer buffer(bytes);
    rtppkg::TcpWebPkg frame;
    if (frame.decode(buffer) != 0) return;
    const std::lock_guard lock(mutex_);
    // A game that connects anew is followed from its first whole frame on.
    session_ = session;
    heard_.push_back(std::move(frame.tcpBody));
  }

  Playing& game_;
  std::mutex mutex_;
  sandbox::StreamServer::Ref session_;
  std::deque<rtppkg::CSTcpPkg> heard_;
  // Declared last, so it is destroyed before the mutex, the connection and the queue that its
  // callback uses.
  sandbox::StreamServer server_{
      {.onFrame = [this](const auto& session, rt::ByteView frame) { take(session, frame); }}};
};

}  // namespace velora
