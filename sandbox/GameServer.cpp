#include "sandbox/GameServer.h"

#include <sstream>

#include "app/gm.schema.h"
#include "app/poll.schema.h"
#include "app/stamina.schema.h"
#include "base/Log.h"
#include "features/friends/friends.schema.h"
#include "features/login/character.schema.h"
#include "features/shop/outfits.schema.h"
#include "sandbox/FillLists.h"
#include "sandbox/Tables.h"
#include "wire/ErrorMap.h"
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

std::string tableBytes(const cspkg::CSResourceRsp& tables) {
  wire::ByteBuffer buffer;
  if (const int error = tables.encode(buffer)) {
    throw std::runtime_error("the tables cannot be sent: error " + std::to_string(error));
  }
  return textOf(buffer);
}

}  // namespace

GameServer::GameServer(const Accounts& accounts, const rt::Clock& clock, const std::filesystem::path& data)
    : accounts_(accounts), clock_(clock), world_(data), tables_(tableBytes(world_.tables())) {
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

void GameServer::behave(int cmd, Manner manner) {
  const std::lock_guard lock(mutex_);
  manners_[cmd] = manner;
}

void GameServer::change(const std::function<void(World&)>& change) {
  const std::lock_guard lock(world_.mutex);
  change(world_);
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
  Manner manner;
  {
    const std::lock_guard lock(mutex_);
    ++asked_[cmd];
    const auto found = manners_.find(cmd);
    manner = found == manners_.end() ? Manner::Answering : found->second;
  }
  std::string answer;
  switch (manner) {
    case Manner::Silent:
      for (int i = 0; i < 600 && !ending_; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(20));
      return;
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
      fillLists(club.value.banAccountRsp.emplace());
      answer = framed(banned);
      break;
    }
    case Manner::Answering:
      answer = framed(reply(frame.Body, user->Uin));
      if (cmd == cspkg::CS_CMD_RESOURCE) answer += tables_;
      break;
  }
  response.set_content(answer, "application/octet-stream");
}

cspkg::CSPkg GameServer::reply(const cspkg::CSPkg& asked, std::uint32_t uin) {
  const std::lock_guard lock(world_.mutex);
  Player& player = world_.player(uin, now());
  auto made = package(asked.head.cmd);
  switch (asked.head.cmd) {
    case cspkg::CS_CMD_RESOURCE: {
      auto& tables = made.body.resouce.emplace();
      tables.cmd = cspkg::CS_RESOURCE_RSP;
      tables.content.resourceRsp = 0;  // they follow the package
      return made;
    }
    case cspkg::CS_CMD_CLUB: {
      auto& club = made.body.club.emplace();
      club.type = cspkg::CS_CLUB_RSP;
      club.value.clubRes = world_.club(player, now());
      return made;
    }
    case cspkg::CS_CMD_ON_TIMER_EVENT:
      return poll(player);
    case cspkg::CS_CMD_CHARACTER:
      return create(asked, player);
    case cspkg::CS_CMD_SYNCHRONIZE_SP: {
      auto& stamina = made.body.synchronizeSP.emplace();
      stamina.type = cspkg::CS_SYNCHRONIZE_SP_RSP;
      auto& now = stamina.value.synchronizeSPRsp.emplace();
      now.curSP = player.stamina;
      now.leftSeconds = this->now() - player.staminaSince;
      return made;
    }
    case cspkg::CS_CMD_GM:
      return gm(asked.body.gm->value.gmReq->cmd, player);
    default:
      return failure(asked.head.cmd);
  }
}

cspkg::CSPkg GameServer::poll(const Player& player) const {
  auto made = package(cspkg::CS_CMD_ON_TIMER_EVENT);
  auto& poll = made.body.onTimerEvent.emplace();
  poll.OnTimerCmdID = cspkg::CS_ON_TIMER_CMD_ON_TIMER_RSP;
  auto& state = poll.content.OnTimerRsp.emplace();
  state.TotalInPaperMoeny = wire::UInt64(std::uint64_t{player.money});
  state.TotalInGold = wire::UInt64(std::uint64_t{player.gold});
  state.ServerTime = wire::UInt64(std::uint64_t{now()});
  state.ClubExp = player.exp;
  state.ClubLevel = player.level;
  state.HP = player.stamina;
  state.score = player.score;
  fillLists(state);
  return made;
}

cspkg::CSPkg GameServer::create(const cspkg::CSPkg& asked, Player& player) const {
  const auto& wanted = *asked.body.character;
  if (wanted.CharacterCmdID != cspkg::CS_CHARACTER_CMD_CREATE_REQ) return failure(asked.head.cmd);
  const auto& choice = *wanted.content.createCharacterReq;
  const auto& outfits = world_.tables().avatar;
  const auto outfit = std::find_if(outfits.begin(), outfits.end(), [&](const cspkg::CSResAvatar& each) {
    return each.id == choice.avatarId && each.isDefault;
  });
  auto made = package(asked.head.cmd);
  auto& character = made.body.character.emplace();
  if (player.character.avatarId != 0 || outfit == outfits.end()) {
    character.CharacterCmdID = cspkg::CS_CHARACTER_CMD_CREATE_ERROR_RSP;
    character.content.createCharacterErrorRsp.emplace().errorCode =
        player.character.avatarId != 0 ? cspkg::CS_CHARACTER_CREATE_ERROR_ALREADY_CREATED
                                       : cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR;
    return made;
  }
  player.character.sex = choice.sex;
  player.character.avatarId = choice.avatarId;
  cspkg::CSAvatar owned;
  owned.avatarId = choice.avatarId;
  player.character.list = {owned};
  player.character.count = 1;
  character.CharacterCmdID = cspkg::CS_CHARACTER_CMD_CREATE_RSP;
  character.content.createCharacterRsp.emplace();
  return made;
}

cspkg::CSPkg GameServer::gm(const std::string& line, Player& player) const {
  // exp, level, gold, money, sp or score, and the new value
  std::istringstream words(line);
  std::string what;
  std::uint32_t value = 0;
  if (!(words >> what >> value)) return failure(cspkg::CS_CMD_GM);
  const std::tuple<const char*, int, std::uint32_t*> kinds[] = {
      {"exp", 0, &player.exp},     {"level", 3, &player.level}, {"gold", 4, &player.gold},
      {"money", 5, &player.money}, {"sp", 6, &player.stamina},  {"score", 13, &player.score}};
  for (const auto& [name, type, field] : kinds) {
    if (what != name) continue;
    *field = value;
    auto made = package(cspkg::CS_CMD_GM);
    auto& gm = made.body.gm.emplace();
    gm.type = cspkg::CS_GM_RSP;
    auto& answer = gm.value.gmRsp.emplace();
    answer.type = type;
    answer.value = value;
    return made;
  }
  return failure(cspkg::CS_CMD_GM);
}

}  // namespace velora::sandbox
