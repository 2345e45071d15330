/*
 * Tests the way of a Value through encode() and decode(), the fallbacks for questions that don't
 * fit, and files that are cut short, altered or made to be huge. The last test goes on to
 * ObjectStore and follows one entry from its first save through damage to its removal.
 */
#include "runtime/files/Value.h"

#include <gmock/gmock.h>

#include <cmath>
#include <fstream>
#include <limits>

#include "runtime/TestRuntime.h"
#include "runtime/files/ObjectStore.h"

using namespace velora;
using namespace velora::rt;

namespace {

// All eight kinds occur in it, and lists and objects lie within an object, so the tests that use
// it reach each branch of the Reader.
const Value kHistory = Object{"chatHistory",
                              {{"uin", 4294967295u},
                               {"lines", List{"你好", "", Bytes{0, 255}, Value()}},
                               {"who", Object{"chatUsr", {{"level", -7}, {"charm", 0.1}, {"vip", true}}}}}};

TEST(ValueTest, ComesBackFromAFile) {
  EXPECT_EQ(decode(encode(kHistory)), kHistory);
  for (const Value& value :
       {Value(), Value(false), Value(std::numeric_limits<std::int64_t>::min()),
        Value(std::numeric_limits<double>::infinity()), Value(List()), Value(Object())}) {
    EXPECT_EQ(decode(encode(value)), value);
  }
}

TEST(ValueTest, AnswersWithTheFallbackForWhatItIsNot) {
  EXPECT_EQ(kHistory.field("who").field("level").integer(), -7);
  EXPECT_EQ(kHistory.field("who").field("level").number(), -7.0);
  // A Number answers as a whole one, cut to 0; the fallback of 5 is not used.
  EXPECT_EQ(kHistory.field("who").field("charm").integer(5), 0);
  EXPECT_EQ(kHistory.field("missing").field("deeper").text("none"), "none");
  EXPECT_EQ(kHistory.field("uin").boolean(true), true);
  EXPECT_EQ(Value(std::nan("")).integer(3), 3);
  EXPECT_EQ(Value(1e300).integer(3), 3);
  EXPECT_TRUE(Value("text").list().empty());
}

TEST(ValueTest, NoDamageDoesHarm) {
  const Bytes file = encode(kHistory);
  // No shorter beginning may pass, since some length, count or value then lacks its bytes.
  for (std::size_t size = 0; size < file.size(); ++size) {
    EXPECT_FALSE(decode(ByteView(file).first(size))) << size;
  }
  for (std::size_t at = 0; at < file.size(); ++at) {  // whatever a changed byte means now, it is read safely
    for (const int change : {1, 0x7F, 0xFF}) {
      Bytes damaged = file;
      damaged[at] ^= static_cast<std::uint8_t>(change);
      // Encoding the result again walks through all that was read.
      if (const auto value = decode(damaged)) encode(*value);
    }
  }
  Bytes more = file;
  more.push_back(0);
  EXPECT_FALSE(decode(more));
}

TEST(ValueTest, RefusesFilesMadeToExhaustTheMemory) {
  const Bytes head = encode(Value());  // ends with the kind of the value
  // Replaces the kind at the end of head by 6, a List, then adds the count and the filler. A
  // filler of 0 is a Nothing in each byte; a filler of 6 begins another list every five bytes.
  const auto list = [&](std::uint32_t count, std::size_t filler, std::uint8_t with) {
    Bytes file(head.begin(), head.end() - 1);
    file.push_back(6);
    for (int i = 0; i < 4; ++i) file.push_back(static_cast<std::uint8_t>(count >> (8 * i)));
    file.insert(file.end(), filler, with);
    return file;
  };
  // Shows that the helper makes valid files, so that the refusals below come from the sizes.
  EXPECT_EQ(decode(list(3, 3, 0))->list().size(), 3u);
  EXPECT_FALSE(decode(list(0xFFFFFFFF, 3, 0)));
  // Here the bytes do suffice for the count, and only the limit on the number of values refuses
  // it.
  EXPECT_FALSE(decode(list(2'000'000, 2'000'000, 0)));
  EXPECT_FALSE(decode(list(1, 10'000'000, 6)));  // lists in lists in lists

  Value deep;
  // The innermost value ends up at depth 64, the deepest that is still read.
  for (int i = 0; i < 64; ++i) deep = List{deep};
  EXPECT_EQ(decode(encode(deep)), deep);
}

TEST(ObjectStoreTest, KeepsDamagedFilesAsideAndGoesOn) {
  TemporaryFolder folder;
  Scope scope;
  Files files(Folders::below(folder.path()));
  ObjectStore store(files, "histories");
  EXPECT_EQ(store.load("chat_1").state, Stored::State::Missing);

  store.save(scope, "chat_1", kHistory);
  EXPECT_EQ(store.load("chat_1").value, kHistory);  // also while it is being written
  files.finish();
  EXPECT_EQ(store.load("chat_1").value, kHistory);

  const auto path = files.path(Place::Player, "histories/chat_1");
  std::filesystem::resize_file(path, 20);
  EXPECT_EQ(store.load("chat_1").state, Stored::State::Damaged);
  EXPECT_EQ(std::filesystem::file_size(path.string() + ".damaged"), 20u);
  // The load before has moved the damaged file aside, so the name is free again.
  EXPECT_EQ(store.load("chat_1").state, Stored::State::Missing);

  store.save(scope, "chat_1", "anew");
  EXPECT_EQ(store.load("chat_1").value, Value("anew"));
  store.remove("chat_1");
  EXPECT_FALSE(store.load("chat_1"));
}

}  // namespace
