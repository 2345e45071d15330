#pragma once

// Bytes with a position that reading and writing share. Numbers are big-endian.
//
// A write at the position overwrites or appends. The position may be moved past the last byte; the next write
// there fills the gap with zeros. Reading past the end gives 0.

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace velora::wire {

class ByteBuffer {
 public:
  ByteBuffer() = default;
  explicit ByteBuffer(std::vector<std::uint8_t> bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) {}
  explicit ByteBuffer(std::span<const std::uint8_t> bytes)
      : ByteBuffer(std::vector<std::uint8_t>(bytes.begin(), bytes.end())) {}

  std::span<const std::uint8_t> bytes() const { return {bytes_.data(), size_}; }
  std::size_t size() const { return size_; }
  std::size_t position() const { return position_; }
  void setPosition(std::size_t position) { position_ = position; }
  /// From the position to the end.
  std::size_t available() const { return position_ < size_ ? size_ - position_ : 0; }
  /// No bytes, position 0. Keeps the memory for the next message.
  void clear() { size_ = position_ = 0; }

  std::uint8_t readUint8() { return static_cast<std::uint8_t>(read(1)); }
  std::uint16_t readUint16() { return static_cast<std::uint16_t>(read(2)); }
  std::uint32_t readUint32() { return read(4); }
  void writeUint8(std::uint32_t value) { write(value, 1); }
  void writeUint16(std::uint32_t value) { write(value, 2); }
  void writeUint32(std::uint32_t value) { write(value, 4); }

  // For the codec, which writes many small values in a row: room for `size` more bytes behind the position,
  // and how many of them were used.
  std::span<std::uint8_t> room(std::size_t size);
  void advance(std::size_t used) {
    position_ += used;
    if (position_ > size_) size_ = position_;
  }

 private:
  std::uint32_t read(int width);
  void write(std::uint32_t value, int width);

  std::vector<std::uint8_t> bytes_;  // size_ of them count, the others wait to be written
  std::size_t size_ = 0;
  std::size_t position_ = 0;
};

}  // namespace velora::wire
