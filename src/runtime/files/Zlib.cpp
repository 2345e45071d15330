/*
 * Wraps zlib for data that lies whole in memory. Where the size of the result is known or bounded,
 * one call does the work; inflated() and growsPast() run a stream piece by piece, and have to end
 * it once it has begun.
 */
#include "runtime/files/Zlib.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <climits>
#include <limits>
#include <new>

namespace velora::rt {

Bytes deflated(ByteView bytes) {
  uLongf size = compressBound(bytes.size());
  Bytes out(size);
  if (compress2(out.data(), &size, bytes.data(), bytes.size(), Z_DEFAULT_COMPRESSION) != Z_OK) {
    throw std::bad_alloc();  // the only way to fail with enough room
  }
  out.resize(size);
  return out;
}

std::optional<Bytes> inflated(ByteView compressed, std::size_t largest) {
  if (compressed.size() > std::numeric_limits<uInt>::max()) return {};
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return {};
  stream.next_in = const_cast<Bytef*>(compressed.data());
  stream.avail_in = static_cast<uInt>(compressed.size());

  // One byte more than allowed tells a stream that just fits from one that goes on.
  const std::size_t room = std::min<std::size_t>(largest, std::numeric_limits<uInt>::max() - 1) + 1;
  // A first guess, doubled as needed: 100 bytes begin with room for 400, then 800, never more than
  // room.
  Bytes out(std::min(room, std::max<std::size_t>(compressed.size() * 4, 256)));
  int result = Z_OK;
  while (true) {
    // Worked out anew in each round, because resize() may have moved the buffer.
    stream.next_out = out.data() + stream.total_out;
    stream.avail_out = static_cast<uInt>(out.size() - stream.total_out);
    result = inflate(&stream, Z_NO_FLUSH);
    // Z_OK with room left over means that the input ran out before the stream ended.
    if (result != Z_OK || stream.avail_out > 0 || out.size() == room) break;
    out.resize(std::min(room, out.size() * 2));
  }
  const std::size_t size = stream.total_out;
  inflateEnd(&stream);
  // Only Z_STREAM_END tells that the data was complete and its check sum right.
  if (result != Z_STREAM_END || size > largest) return {};
  out.resize(size);
  return out;
}

bool inflateInto(std::span<std::uint8_t> out, ByteView compressed) {
  uLongf size = out.size();
  // uncompress() also succeeds with fewer bytes than fit, hence the second comparison.
  return ::uncompress(out.data(), &size, compressed.data(), compressed.size()) == Z_OK && size == out.size();
}

bool growsPast(ByteView compressed, std::uint64_t size) {
  constexpr std::uint64_t kMostOfAByte = 1032;  // that deflated data can grow to
  // Settles small data without inflating: 10 bytes give 10320 at most.
  if (compressed.size() * kMostOfAByte <= size) return false;
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return true;
  std::array<Bytef, 32768> out;
  stream.next_in = const_cast<Bytef*>(compressed.data());
  stream.avail_in = static_cast<uInt>(std::min<std::size_t>(compressed.size(), UINT_MAX));
  int result = Z_OK;
  while (result == Z_OK && stream.total_out <= size) {
    stream.next_out = out.data();
    stream.avail_out = out.size();
    result = inflate(&stream, Z_NO_FLUSH);
  }
  inflateEnd(&stream);
  return stream.total_out > size;
}

}  // namespace velora::rt
