/*
 * Checks what cutSpeech() keeps of texts whose characters take one, three or four bytes, with and
 * without emoticon codes.
 */
#include "actors/Speech.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

// /抱拳 counts as 3 characters, so five of them fill the bubble and the sixth is left out whole.
TEST(Speech, IsCutBetweenCharactersAndBeforeAnEmoticonThatDoesNotFit) {
  const std::vector<Emoticons::Icon> emoticons{{.code = "/wx"}, {.code = "/抱拳"}};
  const struct {
    const char *said, *shown;
  } cases[] = {
      {"", ""},
      {"一二三四五六七八九十一二三四五", "一二三四五六七八九十一二三四五"},
      {"一二三四五六七八九十一二三四五六七八九十", "一二三四五六七八九十一二三四五"},
      {"123456789012/wx", "123456789012/wx"},
      {"1234567890123/wx", "1234567890123"},
      {"/抱拳/抱拳/抱拳/抱拳/抱拳/抱拳", "/抱拳/抱拳/抱拳/抱拳/抱拳"},
      {"😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀", "😀😀😀😀😀😀😀😀😀😀😀😀😀😀😀"},
  };
  for (const auto& c : cases) EXPECT_EQ(cutSpeech(c.said, emoticons), c.shown);
}

}  // namespace
}  // namespace velora
