#pragma once

// The ids of the game's events. Whoever changes something fires its id on the EventCenter, and whoever cares
// listens to it; the id is all they share. It says in its type what comes with the event:
//
//   fire(EventDef::SELECT_CITY, chosen);
//   listen(scope_, EventDef::SELECT_CITY, [this](const PartyCity& city) { show(city); });

#include <cstdint>
#include <string>
#include <variant>

#include "core/EventCenter.h"

namespace cspkg {
struct CSPersonalInfo;
struct CSRoomSystemBeginDiceRsp;
struct CSRoomSystemDiceResultRsp;
}  // namespace cspkg
namespace rtppkg {
struct CSDiceBeginRsp;
struct CSDiceResetRsp;
struct CSDiceResultRsp;
struct CSPartyWine;
struct CSRoomDestroyRsp;
}  // namespace rtppkg

namespace velora {

class Actor;
struct BuddyInfo;
struct PartyCity;
struct ShakeChat;
struct ShakeUsrInfo;
struct TaskFinishEvent;
template <class T>
class Ref;
namespace rt {
struct Point;
}

/// How a duel with dice goes on: at a party, and with a guest of a private room. A room's number alone means
/// that there will be no result.
using PartyDice = std::variant<rtppkg::CSDiceBeginRsp, rtppkg::CSDiceResetRsp, rtppkg::CSDiceResultRsp>;
using GuestDice = std::variant<cspkg::CSRoomSystemBeginDiceRsp, cspkg::CSRoomSystemDiceResultRsp, int>;

struct EventDef {
  // These carry nothing.
  enum Id : std::uint32_t {
    UI_UPDATE_ALL = 1,
    UI_UPDATE_MONEY = 2,
    UI_UPDATE_STORAGE = 3,
    UI_EDIT_SCENE_OK = 4,
    UI_EDIT_SCENE_FAILD = 5,
    GENERATOR_GUEST_STOP = 7,
    GENERATOR_WORKER = 8,
    UI_UPDATE_BAG = 11,
    UI_UPDATE_HP = 12,
    UI_UPDATE_EVALUTION = 13,
    UI_UPDATE_EXP = 14,
    UI_SHOW_EXPADD = 15,
    UI_SHOW_MONEYADD = 16,
    REMOVE_ALL_DROP = 17,
    UI_WINE_MIX_TIMER = 18,
    CLIENT_SECOND_TIMER = 19,  // once a second
    UI_TASK_UPDATE = 21,
    UI_SHOW_NEWBIE_TASK = 22,
    UI_NEWBIE_GUIDE_TEXT = 23,
    UI_NEWBIE_GUIDE_CONFIRM = 24,
    UI_MAINDOWN_CHANGE = 26,
    UI_SHOW_QUICKMIX = 27,
    UI_UPDATE_COMFORT = 28,
    UPDATE_CLUB_LEVEL = 29,
    UI_STORAGE_FORBIDDEN_USE = 31,
    UI_UPDATE_LEVELINFO = 32,
    UI_UPDATE_TASK_TIP = 33,
    BUDDY_INFO_LOADED = 34,
    UI_UPDATE_BUILD_COMFORT = 35,
    UI_UPDATE_EVALUTION_ADD = 36,
    UI_UPDATE_VWAR_PRIZE = 37,
    UI_UPDATE_GM_SHOW = 39,
    UI_MUSIC_SHOW = 41,
    UI_MUSIC_SONGNAME = 42,
    UI_MUSIC_ADDSONG = 43,
    CLUB_LIGHT_SHOW = 44,
    MOUSE_UP = 45,
    MOUSE_DOWN = 47,
    UI_SET_CHAT_DEST = 48,
    UI_UPDATE_CHAT_DEST = 49,
    UI_UPDATE_TOP1_PARTY_UI = 51,
    UI_UPDATE_PARTY_DATA = 52,
    UI_UPDATE_PARTY_HOT = 53,
    UI_WINE_STOCK_SHOW = 54,
    UI_UPDATE_PARTY_HOT_DOWN = 55,
    UI_MUSIC_START = 56,
    UI_MUSIC_STOP = 57,
    UI_MUSIC_DJLIST = 58,
    UI_MUSIC_REMENLIST = 59,
    MAP_MAXDANCECOUNT = 60,
    UI_STOCK_UP_TIME = 61,
    UI_ADDCOMFORT = 62,
    UI_DELCOMFORT = 63,
    UI_CHANGETOBUY = 64,
    UI_VAMPIREUPDATE = 65,
    UI_DRESSUP_UPDATE = 66,
    UI_OTHER_MONEYADD = 67,
    UI_DRESSUP_BUY = 68,
    HIRE_CHANGE = 69,
    UI_UPDATE_SPY_MSGBOX = 72,
    UI_UPDATE_SPY_TOOL = 73,
    GET_ROOM_LIST = 74,
    SELECTAVART = 75,
    SET_PASSWORD_ROOM_ID = 76,
    UPDATE_PARTY_GREAT = 80,
    GET_RANK_INFO = 82,
    UPDATE_WINE_TIME = 83,
    SHOW_RAVELLE = 84,
    UPDATE_SPY_VAMPIRE_INFO = 86,
    UPDATE_MIX_WINE_TIME = 87,
    UI_UPDATE_TOP3_SPY_UPDATE = 88,
    DAIRY_TASK_ADD = 90,
    SET_TASK_NEW = 91,
    UI_WINE_PAGE = 92,
    BUILD_UI_TASK_GUIDE = 93,
    UPDATE_PARTY_AVATAR = 94,
    PARTY_ITEM_STATUS = 95,
    RECIEVE_ADD_FRIEND = 96,
    UI_UPDATE_EXCHANGE_TIP = 98,
    UI_UPDATE_UNLOCK_NPC = 99,
    UI_UPDATE_UNLOCK_CUP = 100,
    UI_UPDATE_EXCHANGE = 101,
    BUDDY_GIFT_ALL = 104,
    UI_UPDATE_VIP = 106,
    UI_UPDATE_VIP_GIFT_STATUS = 107,
    UI_UPDATE_PARTY_INFO = 108,
    UI_CHANGE_SCENE = 109,
    UI_UPDATE_PARTY_ACTOR_NUM = 110,
    GO_PRINT_STATE = 112,
    UI_UPDATE_UNREAD_ADS = 113,
    UI_UPDATE_PARTY_NICKNAME = 114,
    UI_CLOSE_CITY = 116,
    UI_UPDATE_HOLY = 117,
    UI_UPDATE_SPY_MSG = 118,
    GET_ROOM_PLAYER = 119,
    BUDDY_NEW_ALL = 120,
    VIP_INFO_UPDATE = 121,
    UI_UPDATE_FINANCIAL = 122,
    UI_UPDATE_BUILD_MONEY = 124,
    UI_TOP3_SHOWINFO = 125,
    MESSAGE_BOARD_GETALL = 126,
    MESSAGE_BOARD_SEND = 127,
    MESSAGE_BOARD_CLEAR = 128,
    UI_UPDATE_VERMO_ACT = 129,
    UI_UPDATE_SHOW_RANK = 130,
    UI_UPDATE_VOTE = 131,
    PARTY_ROOM_CHANGE = 132,
    JOIN_SHOW = 133,
    UI_UPDATE_SROOM_MONEY = 134,
    UPDATE_SROOM_CALLACTOR = 135,
    UI_UPDATE_BUILDD_SROOM = 137,
    UPDATE_SROOM_GUEST_TIME = 138,
    UI_UPDATE_CALIX_ACT = 139,
    UI_UPDATE_CLOSEFRIEND = 141,
    UI_SPEAKOUT_SUCESS = 142,
    PARTY_EXIT = 143,
    CHANGE_EFFECT_STATE = 144,
    UI_UPDATE_INVITE_ITEM = 145,
    UI_UPDATE_INVITE = 146,
    UI_UPDATE_DAIRY_DATE = 147,
    UI_UPDATE_INVITE_TASK = 148,
    UI_UPDATE_DAIRY_PRIZE = 149,
    UI_UPDATE_SIGN_BTN = 150,
    DECORATE_ROOM = 151,
    UI_UPDATE_NORMALFRIEND = 153,
    TASK_VAMPIRE_RECYLE = 154,
    UI_REFRESH_FRIENDS = 155,
    UI_UPDATE_BET_INFO = 156,
    UI_UPDATE_BET_RESULT = 157,
    UI_SHOW_JOINPARTY = 158,
    UI_POEM_QUESTION_UPDATE = 160,
    UI_POEM_ANSWER_UPDATE = 161,
    UI_POEM_QUESTION_NUM = 162,
    UI_NATIONAL_UPDATE = 163,
    UI_UPDATE_MIXER_PRIZE = 164,
    UI_UPDATE_MIXER_RECORD = 165,
    UI_ACT_KXVIP_UPDATE = 166,
    UI_UPDATE_MIXER_FREE_TIMES = 167,
    SERVER_TIME_EVENT = 168,
    CLIENT_MINUTE_TIMER = 168,
    UI_UPDATE_HALLOWEEN_ACT = 169,
    UI_SHAKE_RESULT_UPDATE = 170,
    SHOW_MESSAGE_UI = 171,
    UI_UPDATE_STICK_TASK = 175,
    SELECT_CHAT_USER = 178,
    UI_UPDATE_CHAT_HISTORY = 179,
    ON_CHAT_SVR_CONNECT = 180,
    ON_SHAKE = 181,
    ACT_THANKSGIVING_FLOWER_UPDATE = 183,
    ACT_THANKSGIVING_APPINFO_UPDATE = 184,
    ACT_THANKSGIVING_CLUB_GIFT_UPDATE = 185,
    UPDATE_CLOSE_FRIEND_NUM = 186,
    UPDATE_CLOSE_FRIEND_HELP_COUNT = 187,
    ON_GET_SPEAKER = 188,
    ACT_CROSS_PLATFORM_ISOLVAR = 189,
    MARRY_INVITIVATION_OK = 190,
    ACT_CHRISTMAS_FARM = 191,
    BUY_FRN_SUCESS = 192,
    HIDE_MATE_INFO = 193,
    UPDATE_WEDDING_GAME_UI = 194,
    SHOW_WEDDING_CREATE_GUIDE = 195,
    UPDATE_TITLE = 196,
    INVITE_CARD_USED = 197,
    INVITE_CARD_FETCH_GIFT = 198,
    UI_UPDATE_BL = 199,
    UPDATE_DISCOUNT_UI = 200,
    UI_SET_CREATE_PARTY_BOUNS = 201,
    ACT_CROSS_PLATFORM_PIMLO = 202,
    UI_MAKE_FLOWER_UPDATE = 203,
    UI_UPDATE_DAIRY_SIGN = 204,
    NEW_DAY_EVENT = 205,
    UPDATE_ROOM_PAGE = 206,
    UI_UPDATE_MY_RANK = 207,
    UI_UPDATE_WHITE_DAY = 208,
    UI_UPDATE_KXGAME_ACT = 209,
    MOBILE_MUSIC_CHANGE = 300,
    AVART_LOADED = 302,
    UI_DRESS_SELECTAVART = 303,
    UI_SHOP_SELECTAVART = 304,
    MOBILE_UPDATE_MSGCOUNT = 305,
    MOBILE_WINE_SELECT = 307,
    MOBILE_GUIDE_QUICKFINISH = 308,
    MOBILE_WINE_UPDATESTORE = 309,
    MOBILE_BUILD_CLICK_FUN = 310,
    MOBILE_WINE_UPSTORAGE = 312,
    MOBILE_BUILD_SELECT = 317,
    MOBILE_TASK_GUIDE_FANIL = 318,
    MOBILE_HIRE_REFRESH = 319,
    MOBILE_MIXINGWINE = 320,
    MOBILE_HADLOADED = 322,
  };

