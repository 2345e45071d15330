#pragma once

// Whom the player does not want to hear of in the chat. The server keeps the list, tells it at sign-in, and
// stops what these people send.

#include <algorithm>
#include <cstdint>
#include <vector>

namespace cspkg {
struct CSBlackList;
}

namespace velora {

class ChatBlacklistMgr {
 public:
  static constexpr std::size_t MAX_NUM = 100;

  void initList(const cspkg::CSBlackList& told);

  // What the server has confirmed.
  void addToBlackList(std::uint32_t uin) {
    if (!has(uin)) blackList_.push_back(uin);
  }
  void rmvFromBlackList(std::uint32_t uin) { std::erase(blackList_, uin); }

  bool has(std::uint32_t uin) const { return std::ranges::find(blackList_, uin) != blackList_.end(); }
  /// In the order in which they were added.
  const std::vector<std::uint32_t>& getBlackList() const { return blackList_; }

 private:
  std::vector<std::uint32_t> blackList_;
};

}  // namespace velora
