#pragma once

// Who lives in the world from the beginning, as People.table tells: the neighbours, whose clubs the others
// visit, strangers whom they meet at parties and in chats, the game's official account, and three accounts to
// sign in with for looking around.
//
// All of them are players like others: World::player() finds them, and features give them what they like.
// What a feature has for one kind of them, it gives in Answers::begin():
//
//   if (roleOf(player.uin) == Role::Everything) ...

#include <cstdint>
#include <string>
#include <vector>

#include "features/profile/profile.schema.h"
#include "sandbox/Player.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

enum class Role {
  Player,  // whoever is not in the table
  Neighbour,
  Stranger,  // in nobody's list of friends until they make friends
  Official,
  Rich,        // has reached the highest level, and can buy what there is
  Midway,      // is in the middle of the game
  Everything,  // owns something of each kind
};

/// A row of the table.
struct Person {
  std::uint32_t uin = 0;
  std::string name;
  std::string role;
  std::string head;  // name of the picture in res/actor
  std::uint32_t sex = 0, outfit = 0;
  std::uint32_t level = 0, money = 0, gold = 0;
  std::uint32_t expansion = 0, scene = 0;
  // What their cards tell.
  cspkg::CSPersonalInfoBirthday birthday;
  cspkg::CSPersonalInfoCity city;
  std::uint32_t vip = 0;     // level of membership
  std::uint32_t photos = 0;  // the first is the cover; res/photo/HEAD_N.jpg from 1 on
  std::string signature;
};

/// All of them, in the order of the table.
const std::vector<Person>& people();
/// None for a player who came later.
const Person* findPerson(std::uint32_t uin);
Role roleOf(std::uint32_t uin);
inline bool isNeighbour(std::uint32_t uin) {
  return roleOf(uin) == Role::Neighbour;
}
/// Whether the world plays them: their purses have no end.
inline bool livesHere(std::uint32_t uin) {
  const Role role = roleOf(uin);
  return role == Role::Neighbour || role == Role::Stranger || role == Role::Official;
}

/// Address of the head picture. Who isn't in the table has one that goes with the first look, and a neutral
/// head before that is chosen.
std::string headOf(std::uint32_t uin, std::uint32_t firstLook);
std::string headOf(const Player& player);

/// Gives a new player the numbers and belongings that the table tells, if it tells of this one.
void settle(Player& player, const cspkg::CSResourceRsp& tables);
/// Lays out the club that Clubs.plan draws for the player, if it does.
void furnish(Player& player, const cspkg::CSResourceRsp& tables);

}  // namespace velora::sandbox
