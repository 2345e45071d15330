/*
 * Moves big-endian numbers in and out at the shared position, growing the bytes before a write.
 */
#include "wire/ByteBuffer.h"

#include <algorithm>

namespace velora::wire {

std::span<std::uint8_t> ByteBuffer::room(std::size_t size) {
  if (position_ + size > bytes_.size()) {
    bytes_.resize(std::max({position_ + size, bytes_.size() * 2, std::size_t{256}}));
  }
  // clear keeps the old bytes, so they would show up again in the gap without this.
  if (position_ > size_) std::fill(bytes_.begin() + size_, bytes_.begin() + position_, std::uint8_t{0});
  return {bytes_.data() + position_, bytes_.size() - position_};
}

std::uint32_t ByteBuffer::read(int width) {
  std::uint32_t value = 0;
  for (int i = 0; i < width; ++i, ++position_) {
    // With 01 02 left, four bytes read as 0x01020000, and the position still moves by four.
    value = value << 8 | (position_ < size_ ? bytes_[position_] : 0);
  }
  return value;
}

void ByteBuffer::write(std::uint32_t value, int width) {
  std::uint8_t* at = room(width).data();
  for (int i = width; i-- > 0; value >>= 8) at[i] = static_cast<std::uint8_t>(value);
  advance(width);
}

}  // namespace velora::wire
