#include "features/login/kit/LoginCipher.h"

#include <glib.h>
#include <sodium.h>

#include <algorithm>

namespace velora::login {

namespace {

constexpr std::uint32_t kDelta = 0x9E3779B9;
constexpr int kCycles = 16;
constexpr std::size_t kBlock = 8, kSalt = 2, kZeros = 7;
constexpr std::uint8_t kHeader = 0x20;  // its low three bits count the padding

struct Block {
  std::uint32_t y = 0, z = 0;
  Block operator^(Block other) const { return {y ^ other.y, z ^ other.z}; }
};

Block blockAt(ByteView bytes, std::size_t at) {
  return {static_cast<std::uint32_t>(numberAt(bytes, at, 4)),
          static_cast<std::uint32_t>(numberAt(bytes, at + 4, 4))};
}

void append(Bytes& bytes, Block block) {
  login::append(bytes, block.y);
  login::append(bytes, block.z);
}

struct Tea {
  std::uint32_t k[4];

  explicit Tea(const Key& key) {
    for (int i = 0; i < 4; ++i) k[i] = static_cast<std::uint32_t>(numberAt(key, 4 * i, 4));
  }
  Block encipher(Block b) const {
    std::uint32_t sum = 0;
    for (int i = 0; i < kCycles; ++i) {
      sum += kDelta;
      b.y += ((b.z << 4) + k[0]) ^ (b.z + sum) ^ ((b.z >> 5) + k[1]);
      b.z += ((b.y << 4) + k[2]) ^ (b.y + sum) ^ ((b.y >> 5) + k[3]);
    }
    return b;
  }
  Block decipher(Block b) const {
    std::uint32_t sum = kDelta * kCycles;
    for (int i = 0; i < kCycles; ++i) {
      b.z -= ((b.y << 4) + k[2]) ^ (b.y + sum) ^ ((b.y >> 5) + k[3]);
      b.y -= ((b.z << 4) + k[0]) ^ (b.z + sum) ^ ((b.z >> 5) + k[1]);
      sum -= kDelta;
    }
    return b;
  }
};

}  // namespace

std::uint8_t secureRandomByte(std::uint8_t low, std::uint8_t high) {
  return static_cast<std::uint8_t>(low + randombytes_uniform(high - low + 1u));
}

Key keyOf(ByteView bytes) {
  Key key{};
  std::copy_n(bytes.begin(), std::min(bytes.size(), key.size()), key.begin());
  return key;
}

Key newKey(std::uint8_t low, std::uint8_t high, const RandomByte& random) {
  Key key;
  for (auto& byte : key) byte = random(low, high);
  return key;
}

Bytes encipher(ByteView body, const Key& key, const RandomByte& random) {
  const std::size_t least = 1 + kSalt + body.size() + kZeros;
  const std::size_t padding = (kBlock - least % kBlock) % kBlock;
  Bytes plain;
  plain.reserve(least + padding);
  plain.push_back(static_cast<std::uint8_t>(kHeader + padding));
  for (std::size_t i = 0; i < padding + kSalt; ++i) plain.push_back(random(50, 127));
  append(plain, body);
  plain.resize(plain.size() + kZeros);

  const Tea tea(key);
  Bytes frame;
  frame.reserve(plain.size());
  Block lastInput, lastOutput;
  for (std::size_t at = 0; at < plain.size(); at += kBlock) {
    const Block input = blockAt(plain, at) ^ lastOutput;
    lastOutput = tea.encipher(input) ^ lastInput;
    lastInput = input;
    append(frame, lastOutput);
  }
  return frame;
}

std::optional<Bytes> decipher(ByteView frame, const Key& key) {
  if (frame.size() < 2 * kBlock || frame.size() % kBlock != 0) return {};
  const Tea tea(key);
  Bytes plain;
  plain.reserve(frame.size());
  Block lastInput, lastOutput;
  for (std::size_t at = 0; at < frame.size(); at += kBlock) {
    const Block output = blockAt(frame, at);
    lastInput = tea.decipher(output ^ lastInput);
    append(plain, lastInput ^ lastOutput);
    lastOutput = output;
  }
  const std::size_t start = 1 + (plain[0] & 7u) + kSalt;
  if (start + kZeros > plain.size()) return {};
  return Bytes(plain.begin() + static_cast<std::ptrdiff_t>(start), plain.end() - kZeros);
}

Key md5(ByteView bytes) {
  Key digest{};
  gsize length = digest.size();
  GChecksum* sum = g_checksum_new(G_CHECKSUM_MD5);
  g_checksum_update(sum, bytes.data(), static_cast<gssize>(bytes.size()));
  g_checksum_get_digest(sum, digest.data(), &length);
  g_checksum_free(sum);
  return digest;
}

std::string base64(ByteView bytes) {
  std::string text(sodium_base64_encoded_len(bytes.size(), sodium_base64_VARIANT_ORIGINAL), '\0');
  sodium_bin2base64(text.data(), text.size(), bytes.data(), bytes.size(), sodium_base64_VARIANT_ORIGINAL);
  text.pop_back();  // the closing zero
  return text;
}

std::optional<Bytes> fromBase64(std::string_view text) {
  Bytes bytes(text.size() / 4 * 3 + 3);
  std::size_t length = 0;
  if (sodium_base642bin(bytes.data(), bytes.size(), text.data(), text.size(), nullptr, &length, nullptr,
                        sodium_base64_VARIANT_ORIGINAL) != 0) {
    return {};
  }
  bytes.resize(length);
  return bytes;
}

std::uint64_t numberAt(ByteView bytes, std::size_t at, int width) {
  std::uint64_t number = 0;
  for (int i = 0; i < width; ++i) number = number << 8 | bytes[at + static_cast<std::size_t>(i)];
  return number;
}

}  // namespace velora::login
