#pragma once

// Where this edition of the game runs, as a word that its servers and its prices know.

#include <string_view>

#include "app/GDef.h"

namespace velora {

struct Platform {
  inline static std::string_view word = "phone";

  /// Whether a membership of another service counts on a platform. On the phone none does.
  static bool checkPlatformVIP(int tier, std::string_view platform = word) {
    const auto is = [&](auto... words) { return ((platform == words) || ...); };
    switch (tier) {
      case GDef::VIP_VERMO:
        return is("plexa", "amicor", "home");
      case GDef::VIP_SYLEX:
        return is("home");
      case GDef::VIP_CALIX:
        return is("kxgame", "ludexa", "home");
      case GDef::VIP_DUNMAR:
        return is("home");
      case GDef::VIP_LUDEXA:
        return is("ludexa");
      case GDef::VIP_ZPLUS:
        return is("zplus");
      case GDef::VIP_KXVIP:
        return is("kxvip", "home", "zplus");
      default:
        return false;
    }
  }
};

}  // namespace velora
