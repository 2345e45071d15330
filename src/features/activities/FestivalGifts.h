#pragma once

// The gifts of Mid-Autumn and of the National Day. No button of this edition asks for them.

#include "features/activities/Activity.h"
#include "shell/Act.h"

namespace velora {

class MidAutumnActivity : public Activity {
 public:
  MidAutumnActivity() : Activity("2012-09-28 12:00:00", "2012-10-12 23:59:59") {}

  /// Whether the gift is still to be had: UI_MIDAUTUMN_UPDATE tells, with a bool.
  void getGiftStatus();
  /// Fetches it: a poet who stays for some days.
  void reqGetGift();

 private:
  Busy claiming_;
  Scope scope_;
};

class NationalDayActivity : public Activity {
 public:
  NationalDayActivity() : Activity("2012-10-01 12:00:00", "2012-10-07 23:59:59") {}

  /// Where the player stands with the gifts: UI_NATIONAL_UPDATE tells.
  void getGiftInfo();
  std::uint32_t lastPos = 0;     // of the last gift, from 1; 0 before the answer
  std::int64_t lastGetTime = 0;  // ms

 private:
  Scope scope_;
};

}  // namespace velora
