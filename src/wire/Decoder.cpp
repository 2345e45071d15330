#include <bit>
#include <cstring>

#include "base/Text.h"
#include "wire/Access.h"
#include "wire/ErrorMap.h"

namespace velora::wire {
namespace {

/// Whether a text is plain ASCII, as most are.
bool isAscii(const std::uint8_t* at, std::size_t size) {
  std::uint64_t high = 0;
  for (; size >= 8; at += 8, size -= 8) {
    std::uint64_t eight;
    std::memcpy(&eight, at, 8);
    high |= eight;
  }
  while (size > 0) high |= at[--size];
  return (high & 0x8080808080808080) == 0;
}

/// The fewest bytes that a value can take at a version.
std::size_t leastSize(const Field& field, std::uint32_t cut);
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

class Decoder {
 public:
  explicit Decoder(std::span<const std::uint8_t> bytes)
      : begin_(bytes.data()), at_(begin_), end_(begin_ + bytes.size()) {}

  std::size_t used() const { return at_ - begin_; }

  int record(const Type& type, void* record, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const std::uint8_t* start = at_;
    if (type.indicatorWidth) {
      const std::size_t end = type.indicatorAt + type.indicatorWidth;
      if (left() < end) return ErrorMap::ERR_PARTIAL_MSG;
      const std::uint32_t version = peek(start + type.indicatorAt, type.indicatorWidth);
      if (version < type.base || version > type.current) return ErrorMap::ERR_INVALIED_CUTOFF_VERSION;
      cut = version;
    }
    if (type.lengthAt >= 0) {
      if (left() < std::size_t(type.lengthAt) + 4) return ErrorMap::ERR_PARTIAL_MSG;
      if (left() < peek(start + type.lengthAt, 4)) return ErrorMap::ERR_PARTIAL_MSG;
    }
    for (const Field& field : type.fields) {
      if (field.since > cut) continue;
      if (type.bodyLengthAt >= 0 && &field == &type.fields[type.body] &&
          left() < peek(start + type.bodyLengthAt, 4)) {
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
    if (!arm) return ErrorMap::NO_ERROR;
    char* member = memberOf(*arm, value);
    if (widthOf(arm->kind)) {
      auto& held = *reinterpret_cast<AnyNumberArm*>(member);
      const int result = one(*arm, &held.bits, nullptr, cut);
      held.present |= !result;
      return result;
    }
    return one(*arm, reinterpret_cast<AnyArm*>(member)->renew(*arm->type), nullptr, cut);
  }

 private:
  int one(const Field& field, void* member, const void* record, std::uint32_t cut) {
    switch (field.kind) {
      case Kind::U8:
        return take(member, 1, [](std::uint32_t v) { return v; });
      case Kind::U16:
        return take(member, 2, [](std::uint32_t v) { return v; });
      case Kind::U32:
      case Kind::I32:
        return take(member, 4, [](std::uint32_t v) { return v; });
      case Kind::I8:
        return take(member, 1, [](std::uint32_t v) { return std::uint32_t(std::int8_t(v)); });
      case Kind::I16:
        return take(member, 2, [](std::uint32_t v) { return std::uint32_t(std::int16_t(v)); });
      case Kind::Id64: {
        if (left() < 8) return ErrorMap::ERR_PARTIAL_MSG;
        static_cast<UInt64*>(member)->setValue(peek(at_, 4), peek(at_ + 4, 4));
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
    std::size_t count = field.limit;
    if (field.form != Form::Fixed) {
      const std::int32_t refer = referOf(field, record);
      if (refer < 0) return ErrorMap::ERR_MINUS_REFER_VALUE;
      if (static_cast<std::uint32_t>(refer) > field.limit) return ErrorMap::ERR_REFER_BIGGER_THAN_COUNT;
      count = refer;
    }
    if (field.form == Form::Optional)
      return count ? this->record(*field.type, member, cut) : ErrorMap::NO_ERROR;
    if (count == 0) return ErrorMap::NO_ERROR;

    // Memory is taken for no more elements than the bytes can hold, and for one that then meets the end.
    const Type& type = *field.type;
    std::size_t fitting = count;
    if (count * type.size > 4096 || widthOf(field.kind)) {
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
        type.resize(member, std::max(before, i + (field.kind == Kind::Record)));  // a record stays, half read
        return result;
      }
    }
    return ErrorMap::NO_ERROR;
  }

  int text(std::string& text) {
    if (left() < 4) return ErrorMap::ERR_PARTIAL_MSG;
    const std::size_t size = peek(at_, 4);
    at_ += 4;
    if (size == 0 || size > left()) return ErrorMap::ERR_PARTIAL_MSG;
    text.assign(reinterpret_cast<const char*>(at_), size - 1);
    if (!isAscii(at_, size - 1)) text = validUtf8(text);
    at_ += size;
    return ErrorMap::NO_ERROR;
  }

  template <class Extend>
  int take(void* member, std::size_t width, Extend extend) {
    if (left() < width) return ErrorMap::ERR_PARTIAL_MSG;
    number(member) = extend(peek(at_, width));
    at_ += width;
    return ErrorMap::NO_ERROR;
  }

  static std::uint32_t peek(const std::uint8_t* at, std::size_t width) {
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < width; ++i) value = value << 8 | at[i];
    return value;
  }
  std::size_t left() const { return end_ - at_; }

  const std::uint8_t *begin_, *at_, *end_;
};

}  // namespace

int decode(const Type& type, void* value, ByteBuffer& buffer, std::uint32_t cutVersion, std::int32_t select) {
  const std::size_t position = std::min(buffer.position(), buffer.size());
  Decoder decoder(buffer.bytes().subspan(position));
  const int result =
      type.isUnion ? decoder.arm(type, value, select, cutVersion) : decoder.record(type, value, cutVersion);
  buffer.setPosition(position + decoder.used());
  return result;
}

}  // namespace velora::wire
