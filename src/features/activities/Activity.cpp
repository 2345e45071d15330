/*
 * Decides by the server's clock whether a dated event is on, throughout its span or only in a part
 * that recurs.
 */
#include "features/activities/Activity.h"

#include "app/TimeUtil.h"
#include "base/Log.h"

namespace velora {

bool Activity::isActive() const {
  const std::int64_t start = TimeUtil::getTimeByDesc(startTime), end = TimeUtil::getTimeByDesc(endTime);
  if (start == 0) trace("wrong start time!");
  if (end == 0) trace("wrong end time!");
  const std::int64_t now = TimeUtil::getServerTime();
  if (start == 0 || end == 0 || now < start || now > end) return false;
  // With a day's interval and 660'000 ms, a start at 21:00:00 gives parts up to 21:11:00, that
  // moment included.
  return interval == 0 || (now - start) % interval <= lastTime;
}

}  // namespace velora
