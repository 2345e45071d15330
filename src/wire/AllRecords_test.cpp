// What must hold for every record of every protocol, whoever declared it.

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>
#include <random>
#include <set>

#include "wire/Access.h"
#include "wire/AnyRecord.h"
#include "wire/ErrorMap.h"
#include "wire/Fill.h"
#include "wire/Json.h"

namespace velora::wire {
namespace {

/// The versions at which something enters a record, however deep.
void collectVersions(const Type& type, std::uint32_t from, std::set<std::uint32_t>& versions) {
  for (const Field& field : type.fields) {
    // A field cannot enter before the record around it does: a since of 3 inside a record from 5
    // counts as 5.
    versions.insert(std::max<std::uint32_t>(from, field.since));
    if (field.kind == Kind::Record || field.kind == Kind::Union) {
      // Follows the descriptions and not any data, so a type that reached itself would recurse
      // without end.
      collectVersions(*field.type, std::max<std::uint32_t>(from, field.since), versions);
    }
  }
}

/// How many arms the unions of a record have at most, not counting those of the
/// records in it.
std::size_t armsOf(const Type& type) {
  // A record starts at 1, so that the loops over arms run once even where there is no union.
  std::size_t arms = type.isUnion ? type.fields.size() : 1;
  for (const Field& field : type.fields) {
    if (field.kind == Kind::Union) arms = std::max(arms, field.type->fields.size());
  }
  return arms;
}

/// The lengths of a web frame are known once it is written; the record itself
/// keeps what it held.
void adoptLengths(const AnyRecord& from, AnyRecord& to) {
  const Type& type = from.type();
  for (int offset : {type.lengthAt, type.bodyLengthAt}) {
    // A negative offset means that the type has no such length. The cast only serves the call;
    // from is read, not written.
    if (offset >= 0) numberAt(type, to.get(), offset) = numberAt(type, const_cast<void*>(from.get()), offset);
  }
}

std::string nameOf(const Type& type) {
  return std::string(type.protocol) + " " + type.name;
}

class AllRecords : public testing::Test {
 protected:
  template <class Check>
  void forEach(Check check) {
    // With no types registered, the loop would pass without checking anything.
    ASSERT_FALSE(types().empty());
    for (const Type* type : types()) {
      SCOPED_TRACE(nameOf(*type));
      check(*type);
      // A failed ASSERT leaves only the function that it stands in, here the check, so the loop
      // has to look for the failure itself.
      if (HasFatalFailure()) return;
    }
  }
};

TEST_F(AllRecords, ComeBackEqualAtEveryVersion) {
  forEach([](const Type& type) {
    std::set<std::uint32_t> versions{type.current};
    collectVersions(type, type.base, versions);
    for (std::uint32_t version : versions) {
      if (version > type.current) continue;
      for (unsigned arm = 0; arm < armsOf(type); ++arm) {
        SCOPED_TRACE("version " + std::to_string(version) + ", arm " + std::to_string(arm));
        AnyRecord sent(type), received(type);
        // The selector that fill() returns goes to both encode() and decode(), so that the two
        // agree on a union's arm.
        const std::int32_t select =
            fill(type, sent.get(), {.version = version, .arm = arm, .seed = version + arm});
        ByteBuffer bytes;
        ASSERT_EQ(sent.encode(bytes, version, select), 0);
        bytes.setPosition(0);
        ASSERT_EQ(received.decode(bytes, version, select), 0);
        // Bytes left over would mean that encode() wrote something that decode() does not read.
        EXPECT_EQ(bytes.available(), 0u);
        adoptLengths(received, sent);
        ASSERT_TRUE(sent == received) << traceLine(type, sent.get()) << "\n"
                                      << traceLine(type, received.get());
      }
    }
  });
}

TEST_F(AllRecords, ComeBackEqualFromJson) {
  forEach([](const Type& type) {
    for (unsigned arm = 0; arm < armsOf(type); ++arm) {
      AnyRecord written(type), read(type);
      fill(type, written.get(), {.arm = arm});
      // Goes through dump() and parse(), so that the written text is tested and not just the tree
      // in memory.
      fromJson(type, read.get(), nlohmann::ordered_json::parse(toJson(type, written.get()).dump()));
      ASSERT_TRUE(written == read) << traceLine(type, written.get()) << "\n" << traceLine(type, read.get());
    }
  });
}

TEST_F(AllRecords, RefuseEveryShortenedInput) {
  forEach([](const Type& type) {
    AnyRecord sent(type);
    const std::int32_t select = fill(type, sent.get(), {.arm = 1, .elements = 1});
    ByteBuffer whole;
    ASSERT_EQ(sent.encode(whole, 0, select), 0);
    // Keeps to 500 cuts at most: 200 bytes are cut at every length, 5000 bytes at every 11th.
    const std::size_t step = 1 + whole.size() / 500;
    for (std::size_t size = 0; size < whole.size(); size += step) {
      ByteBuffer part(whole.bytes().first(size));
      AnyRecord received(type);
      ASSERT_EQ(received.decode(part, 0, select), ErrorMap::ERR_PARTIAL_MSG)
          << size << " of " << whole.size() << " bytes";
    }
  });
}

TEST_F(AllRecords, RefuseMoreThanTheirFieldsHold) {
  forEach([](const Type& type) {
    if (type.isUnion) return;
    for (const Field& field : type.fields) {
      SCOPED_TRACE(field.name);
      // A fresh record for each field, so that a count spoilt for one field does not disturb the
      // next.
      AnyRecord record(type);
      fill(type, record.get());
      char* member = memberOf(field, record.get());
      auto encoded = [&] {
        ByteBuffer bytes;
        return record.encode(bytes);
      };
      if (field.form == Form::Counted || field.form == Form::Optional) {
        auto& count = *reinterpret_cast<std::uint32_t*>(static_cast<char*>(record.get()) + field.refer);
        count = field.limit + 1;
        ByteBuffer bytes;
        EXPECT_EQ(record.encode(bytes), ErrorMap::ERR_REFER_BIGGER_THAN_COUNT);
        const auto counter = std::find_if(type.fields.begin(), type.fields.end(),
                                          [&](auto& f) { return f.offset == field.refer; });
        // Decoding can only refuse a count that its counter can carry. With a limit of 255 and a
        // U8 counter, 256 is not below 1 << 8, so that half is skipped.
        if (count < 1ull << 8 * widthOf(counter->kind) && !type.indicatorWidth && type.lengthAt < 0) {
          bytes.setPosition(0);  // what was written ends with the count, which
                                 // is enough to refuse it
          AnyRecord received(type);
          EXPECT_EQ(received.decode(bytes), ErrorMap::ERR_REFER_BIGGER_THAN_COUNT);
        }
        // As a signed number this is the lowest there is. It is above the limit too, but countOf()
        // looks at the sign first, hence the other error code.
        count = 0x80000000;
        EXPECT_EQ(encoded(), ErrorMap::ERR_MINUS_REFER_VALUE);
      } else if (field.form == Form::Fixed && field.limit > 0) {
        // A fixed list has to be full, so one element too few is refused. The check for a limit
        // above 0 keeps the subtraction from wrapping.
        field.type->resize(member, field.limit - 1);
        EXPECT_EQ(encoded(), ErrorMap::ERR_ARRAY_ELEMENT_UNDEFIND);
      } else if (field.kind == Kind::Text) {
        auto& text = *reinterpret_cast<std::string*>(member);
        text.clear();
        // One unit of the room stays free: with a room of 5, four characters pass although they
        // take 12 bytes, and the "!" as the fifth is refused.
        for (std::uint32_t i = 1; i < field.room; ++i) text += "酒";  // three bytes each, and one unit
        EXPECT_EQ(encoded(), 0);
        text += "!";
        EXPECT_EQ(encoded(), ErrorMap::ERR_STR_SURPASS_DEFINED_SIZE);
      }
    }
  });
}

TEST_F(AllRecords, SurviveAnyBytes) {
  // The fixed seed gives the same inputs on every run, as long as the types come in the same
  // order.
  std::mt19937 random(20121025);
  auto any = [&](std::uint32_t below) { return static_cast<std::uint32_t>(random() % below); };
  forEach([&](const Type& type) {
    for (int round = 0; round < 40; ++round) {
      std::vector<std::uint8_t> bytes;
      std::int32_t select = type.isUnion ? type.fields[any(type.fields.size())].selector : 0;
      if (round % 2) {  // a true message with some bytes changed
        AnyRecord record(type);
        select = fill(type, record.get(), {.arm = any(64), .seed = any(1 << 30)});
        ByteBuffer whole;
        ASSERT_EQ(record.encode(whole, 0, select), 0);
        bytes.assign(whole.bytes().begin(), whole.bytes().end());
        // Changes up to three bytes, about a third of them to 255. The check for empty keeps any()
        // from dividing by zero.
        for (std::uint32_t i = any(4); !bytes.empty() && i > 0; --i)
          bytes[any(bytes.size())] = any(3) ? random() : 255;
      } else {  // mostly small numbers, so that counts and selectors are often
                // good
        bytes.resize(any(400));
        for (auto& byte : bytes) byte = any(4) ? any(3) : random();
      }
      AnyRecord record(type);
      ByteBuffer buffer(bytes);
      // The version runs from 0 to one past the current one.
      const int result = record.decode(buffer, any(type.current + 2), select);
      ASSERT_THAT(result, testing::AllOf(testing::Le(0), testing::Ge(-10)));
      ASSERT_LE(buffer.position(), buffer.size());
      // The line is not looked at: writing out a record that was only partly decoded must simply
      // not crash.
      traceLine(type, record.get());
    }
  });
}

}  // namespace
}  // namespace velora::wire
