#include <cstring>
#include <ranges>

#include "base/Text.h"
#include "wire/Access.h"
#include "wire/ErrorMap.h"

namespace velora::wire {
namespace {

/// How a field of a record is written.
struct Step {
  std::uint32_t offset;
  int width;  // of a number; of anything else 0
  const Field* field;
};

/// Those of the fields that exist at a version. Whoever needs them often keeps them.
auto stepsOf(const Type& type, std::uint32_t cut) {
  return type.fields | std::views::filter([cut](const Field& field) { return field.since <= cut; }) |
         std::views::transform([](const Field& field) {
           return Step{field.offset, field.form == Form::One ? widthOf(field.kind) : 0, &field};
         });
}

class Encoder {
 public:
  explicit Encoder(ByteBuffer& buffer) : buffer_(buffer) { open(0); }
  ~Encoder() { close(); }

  int record(const Type& type, const void* record, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    return this->record(type, stepsOf(type, cut), record, cut);
  }
  template <class Steps>
  int record(const Type& type, Steps&& steps, const void* record, std::uint32_t cut) {
    const std::size_t start = position(), numbers = 4 * type.fields.size();
    need(numbers);
    std::uint8_t* at = at_;  // kept at hand from number to number, which most fields are
    for (const Step step : steps) {
      const char* member = static_cast<const char*>(record) + step.offset;
      if (step.width) {
        at = write(at, number(member), step.width);
        continue;
      }
      at_ = at;
      const Field& field = *step.field;
      const bool isBody = type.bodyLengthAt >= 0 && &field == &type.fields[type.body];
      const std::size_t from = isBody ? position() : 0;
      const int result =
          field.form == Form::One ? one(field, member, record, cut) : several(field, member, record, cut);
      if (result) return result;
      if (isBody) patch(start + type.bodyLengthAt, 4, position() - from);
      need(numbers);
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
      need(held * width + 4);
      std::uint8_t* at = at_;
      for (std::size_t i = 0; i < held; ++i) at = write(at, numbers[i], width);
      at_ = at;
    } else if (field.kind == Kind::Record) {
      const std::uint32_t own = field.type->cutVersion(cut);
      auto all = stepsOf(*field.type, own);
      const std::vector<Step> steps(all.begin(), all.end());
      for (std::size_t i = 0; i < held; ++i) {
        if (int result = this->record(*field.type, steps, elements[i], own)) return result;
      }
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

  /// Takes room for four bytes whatever the width: the next one writes over those that are too many.
  static std::uint8_t* write(std::uint8_t* at, std::uint32_t value, int width) {
    value <<= 32 - 8 * width;
    at[0] = static_cast<std::uint8_t>(value >> 24);
    at[1] = static_cast<std::uint8_t>(value >> 16);
    at[2] = static_cast<std::uint8_t>(value >> 8);
    at[3] = static_cast<std::uint8_t>(value);
    return at + width;
  }
  void put(std::uint32_t value, int width) {
    need(4);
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
