/*
 * Reaches a number at an absolute offset without disturbing sequential use of the buffer, for
 * instance to fill in a length once the bytes it counts are written. The public functions differ
 * in width and sign only and hand over to `write` and `read`. These two remember the position,
 * jump to the offset, move the bytes and jump back.
 */
#pragma once

// Reads or writes one big-endian value somewhere in a buffer, whose position stays where it is. The names say
// the width: int is 4 bytes, small 2, tiny 1.

#include "wire/ByteBuffer.h"

namespace velora::wire {

struct JvtUtil {
  using Position = std::uint32_t;

  static void directWriteInt(ByteBuffer& buffer, Position at, std::int32_t value) {
    // A negative value becomes its two's complement on the way to `write`: -1 goes out as ff ff ff
    // ff, and directReadInt turns that back into -1.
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
    // The cast restores the sign, since `read` answers an unsigned number: the bytes ff fe arrive
    // as 65534 and become -2. directReadSmalluint leaves them at 65534.
    return std::int16_t(read(buffer, at, 2));
  }
  static std::int32_t directReadSmalluint(ByteBuffer& buffer, Position at) { return read(buffer, at, 2); }
  static std::int32_t directReadTinyint(ByteBuffer& buffer, Position at) {
    // One byte is widened with its sign as well: ff is 255 from `read` and -1 here.
    return std::int8_t(read(buffer, at, 1));
  }
  static std::int32_t directReadTinyuint(ByteBuffer& buffer, Position at) { return read(buffer, at, 1); }

 private:
  static void write(ByteBuffer& buffer, Position at, int width, std::uint32_t value) {
    const std::size_t position = buffer.position();
    buffer.setPosition(at);
    // A width other than 4 or 2 is taken as 1.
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
    // The value is kept in a local, because the position must be put back after reading and before
    // returning.
    return value;
  }
};

}  // namespace velora::wire
