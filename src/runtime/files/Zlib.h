#pragma once

// Compression in the zlib form (a header, deflated data, a check sum).

#include <cstddef>
#include <cstdint>
#include <optional>

#include "runtime/files/Bytes.h"

namespace velora::rt {

Bytes deflated(ByteView bytes);

/// The bytes that were compressed. None when the data is damaged, cut off, or would grow past `largest`.
std::optional<Bytes> inflated(ByteView compressed, std::size_t largest = std::size_t{64} << 20);

/// Fills `out` with the bytes that were compressed. False when the data is damaged, or holds more or less.
bool inflateInto(std::span<std::uint8_t> out, ByteView compressed);

/// Whether the data would grow past `size`, found out without keeping what it holds.
bool growsPast(ByteView compressed, std::uint64_t size);

}  // namespace velora::rt
