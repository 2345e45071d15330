/*
 * Passes a request on to the shared loader and ties completion, failure and progress to the
 * caller's scope.
 */
#include "ui/zk/CachedFiles.h"

#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"

namespace velora::zk {

void CachedFiles::fetch(Scope& scope, const std::string& address, Answer answer) {
  const LoaderInfo info = MobileLoaderManager::getBinaryLoader(scope, address, answer.complete);
  MobileLoaderManager::onFailed(scope, address,
                                [address, failed = answer.failed] { failed("load error: " + address); });
  rt::Runtime::current().frameEnd.listen(
      scope, [info, told = std::int64_t{0}, progress = answer.progress]() mutable {
        // Keeps the last count told, starting from 0, so progress is sent only in frames in which
        // the number of loaded bytes has changed.
        if (std::exchange(told, info->getbytesLoaded()) != info->getbytesLoaded()) {
          progress({info->getbytesLoaded(), info->getbytesTotal()});
        }
      });
}

}  // namespace velora::zk
