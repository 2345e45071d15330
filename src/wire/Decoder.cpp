/*
 * Reads a record or union from bytes by walking its field table. decode sets a cursor at the
 * buffer's position and enters record or arm; record sends each field to one or several, which
 * come back to record and arm for nested values. Counts and selectors are taken from the record
 * being filled, so their fields must come before those that use them. The first error ends the
 * walk, and what was read until then stays in the value.
 */
#include "base/Text.h"
#include "wire/Access.h"
#include "wire/ErrorMap.h"

namespace velora::wire {
namespace {

/// Whether there is nothing to mend in a text. Quick with ASCII and Chinese.
bool isWellFormed(std::string_view text) {
  const auto* bytes = reinterpret_cast<const std::uint8_t*>(text.data());
  auto follows = [&](std::size_t i) { return (bytes[i] & 0xC0) == 0x80; };
  // The quick branch takes lead bytes E1 to EC, for which any two following bytes will do, as in
  // e9 85 92. E0 and ED allow only some second bytes, so they go to readCodePoint, which must move
  // at itself.
  for (std::size_t at = 0; at < text.size();) {
    if (bytes[at] < 0x80) {
      ++at;
    } else if (bytes[at] > 0xE0 && bytes[at] < 0xED && at + 2 < text.size() && follows(at + 1) &&
               follows(at + 2)) {
      at += 3;
    } else if (readCodePoint(text, at) == 0xFFFD) {
      return false;
    }
  }
  return true;
}

/// The fewest bytes that a value can take at a version.
std::size_t leastSize(const Field& field, std::uint32_t cut);
// Optional and Counted fields may be empty and a union may have no member, so they add nothing. A
// text takes at least its four bytes of length and the closing zero.
std::size_t leastSize(const Type& type, std::uint32_t cut) {
  cut = type.cutVersion(cut);
  std::size_t size = 0;
  for (const Field& field : type.fields) {
    if (field.since > cut || field.form == Form::Optional || field.form == Form::Counted) continue;
    size += leastSize(field, cut) * (field.form == Form::Fixed ? field.limit : 1);
  }
  return size;
}
std::size_t leastSize(const Field& field, std::uint32_t cut) {
  switch (field.kind) {
    case Kind::Id64:
      return 8;
    case Kind::Text:
      return 5;
    case Kind::Record:
      return leastSize(*field.type, cut);
    case Kind::Union:
      return 0;
    default:
      return widthOf(field.kind);
  }
}

// at_ stays between begin_ and end_, because each read compares left with its size before it
// moves.
class Decoder {
 public:
  explicit Decoder(std::span<const std::uint8_t> bytes)
      : begin_(bytes.data()), at_(begin_), end_(begin_ + bytes.size()) {}

  std::size_t used() const { return at_ - begin_; }

  int record(const Type& type, void* record, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const std::uint8_t* start = at_;
    // The version is read ahead without moving at_, so a refused message counts as unused. It
    // replaces the caller's cut, for nested values too.
    if (type.indicatorWidth) {
      const std::size_t end = type.indicatorAt + type.indicatorWidth;
      if (left() < end) return ErrorMap::ERR_PARTIAL_MSG;
      const std::uint8_t* at = start + type.indicatorAt;
      const std::uint32_t version = type.indicatorWidth == 1 ? peek<1>(at) : peek<2>(at);
      if (version < type.base || version > type.current) return ErrorMap::ERR_INVALIED_CUTOFF_VERSION;
      cut = version;
    }
    if (type.lengthAt >= 0) {
      if (left() < std::size_t(type.lengthAt) + 4) return ErrorMap::ERR_PARTIAL_MSG;
      // The length counts from the record's first byte, itself included.
      if (left() < peek<4>(start + type.lengthAt)) return ErrorMap::ERR_PARTIAL_MSG;
    }
    for (const Field& field : type.fields) {
      // A field younger than the message keeps the value it had.
      if (field.since > cut) continue;
      if (type.bodyLengthAt >= 0 && &field == &type.fields[type.body] &&
          left() < peek<4>(start + type.bodyLengthAt)) {
        return ErrorMap::ERR_PARTIAL_MSG;
      }
      char* member = memberOf(field, record);
      const int result =
          field.form == Form::One ? one(field, member, record, cut) : several(field, member, record, cut);
      if (result) return result;
    }
    return ErrorMap::NO_ERROR;
  }

  int arm(const Type& type, void* value, std::int32_t select, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const Field* arm = armOf(type, select, cut);
    // Nothing is read for such a selector, so the next bytes belong to the next field.
    if (!arm) return ErrorMap::NO_ERROR;
    char* member = memberOf(*arm, value);
    if (widthOf(arm->kind)) {
      auto& held = *reinterpret_cast<AnyNumberArm*>(member);
      const int result = one(*arm, &held.bits, nullptr, cut);
      // A failed read does not mark the number as present, nor unmark an earlier one.
      held.present |= !result;
      return result;
    }
    return one(*arm, reinterpret_cast<AnyArm*>(member)->renew(*arm->type), nullptr, cut);
  }

