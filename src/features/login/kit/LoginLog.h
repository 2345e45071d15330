#pragma once

// The login kit's log: what happened at sign-ins, one stamped line for each event, for whoever helps a player
// that can't get in. Accounts stand in it, so only this user can read it; passwords, tickets, keys and the
// service's replies never do.
//
// At 1 MB the log becomes "ZrLoginSDK.old.log", in place of the one before, and a new one begins. A line that
// can't be written is lost.

#include <cstdint>
#include <sstream>
#include <string>

#include "runtime/files/Files.h"
#include "runtime/time/Clock.h"

namespace velora::login {

class LoginLog {
 public:
  static constexpr std::uintmax_t kLargest = 1 << 20;

  /// `head` stands before every text.
  LoginLog(const rt::Files& files, const rt::Clock& clock, std::string head);

  template <class... Parts>
  void line(const Parts&... parts) const {
    std::ostringstream text;
    (text << ... << parts);
    write(text.str());
  }

 private:
  void write(const std::string& text) const;

  const rt::Clock& clock_;
  const std::string head_;
  const std::filesystem::path file_, old_;
};

}  // namespace velora::login
