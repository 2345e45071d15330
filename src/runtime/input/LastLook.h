#pragma once

// When the window last knew all that the person had done. While a frame takes long nobody looks: a press that
// comes to light after it may have been made at any moment since, before what lies there now could be seen.

#include <cstdint>
#include <optional>

namespace velora::rt {

struct LastLook {
  static inline std::optional<std::int64_t> at;  // none where no window runs
};

}  // namespace velora::rt
