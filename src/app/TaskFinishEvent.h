#pragma once

// Says that something happened which a task may count. Whoever does such a thing fires one; the task book
// listens.
//
//   fireTaskEvent(TaskFinishEvent::MIX_WINE, wineID);

#include "app/EventDef.h"
#include "core/EventCenter.h"

namespace velora {

struct TaskFinishEvent {
  /// What the finish conditions of the task table name. 0 marks an empty condition.
  enum Type {
    ACTOR_LEVEL = 1,
    CLUB_LEVEL = 2,
    MONEY = 3,
    ASSETS = 4,  // objVal: the club's assets
    PRESTIGE = 5,
    COMFORT = 6,
    VAMPIRE_WAR = 7,
    HIRE_SECRITY = 8,
    HIRE_DANCER = 9,
    HIRE_DJ = 10,
    VISITE_FRIEND = 11,  // objVal: friends visited today
    INVITE_FRIEND = 12,
    SPEEDUP_MIX = 13,
    LEVELUP_WINE_MAX = 14,
    UNLOCK_WINE = 15,
    LEVELUP_WINE = 16,
    UNLOCK_WINE_CUP = 17,
    GIFT_TO_FRIEND = 18,
    BUILDING = 19,
    EXTEND = 20,
    SCENE_CHANGE = 21,
    GIFT_FROM_FRIEND = 22,
    MIX_WINE = 23,  // objID: the drink
    EVALUATION_CLICK = 24,
    HIRE = 25,
    INVITE_VAMPIRE = 26,  // objID: the vampire's type
    ENTER_PARTY = 27,
    INVITE_DRINK = 28,
    INVITE_DANCE = 29,
    PRAISE_PARTY = 30,
    CREATE_ROOM = 31,  // objVal: the room's heat, when it closes
    LOTTERY = 32,      // objID: 1 won, 2 bet and won nothing
    DICE = 33,         // objID: 1 the player won, 2 another one
    BUY_WINE = 34,     // objID: the drink
    CATCH_SPY = 35,
    SET_SPY = 36,
    UPLOAD_PIC = 37,
    ROLL_CHAT = 38,  // objVal: 1
    FULLSCREEN = 500,
    MAKE_ICON_DESKTOP = 502,
    MAKE_ICON_FAV = 503,
    KNOW_FINANCIAL = 504,
  };
  int eventType = 0;
  int objID = 0;
  int objVal = 0;
};

inline void fireTaskEvent(TaskFinishEvent::Type type, int objID = 0, int objVal = 0) {
  fire(EventDef::TASK_UPDATE_FINISH_EVENT, TaskFinishEvent{type, objID, objVal});
}

}  // namespace velora
