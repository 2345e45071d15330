/*
 * Carries one package to the game server and tells the caller how that ended. askServer() encodes
 * it and hands the bytes to NetClient; when the answer comes, read() turns NetClient's outcome and
 * the decoded package into one ServerReply. The message about cheating is shown here, before the
 * caller hears of it, so callers need not show it themselves.
 */
#include "app/GameServer.h"

#include <algorithm>
#include <filesystem>
#include <string>

#include "app/GDef.h"
#include "app/InterfaceMgr.h"
#include "base/Log.h"
#include "core/NetClient.h"
#include "runtime/Runtime.h"
#include "wire/JVTUtil.h"
#include "wire/codes.schema.h"

namespace velora {

namespace {

ServerReply read(const NetClient::Answer& answer, int cmd) {
  using End = ServerReply::End;
  switch (answer.outcome) {
    case NetClient::Outcome::Reply:
      break;
    case NetClient::Outcome::NotSent:
      return {End::NotSent};
    case NetClient::Outcome::Refused:
      return {End::Failed};
    case NetClient::Outcome::Lost:
      return {End::Lost};
  }
  wire::ByteBuffer buffer(answer.body);
  const auto package = JVTUtil::instance().decode(&buffer);
  if (!package) return {End::Unreadable};
  const int answered = package->head.cmd;
  // The command sent is compared first; anything that is neither that nor one of the two special
  // replies is Unreadable.
  const End end = answered == cmd                          ? End::Answered
                  : answered == cspkg::CS_CMD_ERROR_RESULT ? End::Failed
                  : answered == cspkg::CS_CMD_CHEATER      ? End::Cheater
                                                           : End::Unreadable;
  if (end == End::Answered && !wire::complete(wireType(&*package), &*package)) return {End::Unreadable};
  // The raw bytes go along because onConfigRes() reads the tables from them.
  return {end, std::move(*package), answer.body};
}

// A command that is not listed in ASKS counts as a change, so a new one that only asks has to be
// added there.
bool changes(int cmd) {
  return std::ranges::find(cspkg::CSPkgBody::ASKS, cmd) == std::end(cspkg::CSPkgBody::ASKS);
}

}  // namespace

cspkg::CSPkg command(int cmd) {
  cspkg::CSPkg package;
  package.head.cmd = cmd;
  return package;
}

void askServer(Scope& scope, cspkg::CSPkg package, std::function<void(const ServerReply&)> done,
               std::source_location from) {
  // Names the caller's file and line, so a request without an answer can be traced to its place in
  // the code.
  const std::string description =
      std::filesystem::path(from.file_name()).filename().string() + ":" + std::to_string(from.line());
  const wire::ByteBuffer* frame = JVTUtil::instance().encode(&package);
  if (!frame) {  // the reply still comes later, as every other does
    rt::Runtime::current().timers().after(scope, 0, [done] { done({ServerReply::End::NotSent}); });
    return;
  }
  NetClient::instance().request(
      scope, {frame->bytes().begin(), frame->bytes().end()},
      [cmd = package.head.cmd, done, description](const NetClient::Answer& answer) {
        const ServerReply reply = read(answer, cmd);
        if (!reply.answered()) trace(description, ": no answer to command ", cmd, " (", int(reply.end), ")");
        if (reply.end == ServerReply::End::Cheater) InterfaceMgr::g_boxes->showUIOK(GDef::OUTLAW_MSG);
        done(reply);
      },
      description, changes(package.head.cmd));
}

}  // namespace velora
