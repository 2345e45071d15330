#pragma once

// What the cellar announces: in passing a new drink, more room and a new level, which the player has paid
// for; in a box a colour of mixing places, when no other announcement is in its way.

#include <string>

namespace velora {

struct WineStoreInfo;

/// What it says.
struct WineNotice {
  std::string text, picture;
  int units = 0, level = 0;  // marks of stock, or stars

  static WineNotice drink(int picId, const std::string& name);
  static WineNotice stock(int picId, const std::string& name, int units);
  static WineNotice levelOf(int picId, const std::string& name, int level);
  /// 0 to 3.
  static WineNotice colour(int colour);
};

struct WineNotices {
  static void unlocked(const WineStoreInfo& drink);
  /// The drink as it is now.
  static void moreRoom(const WineStoreInfo& drink);
  static void levelUp(const WineStoreInfo& drink);
  /// A colour has been opened by the club's comfort, 0 to 3.
  static void colour(int colour);
};

}  // namespace velora
