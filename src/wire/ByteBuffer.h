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

/// Reads or writes one value somewhere in a buffer, whose position stays where it is. The names say the
/// width: int is 4 bytes, small 2, tiny 1.
struct JvtUtil {
  using Position = std::uint32_t;

  static void directWriteInt(ByteBuffer& buffer, Position at, std::int32_t value) {
    write(buffer, at, 4, value);
  }
  static void directWriteUint(ByteBuffer& buffer, Position at, std::uint32_t value) {
    write(buffer, at, 4, value);
  }
  static void directWriteSmallint(ByteBuffer& buffer, Position at, std::int32_t value) {
    write(buffer, at, 2, value);
  }
  static void directWriteSmalluint(ByteBuffer& buffer, Position at, std::int32_t value) {
    write(buffer, at, 2, value);
  }
  static void directWriteTinyint(ByteBuffer& buffer, Position at, std::uint32_t value) {
    write(buffer, at, 1, value);
  }
  static void directWriteTinyuint(ByteBuffer& buffer, Position at, std::uint32_t value) {
    write(buffer, at, 1, value);
  }

  static std::int32_t directReadInt(ByteBuffer& buffer, Position at) { return read(buffer, at, 4); }
  static std::uint32_t directReadUint(ByteBuffer& buffer, Position at) { return read(buffer, at, 4); }
  static std::int32_t directReadSmallint(ByteBuffer& buffer, Position at) {
    return std::int16_t(read(buffer, at, 2));
  }
  static std::int32_t directReadSmalluint(ByteBuffer& buffer, Position at) { return read(buffer, at, 2); }
  static std::int32_t directReadTinyint(ByteBuffer& buffer, Position at) {
    return std::int8_t(read(buffer, at, 1));
  }
  static std::int32_t directReadTinyuint(ByteBuffer& buffer, Position at) { return read(buffer, at, 1); }

 private:
  static void write(ByteBuffer& buffer, Position at, int width, std::uint32_t value) {
    const std::size_t position = buffer.position();
    buffer.setPosition(at);
    width == 4   ? buffer.writeUint32(value)
    : width == 2 ? buffer.writeUint16(value)
                 : buffer.writeUint8(value);
    buffer.setPosition(position);
  }
  static std::uint32_t read(ByteBuffer& buffer, Position at, int width) {
    const std::size_t position = buffer.position();
    buffer.setPosition(at);
    const std::uint32_t value = width == 4   ? buffer.readUint32()
                                : width == 2 ? buffer.readUint16()
                                             : buffer.readUint8();
    buffer.setPosition(position);
    return value;
  }
};

}  // namespace velora::wire
