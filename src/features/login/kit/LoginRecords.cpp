#include "features/login/kit/LoginRecords.h"

#include <algorithm>

namespace velora {

std::vector<ZrLoginSig> ZrLoginSigInfo::getSig(std::uint32_t mask) const {
  std::vector<ZrLoginSig> found;
  std::copy_if(sigList.begin(), sigList.end(), std::back_inserter(found),
               [mask](const ZrLoginSig& sig) { return mask >> sig.id & 1; });
  return found;
}

void ZrLoginSigInfo::updateSig(ZrLoginSig sig) {
  const auto held = std::find_if(sigList.begin(), sigList.end(),
                                 [&](const ZrLoginSig& other) { return other.id == sig.id; });
  if (held == sigList.end()) {
    sigList.push_back(std::move(sig));
  } else {
    *held = std::move(sig);
  }
}

}  // namespace velora
