/*
 * Supplies what differs between the three TCP protocols: the constants in a frame's head, and one
 * shared wrapper for each. The stampHead() functions set the same four values, each from its own
 * protocol's namespace and into its own head struct. Packing and unpacking are left to
 * FrameWrapper.
 */
#include "wire/TcpJVTUtil.h"

#include "features/chat/codes.schema.h"
#include "features/hall/codes.schema.h"
#include "features/party/codes.schema.h"

namespace velora {

void PartyWire::stampHead(Frame& frame) {
  auto& base = frame.tcpHead.tcpBase;
  base.tcpMagic = rtppkg::TWEB_MAGIC;
  base.tcpVersion = rtppkg::TWEB_VERSION;
  base.tcpCmd = rtppkg::TWEB_CMD_UPLOAD;
  base.tcpUserType = rtppkg::TWEB_USER_KXSIMPLE;
}

void ChatWire::stampHead(Frame& frame) {
  auto& base = frame.chatSvrHead.chatSvrBase;
  base.chatSvrMagic = chatsvrpkg::TWEB_MAGIC;
  base.chatSvrVersion = chatsvrpkg::TWEB_VERSION;
  base.chatSvrCmd = chatsvrpkg::TWEB_CMD_UPLOAD;
  base.chatSvrUserType = chatsvrpkg::TWEB_USER_KXSIMPLE;
}

void RoomWire::stampHead(Frame& frame) {
  auto& base = frame.Head.Base;
  base.Magic = rmpkg::TWEB_MAGIC;
  base.Version = rmpkg::TWEB_VERSION;
  base.Cmd = rmpkg::TWEB_CMD_UPLOAD;
  base.UserType = rmpkg::TWEB_USER_KXSIMPLE;
}

TcpJVTUtil& TcpJVTUtil::instance() {
  // Built at the first call and shared by all callers, and so is the identity given to
  // setUserInfo().
  static TcpJVTUtil util;
  return util;
}

wire::ByteBuffer* TcpJVTUtil::encode(rtppkg::CSTcpPkg* package) {
  // Changes the caller's own package. A null one is passed on, for FrameWrapper to answer.
  if (package) package->head.platform = 2;  // CS_ENV_HOME; this protocol has no number for a phone
  return FrameWrapper::encode(package);
}

ChatJVTUtil& ChatJVTUtil::instance() {
  static ChatJVTUtil util;
  return util;
}

RmSrvTcpJVTUtil& RmSrvTcpJVTUtil::instance() {
  static RmSrvTcpJVTUtil util;
  return util;
}

}  // namespace velora
