/*
 * Fills a record or union with repeatable pseudo-random values, so that the same Fill gives the
 * same contents. Filler walks the fields through value(), member() and one(), which returns to
 * value() for nested records. All of them draw on the single state next_, so a change in the order
 * of calls changes the values that follow.
 */
#include "wire/Fill.h"

#include "wire/Access.h"

namespace velora::wire {
namespace {

class Filler {
 public:
  explicit Filler(const Fill& how) : how_(how), next_(how.seed) {}

  std::int32_t value(const Type& type, void* value, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    if (type.isUnion) {
      // The index wraps round: arm 5 of a union with three arms picks the one at index 2.
      const std::int32_t select = type.fields[how_.arm % type.fields.size()].selector;
      arm(type, value, select, cut);
      return select;
    }
    for (const Field& field : type.fields) {
      if (field.since <= cut) member(type, field, value, cut);
    }
    // Comes after the loop, which has just put a random number there.
    if (type.indicatorWidth) numberAt(type, value, type.indicatorAt) = cut;
    return 0;
  }

 private:
  // Selectors and counts are written through referOf(). Where they are fields themselves, they
  // must stand before the member they serve, or value() would later overwrite them with random
  // numbers.
  void member(const Type& type, const Field& field, void* record, std::uint32_t cut) {
    char* member = memberOf(field, record);
    if (field.kind == Kind::Union) {
      const std::int32_t select = field.type->fields[how_.arm % field.type->fields.size()].selector;
      referOf(field, record) = select;
      return arm(*field.type, member, select, cut);
    }
    if (field.form == Form::One) return one(field, member, cut);
    if (field.form == Form::Optional) {
      referOf(field, record) = 1;
      return one(field, member, cut);
    }
    std::size_t count = field.limit;
    if (field.form == Form::Counted) {
      // The smallest limit wins, so each list arrives at the same count: limits 8 and 5 give 5, or
      // 2 if how_.elements is 2.
      for (const Field& other : type.fields) {  // two lists may share their count
        if (other.form == Form::Counted && other.refer == field.refer)
          count = std::min<std::size_t>(count, other.limit);
      }
      if (!how_.fullLists) count = std::min(count, how_.elements);
      referOf(field, record) = static_cast<std::int32_t>(count);
    }
    char* element = static_cast<char*>(field.type->resize(member, count));
    for (std::size_t i = 0; i < count; ++i, element += field.type->size) one(field, element, cut);
  }

  void arm(const Type& type, void* value, std::int32_t select, std::uint32_t cut) {
    cut = type.cutVersion(cut);
    const Field* arm = armOf(type, select, cut);
    if (!arm) return;
    char* member = memberOf(*arm, value);
    if (widthOf(arm->kind)) {
      auto& held = *reinterpret_cast<AnyNumberArm*>(member);
      one(*arm, &held.bits, cut);
      held.present = true;
    } else {
      one(*arm, reinterpret_cast<AnyArm*>(member)->renew(*arm->type), cut);
    }
  }

  void one(const Field& field, void* member, std::uint32_t cut) {
    // Unsigned arithmetic wraps at 32 bits, which the generator relies on.
    next_ = next_ * 1664525 + 1013904223;
    // Being odd, it also stays nonzero under the masks below.
    const std::uint32_t random = next_ >> 8 | 1;  // never 0, which a new record holds
    switch (field.kind) {
      case Kind::U8:
        number(member) = random & 0xFF;
        break;
      case Kind::U16:
        number(member) = random & 0xFFFF;
        break;
      case Kind::U32:
        number(member) = random << 8 | 1;
        break;
      case Kind::I8:
        // Gives -1 to -127, sign-extended to the 32 bits that a number takes in memory.
        number(member) = static_cast<std::uint32_t>(-static_cast<std::int32_t>(random & 0x7F));
        break;
      case Kind::I16:
        number(member) = static_cast<std::uint32_t>(-static_cast<std::int32_t>(random & 0x7FFF));
        break;
      case Kind::I32:
        number(member) = static_cast<std::uint32_t>(-static_cast<std::int32_t>(random));
        break;
      case Kind::Id64:
        static_cast<UInt64*>(member)->setValue(random >> 8, random);
        break;
      case Kind::Text:
        text(*static_cast<std::string*>(member), field.room, random);
        break;
      case Kind::Record:
        value(*field.type, member, cut);
        break;
      // Nothing to do: member() deals with unions, as it has the record that holds the selector.
      case Kind::Union:
        break;
    }
  }

  void text(std::string& text, std::uint32_t room, std::uint32_t random) {
    static constexpr const char* letters[] = {"V", "e", "l", "酒", "o", "r", "a", "é"};
    text.clear();
    // Leaves one place for the closing zero that the encoder counts, so the room must be at least
    // 1. With random 5 and room 20 it makes eight letters, starting at "r".
    const std::uint32_t length = std::min(room - 1, 3 + random % 12);
    for (std::uint32_t i = 0; i < length; ++i) text += letters[(random + i) % 8];
  }

  static std::int32_t& referOf(const Field& field, void* record) {
    return *reinterpret_cast<std::int32_t*>(static_cast<char*>(record) + field.refer);
  }

  const Fill& how_;
  std::uint32_t next_;
};

}  // namespace

std::int32_t fill(const Type& type, void* value, const Fill& how) {
  return Filler(how).value(type, value, how.version);
}

// Subtracts the widths of the fields passed: after a 4-byte and a 2-byte number, offset 6 reaches
// the third field. A nested record is entered at once and never left again, so the number must lie
// within it.
std::uint32_t& numberAt(const Type& type, void* record, int offset) {
  for (const Field& field : type.fields) {
    if (field.kind == Kind::Record) return numberAt(*field.type, memberOf(field, record), offset);
    if (offset <= 0) return number(memberOf(field, record));
    offset -= widthOf(field.kind);
  }
  static std::uint32_t none;
  return none;
}

}  // namespace velora::wire