  // These carry something.
  static constexpr EventId<int> GENERATOR_GUEST_START{6};  // the expansion level
  static constexpr EventId<int> VWAR_TIMER{9};             // the seconds left
  static constexpr EventId<std::string> UI_SHOW{10};       // the older screen that was shown
  static constexpr EventId<TaskFinishEvent> TASK_UPDATE_FINISH_EVENT{20};
  static constexpr EventId<int> UI_TASK_PRIZE{30};                  // the next finished task
  static constexpr EventId<std::string> UI_MAINDOWN_WINE_SHOW{38};  // a drink, "|" and a notice
  static constexpr EventId<rt::Point> MOUSE_DOWN_EVENT{40};         // where on the stage the club was pressed
  static constexpr EventId<std::string> UI_UPDATE_CHAT{46};  // a line for the party room's talk, marked up
  static constexpr EventId<std::string> UI_UPDATE_CHAT_PRIVATE{50};  // the same between two players
  static constexpr EventId<Ref<Actor>> ACTOR_ROLL_OVER{70};
  static constexpr EventId<Ref<Actor>> ACTOR_ROLL_OUT{71};
  static constexpr EventId<rtppkg::CSPartyWine> UPDATE_PARTY_SELLWINE_NUM{77};  // what is left of it
  static constexpr EventId<std::string> UPDATE_BET_INFO{78};                    // a line of somebody's bet
  static constexpr EventId<std::string> UI_UPADTE_SELF_BET{79};                 // a line of the player's own
  static constexpr EventId<rtppkg::CSRoomDestroyRsp> UPDATE_PARTY_RESULT{81};
  static constexpr EventId<int> GOTO_UP_STOCK{85};               // the drink
  static constexpr EventId<std::uint32_t> SET_TASK_UI_ID{89};    // the task
  static constexpr EventId<std::uint32_t> ENTER_BUDDY_HOME{97};  // whose club it is
  static constexpr EventId<cspkg::CSPersonalInfo> UI_UPDATE_PERSONAL_INFO{102};
  static constexpr EventId<int> UPDATE_PARTY_SELLWINE_CD{103};        // the drink that has to wait
  static constexpr EventId<Ref<BuddyInfo>> UI_UPDATE_SYLEX_VIP{105};  // the friend; none when all are known
  static constexpr EventId<PartyDice> UI_UPDATE_DICE{111};
  static constexpr EventId<PartyCity> SELECT_CITY{115};
  static constexpr EventId<std::uint32_t> CLICK_PLAYER{123};     // the player, who is in the room
  static constexpr EventId<bool> UPDATE_SROOM_CHOOSE_FROM{136};  // whether the guest was kept
  static constexpr EventId<GuestDice> UI_UPDATE_SROOM_DICE{140};
  static constexpr EventId<int> TASK_VAMPIRE_FINISH{
      152};  // the step of the tutorial that has come to its end
  static constexpr EventId<bool> UI_MIDAUTUMN_UPDATE{159};  // whether the gift is still to be had
  static constexpr EventId<ShakeUsrInfo> ON_GET_SHAKE_USER{172};
  static constexpr EventId<ShakeChat> ON_GET_SHAKE_CHAT{173};
  static constexpr EventId<std::uint32_t> ON_DEL_CHAT_USER{174};  // the player
  static constexpr EventId<std::uint32_t> UI_ENTER_PARTY{176};    // the room
  static constexpr EventId<ShakeUsrInfo> ON_ADD_CHAT_USER{177};
  static constexpr EventId<int> CHANGE_BUILD_PARTY{182};                 // the room
  static constexpr EventId<bool> MOBILE_BUTTOMDOWN_CHANGE{301};          // whether the menu is open
  static constexpr EventId<int> MOBILE_WINE_MAKE{306};                   // the card of the drink, from 0
  static constexpr EventId<std::uint32_t> MOBLIE_BUDDY_RETURNHOME{311};  // the player
  static constexpr EventId<int> MOBOLE_BUILD_BUG{313};                   // the piece of furniture to show
  static constexpr EventId<bool> MOBILE_WIFI_CLOSE{314};                 // whether there is Wi-Fi
  static constexpr EventId<bool> MOBILE_MOUSE_WHEEL{316};                // whether it zooms in
  static constexpr EventId<int> MOBILE_ACT{321};                         // the activity
};

/// Questions that listeners vote on. None carries anything.
struct VoteEventDef {
  enum Id : std::uint32_t {
    VOTE_ADD_GIFT_FRIEND = 1,  // may one more friend be chosen for a gift?
    // Is a daily task of theirs still open?
    VOTE_CAN_FINISH_DAIRY_TASK_ME = 2,
    VOTE_CAN_FINISH_DAIRY_TASK_DJ = 3,
    VOTE_CAN_FINISH_DAIRY_TASK_DANCER = 4,
  };
};

}  // namespace velora
