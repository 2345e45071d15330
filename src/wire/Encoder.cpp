/*
 * Writes a record or union to a ByteBuffer, high byte first, led by the field descriptions in its
 * Type. Each encode() call makes one Encoder; record() walks the fields that exist at the cut
 * version and passes those that are not single plain numbers to one() or several(), which call
 * record() again for nested records. Bytes go straight into room borrowed from the buffer, which
 * learns of them only when that room is closed. Lengths and version indicators are patched over
 * bytes already written. The first error ends the walk, and what was written before it stays in
 * the buffer.
 */
#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

#include "base/Text.h"
#include "wire/Access.h"
#include "wire/ErrorMap.h"

namespace velora::wire {
namespace {

/// Always four bytes. A narrower number is shifted to the front; what follows is written over the others.
void write(std::uint8_t* at, std::uint32_t value) {
  at[0] = static_cast<std::uint8_t>(value >> 24);
  at[1] = static_cast<std::uint8_t>(value >> 16);
  at[2] = static_cast<std::uint8_t>(value >> 8);
  at[3] = static_cast<std::uint8_t>(value);
}
// The width must be 1, 2 or 4. For width 2 the shift is 16, so 0x1234 becomes 0x12340000 and
// write() stores 12 34 00 00, of which put() keeps the first two bytes.
constexpr int shiftOf(int width) {
  return 32 - 8 * width;
}

/// A large message is mostly lists whose elements hold nothing but numbers. Where each of these lies, in
/// memory and on the wire, is worked out once for a list.
class Numbers {
 public:
  Numbers(const Field& list, std::uint32_t cut)
      : areAll_(list.kind == Kind::Record ? add(*list.type, cut) : add(list, 0)) {}

  /// Whether the elements hold nothing else.
  bool areAll() const { return areAll_; }
  std::size_t size() const { return size_; }  // of an element on the wire

  /// One number of all elements after the other: so each one's place need not be looked up again.
  void write(std::uint8_t* at, const Elements& elements, std::size_t count) const {
    // With a 2-byte and a 4-byte number in each element, size_ is 6; the second number of three
    // elements then lands at bytes 2, 8 and 14. The width is a template argument so that the inner
    // loop has a fixed length.
    for (const Number& n : std::span(numbers_.data(), count_)) {
      const auto column = [&]<int width>(std::integral_constant<int, width>) {
        const char* from = elements.first + n.from;
        std::uint8_t* to = at + n.to;
        for (std::size_t i = 0; i < count; ++i, from += elements.stride, to += size_) {
          const std::uint32_t value = number(from);
          for (int byte = 0; byte < width; ++byte)
            to[byte] = static_cast<std::uint8_t>(value >> 8 * (width - 1 - byte));
        }
      };
      if (n.width == 4) column(std::integral_constant<int, 4>());
      if (n.width == 2) column(std::integral_constant<int, 2>());
      if (n.width == 1) column(std::integral_constant<int, 1>());
    }
  }

 private:
  struct Number {
    std::uint32_t from, to;
    int width;
  };

  // Refuses types with an indicator or a length, since those need a patch() for each element.
  // Fields newer than the cut are skipped, not refused. After a refusal numbers_ and size_ may be
  // half filled, so they mean something only while areAll() is true.
  bool add(const Type& type, std::uint32_t cut) {
    if (type.indicatorWidth || type.lengthAt >= 0 || type.bodyLengthAt >= 0) return false;
    cut = type.cutVersion(cut);
    return std::ranges::all_of(type.fields, [&](const Field& field) {
      return field.since > cut || (field.form == Form::One && add(field, field.offset));
    });
  }
  bool add(const Field& field, std::uint32_t from) {
    if (field.kind != Kind::Id64) return add(from, widthOf(field.kind));
    // The wire wants the high half of an id first. In memory that half lies at byte 4 on a
    // little-endian machine and at byte 0 on a big-endian one.
    constexpr int kHigh = std::endian::native == std::endian::little ? 4 : 0;
    return add(from + kHigh, 4) && add(from + 4 - kHigh, 4);
  }
  bool add(std::uint32_t from, int width) {
    // An element with more than 32 numbers, an id counting as two, is not an error: several() then
    // writes the list one element at a time.
    if (count_ == numbers_.size()) return false;
    numbers_[count_++] = {from, size_, width};
    size_ += width;
    return width > 0;
  }

  std::array<Number, 32> numbers_;
  std::size_t count_ = 0;
  std::uint32_t size_ = 0;
  // Must stay the last member: its initializer runs add(), which needs count_ and size_ to be zero
  // already.
  bool areAll_;
};

class Encoder {
 public:
  explicit Encoder(ByteBuffer& buffer) : buffer_(buffer) { open(0); }
  ~Encoder() { close(); }

