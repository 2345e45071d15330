#pragma once

// Somebody whom the player met by shaking, or who wrote: what the screens of the chat show of a person.

#include <cstdint>
#include <string>

namespace velora {

struct ShakeUsrInfo {
  std::uint32_t uin = 0;
  std::string name;          // the party nickname, else the account number
  std::uint32_t gender = 0;  // 0 male
  std::uint32_t birthYear = 0, birthMonth = 0, birthDay = 0;
  std::string city;  // "" for one that the table does not have
  std::string signature;
  std::uint32_t charmLv = 0, vipLv = 0;
  std::uint32_t vermoLv = 0, calixLv = 0, dunmarLv = 0, kxLv = 0;  // of the platform's memberships
  bool isCalixLuxury = false;
  std::string headIcon = "res/actor/portrait.png";  // the head's picture
  std::string photo;                                // "" for somebody who shows their figure instead
  std::uint32_t avatarID = 0;                       // that figure
  std::uint32_t roomID = 0;                         // the party room where they are, 0 for none

  /// The star sign, "" for somebody without a birthday.
  std::string zodiac() const;
  bool operator==(const ShakeUsrInfo&) const = default;
};

}  // namespace velora
