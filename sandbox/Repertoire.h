#pragma once

// What one of the world's people finds to say, or a few of them together: all of it, in an order of chance,
// before anything comes again, and nothing twice in a row.

#include <algorithm>
#include <span>
#include <vector>

namespace velora::sandbox {

class Repertoire {
 public:
  template <class Dice>
  const char* next(std::span<const char* const> lines, Dice& dice) {
    if (left_.empty()) {
      left_.assign(lines.begin(), lines.end());
      std::ranges::shuffle(left_, dice);
      if (left_.back() == last_) std::swap(left_.front(), left_.back());
    }
    last_ = left_.back();
    left_.pop_back();
    return last_;
  }

 private:
  std::vector<const char*> left_;
  const char* last_ = nullptr;
};

}  // namespace velora::sandbox
