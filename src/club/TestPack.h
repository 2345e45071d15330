/*
 * Builds an asset pack in memory. picture() and clip() collect entries for the index, file() joins
 * header, index and packed pixels, and open() hands the bytes to rt::Pack. file() changes nothing,
 * so more can be added afterwards and a new pack opened.
 */
#pragma once

// For tests: an asset pack of pictures that are one colour each, 30 × 100, and of clips made from them.

#include <nlohmann/json.hpp>

#include "runtime/files/Pack.h"
#include "runtime/files/Zlib.h"

namespace velora {

class TestPack {
 public:
  void picture(const std::string& name, rt::Pixel colour) {
    rt::Bytes pixels;
    for (int p = 0; p < 30 * 100; ++p) {
      // Low byte first: 0xFF112233 becomes 33, 22, 11, FF.
      for (int shift = 0; shift < 32; shift += 8)
        pixels.push_back(static_cast<std::uint8_t>(colour >> shift));
    }
    const rt::Bytes packed = rt::deflated(pixels);
    // The offset counts from the start of the packed pixels, not of the file, so the entry has to
    // be made before its own bytes are appended.
    entries_.push_back({{"kind", "picture"},
                        {"name", name},
                        {"width", 30},
                        {"height", 100},
                        {"offset", blobs_.size()},
                        {"packed", packed.size()},
                        {"size", pixels.size()}});
    blobs_.insert(blobs_.end(), packed.begin(), packed.end());
  }
  void clip(const std::string& name, int frames, nlohmann::json children) {
    entries_.push_back(
        {{"kind", "clip"}, {"name", name}, {"frames", frames}, {"children", std::move(children)}});
  }

  rt::Bytes file() const {
    const std::string index = nlohmann::json{{"entries", entries_}}.dump();
    rt::Bytes file = rt::bytesOf("VPAK");
    // Each number takes four bytes, low byte first: an index of 300 bytes gives 44, 1, 0, 0.
    for (const std::size_t number : {std::size_t{1}, index.size()}) {
      for (int shift = 0; shift < 32; shift += 8) file.push_back(static_cast<std::uint8_t>(number >> shift));
    }
    file.insert(file.end(), index.begin(), index.end());
    file.insert(file.end(), blobs_.begin(), blobs_.end());
    return file;
  }
  Ref<rt::Pack> open() const { return rt::Pack::open(std::make_shared<const rt::Bytes>(file())); }

 private:
  // An array from the start, so a pack without entries has an empty list in its index and not
  // null.
  nlohmann::json entries_ = nlohmann::json::array();
  rt::Bytes blobs_;
};

}  // namespace velora