 private:
  int one(const Field& field, void* member, const void* record, std::uint32_t cut) {
    switch (field.kind) {
      case Kind::U8:
        return take<std::uint8_t>(member);
      case Kind::U16:
        return take<std::uint16_t>(member);
      case Kind::U32:
      case Kind::I32:
        return take<std::uint32_t>(member);
      case Kind::I8:
        return take<std::int8_t>(member);
      case Kind::I16:
        return take<std::int16_t>(member);
      case Kind::Id64: {
        // Both halves are checked at once, so a short input leaves the old value whole.
        if (left() < 8) return ErrorMap::ERR_PARTIAL_MSG;
        static_cast<UInt64*>(member)->setValue(peek<4>(at_), peek<4>(at_ + 4));
        at_ += 8;
        return ErrorMap::NO_ERROR;
      }
      case Kind::Text:
        return text(*static_cast<std::string*>(member));
      case Kind::Record:
        return this->record(*field.type, member, cut);
      case Kind::Union:
        return arm(*field.type, member, referOf(field, record), cut);
    }
    return ErrorMap::NO_ERROR;
  }

  int several(const Field& field, void* member, const void* record, std::uint32_t cut) {
    std::size_t count;
    if (const int error = countOf(field, record, count)) return error;
    if (field.form == Form::Optional)
      return count ? this->record(*field.type, member, cut) : ErrorMap::NO_ERROR;
    if (count == 0) return ErrorMap::NO_ERROR;

    // Memory is taken for no more elements than the bytes can hold, and for one that then meets the end.
    const Type& type = *field.type;
    std::size_t fitting = count;
    // With count 65535, 12 bytes left and at least 5 per element, 12 / 5 + 1 gives 3. The third
    // must run out of bytes, so a shortened loop ends with an error, not as a success.
    if (count * type.size > left()) {
      if (std::size_t least = leastSize(field, cut)) fitting = std::min(count, left() / least + 1);
    }
    const std::size_t before = Elements(field, member).count;
    char* element = static_cast<char*>(type.resize(member, std::max(before, fitting)));
    for (std::size_t i = 0; i < fitting; ++i, element += type.size) {
      if (i < before) {  // each element is a new one
        type.destroy(element);
        type.construct(element);
      }
      if (int result = one(field, element, record, cut)) {
        // If element 2 fails in a list that was empty, 3 records or 2 numbers remain. Elements
        // from before are not cut off.
        type.resize(member, std::max(before, i + (field.kind == Kind::Record)));  // a record stays, half read
        return result;
      }
    }
    return ErrorMap::NO_ERROR;
  }

  int text(std::string& text) {
    if (left() < 4) return ErrorMap::ERR_PARTIAL_MSG;
    const std::size_t size = peek<4>(at_);
    at_ += 4;
    // The size counts the closing zero, so 0 is refused and size - 1 below cannot wrap.
    if (size == 0 || size > left()) return ErrorMap::ERR_PARTIAL_MSG;
    text.assign(reinterpret_cast<const char*>(at_), size - 1);
    if (!isWellFormed(text)) text = validUtf8(text);
    at_ += size;
    return ErrorMap::NO_ERROR;
  }

  template <class Number>
  int take(void* member) {
    if (left() < sizeof(Number)) return ErrorMap::ERR_PARTIAL_MSG;
    // The cast to Number extends the sign: ff becomes 255 as U8, but 0xffffffff, -1, as I8.
    number(member) = static_cast<std::uint32_t>(static_cast<Number>(peek<sizeof(Number)>(at_)));
    at_ += sizeof(Number);
    return ErrorMap::NO_ERROR;
  }

  template <int Width>
  static std::uint32_t peek(const std::uint8_t* at) {
    std::uint32_t value = 0;
    for (int i = 0; i < Width; ++i) value = value << 8 | at[i];
    return value;
  }
  std::size_t left() const { return end_ - at_; }

  const std::uint8_t *begin_, *at_, *end_;
};

}  // namespace

int decode(const Type& type, void* value, ByteBuffer& buffer, std::uint32_t cutVersion, std::int32_t select) {
  // The position may lie past the end, where subspan is undefined; the decoder then gets no bytes.
  const std::size_t position = std::min(buffer.position(), buffer.size());
  Decoder decoder(buffer.bytes().subspan(position));
  const int result =
      type.isUnion ? decoder.arm(type, value, select, cutVersion) : decoder.record(type, value, cutVersion);
  // Set after errors too, behind the last value that was taken.
  buffer.setPosition(position + decoder.used());
  return result;
}

}  // namespace velora::wire
