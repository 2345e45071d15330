#pragma once

// For tests: a pack of clips, written as the art packer writes one.

#include <string>

#include "runtime/files/Pack.h"

namespace velora::zk {

/// From the index's entries as JSON; texts and areas need no blobs.
inline rt::Pack::Bytes packFile(const std::string& entries) {
  const std::string index = R"({"entries":[)" + entries + "]}";
  rt::Pack::Bytes file{'V', 'P', 'A', 'K', 1, 0, 0, 0};
  for (int shift = 0; shift < 32; shift += 8)
    file.push_back(static_cast<std::uint8_t>(index.size() >> shift));
  file.insert(file.end(), index.begin(), index.end());
  return file;
}

/// A clip with one area that takes taps.
inline std::string areaClip(const std::string& name, int width, int height, int frames = 1,
                            const std::string& moreChildren = "") {
  return R"({"kind":"clip","name":")" + name + R"(","frames":)" + std::to_string(frames) +
         R"(,"children":[{"name":"area","area":true,"width":)" + std::to_string(width) + R"(,"height":)" +
         std::to_string(height) + "}" + moreChildren + "]}";
}

inline Ref<rt::Pack> packOf(const std::string& entries) {
  return rt::Pack::open(std::make_shared<const rt::Pack::Bytes>(packFile(entries)));
}

}  // namespace velora::zk
