/*
 * Words the time left on a rented thing and the notice about those that went back.
 */
#include "app/Rented.h"

#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"

namespace velora {

std::string Rented::timeLeft(std::uint32_t end, const std::string& word) {
  const std::int64_t now = TimeUtil::getServerSeconds();
  // At now == end it is not over yet: the countdown gets 0 and gives "<1秒".
  return isOver(end, now) ? "已过期" : word + TimeUtil::getFormatedCountDown(end - now, 1);
}

void Rented::tellOver(const std::vector<std::string>& names) {
  if (names.empty()) return;
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : "、") + name;
  InterfaceMgr::g_boxes->say(all + "的使用期限到了，已经收走。");
}

}  // namespace velora
