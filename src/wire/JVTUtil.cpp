/*
 * Supplies what the game server's frames need beyond FrameWrapper: the constants of the head and
 * the platform number in each package.
 */
#include "wire/JVTUtil.h"

#include <map>

#include "wire/codes.schema.h"

namespace velora {

// Runs before each encode, because decode() reads into the same frame and may have replaced these
// values.
void GameWire::stampHead(Frame& frame) {
  auto& base = frame.Head.Base;
  base.Magic = cspkg::TWEB_MAGIC;
  base.Version = cspkg::TWEB_VERSION;
  base.Cmd = cspkg::TWEB_CMD_UPLOAD;
  base.UserType = cspkg::TWEB_USER_KXSIMPLE;
}

JVTUtil& JVTUtil::instance() {
  static JVTUtil util;
  return util;
}

wire::ByteBuffer* JVTUtil::encode(cspkg::CSPkg* package) {
  // Changes the caller's package. A null one is passed on, for FrameWrapper to report.
  if (package) package->head.platform = getPlatform();
  return FrameWrapper::encode(package);
}

std::uint32_t JVTUtil::getPlatform() const {
  static const std::map<std::string, std::uint32_t> ids = {
      {"plexa", cspkg::CS_ENV_PLEXA},   {"home", cspkg::CS_ENV_HOME},   {"zgroup", cspkg::CS_ENV_ZGROUP},
      {"kxgame", cspkg::CS_ENV_KXGAME}, {"kxvip", cspkg::CS_ENV_KXVIP}, {"ludexa", cspkg::CS_ENV_LUDEXA},
      {"amicor", cspkg::CS_ENV_AMICOR}, {"oggio", cspkg::CS_ENV_OGGIO}, {"webkx", cspkg::CS_ENV_WEBKX},
      {"zplus", cspkg::CS_ENV_ZPLUS},   {"twixo", cspkg::CS_ENV_TWIXO}, {"vendrix", cspkg::CS_ENV_VENDRIX},
      {"phone", cspkg::CS_ENV_PHONE},
  };
  const auto id = ids.find(platform_);
  // An unknown word counts as "home", not as the default "phone".
  return id == ids.end() ? cspkg::CS_ENV_HOME : id->second;
}

}  // namespace velora
