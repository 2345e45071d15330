#pragma once

// Constants that several features share: the geometry of the club, limits, ranges of ids, kinds of things.

#include <cstdint>
#include <string>

namespace velora {

struct GDef {
  // The club scene, in units of the map unless said otherwise.
  static constexpr int BGPOSX = 640, BGPOSY = 505;  // the map is placed at minus these
  static constexpr int FLOORPOSX = 450, FLOORPOSY = 657;
  static constexpr int MAP_OFFSET_X = 8, MAP_OFFSET_Y = 1;
  static constexpr int TILE_FIX_X = 9, TILE_FIX_Y = 46;
  static constexpr int ROOM_TILE_X = 50, ROOM_TILE_Y = 50;
  static constexpr int MAX_ROOM_X = 22, MAX_ROOM_Y = 22;  // tiles
  static constexpr int SP_ROOM_LENGTH = 7;                // columns for the private rooms beside the club
  static constexpr int TILESIZE = 30;
  static constexpr int BG_WIDTH = 2000, BG_HEIGHT = 1600;
  static constexpr int MAX_SCENE_ID = 5;

  static constexpr std::uint32_t MAX_UINT = 4294967295u;
  static constexpr int MAX_FRN_NUM = 9999;
  static constexpr int MAX_MESSAGE_SEND = 255;
  static constexpr int MAX_MESSAGE_BOARD = 50;
  static constexpr int MAX_LV = 80;
  static constexpr int MAX_HP = 500;
  static constexpr int MAX_NEUTRAL_VAMPIRE = 5;
  static constexpr int PARTY_JOIN_LEVEL = 8;
  static constexpr int MIN_ITEM_ID = 10001, MAX_ITEM_ID = 14999;
  static constexpr int MIN_FRN_ID = 20001, MAX_FRN_ID = 35999;
  static constexpr int SPY_VAMPIRE_RECYLE_TIME = 900;    // s
  static constexpr int SPY_VAMPIRE_REPORT_TIME = 28800;  // s

  // Server ports. The hosts are settings.
  static constexpr int DEFAULT_TZONE_PORT = 443;
  static constexpr int CHAT_PORT = 6670;

  enum GiftType {
    GIFT_TYPE_NEWBIE_LOGIN = 1,
    GIFT_TYPE_LOTTO,
    GIFT_TYPE_VIP_VERMO,
    GIFT_TYPE_VIP_CALIX,
    GIFT_TYPE_LUDEXA,
    GIFT_TYPE_ZPLUS,
    GIFT_TYPE_MOVE_INCREASE,
    GIFT_TYPE_KXVIP,
    GIFT_TYPE_MESSAGE,
    GIFT_TYPE_FINANCIAL,
    GIFT_TYPE_TICKET,
  };
  enum Membership { VIP_VERMO = 1, VIP_SYLEX, VIP_CALIX, VIP_DUNMAR, VIP_LUDEXA, VIP_ZPLUS, VIP_KXVIP };
  static constexpr int VIP_SYLEX_ADD = 100;
  enum DiceResult {
    DICE_RESULT_NONE = 1,
    DICE_RESULT_ONE_D,
    DICE_RESULT_TWO_D,
    DICE_RESULT_THREE,
    DICE_RESULT_THREE_AND_D,
    DICE_RESULT_FOUR,
    DICE_RESULT_LONG,
    DICE_RESULT_FIVE,
  };
  enum Room { MAIN_ROOM = 0, PRIVATE_ROOM = 1, PARTY_ROOM = 2 };
  enum PartyRoom { NORMAL_PARTY_ROOM = 0, VIP3_PARTY_ROOM, VIP5_PARTY_ROOM, PARTY_MAIN_ROOM };
  enum DairyTask { DAIRY_TASK_FIRE_ME = 1, DAIRY_TASK_FIRE_DJ, DAIRY_TASK_FIRE_DANCER };
  enum PartnerGame { CROSS_PLATFORM_FRAM = 1, CROSS_PLATFORM_ISOLVAR };

  static constexpr int DICE_FRN_ID = 30008, DICE_TEMP_FRN_ID = 30016;
  static constexpr int POEM_FRN_ID = 30035, POEM_FRN_TEMP_ID = 30034;
  static constexpr int HOLY_1_ID = 12005, HOLY_7_ID = 12006, HELP_TIMES_ITEM = 12032, SPEAKER_ID = 12033;
  static constexpr std::uint32_t THECHER_OVR = 640315982, TECHER_MIREL = 640315927;  // the official accounts

  /// The server's verdict on a request that it takes for cheating, and what the player is told.
  static constexpr int OUTLAW_CMD = 45;
  static constexpr const char* OUTLAW_MSG = "请不要使用非法工具进行游戏";

  /// The label of an application version of three numbers: 12.0.116 is "Niteko1.012Demo0_Build116".
  static std::string versionLabel(const std::string& version);
  static constexpr const char* PROGRAM_VERSION = "12.0.116";
  /// The same as players and servers see it.
  inline static const std::string VERSION = versionLabel(PROGRAM_VERSION);
};

}  // namespace velora