  // Fields are written in the order of type.fields, so that order is the wire layout. Stops at the
  // first error, before the indicator and the length are patched.
  int record(const Type& type, const void* record, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const std::size_t start = position();
    for (const Field& field : type.fields) {
      if (field.since > cut) continue;
      const char* member = memberOf(field, record);
      if (const int width = field.form == Form::One ? widthOf(field.kind) : 0) {
        put(number(member), width);
        continue;
      }
      const std::size_t from = position();
      const int result =
          field.form == Form::One ? one(field, member, record, cut) : several(field, member, record, cut);
      if (result) return result;
      if (type.bodyLengthAt >= 0 && &field == &type.fields[type.body])
        patch(start + type.bodyLengthAt, 4, position() - from);
    }
    if (type.indicatorWidth) {
      // The indicator overwrites bytes that the fields have already produced, so it has to lie
      // wholly within them.
      if (position() < start + type.indicatorAt + type.indicatorWidth)
        return ErrorMap::ERR_NO_BUF_FOR_INDICATOR;
      patch(start + type.indicatorAt, type.indicatorWidth, cut);
    }
    if (type.lengthAt >= 0) {
      if (position() < start + type.lengthAt + 4) return ErrorMap::ERR_NO_BUF_FOR_SIZEINFO;
      // Done last, when the whole record is written. A record that starts at 10 with lengthAt 4
      // and ends at 30 gets the value 20 at position 14.
      patch(start + type.lengthAt, 4, position() - start);
    }
    return ErrorMap::NO_ERROR;
  }

  // A selector that fits no arm at this version writes nothing and is no error. A number arm is
  // sent as its bits without a look at its present flag, whereas another arm that holds no value
  // fails.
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
  // Only the Union case reads `record`, to find the selector; arm() therefore passes null for it.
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

  // The count comes from the record, the elements from the list itself. With a count of 3 and two
  // elements, both are written before the error is returned; surplus elements are left out
  // silently.
  int several(const Field& field, const void* member, const void* record, std::uint32_t cut) {
    std::size_t count;
    if (const int error = countOf(field, record, count)) return error;
    if (field.form == Form::Optional)
      return count ? this->record(*field.type, member, cut) : ErrorMap::NO_ERROR;

    const Elements elements(field, member);
    const std::size_t held = std::min(count, elements.count);
    if (const Numbers numbers(field, cut); numbers.areAll()) {
      // Numbers::write() checks no room, so all of it is reserved here in one go.
      need(held * numbers.size());
      numbers.write(at_, elements, held);
      at_ += held * numbers.size();
    } else {
      for (std::size_t i = 0; i < held; ++i) {
        if (const int result = one(field, elements[i], record, cut)) return result;
      }
    }
    if (held == count) return ErrorMap::NO_ERROR;
    if (field.kind == Kind::Text)
      put(0, 4);  // its length was reserved before the text turned out to be missing
    return ErrorMap::ERR_ARRAY_ELEMENT_UNDEFIND;
  }

  // The room includes the closing zero: with room 5, four UTF-16 units pass and five are refused,
  // leaving a length of 0 on the wire.
  int text(const std::string& text, std::uint32_t room) {
    // A text has at most as many UTF-16 units as bytes, so most need no counting.
    if (text.size() >= room && utf16Length(text) >= room) {
      put(0, 4);
      return ErrorMap::ERR_STR_SURPASS_DEFINED_SIZE;
    }
    // Four bytes of length, the text and its zero. Reserving them together keeps at_ valid for the
    // memcpy. The length counts the zero too, so "abc" goes out as 4 and takes eight bytes.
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

  // Asks for four bytes even for a narrow number, because write() always touches four.
  void put(std::uint32_t value, int width) {
    need(4);
    write(at_, value << shiftOf(width));
    at_ += width;
  }

  // The buffer is open while at_ writes into its free room. Closing tells it how much was written.

  void open(std::size_t size) {
    const std::span<std::uint8_t> room = buffer_.room(size);
    from_ = at_ = room.data();
    end_ = from_ + room.size();
  }
  // Must be followed by open() if more is to be written, or the same bytes would be counted twice.
  void close() { buffer_.advance(at_ - from_); }
  void need(std::size_t size) {
    if (static_cast<std::size_t>(end_ - at_) >= size) return;
    close();
    open(size);
  }
  std::size_t position() const { return buffer_.position() + (at_ - from_); }
  // Closes first so that the buffer's own position covers the bytes to be overwritten, then
  // borrows room afresh. The position is absolute in the buffer, not relative to the record.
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
  // Its destructor advances the buffer on return, after errors as well.
  Encoder encoder(buffer);
  return type.isUnion ? encoder.arm(type, value, select, cutVersion)
                      : encoder.record(type, value, cutVersion);
}

}  // namespace velora::wire
