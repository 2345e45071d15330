#include "core/FrameCutter.h"

#include <utility>

namespace velora {

bool FrameCutter::take(rt::ByteView bytes, const std::function<void(rt::ByteView)>& frame) {
  constexpr std::size_t kHead = 5;
  kept_.insert(kept_.end(), bytes.begin(), bytes.end());
  rt::Bytes all = std::exchange(kept_, {});
  std::vector<rt::ByteView> frames;
  std::size_t at = 0;
  bool sound = true;
  while (all.size() - at > kHead) {
    const std::uint32_t length = std::uint32_t{all[at + 1]} << 24 | std::uint32_t{all[at + 2]} << 16 |
                                 std::uint32_t{all[at + 3]} << 8 | all[at + 4];
    sound = length >= kShortest && length <= kLongest;
    if (!sound || all.size() - at < length) break;
    frames.emplace_back(all.data() + at, length);
    at += length;
  }
  if (at == 0) {
    kept_ = std::move(all);  // a long frame is not copied anew with each of its parts
  } else {
    kept_.assign(all.begin() + static_cast<std::ptrdiff_t>(at), all.end());
  }
  // From here on only what is local counts: a frame may end the connection, and this cutter with it.
  for (const rt::ByteView& whole : frames) frame(whole);
  return sound;
}

}  // namespace velora
