#include "sandbox/Player.h"

#include <algorithm>

#include "app/GameUser.h"

namespace velora::sandbox {

namespace {

/// Calls with the name and the place of each number and belonging.
template <class Call>
void eachMember(Call call) {
  call("name", &Player::name);
  call("money", &Player::money);
  call("gold", &Player::gold);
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

bool Player::pay(std::uint64_t money, std::uint64_t gold) {
  if (money > this->money || gold > this->gold) return false;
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

bool Player::takeFromBag(std::uint32_t item, std::uint32_t count) {
  if (inBag(item) < count) return false;
  for (auto& each : bag.items) {
    if (each.id == item) each.number -= count;
  }
  std::erase_if(bag.items, [](const auto& each) { return each.number == 0; });
  return true;
}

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

Player Player::load(std::uint32_t uin, const Store::Texts& kept, const Unreadable& unreadable) {
  Player player(uin);
  eachMember([&](const char* name, auto member) { readKept(kept, name, player.*member, unreadable); });
  player.states_ = States(kept, unreadable);
  return player;
}

void Player::changes(const Player& before, const States::Change& call) const {
  eachMember([&](const char* name, auto member) {
    if (!(this->*member == before.*member)) call(name, writeKept(this->*member));
  });
  states_.changes(before.states_, call);
}

}  // namespace velora::sandbox
