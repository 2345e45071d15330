#pragma once

// How the login service's messages and tickets are enciphered, and the encodings around that.
//
// The cipher is TEA with 16 cycles, over a frame that is padded with random bytes and whose blocks are
// chained. It has no check of its own: a frame that is deciphered under a wrong key gives other bytes.

#include <array>
#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "runtime/files/Bytes.h"

namespace velora::login {

using rt::Bytes;
using rt::ByteView;

using Key = std::array<std::uint8_t, 16>;

/// A random byte from `low` to `high`, both included.
using RandomByte = std::function<std::uint8_t(std::uint8_t low, std::uint8_t high)>;
/// One that nobody can foresee.
std::uint8_t secureRandomByte(std::uint8_t low, std::uint8_t high);

/// The first 16 bytes; missing ones are 0.
Key keyOf(ByteView bytes);
/// A new random key with bytes from `low` to `high`.
Key newKey(std::uint8_t low = 0, std::uint8_t high = 255, const RandomByte& random = secureRandomByte);

Bytes encipher(ByteView body, const Key& key, const RandomByte& random = secureRandomByte);
/// None for what can't be a frame.
std::optional<Bytes> decipher(ByteView frame, const Key& key);

Key md5(ByteView bytes);

std::string base64(ByteView bytes);
/// None for anything but padded standard Base64.
std::optional<Bytes> fromBase64(std::string_view text);

/// Whole numbers, most significant byte first.
template <std::unsigned_integral Number>
void append(Bytes& bytes, Number number) {
  for (int shift = 8 * (static_cast<int>(sizeof number) - 1); shift >= 0; shift -= 8) {
    bytes.push_back(static_cast<std::uint8_t>(number >> shift));
  }
}
inline void append(Bytes& bytes, ByteView more) {
  bytes.insert(bytes.end(), more.begin(), more.end());
}
/// The `width` bytes from `at` as a number; they must be there.
std::uint64_t numberAt(ByteView bytes, std::size_t at, int width);

}  // namespace velora::login
