#pragma once

// Protected storage for small secrets, such as a remembered password: one for each account.
//
// Each secret is an enciphered file of its own in the player's folder. The key is made at random on first use
// and lies in a file that only this user can read. Neither accounts nor secrets can be read from the files
// without it. A secret that can't be deciphered any more counts as none.

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "runtime/files/Files.h"

namespace velora::rt {

class Secrets {
 public:
  explicit Secrets(Files& files) : files_(files) {}
  ~Secrets();
  Secrets(const Secrets&) = delete;
  Secrets& operator=(const Secrets&) = delete;

  std::optional<std::string> get(std::string_view account);
  /// False when no key can be made or read; nothing is kept then.
  bool set(std::string_view account, std::string_view secret);
  void remove(std::string_view account);

 private:
  using Key = std::array<unsigned char, 32>;
  bool ready();
  Key derived(std::string_view use, std::string_view account) const;
  std::string file(std::string_view account) const;

  Files& files_;
  std::optional<Key> key_;
  Scope scope_;
};

}  // namespace velora::rt
