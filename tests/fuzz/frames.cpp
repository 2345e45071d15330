// What a server may send, read as the game reads it: libFuzzer looks for bytes that harm it. docs/schema.md
// tells how to run it; ./check replays the examples in frames/.
//
// The first byte of an input chooses the reader, the others are the message. A message that can be read must
// come back the same from its own bytes.

#include <cstdio>
#include <cstdlib>

#include "base/Log.h"
#include "tables/TableExchange.h"
#include "tables/tables.schema.h"
#include "wire/Fill.h"
#include "wire/JVTUtil.h"
#include "wire/Json.h"
#include "wire/TcpJVTUtil.h"

namespace velora {
namespace {

template <class Record>
void checkComesBack(Record& record) {
  const wire::Type& type = wireType(&record);
  if (type.indicatorWidth) wire::numberAt(type, &record, type.indicatorAt) = type.current;
  wire::ByteBuffer bytes;
  if (record.encode(bytes)) return;  // an older message lacks what the current version asks for
  bytes.setPosition(0);
  Record copy;
  if (copy.decode(bytes) || bytes.available() || copy != record) {
    std::fprintf(stderr, "%s\ncomes back as\n%s\n", wire::traceLine(record).c_str(),
                 wire::traceLine(copy).c_str());
    std::abort();
  }
}

template <class Wire>
void readFrame(wire::ByteBuffer& bytes) {
  if (const auto package = FrameWrapper<Wire>().decode(&bytes)) checkComesBack(*package);
}

void readTables(wire::ByteBuffer& bytes) {
  if (const auto tables = readTableReply(bytes).tables) checkComesBack(*tables);
}

}  // namespace
}  // namespace velora

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace velora;
  traceTo() = [](const std::string&) {};
  constexpr void (*readers[])(wire::ByteBuffer&) = {readFrame<GameWire>, readFrame<PartyWire>,
                                                    readFrame<ChatWire>, readFrame<RoomWire>, readTables};
  if (size == 0) return 0;
  wire::ByteBuffer bytes(std::span(data + 1, size - 1));
  readers[data[0] % std::size(readers)](bytes);
  return 0;
}
