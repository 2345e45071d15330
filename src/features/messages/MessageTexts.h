#pragma once

// What a message says, and what the player can do with it.

#include <string>

#include "features/messages/codes.schema.h"
#include "features/messages/messages.schema.h"

namespace velora {

struct MessageTexts {
  enum Action { Nothing, Fetch, Return, Help, Visit };

  std::string title, body;
  std::string portrait;    // "" for none
  std::uint32_t icon = 0;  // of an item, 0 for none
  Action action = Nothing;
  std::string label;     // of the button for it
  bool possible = true;  // or greyed
  bool canIgnore = true;

  void does(Action what, const char* as) {
    action = what;
    label = as;
  }

  static MessageTexts of(const cspkg::CSMessage& message);
  /// What is said once it has been answered; "" leaves the title as it is.
  static std::string answered(const cspkg::CSMessage& message);

  static bool isWage(std::uint32_t type) {
    return type >= cspkg::CS_MSGTYPE_HIRE_DJ && type <= cspkg::CS_MSGTYPE_HIRE_LEADING_DANCER;
  }
  static bool isPackage(const cspkg::CSMessage& message) {
    return message.msgType == cspkg::CS_MSGTYPE_GIFT_PACKAGE ||
           (message.msgType == cspkg::CS_MSGTYPE_SENDPRESENT &&
            message.itemType == cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE);
  }
  /// From when on what a video party has earned can be fetched, in ms; 0 for all other messages.
  static std::int64_t openFrom(const cspkg::CSMessage& message);
};

}  // namespace velora
