/*
 * Opens site and path joined as they stand, so one of them must bring the slash between.
 */
#include "shell/WebPage.h"

#include "runtime/Runtime.h"
#include "shell/GameUtil.h"

namespace velora {

void openPage(const std::string& site, const std::string& path) {
  if (!site.starts_with("https://")) return GameUtil::showUIOK("敬请期待");
  rt::Runtime::current().native().openAddress(site + path);
}

}  // namespace velora
