#include "sandbox/Player.h"

#include <algorithm>

#include "app/GameUser.h"

namespace velora::sandbox {

namespace {

/// Calls with the name and the place of each number and belonging.
template <class Player, class Call>
void eachMember(Player& player, Call call) {
  call("uin", player.uin);
  call("name", player.name);
  call("money", player.money);
  call("gold", player.gold);
  call("level", player.level);
  call("exp", player.exp);
  call("stamina", player.stamina);
  call("staminaSince", player.staminaSince);
  call("expansion", player.expansion);
  call("scene", player.scene);
  call("score", player.score);
  call("seen", player.seen);
  call("decoration", player.decoration);
  call("storage", player.storage);
  call("bag", player.bag);
  call("character", player.character);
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

nlohmann::json Player::save() const {
  nlohmann::json saved;
  eachMember(*this, [&](const char* name, const auto& value) { saved[name] = value; });
  saved["states"] = waiting_;
  for (const auto& [name, held] : states_) {
    if (held) saved["states"][name] = held->save();
  }
  return saved;
}

Player Player::load(const nlohmann::json& saved) {
  Player player;
  eachMember(player, [&](const char* name, auto& value) {
    if (const auto found = saved.find(name); found != saved.end()) found->get_to(value);
  });
  player.waiting_ = saved.value("states", nlohmann::json::object());
  return player;
}

}  // namespace velora::sandbox
