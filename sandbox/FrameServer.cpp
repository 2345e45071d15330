/*
 * Carries packages between connections and the game world for three protocols, each described by a
 * Wire type. take() decodes a frame, ties its connection to an account and runs the first fitting
 * answer inside a game step; a Refusal thrown there goes back as an error package. logIn() and
 * hangUp() keep the table of open lines, while owners_ also knows connections that haven't logged
 * in. Lines::send() and stop() wrap what goes out in a frame with the receiver's account and key.
 */
#include "sandbox/FrameServer.h"

#include "base/Log.h"
#include "features/chat/codes.schema.h"

namespace velora::sandbox {

namespace {

/// Of those protocols that have a login, its package.
bool isLogin(const rtppkg::CSTcpPkg& package) {
  return package.head.cmd == rtppkg::CS_TCP_CMD_LOGIN;
}
bool isLogin(const chatsvrpkg::CSChatSvrPkg& package) {
  return package.head.cmd == chatsvrpkg::CS_CHATSVR_CMD_LOGIN;
}
// Rooms have no login package, so take() doesn't enter their connections among the open lines.
bool isLogin(const rmpkg::RMSRV_CSPkg&) {
  return false;
}

template <class Package>
Package refusalOf(const Package& asked, std::uint32_t request, const Refusal& why) {
  Package refusal;
  auto& error = wire::choose(refusal, &decltype(refusal.body)::error).emplace();
  error.mainCmd = static_cast<std::uint32_t>(asked.head.cmd);
  error.subCmd = request;
  error.result = why.code;
  error.value = why.value;
  return refusal;
}
// Overload resolution prefers this to the template for rooms. Their error has a code, but neither
// the value nor the request.
rmpkg::RMSRV_CSPkg refusalOf(const rmpkg::RMSRV_CSPkg&, std::uint32_t, const Refusal& why) {
  rmpkg::RMSRV_CSPkg refusal;
  wire::choose(refusal, &rmpkg::CSRoomPkgBody::errorResult).emplace().errorCode = why.code;
  return refusal;
}

template <class Frame, class Line>
void write(Frame& frame, const Line& to) {
  wire::ByteBuffer buffer;
  // Anything but 0 is an error. It is thrown as something other than a Refusal, so take() doesn't
  // answer it with an error package.
  if (const int error = frame.encode(buffer)) {
    throw std::runtime_error(std::string("a package can't be sent: ") +
                             wire::ErrorMap::getErrorString(error));
  }
  to.session->send({buffer.bytes().begin(), buffer.bytes().end()});
}

/// Each protocol's lines are found like a feature.
template <class Wire>
class Exchange : public Answers, public Lines<Wire> {
 public:
  explicit Exchange(World& world) : Answers(world), Lines<Wire>(world) {}
};
const Joins<Exchange<PartyWire>> party;
const Joins<Exchange<ChatWire>> chat;
const Joins<Exchange<RoomWire>> rooms;

}  // namespace

template <class Wire>
void Lines<Wire>::send(const Line& to, Package& package) {
  typename Wire::Frame frame;
  Wire::stampHead(frame);
  auto& user = Wire::user(frame).KXUserSimple.emplace();
  user.Uin = to.uin;
  user.SKey = to.key;
  // The body is swapped into the frame instead of copied. Should write() throw, the caller's
  // package is left with the frame's empty body.
  std::swap(Wire::body(frame), wire::makeReady(package));
  write(frame, to);
  std::swap(Wire::body(frame), package);  // there may be more receivers
}

template <class Wire>
void Lines<Wire>::stop(const Line& to, Stop why) {
  typename Wire::Frame frame;
  Wire::stampHead(frame);
  auto& user = Wire::user(frame).KXUserSimple.emplace();
  user.Uin = to.uin;
  user.SKey = to.key;
  wire::choose(Wire::head(frame), Wire::kStop).emplace().Reason = static_cast<int>(why);
  // Before the end, so that the game still learns the reason.
  write(frame, to);
  to.session->end();
}

template <class Wire>
FrameServer<Wire>::FrameServer(const Accounts& accounts, GameServer& game, std::string key)
    : accounts_(accounts),
      game_(game),
      key_(std::move(key)),
      server_(
          {.onFrame = [this](const StreamServer::Ref& session, rt::ByteView frame) { take(session, frame); },
           .onEnd = [this](const StreamServer::Ref& session) { hangUp(session); },
           .onTick =
               [this] {
                 if (!owners_.empty()) game_.tick();
               }}) {
  game_.step([this](World& world) {
    // Done in the constructor's body because port() asks server_, which must exist by then.
    world.the<Lines<Wire>>().port = port();
    return false;
  });
}

template <class Wire>
void FrameServer<Wire>::take(const StreamServer::Ref& session, rt::ByteView bytes) {
  wire::ByteBuffer buffer(bytes);
  typename Wire::Frame frame;
  const auto* user = frame.decode(buffer) == 0 ? Wire::user(frame).KXUserSimple.get() : nullptr;
  // Without an account and a key there is nobody to address a stop to, so the connection ends
  // without a word.
  if (!user) return session->end();
  Line line{.uin = user->Uin, .key = user->SKey, .session = session};
  const bool isKnown = key_.empty() ? accounts_.signedIn(line.uin, line.key) : line.key == key_;
  // emplace() leaves an existing owner as it is, so a connection that began as 10001 and then
  // sends a frame for 10002 is stopped. The key is looked at first: with a wrong one, a new
  // connection gets no owner.
  if (!isKnown || owners_.emplace(session, line.uin).first->second != line.uin) {
    return Lines<Wire>::stop(line, Stop::SignedInElsewhere);
  }

  const auto& asked = Wire::body(frame);
  std::uint32_t request = 0;
  try {
    game_.step([&](World& world) {
      auto& lines = world.the<Lines<Wire>>();
      line.heard = world.now();
      if (const auto own = lines.open.find(line.uin); own != lines.open.end()) {
        // A second connection of the same account that hasn't logged in doesn't make the line look
        // alive.
        if (own->second.session == session) own->second.heard = line.heard;
      }
      // Ahead of the answers, so that they find the new line already open.
      if (isLogin(asked)) logIn(world, line);
      lines.asking = &line;
      // A shared_ptr calls its deleter for null too. This clears the pointer on each way out, a
      // thrown Refusal included, since it points to a local variable.
      const std::shared_ptr<void> answered(nullptr, [&](void*) { lines.asking = nullptr; });
      for (const auto& feature : world.answers()) {
        const auto* answer = feature->template answerTo<Wire>(asked);
        if (!answer) continue;
        request = answer->selector;
        return answer->call(line.uin, asked);
      }
      // A package that no feature answers still keeps the step, and with it a login and the time
      // of the last frame.
      return true;
    });
  } catch (const Refusal& why) {
    // The request is still 0 if the refusal came before an answer was found.
    auto refusal = refusalOf(asked, request, why);
    Lines<Wire>::send(line, refusal);
  }
}

template <class Wire>
void FrameServer<Wire>::logIn(World& world, const Line& line) {
  auto& lines = world.the<Lines<Wire>>().open;
  const auto own = lines.find(line.uin);
  // A copy, since the entry is erased before the old connection is told to stop.
  const Line old = own == lines.end() ? Line() : own->second;
  // Another login on the same connection skips this and just renews the key and the time.
  if (old.session != line.session) {
    lines.erase(line.uin);
    // Also without an old line: its end may not have been written, as on a full disk.
    for (const auto& each : world.answers()) each->hungUp(kStreamOf<Wire>, line.uin);
    if (old.session) Lines<Wire>::stop(old, Stop::SignedInElsewhere);
  }
  lines[line.uin] = line;
}

template <class Wire>
void FrameServer<Wire>::hangUp(const StreamServer::Ref& session) {
  // A connection whose first frame was turned away has no owner, and no line to close.
  const auto owner = owners_.find(session);
  if (owner == owners_.end()) return;
  const std::uint32_t uin = owner->second;
  owners_.erase(owner);
  game_.step([&](World& world) {
    auto& lines = world.the<Lines<Wire>>().open;
    // The end of an earlier connection may come after a new login.
    const auto line = lines.find(uin);
    if (line == lines.end() || line->second.session != session) return false;
    lines.erase(line);
    for (const auto& each : world.answers()) each->hungUp(kStreamOf<Wire>, uin);
    return true;
  });
}

// The member functions are defined in this file, so others can link them just for the protocols
// listed here. A new protocol needs both of its lines.
template class Lines<PartyWire>;
template class Lines<ChatWire>;
template class Lines<RoomWire>;
template class FrameServer<PartyWire>;
template class FrameServer<ChatWire>;
template class FrameServer<RoomWire>;

}  // namespace velora::sandbox
