#pragma once

// What a sign-in yields: the signatures that the login service hands out for an account, and what it knows
// about the person.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/files/Bytes.h"

namespace velora {

/// One signature. Its id is the number of its bit in a request for signatures.
struct ZrLoginSig {
  int id = 0;
  std::string name;
  rt::Bytes value;
  rt::Bytes key;  // of A2 and ST only
};

/// The ticket of one app, for signing in to that app.
struct ZrLoginSubSigInfo {
  std::uint32_t appId = 0;
  rt::Bytes st;
  rt::Bytes key;
};

/// The signatures of one account.
struct ZrLoginSigInfo {
  static constexpr std::uint32_t BitA4 = 1, BitA5 = 2, BitminiA2 = 4, BitA7 = 8, BitA8 = 16, BitSTweb = 32,
                                 BitA2 = 64, BitST = 128, BitD3 = 256, BitlSkey = 512, BitD3_1 = 1024,
                                 BitD3_2 = 2048, BitSKEY = 4096, BitSig64 = 8192;

  std::vector<ZrLoginSig> sigList;            // one of each kind, in the order in which the kinds first came
  std::vector<ZrLoginSubSigInfo> subAppList;  // of the apps that the last sign-in asked for

  /// The held signatures whose bits are in the mask.
  std::vector<ZrLoginSig> getSig(std::uint32_t mask) const;
  /// Adds a signature, or replaces the one of its kind.
  void updateSig(ZrLoginSig sig);
};

struct ZrLoginUserInfo {
  std::uint32_t userUin = 0;  // the account number
  int flag = 0;
  std::string name, nick;
  int age = 0, face = 0, gender = 0;
};

}  // namespace velora
