#pragma once

// The stores and makers through which the game is handed out, as the codes that the game server knows.

#include <array>

namespace velora {

class Channel {
 public:
  enum Index {
    CHANNEL_KXAPPLICATION = 0,
    CHANNEL_KXGAME,
    CHANNEL_STORE_02,
    CHANNEL_STORE_03,
    CHANNEL_STORE_04,
    CHANNEL_STORE_05,
    CHANNEL_STORE_06,
    CHANNEL_STORE_07,
    CHANNEL_STORE_08,
    CHANNEL_STORE_09,
    CHANNEL_STORE_10,
    CHANNEL_STORE_11,
    CHANNEL_STORE_12,
    CHANNEL_STORE_13,
    CHANNEL_STORE_14,
    CHANNEL_STORE_15,
    CHANNEL_STORE_16,
    CHANNEL_STORE_17,
    CHANNEL_STORE_18,
    CHANNEL_STORE_19,
    CHANNEL_STORE_20,
    CHANNEL_STORE_21,
    CHANNEL_STORE_22,
    CHANNEL_PHONEHOME = 23,
    CHANNEL_PHONEHOME_1 = 24,
    CHANNEL_PHONEHOME_15 = 38,
    CHANNEL_PHONE_OWNER = 39,
    CHANNEL_PHONE_OTHER = 40,
    CHANNEL_PHONE_HOMEOTHER2 = 41,
  };

  /// The code of an index, which is the current one from then on. 0 for an index that is not in the table.
  int getChannel(int index) {
    return current_ = index >= 0 && index < static_cast<int>(kCodes.size()) ? kCodes[index] : 0;
  }
  int getCurChannel() const { return current_; }

 private:
  static constexpr std::array<int, 42> kCodes{
      2001, 2002, 2008, 2015, 2004, 2056, 2016, 2025, 2005, 2003, 2063, 2011, 2012, 2051,
      2013, 2028, 2010, 2031, 2032, 2062, 2033, 2014, 2007, 2022, 2101, 2102, 2103, 2104,
      2105, 2106, 2107, 2108, 2109, 2110, 2111, 2112, 2113, 2114, 2115, 2200, 2201, 2202};
  int current_ = 0;
};

}  // namespace velora
