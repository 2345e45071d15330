/*
 * Checks the order of bits within a byte and the end of the list, by setting a few and reading
 * back more than there are.
 */
#include "base/Bits.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(Bits, TheHighestOfAByteComesFirst) {
  std::vector<std::uint32_t> bits(2);
  // 1 and 7 give 0x40 + 0x01 in the first byte, 8 and 11 give 0x80 + 0x10 in the second; 16 would
  // need a third.
  for (const std::size_t number : {1, 7, 8, 11, 16}) setBit(bits, number);
  EXPECT_EQ(bits, (std::vector<std::uint32_t>{0x41, 0x90})) << "what has no place is left out";
  for (std::size_t number = 0; number < 20; ++number) {
    EXPECT_EQ(hasBit(bits, number), number == 1 || number == 7 || number == 8 || number == 11) << number;
  }
}

}  // namespace
}  // namespace velora
