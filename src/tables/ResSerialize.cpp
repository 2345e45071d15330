/*
 * Turns a table into bytes and back, row by row, with the wire descriptor of its row type, so that
 * no code here knows a particular table. Both directions handle the two single values first, since
 * these have no entry in ResTable. Damage costs only the rows from the first bad one on: writing
 * corrects the count, while reading leaves ResNum as it was stored.
 */
#include "tables/ResSerialize.h"

#include "base/Log.h"
#include "tables/tables.schema.h"

namespace velora {

namespace {
bool isValue(std::string_view resType) {
  return resType == ResTypeDef::RES_VER || resType == ResTypeDef::RES_TIME;
}
}  // namespace

ResSerialize& ResSerialize::instance() {
  static ResSerialize serialize;
  return serialize;
}

std::optional<std::vector<std::uint8_t>> ResSerialize::srlzRes(std::string_view resType,
                                                               const ResObject& resData,
                                                               std::uint32_t resCount) {
  wire::ByteBuffer buffer;
  if (isValue(resType)) {
    buffer.writeUint32(resData.value.value_or(0));
    return std::vector(buffer.bytes().begin(), buffer.bytes().end());
  }
  const ResTable* table = ResTable::find(resType);
  if (!table) return std::nullopt;
  if (!resData.rows || resCount == 0) {
    trace("srlzResObject error : ", table->writeLabel, " !resObject || 0 == resCount");
    return std::nullopt;
  }
  std::size_t held = 0;
  const wire::Type& row = table->row();
  // The rows are untyped here: view() gives the first one and puts their number into held, and
  // row.size is the step from one to the next.
  const char* rows = static_cast<const char*>(row.view(resData.rows, held));
  if (resCount > held) {
    trace("srlzResObject error : ", table->writeLabel, " resCount > resObjVec.length");
    resCount = static_cast<std::uint32_t>(held);
  }
  buffer.writeUint32(resCount);
  // Marks the end of the last row that was written whole. If the third row fails (i = 2), the
  // count at the start becomes 2 and the bytes are cut after the second row, which drops whatever
  // the failed one left behind.
  std::size_t whole = buffer.size();
  for (std::uint32_t i = 0; i < resCount; ++i) {
    if (wire::encode(row, rows + i * row.size, buffer, 0)) {
      trace("srlzResObject error : ", table->writeLabel, " encode error");
      wire::JvtUtil::directWriteUint(buffer, 0, i);
      break;
    }
    whole = buffer.size();
  }
  return std::vector(buffer.bytes().begin(), buffer.bytes().begin() + static_cast<std::ptrdiff_t>(whole));
}

std::optional<ResEntry> ResSerialize::deSrzRes(std::string_view resType, std::vector<std::uint8_t> bytes,
                                               ResSet holder) {
  wire::ByteBuffer buffer(std::move(bytes));
  if (isValue(resType)) return ResEntry{.ResData = {.value = buffer.readUint32()}};
  const ResTable* table = ResTable::find(resType);
  if (!table) return std::nullopt;

  ResEntry entry{.holder = holder ? std::move(holder) : std::make_shared<cspkg::CSResourceRsp>()};
  // Points into the set that entry.holder owns, so the rows live only as long as someone holds
  // that set.
  void* rows = table->rows(*entry.holder);
  entry.ResData = {.table = table, .rows = rows};
  bool complete = buffer.available() >= 4;
  if (complete) entry.ResNum = buffer.readUint32();
  const wire::Type& row = table->row();
  // With a stored count of 10 and bytes for 3 rows, the fourth round makes room for a row, finds
  // no bytes and shrinks the list to 3 again; ResNum stays 10. Growing the list can move it, so
  // its start is fetched anew each round.
  for (std::uint32_t i = 0; complete && i < entry.ResNum; ++i) {
    // The count comes from a file, so that each row is read before there is room for the next.
    char* first = static_cast<char*>(row.resize(rows, i + 1));
    if (buffer.available() == 0 || wire::decode(row, first + i * row.size, buffer, 0)) {
      row.resize(rows, i);
      complete = false;
    }
  }
  if (!complete) trace("deSrzResObj error : ", table->readLabel, " encode error");
  return entry;
}

}  // namespace velora
