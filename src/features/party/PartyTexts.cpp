/*
 * Turns an error packet of the party server into an Obstacle: the text to show and, for a few
 * errors, what the player lacks. The lookup goes from the particular to the general: first the
 * dress error, whose text depends on the request, then the table, then a fallback for the command
 * family.
 */
#include "features/party/PartyTexts.h"
#include "features/masquerade/codes.schema.h"
#include "features/party/codes.schema.h"

#include <algorithm>
#include <array>

namespace velora {

using namespace rtppkg;

namespace {

// Family and result form the key together, so a result number has a meaning only within its
// family.
struct Text {
  int family;  // CS_TCP_CMD_
  int result;
  const char* text;
  Obstacle::Lack lacks = Obstacle::Nothing;
};

// Serves both the row for too many rooms and the fallback for room errors that have no row.
constexpr const char* kNoRoom = "游戏太火爆了，暂时无法创建房间,请稍后再试";

// The search stops at the first match, so a second row for the same family and result would never
// be reached. A row that leaves out the last field gives a text without naming a lack.
constexpr Text kTexts[] = {
    {CS_TCP_CMD_ROOM, ERROR_ROOM_CANNOT_FIND_ROOM, "找不到派对"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_ROOM_IS_FULL, "派对已经人满，请尝试其他派对哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_CANNOT_FIND_PLAYER, "找不到玩家"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_ROOM_IS_EXIST, "您已经创建了派对哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_PLAYER_IS_INROOM, "您已经在派对里了哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_PLAYER_IS_FORBIDDEN, "您被房主禁止进入派对哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_NOT_ENOUGH_MONEY, "钞票不够哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_LOW_CLUB_LEVEL, "夜店等级不够哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_OVER_CREATE_TIMES, "今天已经创建过派对了哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_INCORRECT_PASSWORD, "密码不对哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_LOW_CHARM_LEVEL, "魅力等级不够哦"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_OVER_MAX_ROOM_COUNT, kNoRoom},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_INVALID_ROOM_ID, "房间ID不对，暂时无法创建房间,请稍后再试"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_LOW_COMFORT, "舒适度不够，无法创建派对"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_HAVE_NON_THEME_PARTY_FURNITURE, "家具ID不对，无法创建房间"},
    {CS_TCP_CMD_ROOM, ERROR_ROOM_INVALID_PARTY_ID, "主题派对ID不对，无法创建派对"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_HAS_INVITED_DRUNK, "不能再邀请他喝酒，你今天已经被邀请过其他玩家喝酒了"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_HAS_INVITED_DANCE, "不能再邀请他跳舞，你今天已经被邀请过其他玩家跳舞了"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_NO_STRENGTH, "没有足够的体力，现在补充？", Obstacle::Stamina},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_NO_WINE_TO_SELL, "没有酒水可供销售了"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_OVER_MAX_WINE_COUNT_ONE_DAY, "饮酒要适量哦，您今天已经喝太多了"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_WINE_IS_IN_COLD_TIME, "您喝的太快了，请稍等再买酒"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_NOT_ENOUGH_MONEY, "钞票不够"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_NOT_ENOUGH_ZB, "金币不够", Obstacle::Gold},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_INVALID_ACTION, "非法行为"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_INVALID_WINEID, "错误的酒水id"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_OVER_MAX_DAY_CREDIT,
     "每日被请喝西瓜汁或跳舞最多获得派对积分300，超过后不再增加"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_ONLY_GREATE_ONCE, "之前已经赞过了，无法再赞一个"},
    {CS_TCP_CMD_PLAYER, ERROR_PLAYER_NO_ZB_BYCHARGE, "您不能使用赠送的金币购买酒水哦~!", Obstacle::Gold},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_ONLY_ROOMOWNER_START_GAME, "只有房主才能开启这个游戏"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_NOT_ENOUGH_MEMBER, "派对人数不够，无法开启游戏"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_IN_COLD_TIME, "时间没到，请稍后重试"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_ONLY_GUEST_PLAY_GAME, "只有客人才能玩这个游戏"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_OVER_WINNER_NUM, "超过最大胜利者数量"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_MISCATCH, "抓错了人"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_GAME_BEGIN, "游戏已经开始了"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_CATCH, "已经抓过了"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_HAS_BEEN_WINNER, "已经抓过了"},
    {CS_TCP_CMD_THEME_PARTY, CS_THEME_PARTY_ERROR_NOT_PLAYER, "不能参加游戏，请等待下一局"},
};

}  // namespace

Obstacle PartyTexts::why(const CSErrorPkg& error) {
  const int family = static_cast<int>(error.mainCmd), result = static_cast<int>(error.result);
  // Handled ahead of the table because the rows don't hold subCmd. Any request but create and
  // enter returns none here; otherwise it would fall through to kNoRoom, which speaks of creating
  // a room.
  if (family == CS_TCP_CMD_ROOM && result == ERROR_ROOM_NON_THEME_PARTY_AVATAR_DRESSED) {
    if (error.subCmd == CS_ROOM_CREATE_REQ) return {.text = "没有指定服装，无法创建派对"};
    if (error.subCmd == CS_ROOM_ENTER_REQ) return {.text = "没有指定服装，无法加入派对"};
    return Obstacle::none();
  }
  const auto* known = std::ranges::find_if(
      kTexts, [&](const Text& each) { return each.family == family && each.result == result; });
  if (known != std::end(kTexts)) return {.text = known->text, .lacks = known->lacks};
  // Reached by results without a row. Chat has no rows at all, so each chat error ends here:
  // result 7 reads "聊天错误: 7". The number is kept in the text for all but room errors.
  switch (family) {
    case CS_TCP_CMD_ROOM:
      return {.text = kNoRoom};
    case CS_TCP_CMD_PLAYER:
      return {.text = "未知玩家错误:" + std::to_string(result)};
    case CS_TCP_CMD_CHAT:
      return {.text = "聊天错误: " + std::to_string(result)};
    case CS_TCP_CMD_THEME_PARTY:
      return {.text = "其他error" + std::to_string(result)};
    // Other families are silent, so a new one needs a case or rows of its own to be told.
    default:
      return Obstacle::none();
  }
}

}  // namespace velora
