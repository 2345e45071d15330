/*
 * Moves an id through a buffer as two 32-bit halves, the high one first.
 */
#include "wire/UInt64.h"

#include "wire/ErrorMap.h"

namespace velora::wire {

int UInt64::encode(ByteBuffer& buffer) const {
  buffer.writeUint32(high());
  buffer.writeUint32(low());
  return ErrorMap::NO_ERROR;
}

int UInt64::decode(ByteBuffer& buffer) {
  if (buffer.available() < size) return ErrorMap::ERR_PARTIAL_MSG;
  // Read in a statement of its own: arguments are evaluated in no specified order, so two reads
  // inside the call could swap the halves.
  const std::uint32_t high = buffer.readUint32();
  setValue(high, buffer.readUint32());
  return ErrorMap::NO_ERROR;
}

}  // namespace velora::wire
