#pragma once

// What the cellar announces in boxes: a new drink, more room, a new level, a colour of mixing places. Each
// comes up when no other announcement is in its way.

namespace velora {

struct WineStoreInfo;

struct WineNotices {
  static void unlocked(const WineStoreInfo& drink);
  /// The drink as it is now.
  static void moreRoom(const WineStoreInfo& drink);
  static void levelUp(const WineStoreInfo& drink);
  /// A colour has been opened by the club's comfort, 0 to 3.
  static void colour(int colour);
};

}  // namespace velora
