/*
 * Does the arithmetic on a player's purse, bag, storage and wardrobe, and turns the player into
 * kept texts and back. What takes something checks first and changes afterwards, so a refusal
 * takes nothing. win() sends each kind of reward to the method that stores it. load() and
 * changes() both go through eachMember(), so a member has one name for reading and writing.
 */
#include "sandbox/Player.h"

#include <algorithm>

#include "actors/codes.schema.h"
#include "app/GameUser.h"
#include "features/shop/BagRules.h"
#include "features/shop/codes.schema.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

/// Calls with the name and the place of each number and belonging.
template <class Call>
void eachMember(Call call) {
  call("name", &Player::name);
  call("money", &Player::money);
  call("gold", &Player::gold);
  call("credit", &Player::credit);
  call("level", &Player::level);
  call("exp", &Player::exp);
  call("stamina", &Player::stamina);
  call("staminaSince", &Player::staminaSince);
  call("expansion", &Player::expansion);
  call("scene", &Player::scene);
  call("score", &Player::score);
  call("seen", &Player::seen);
  call("decoration", &Player::decoration);
  call("storage", &Player::storage);
  call("bag", &Player::bag);
  call("character", &Player::character);
}

}  // namespace

bool Player::has(std::uint64_t money) {
  constexpr std::uint32_t kStep = 15, kMost = 300;  // seconds
  // Looks further ahead in steps, 15, 30, 45 and so on up to 300 seconds, which makes 20 calls at
  // most, and stops as soon as the money is enough. Without `advance`, as after load(), only the
  // money at hand counts. What was brought forward stays with the player even if the answer is
  // false.
  for (std::uint32_t ahead = kStep; advance && money > this->money && ahead <= kMost; ahead += kStep) {
    advance->payAhead(*this, ahead);
  }
  return money <= this->money;
}

bool Player::pay(std::uint64_t money, std::uint64_t gold) {
  // Gold is compared first, so that no money is brought forward for a purchase that fails for want
  // of gold.
  if (gold > this->gold || !has(money)) return false;
  this->money -= static_cast<std::uint32_t>(money);
  this->gold -= static_cast<std::uint32_t>(gold);
  return true;
}

void Player::earn(std::uint64_t money, std::uint64_t gold) {
  this->money = clampedSum(this->money, static_cast<std::int64_t>(money));
  this->gold = clampedSum(this->gold, static_cast<std::int64_t>(gold));
}

bool Player::spendStamina(std::uint32_t stamina) {
  if (stamina > this->stamina) return false;
  this->stamina -= stamina;
  return true;
}

std::uint32_t Player::inBag(std::uint32_t item) const {
  for (const auto& each : bag.items) {
    if (each.id == item) return each.number;
  }
  return 0;
}

void Player::addToBag(std::uint32_t item, std::uint32_t count) {
  // An entry with 0 pieces would use up a place in the bag.
  if (count == 0) return;
  for (auto& each : bag.items) {
    if (each.id == item) {
      each.number = clampedSum(each.number, count);
      return;
    }
  }
  auto& added = bag.items.emplace_back();
  added.id = item;
  added.number = count;
}

bool Player::hasRoomFor(std::uint32_t item, std::uint32_t count) const {
  constexpr std::uint32_t kMost = BagRules::kMostOfAKind;
  const std::uint32_t held = inBag(item);
  // Only an item that isn't there yet needs a new place; more of a held one can join its entry in
  // a full bag.
  if (held == 0 && bag.items.size() >= cspkg::CS_MAX_PACKAGEITEM_COUNT) return false;
  // Written as a subtraction because held + count could overflow. If kMost were 99, with 90 held,
  // 9 would fit and 10 would not. The first comparison keeps the subtraction from wrapping.
  return held < kMost && count <= kMost - held;
}

bool Player::takeFromBag(std::uint32_t item, std::uint32_t count) {
  if (inBag(item) < count) return false;
  for (auto& each : bag.items) {
    if (each.id == item) each.number -= count;
  }
  // Empty entries go at once: hasRoomFor() takes a count of 0 to mean that the item has no place.
  std::erase_if(bag.items, [](const auto& each) { return each.number == 0; });
  return true;
}

// Does not look at the size of the storage; win() does that before it calls.
void Player::addToStorage(std::uint32_t furniture, std::uint32_t count, std::uint32_t endUseTime) {
  if (count == 0) return;
  for (auto& each : storage.items) {
    if (each.id == furniture && each.endUseTime == endUseTime) {
      each.number = clampedSum(each.number, count);
      return;
    }
  }
  auto& added = storage.items.emplace_back();
  added.id = furniture;
  added.number = count;
  added.endUseTime = endUseTime;
}

bool Player::ownsOutfit(std::uint32_t outfit) const {
  return std::ranges::find(character.list, outfit, &cspkg::CSAvatar::avatarId) != character.list.end();
}

std::optional<std::uint32_t> Player::addOutfit(std::uint32_t outfit, std::uint32_t endUseTime) {
  const auto owned = std::ranges::find(character.list, outfit, &cspkg::CSAvatar::avatarId);
  if (owned != character.list.end()) {
    // 0 means for good, yet it is the smallest number, so max() alone would lose it. Owned until
    // 500 and given until 300 stays 500; if either is 0, the result is 0.
    const bool forEver = owned->endUseTime == 0 || endUseTime == 0;
    return owned->endUseTime = forEver ? 0 : std::max(owned->endUseTime, endUseTime);
  }
  // Comes after the search, so an outfit that is owned can be prolonged in a full wardrobe.
  if (character.list.size() >= cspkg::CS_MAX_CHARACTER_AVATAR_LIST_LEN) return std::nullopt;
  character.list.push_back({.avatarId = outfit, .endUseTime = endUseTime});
  return endUseTime;
}

bool Player::win(std::uint32_t kind, std::uint32_t id, std::uint32_t count, std::uint32_t endUseTime) {
  switch (kind) {
    case cspkg::CS_REWARDS_TYPE_GOLD:
      earn(0, count);
      return true;
    case cspkg::CS_REWARDS_TYPE_MONEY:
      earn(count);
      return true;
    case cspkg::CS_REWARDS_TYPE_PACKAGE:
      if (!hasRoomFor(id, count)) return false;
      addToBag(id, count);
      return true;
    case cspkg::CS_REWARDS_TYPE_FURNITURE:
      if (storage.items.size() >= cspkg::CS_MAX_STORAGE_GRID) return false;
      addToStorage(id, count, endUseTime);
      return true;
    case cspkg::CS_REWARDS_TYPE_AVATAR:
      return addOutfit(id, endUseTime).has_value();
    default:
      return false;
  }
}

Player Player::load(std::uint32_t uin, const Store::Texts& kept, const Unreadable& unreadable) {
  Player player(uin);
  eachMember([&](const char* name, auto member) { readKept(kept, name, player.*member, unreadable); });
  player.states_ = States(kept, unreadable);
  return player;
}

// `before` is an earlier copy of the same player. Members that compare equal are passed over, and
// the features' states are compared by States itself.
void Player::changes(const Player& before, const States::Change& call) const {
  eachMember([&](const char* name, auto member) {
    if (!(this->*member == before.*member)) call(name, writeKept(this->*member));
  });
  states_.changes(before.states_, call);
}

}  // namespace velora::sandbox
