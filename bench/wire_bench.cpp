// Decoding, encoding and holding the largest messages, beside Protocol Buffers with the same values.

#include <benchmark/benchmark.h>
#include <google/protobuf/message.h>
#include <malloc.h>

#include <cstdlib>
#include <iostream>
#include <new>

#include "wire/Access.h"
#include "wire/AnyRecord.h"
#include "wire/Compared.h"
#include "wire/Fill.h"
#include "wire_compared.pb.h"

namespace {

using namespace velora::wire;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// The memory that a value holds, with what the allocator needs around it.
template <class Make>
double held(Make make) {
  // Adds the bytes in use in the heap to those in separately mapped blocks, which malloc takes for
  // large requests. Without hblkhd a big buffer would be missed.
  auto used = [] {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
  };
  const std::size_t before = used();
  // The value has to stay alive until the second used() has run, since the difference is what it
  // holds.
  const auto value = make();
  return static_cast<double>(used() - before);
}

// Declared ahead because copy and copyValue call each other for nested records.
void copy(const Type& type, const void* record, Message& message);

// Writes one value into the field: appended if the field is repeated, otherwise set. A list is
// therefore copied with one call for each element.
void copyValue(const Field& field, const void* value, Message& message, const FieldDescriptor* to) {
  const auto* reflection = message.GetReflection();
  const bool list = to->is_repeated();
  switch (field.kind) {
    case Kind::Id64: {
      const std::uint64_t id = static_cast<const UInt64*>(value)->value();
      list ? reflection->AddUInt64(&message, to, id) : reflection->SetUInt64(&message, to, id);
      break;
    }
    case Kind::Text: {
      const std::string& text = *static_cast<const std::string*>(value);
      list ? reflection->AddString(&message, to, text) : reflection->SetString(&message, to, text);
      break;
    }
    case Kind::Record:
    case Kind::Union:
      // Both calls return a message that belongs to the outer one, so the nested copy fills it in
      // place.
      copy(*field.type, value,
           list ? *reflection->AddMessage(&message, to) : *reflection->MutableMessage(&message, to));
      break;
    case Kind::I8:
    case Kind::I16:
    case Kind::I32:
      reflection->SetInt32(&message, to, static_cast<std::int32_t>(number(value)));
      break;
    default:
      list ? reflection->AddUInt32(&message, to, number(value))
           : reflection->SetUInt32(&message, to, number(value));
  }
}

void copy(const Type& type, const void* record, Message& message) {
  int index = 0;
  for (const Field& field : type.fields) {
    // Numbers follow the position in the type, counts included, as proto.cpp writes them. A count
    // has no field there but uses up its number: if the first field counts the second, the list is
    // still number 2. So the index must also advance for skipped fields.
    const FieldDescriptor* to = message.GetDescriptor()->FindFieldByNumber(++index);
    if (!to) continue;  // a count
    const char* member = memberOf(field, record);
    // Only the arm that is set may be copied, because the arms form a oneof, where writing one
    // clears the others. Numbers tell it by a present flag, the rest by a pointer that is null
    // when unset.
    if (type.isUnion && widthOf(field.kind)) {
      const auto& arm = *reinterpret_cast<const AnyNumberArm*>(member);
      if (arm.present) copyValue(field, &arm.bits, message, to);
    } else if (type.isUnion) {
      if (const void* arm = reinterpret_cast<const AnyArm*>(member)->value())
        copyValue(field, arm, message, to);
    } else if (to->is_repeated()) {
      const Elements elements(field, member);
      for (std::size_t i = 0; i < elements.count; ++i) copyValue(field, elements[i], message, to);
    } else {
      copyValue(field, member, message, to);
    }
  }
}

/// A table set with every table at half its limit, and anything else with full lists.
AnyRecord sample(const Type& type) {
  AnyRecord record(type);
  const bool tables = std::string(type.name) == "CSResourceRsp";
  fill(type, record.get(), {.fullLists = !tables});
  for (const Field& field : type.fields) {
    if (!tables || field.form != Form::Counted) continue;
    // The count goes in at the offset refer, and resize makes room for the rows before they are
    // filled. A limit of 101 gives 50 rows, each with its own seed from 1 up.
    const std::uint32_t rows = field.limit / 2;
    *reinterpret_cast<std::uint32_t*>(static_cast<char*>(record.get()) + field.refer) = rows;
    char* row = static_cast<char*>(field.type->resize(memberOf(field, record.get()), rows));
    for (std::uint32_t i = 0; i < rows; ++i, row += field.type->size) fill(*field.type, row, {.seed = i + 1});
  }
  return record;
}

// One message in both forms. The record is filled, encoded and then copied, so bytes and text
// carry the same values. Members are initialised in the order of their declaration, so type must
// stay ahead of record.
struct Compared {
  explicit Compared(const char* name)
      : type(*findType("cspkg", name)),
        record(sample(type)),
        message(google::protobuf::MessageFactory::generated_factory()
                    ->GetPrototype(google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
                        std::string("proto.") + name))
                    ->New()) {
    if (int code = record.encode(bytes))
      std::cerr << name << " cannot be encoded: " << code << "\n", std::exit(1);
    copy(type, record.get(), *message);
    text = message->SerializeAsString();
  }
  const Type& type;
  AnyRecord record;
  ByteBuffer bytes;
  std::unique_ptr<Message> message;
  std::string text;
};

void decodeRecord(benchmark::State& state, const Compared& c) {
  // A copy, since c is const and reading moves the position, which is why each run rewinds it
  // first.
  ByteBuffer input = c.bytes;
  auto decode = [&] {
    AnyRecord record(c.type);
    input.setPosition(0);
    if (record.decode(input)) state.SkipWithError("does not decode");
    return record;
  };
  // The result is dropped at once, so the time includes freeing it.
  for (auto _ : state) decode();
  state.counters["held"] = held(decode);
  state.counters["wire"] = static_cast<double>(c.bytes.size());
}

void decodeMessage(benchmark::State& state, const Compared& c) {
  auto decode = [&] {
    std::unique_ptr<Message> message(c.message->New());
    if (!message->ParseFromString(c.text)) state.SkipWithError("does not decode");
    return message;
  };
  for (auto _ : state) decode();
  state.counters["held"] = held(decode);
  state.counters["wire"] = static_cast<double>(c.text.size());
}

void encodeRecord(benchmark::State& state, const Compared& c) {
  ByteBuffer output;
  for (auto _ : state) {
    output.clear();
    benchmark::DoNotOptimize(c.record.encode(output));
  }
}

void encodeMessage(benchmark::State& state, const Compared& c) {
  std::string output;
  for (auto _ : state) {
    output.clear();
    benchmark::DoNotOptimize(c.message->SerializeToString(&output));
  }
}

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  std::vector<std::unique_ptr<Compared>> all;
  for (const char* name : kCompared) {
    // Each Compared is allocated by itself because the benchmarks keep a reference to it: when the
    // vector grows, only the pointers move. The vector has to live until RunSpecifiedBenchmarks
    // returns.
    const Compared& c = *all.emplace_back(std::make_unique<Compared>(name));
    auto add = [&](const char* what, auto run) {
      benchmark::RegisterBenchmark((std::string(name) + "/" + what).c_str(), run, std::ref(c));
    };
    add("decode", decodeRecord);
    add("decode protobuf", decodeMessage);
    add("encode", encodeRecord);
    add("encode protobuf", encodeMessage);
  }
  benchmark::RunSpecifiedBenchmarks();
}
