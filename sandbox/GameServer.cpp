/*
 * Receives packages posted over HTTP, checks that the sender is signed in, and answers according
 * to the manner set for the package's command. Normally a command runs as one step of the world:
 * reply opens the step, decide finds the feature that answers, and the step is kept or undone as a
 * whole, so a refused request or one that throws is rolled back. The world's own mutex guards the
 * game, while mutex_ guards the manners and counts, so these can be read while a step is running.
 * Requests for the tables take no step and get bytes that were encoded once in the constructor.
 */
#include "sandbox/GameServer.h"

#include <algorithm>
#include <sstream>

#include "app/codes.schema.h"
#include "app/gm.schema.h"
#include "base/Log.h"
#include "sandbox/Answers.h"
#include "sandbox/Guard.h"
#include "tables/codes.schema.h"
#include "wire/ErrorMap.h"
#include "wire/codes.schema.h"
#include "wire/game.schema.h"

namespace velora::sandbox {

namespace {

std::string textOf(const wire::ByteBuffer& buffer) {
  return {buffer.bytes().begin(), buffer.bytes().end()};
}

cspkg::CSPkg package(int cmd) {
  cspkg::CSPkg made;
  made.head.cmd = cmd;
  return made;
}

// The head carries the error command, and the command that failed moves into the body.
cspkg::CSPkg failure(int cmd) {
  auto made = package(cspkg::CS_CMD_ERROR_RESULT);
  auto& result = made.body.errorResult.emplace();
  result.cmd = cmd;
  result.result = 1;
  return made;
}

std::string framed(cspkg::CSPkg body) {
  cspkg::TWebPkg frame;
  frame.Head.Base.Magic = cspkg::TWEB_MAGIC;
  frame.Head.Base.Cmd = cspkg::TWEB_CMD_DOWNLOAD;
  frame.Body = std::move(body);
  wire::ByteBuffer buffer;
  if (const int error = frame.encode(buffer)) {
    throw std::runtime_error(wire::ErrorMap::getErrorString(error));
  }
  return textOf(buffer);
}

// The bare encoding without a frame, because answer appends it behind a package that is framed
// already.
std::string tableBytes(const cspkg::CSResourceRsp& tables) {
  wire::ByteBuffer buffer;
  if (const int error = tables.encode(buffer)) {
    throw std::runtime_error("the tables cannot be sent: error " + std::to_string(error));
  }
  return textOf(buffer);
}

}  // namespace

// The tables are encoded from world_, so world_ has to stay declared before tables_ in the class.
// Tables that cannot be encoded throw here, before the server starts. The handlers are set before
// start, so that no request arrives without them.
GameServer::GameServer(const Accounts& accounts, const rt::Clock& clock, const std::filesystem::path& data,
                       const std::filesystem::path& world)
    : accounts_(accounts), clock_(clock), world_(data, world), tables_(tableBytes(world_.tables())) {
  web_.server.set_exception_handler(
      [](const httplib::Request&, httplib::Response& response, std::exception_ptr error) {
        response.status = 500;
        try {
          std::rethrow_exception(error);
        } catch (const std::exception& what) {
          trace("sandbox: ", what.what());
        }
      });
  web_.server.Post("/data/webpkg", [this](const httplib::Request& request, httplib::Response& response) {
    answer(request, response);
  });
  web_.start();
}

void GameServer::offer(WebServer& files) {
  const std::lock_guard lock(world_.mutex);
  for (const auto& each : world_.answers()) each->offer(files);
}

void GameServer::behave(int cmd, Manner manner) {
  const std::lock_guard lock(mutex_);
  // Looking up a new command inserts Answering, the enumerator with value 0. Setting Silent twice
  // in a row therefore leaves silent_ as it is, while a change of manner, or Answering, clears it.
  const bool goesOn = std::exchange(manners_[cmd], manner) == manner && manner != Manner::Answering;
  if (!goesOn) silent_ = false;
}

GameServer::Manner GameServer::mannerFor(int cmd) const {
  // Takes mutex_ itself, which is not recursive, so a caller must not hold it.
  const std::lock_guard lock(mutex_);
  const auto found = manners_.find(cmd);
  return found == manners_.end() ? Manner::Answering : found->second;
}

bool GameServer::step(const std::function<bool(World&)>& call) {
  const std::int64_t time = clock_.date();
  const std::lock_guard lock(world_.mutex);
  // The clock counts milliseconds: 1234567 becomes second 1234 and millisecond 567.
  world_.begin(static_cast<std::uint32_t>(time / 1000), static_cast<std::uint32_t>(time % 1000));
  try {
    const bool kept = call(world_);
    // Inside the try block on purpose: when keep throws, for example because the file cannot be
    // written, the step is undone and the caller gets the exception.
    kept ? world_.keep() : world_.undo();
    return kept;
  } catch (...) {
    world_.undo();
    throw;
  }
}

void GameServer::tick() {
  const std::uint32_t second = now();
  // The exchange is atomic, so of several threads that call in the same second just one goes on to
  // take the step. The second counts as used before the features have run.
  if (ticked_.exchange(second) == second) return;
  step([](World& world) {
    for (const auto& each : world.answers()) each->second(world.now());
    return true;
  });
}

void GameServer::change(const std::function<void(World&)>& change) {
  step([&](World& world) {
    change(world);
    return true;
  });
}

int GameServer::asked(int cmd) const {
  const std::lock_guard lock(mutex_);
  const auto found = asked_.find(cmd);
  return found == asked_.end() ? 0 : found->second;
}

void GameServer::answer(const httplib::Request& request, httplib::Response& response) {
  wire::ByteBuffer body(std::vector<std::uint8_t>(request.body.begin(), request.body.end()));
  cspkg::TWebPkg frame;
  const auto* user = frame.decode(body) == 0 ? frame.Head.Base.User.KXUserSimple.get() : nullptr;
  if (!user || !accounts_.signedIn(user->Uin, user->SKey)) {
    response.status = 403;
    return;
  }
  const int cmd = frame.Body.head.cmd;
  const Manner manner = mannerFor(cmd);  // first: whoever sees it counted may change the manner
  {
    const std::lock_guard lock(mutex_);
    ++asked_[cmd];
  }
  constexpr std::chrono::milliseconds kMoment{20};
  std::string answer;
  switch (manner) {
    case Manner::Silent:
      silent_ = true;
      // At most 600 waits of 20 ms, about 12 seconds, then it returns without content. The
      // destructor sets ending_, which cuts the wait short.
      for (int i = 0; i < 600 && !ending_; ++i) std::this_thread::sleep_for(kMoment);
      return;
    case Manner::Late:
      // The world is changed before the wait begins, so a test can see the effect while the game
      // still has no answer. silent_ is set only after that, as a sign that the step is over.
      answer = framed(reply(frame.Body, user->Uin));
      silent_ = true;
      while (!ending_ && mannerFor(cmd) == Manner::Late) std::this_thread::sleep_for(kMoment);
      break;
    case Manner::Unheard:
      // The request takes effect and its answer is dropped. Falling through sends the same text as
      // Rubbish, which by itself leaves the world alone.
      reply(frame.Body, user->Uin);
      [[fallthrough]];
    case Manner::Rubbish:
      answer = "<html>busy</html>";
      break;
    case Manner::Failing:
      answer = framed(failure(cmd));
      break;
    case Manner::Banned: {
      auto banned = package(cspkg::CS_CMD_CLUB);
      auto& club = banned.body.club.emplace();
      club.type = cspkg::CS_CLUB_BAN_ACCOUNT_RSP;
      wire::makeReady(club.value.banAccountRsp.emplace());
      answer = framed(banned);
      break;
    }
    case Manner::Answering:
      answer = framed(reply(frame.Body, user->Uin));
      // The tables follow the encoded frame as raw bytes; reply has only put a response with the
      // value 0 into the package.
      if (cmd == cspkg::CS_CMD_RESOURCE) answer += tables_;
      break;
  }
  response.set_content(answer, "application/octet-stream");
}

cspkg::CSPkg GameServer::reply(const cspkg::CSPkg& asked, std::uint32_t uin) {
  auto made = package(asked.head.cmd);
  if (asked.head.cmd == cspkg::CS_CMD_RESOURCE) {
    wire::choose(made, &cspkg::CSPkgBody::resouce).emplace().cmd = cspkg::CS_RESOURCE_RSP;
    made.body.resouce->content.resourceRsp = 0;  // they follow the package
    return made;
  }
  try {
    // When decide returns false the step is undone, but what it wrote into made is still sent, so
    // a refusal can carry its own answer.
    step([&](World&) { return decide(asked, uin, made); });
  } catch (const std::exception& error) {
    trace("sandbox: command ", asked.head.cmd, ": ", error.what());
    // Replaces whatever a feature had filled in before it threw, so that no half-made answer goes
    // out.
    made = failure(asked.head.cmd);
  }
  return wire::makeReady(made);
}

bool GameServer::decide(const cspkg::CSPkg& asked, std::uint32_t uin, cspkg::CSPkg& reply) {
  Player& player = world_.player(uin);
  const auto* command = wire::chosen(asked, &cspkg::CSPkgBody::gm);
  const auto* line = command ? wire::chosen(*command, &cspkg::CSGMUnion::gmReq) : nullptr;
  // When Guard does not obey, a developers' command gets no special treatment and goes to the
  // features like any other package.
  if (line && world_.of<Guard>().obeys) {
    reply = obey(line->cmd, player);
    return true;
  }
  for (const auto& feature : world_.answers()) {
    // The first feature that has an answer for the package decides alone; later ones are not
    // asked.
    const Answers::Answer* answer = feature->answerTo(asked);
    if (!answer) continue;
    if (!(*answer)(player, asked, reply)) return false;
    // Each feature hears of the accepted request, the one that answered included. This happens in
    // the same step, so if one of them throws, the request itself is undone too.
    for (const auto& each : world_.answers()) each->accepted(player, asked, reply);
    return true;
  }
  reply = failure(asked.head.cmd);
  return false;
}

cspkg::CSPkg GameServer::obey(const std::string& line, Player& player) const {
  std::istringstream words(line);
  std::string what;
  std::uint32_t value = 0;
  words >> what;
  // "money 5000" gives the word "money" and the number 5000. With "money" alone the number is
  // missing: words that need one are passed over, and others are set with 0.
  const bool hasNumber = !!(words >> value);
  for (const auto& feature : world_.answers()) {
    for (const Answers::Word& word : feature->words()) {
      if (word.word != what || (word.needsNumber && !hasNumber)) continue;
      auto made = package(cspkg::CS_CMD_GM);
      auto& answer =
          wire::choose(wire::choose(made, &cspkg::CSPkgBody::gm).emplace(), &cspkg::CSGMUnion::gmRsp)
              .emplace();
      answer.type = word.kind;
      answer.value = word.set(player, value);
      return made;
    }
  }
  return failure(cspkg::CS_CMD_GM);
}

}  // namespace velora::sandbox
