/*
 * Turns the world's secret, a game's name and the draw's numbers into a seeded generator, and sets
 * up that secret.
 */
#include "sandbox/Chance.h"

#include <sodium.h>

#include <array>

#include "sandbox/Accounts.h"
#include "sandbox/Guard.h"

namespace velora::sandbox {

std::mt19937_64 chanceOf(World& world, std::string_view game, std::initializer_list<std::uint64_t> draw) {
  std::string text = world.of<Secret>().key + "/" + std::string(game);
  // With key "a", game "lottery" and draw {12, 3} the text is "a/lottery/12/3"; the slashes keep
  // it apart from {1, 23}.
  for (const std::uint64_t number : draw) text += "/" + std::to_string(number);
  std::array<std::uint32_t, 8> hash;
  crypto_generichash(reinterpret_cast<unsigned char*>(hash.data()), sizeof hash,
                     reinterpret_cast<const unsigned char*>(text.data()), text.size(), nullptr, 0);
  std::seed_seq seeds(hash.begin(), hash.end());
  return std::mt19937_64(seeds);
}

void guard(World& world, bool obeys) {
  world.of<Guard>().obeys = obeys;
  Secret& secret = world.of<Secret>();
  // An existing key stays, since another one would change past draws as well.
  if (secret.key.empty()) secret.key = Accounts::newKey() + Accounts::newKey();
}

}  // namespace velora::sandbox
