#include "features/login/kit/LoginCipher.h"

#include <gtest/gtest.h>
#include <sodium.h>

namespace velora::login {
namespace {

Bytes counting(std::uint8_t from, std::size_t count) {
  Bytes bytes(count);
  for (std::size_t i = 0; i < count; ++i) bytes[i] = static_cast<std::uint8_t>(from + i);
  return bytes;
}

std::string hex(ByteView bytes) {
  std::string text(bytes.size() * 2 + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), bytes.data(), bytes.size());
  text.pop_back();
  return text;
}

TEST(LoginCipher, FramesMatchThoseOfTheService) {
  const Key key = keyOf(counting(1, 16));
  const struct {
    Bytes body;
    const char* frame;
  } cases[] = {
      {{}, "b6e3c0045e68b44f36a6e6627804ad98"},
      {rt::bytesOf("hello"), "6d1a9cbf8e9f1998513ae8c1354584e1"},
      {rt::bytesOf("velora"), "a99646122c41185cf25caaf075cf778b"},
      {counting(0, 69),
       "c1987cba3ca0cbd2f7702f23833970f2e2e6591fa41e44c3c5c474737091b320"
       "1bb5bb4643888ef19d6939f7213e47fa8df9d77114759d5ba69c7591359ede64"
       "99f737cf5a1babaed1e93d29aa5cf2d7"},
  };
  for (const auto& c : cases) {
    const Bytes frame = encipher(c.body, key, [](auto, auto) { return 60; });
    EXPECT_EQ(hex(frame), c.frame);
    EXPECT_EQ(decipher(frame, key), c.body);
  }
}

TEST(LoginCipher, DeciphersItsOwnFramesAndSurvivesAllOthers) {
  for (std::size_t length = 0; length < 40; ++length) {
    const Bytes body = counting(200, length);
    Bytes frame = encipher(body, newKey());
    EXPECT_EQ(frame.size() % 8, 0u);
    for (int i = 0; i < 20; ++i) {  // a wrong key gives no more than the frame can hold, or nothing
      const auto other = decipher(frame, newKey());
      EXPECT_LE(other ? other->size() : 0, frame.size() - 10);
    }
    frame.pop_back();
    EXPECT_FALSE(decipher(frame, newKey()));
  }
  EXPECT_FALSE(decipher(Bytes(8), newKey()));
  EXPECT_FALSE(decipher({}, newKey()));
}

TEST(LoginCipher, EncodesAsTheStandardsSay) {
  EXPECT_EQ(hex(md5(Bytes{})), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(hex(md5(rt::bytesOf("message digest"))), "f96b697d7cb7938d525a2f31aaf161d0");
  const std::pair<const char*, const char*> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xfb\xff", "+/8="}};
  for (const auto& [plain, encoded] : cases) {
    EXPECT_EQ(base64(rt::bytesOf(plain)), encoded);
    EXPECT_EQ(fromBase64(encoded), rt::bytesOf(plain));
  }
  for (const char* broken : {"Zg", "Zg=", "Z", "Zm9v!", "Zm 9v", "<html>"})
    EXPECT_FALSE(fromBase64(broken)) << broken;
}

}  // namespace
}  // namespace velora::login
