#pragma once

// Wraps the packages of the three servers that the game talks to over TCP:
// party rooms, chat and room manager. Each can end a connection with a frame
// that says why: kStop in its head.

#include "wire/FrameWrapper.h"
#include "wire/chat.schema.h"
#include "wire/party.schema.h"
#include "wire/rooms.schema.h"

namespace velora {

struct PartyWire {
  using Frame = rtppkg::TcpWebPkg;
  using Package = rtppkg::CSTcpPkg;
  static constexpr auto kStop = &rtppkg::TcpWebExt::StopExt;
  static rtppkg::TcpWebHead& head(Frame& frame) { return frame.tcpHead; }
  static Package& body(Frame& frame) { return frame.tcpBody; }
  static rtppkg::WebUserInfo& user(Frame& frame) { return frame.tcpHead.tcpBase.tcpUser; }
  static void stampHead(Frame& frame);
};

class TcpJVTUtil : public FrameWrapper<PartyWire> {
 public:
  static TcpJVTUtil& instance();

  /// Also writes the platform into the package's head.
  wire::ByteBuffer* encode(rtppkg::CSTcpPkg* package);
};

struct ChatWire {
  using Frame = chatsvrpkg::ChatSvrWebPkg;
  using Package = chatsvrpkg::CSChatSvrPkg;
  static constexpr auto kStop = &chatsvrpkg::ChatSvrWebExt::StopExt;
  static chatsvrpkg::ChatSvrWebHead& head(Frame& frame) { return frame.chatSvrHead; }
  static Package& body(Frame& frame) { return frame.chatSvrBody; }
  static chatsvrpkg::WebUserInfo& user(Frame& frame) { return frame.chatSvrHead.chatSvrBase.chatSvrUser; }
  static void stampHead(Frame& frame);
};

class ChatJVTUtil : public FrameWrapper<ChatWire> {
 public:
  static ChatJVTUtil& instance();
};

struct RoomWire {
  using Frame = rmpkg::RmSrvTcpPkg;
  using Package = rmpkg::RMSRV_CSPkg;
  static constexpr auto kStop = &rmpkg::RmSrvTcpExt::StopExt;
  static rmpkg::RmSrvTcpHead& head(Frame& frame) { return frame.Head; }
  static Package& body(Frame& frame) { return frame.Body; }
  static rmpkg::WebUserInfo& user(Frame& frame) { return frame.Head.Base.User; }
  static void stampHead(Frame& frame);
};

class RmSrvTcpJVTUtil : public FrameWrapper<RoomWire> {
 public:
  static RmSrvTcpJVTUtil& instance();

 private:
  RmSrvTcpJVTUtil() = default;
};

}  // namespace velora
