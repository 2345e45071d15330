#include "features/login/kit/LoginMemory.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora::login {
namespace {

TEST(LoginMemory, KeepsTheLastFiveAccountsAcrossRuns) {
  rt::TestRuntime game;
  const auto signature = [](std::uint8_t of) {
    return PasswordSignature{Bytes(80, of), keyOf(Bytes(16, of))};
  };
  {
    LoginMemory memory(game.runtime.files());
    for (std::uint8_t account = 1; account <= 5; ++account)
      memory.signedIn(account, signature(account), "first");
    memory.signedIn(1, signature(100), "second");  // renewed, which makes it no younger
    memory.signedIn(6, signature(6), "third");
    memory.signedIn(4, {}, "last");
    memory.setLastHost("https://login.example");
  }
  const LoginMemory memory(game.runtime.files());
  std::string held;
  for (std::uint8_t account = 1; account <= 6; ++account) {
    if (const auto found = memory.password(account)) {
      held += std::to_string(account);
      EXPECT_EQ(found->a1, signature(account).a1);
      EXPECT_EQ(found->key, signature(account).key);
    }
  }
  EXPECT_EQ(held, "2356");
  EXPECT_EQ(memory.ksid(), "last");
  EXPECT_EQ(memory.lastHost(), "https://login.example");
}

}  // namespace
}  // namespace velora::login
