#pragma once

// Files out of the game's cache; what it does not have is fetched and kept.

#include "ui/zk/QLoader.h"

namespace velora::zk {

class CachedFiles : public FileSource {
 public:
  void fetch(Scope& scope, const std::string& address, Answer answer) override;
};

}  // namespace velora::zk
