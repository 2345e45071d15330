#include <cstring>

#include "base/Text.h"
#include "wire/Access.h"
#include "wire/ErrorMap.h"

namespace velora::wire {
namespace {

class Encoder {
 public:
  explicit Encoder(ByteBuffer& buffer) : buffer_(buffer) { open(0); }
  ~Encoder() { close(); }

  int record(const Type& type, const void* record, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const std::size_t start = position();
    std::uint8_t* at = at_;  // kept at hand from number to number, which most fields are
    for (const Field& field : type.fields) {
      if (field.since > cut) continue;
      const char* member = memberOf(field, record);
      if (field.form == Form::One && widthOf(field.kind)) {
        if (end_ - at < 4) {
          at_ = at;
          need(4);
          at = at_;
        }
        at = write(at, number(member), widthOf(field.kind));
        continue;
      }
      at_ = at;
      const bool isBody = type.bodyLengthAt >= 0 && &field == &type.fields[type.body];
      const std::size_t from = isBody ? position() : 0;
      const int result =
          field.form == Form::One ? one(field, member, record, cut) : several(field, member, record, cut);
      if (result) return result;
      if (isBody) patch(start + type.bodyLengthAt, 4, position() - from);
      at = at_;
    }
    at_ = at;
    if (type.indicatorWidth) {
      if (position() < start + type.indicatorAt + type.indicatorWidth)
        return ErrorMap::ERR_NO_BUF_FOR_INDICATOR;
      patch(start + type.indicatorAt, type.indicatorWidth, cut);
    }
    if (type.lengthAt >= 0) {
      if (position() < start + type.lengthAt + 4) return ErrorMap::ERR_NO_BUF_FOR_SIZEINFO;
      patch(start + type.lengthAt, 4, position() - start);
    }
    return ErrorMap::NO_ERROR;
  }

  int arm(const Type& type, const void* value, std::int32_t select, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const Field* arm = armOf(type, select, cut);
    if (!arm) return ErrorMap::NO_ERROR;
    const char* member = memberOf(*arm, value);
    if (widthOf(arm->kind))
      return one(*arm, &reinterpret_cast<const AnyNumberArm*>(member)->bits, nullptr, cut);
    const void* held = reinterpret_cast<const AnyArm*>(member)->value();
    return held ? one(*arm, held, nullptr, cut) : ErrorMap::ERR_REFERENCE_IS_NULL;
  }

 private:
  int one(const Field& field, const void* member, const void* record, std::uint32_t cut) {
    switch (field.kind) {
      case Kind::Id64:
        id(*static_cast<const UInt64*>(member));
        break;
      case Kind::Text:
        return text(*static_cast<const std::string*>(member), field.room);
      case Kind::Record:
        return this->record(*field.type, member, cut);
      case Kind::Union:
        return arm(*field.type, member, referOf(field, record), cut);
      default:
        put(number(member), widthOf(field.kind));
    }
    return ErrorMap::NO_ERROR;
  }

  int several(const Field& field, const void* member, const void* record, std::uint32_t cut) {
    std::size_t count;
    if (const int error = countOf(field, record, count)) return error;
    if (field.form == Form::Optional)
      return count ? this->record(*field.type, member, cut) : ErrorMap::NO_ERROR;

    const Elements elements(field, member);
    const std::size_t held = std::min(count, elements.count);
    if (const int width = widthOf(field.kind)) {
      const auto* numbers = reinterpret_cast<const std::uint32_t*>(elements.first);
      need(held * width);
      std::uint8_t* at = at_;
      for (std::size_t i = 0; i < held; ++i) at = write(at, numbers[i], width);
      at_ = at;
    } else {
      for (std::size_t i = 0; i < held; ++i) {
        if (int result = one(field, elements[i], record, cut)) return result;
      }
    }
    if (held == count) return ErrorMap::NO_ERROR;
    if (field.kind == Kind::Text)
      put(0, 4);  // its length was reserved before the text turned out to be missing
    return ErrorMap::ERR_ARRAY_ELEMENT_UNDEFIND;
  }

  int text(const std::string& text, std::uint32_t room) {
    // A text has at most as many UTF-16 units as bytes, so most need no counting.
    if (text.size() >= room && utf16Length(text) >= room) {
      put(0, 4);
      return ErrorMap::ERR_STR_SURPASS_DEFINED_SIZE;
    }
    need(text.size() + 5);
    put(static_cast<std::uint32_t>(text.size() + 1), 4);
    std::memcpy(at_, text.data(), text.size());
    at_ += text.size();
    *at_++ = 0;
    return ErrorMap::NO_ERROR;
  }

  void id(const UInt64& id) {
    put(id.high(), 4);
    put(id.low(), 4);
  }

  static std::uint8_t* write(std::uint8_t* at, std::uint32_t value, int width) {
    if (width == 4) {
      at[0] = static_cast<std::uint8_t>(value >> 24);
      at[1] = static_cast<std::uint8_t>(value >> 16);
      at[2] = static_cast<std::uint8_t>(value >> 8);
      at[3] = static_cast<std::uint8_t>(value);
    } else if (width == 2) {
      at[0] = static_cast<std::uint8_t>(value >> 8);
      at[1] = static_cast<std::uint8_t>(value);
    } else {
      at[0] = static_cast<std::uint8_t>(value);
    }
    return at + width;
  }
  void put(std::uint32_t value, int width) {
    need(width);
    at_ = write(at_, value, width);
  }

  // The buffer is open while at_ writes into its free room. Closing tells it how much was written.

  void open(std::size_t size) {
    const std::span<std::uint8_t> room = buffer_.room(size);
    from_ = at_ = room.data();
    end_ = from_ + room.size();
  }
  void close() { buffer_.advance(at_ - from_); }
  void need(std::size_t size) {
    if (static_cast<std::size_t>(end_ - at_) >= size) return;
    close();
    open(size);
  }
  std::size_t position() const { return buffer_.position() + (at_ - from_); }
  void patch(std::size_t position, int width, std::size_t value) {
    close();
    if (width == 1) JvtUtil::directWriteTinyuint(buffer_, position, value);
    if (width == 2) JvtUtil::directWriteSmalluint(buffer_, position, value);
    if (width == 4) JvtUtil::directWriteUint(buffer_, position, value);
    open(0);
  }

  ByteBuffer& buffer_;
  std::uint8_t *from_ = nullptr, *at_ = nullptr, *end_ = nullptr;
};

}  // namespace

int encode(const Type& type, const void* value, ByteBuffer& buffer, std::uint32_t cutVersion,
           std::int32_t select) {
  Encoder encoder(buffer);
  return type.isUnion ? encoder.arm(type, value, select, cutVersion)
                      : encoder.record(type, value, cutVersion);
}

}  // namespace velora::wire
