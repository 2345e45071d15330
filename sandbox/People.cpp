/*
 * Reads the people of the world from People.table once, and answers from those rows who somebody
 * is and what they look like. settle() copies a row into a new player and has furnish() lay out
 * the club; for the role that owns everything it also fills bag, storage and wardrobe. Whoever has
 * no row counts as Role::Player and is left by settle() as they are.
 */
#include "sandbox/People.h"

#include <algorithm>
#include <map>

#include "sandbox/Clubs.h"
#include "sandbox/TableColumns.h"
#include "sandbox/TableFile.h"
#include "sandbox/Tables.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

// The pointer only selects this overload and is never followed, so people() can pass a null one.
const wire::Type& wireType(const Person*) {
  static const wire::Field fields[] = {
      number("uin", offsetof(Person, uin)),
      text("name", offsetof(Person, name), cspkg::CS_MAX_NAME_LEN),
      text("role", offsetof(Person, role), cspkg::CS_MAX_NAME_LEN),
      text("head", offsetof(Person, head), cspkg::CS_MAX_NAME_LEN),
      number("sex", offsetof(Person, sex)),
      number("outfit", offsetof(Person, outfit)),
      number("level", offsetof(Person, level)),
      number("money", offsetof(Person, money)),
      number("gold", offsetof(Person, gold)),
      number("expansion", offsetof(Person, expansion)),
      number("scene", offsetof(Person, scene)),
      record<cspkg::CSPersonalInfoBirthday>("birthday", offsetof(Person, birthday)),
      record<cspkg::CSPersonalInfoCity>("city", offsetof(Person, city)),
      number("vip", offsetof(Person, vip)),
      number("photos", offsetof(Person, photos)),
      text("signature", offsetof(Person, signature), cspkg::CS_RES_MAX_SIGNATURE_LEN),
  };
  static const wire::Type type = rowType<Person>("Person", fields);
  return type;
}

// Role::Player is missing here on purpose of the lookup: it stands for having no row, so a row
// can't name it.
const std::map<std::string, Role> kRoles = {
    {"neighbour", Role::Neighbour}, {"stranger", Role::Stranger}, {"official", Role::Official},
    {"rich", Role::Rich},           {"midway", Role::Midway},     {"everything", Role::Everything},
};

/// Some of each item, and pieces of furniture and outfits of every kind.
void ownEverything(Player& player, const cspkg::CSResourceRsp& tables) {
  for (const auto& item : tables.resPackage) player.addToBag(item.id, 5);
  for (const auto& piece : tables.decoration) {
    auto& stored = player.storage.items.emplace_back();
    stored.id = piece.ID;
    // Between 1 and 3 of each piece, fixed by its ID: ID 7 gives 1 + 1 = 2, ID 9 gives 1.
    stored.number = 1 + piece.ID % 3;
  }
  constexpr std::uint32_t kStillToTradeFor = 184;
  for (const auto& outfit : tables.avatar) {
    // The outfit that is worn is in the list already, and would be there twice without this check.
    const bool has = outfit.id == player.character.avatarId || outfit.id == kStillToTradeFor;
    if (outfit.sex == player.character.sex && !outfit.isShow && !has) {
      player.character.list.emplace_back().avatarId = outfit.id;
    }
  }
}

}  // namespace

const std::vector<Person>& people() {
  // The table is read at the first call. If that throws, the rows don't count as made, and the
  // next call reads the table again. Afterwards they never change, so pointers from findPerson()
  // stay good.
  static const std::vector<Person> all = [] {
    std::vector<Person> rows;
    readTable(dataFolder() / "People.table", wireType(static_cast<Person*>(nullptr)), &rows);
    for (const Person& row : rows) {
      if (!kRoles.contains(row.role)) throw TableError("People.table: there is no role " + row.role);
    }
    return rows;
  }();
  return all;
}

const Person* findPerson(std::uint32_t uin) {
  const auto& all = people();
  const auto found =
      std::find_if(all.begin(), all.end(), [uin](const Person& person) { return person.uin == uin; });
  return found == all.end() ? nullptr : &*found;
}

Role roleOf(std::uint32_t uin) {
  const Person* person = findPerson(uin);
  // at() finds every role here, since people() has refused tables with unknown ones.
  return person ? kRoles.at(person->role) : Role::Player;
}

// A row's picture comes first, then the look, then the neutral head: without a row, a first look
// of 12 gives "res/actor/look12.png", and 0 gives "res/actor/portrait.png".
std::string headOf(std::uint32_t uin, std::uint32_t firstLook) {
  const Person* person = findPerson(uin);
  const std::string name = person           ? person->head
                           : firstLook != 0 ? "look" + std::to_string(firstLook)
                                            : "portrait";
  return "res/actor/" + name + ".png";
}

std::string headOf(const Player& player) {
  const auto& outfits = player.character.list;
  return headOf(player.uin, outfits.empty() ? 0 : outfits.front().avatarId);
}

void furnish(Player& player, const cspkg::CSResourceRsp& tables) {
  // The plan is read with the tables of the first call; those passed later are not looked at.
  static const auto clubs = readClubs(dataFolder() / "Clubs.plan", tables);
  if (const auto club = clubs.find(player.uin); club != clubs.end()) player.decoration = club->second;
}

void settle(Player& player, const cspkg::CSResourceRsp& tables) {
  const Person* person = findPerson(player.uin);
  if (!person) return;
  // Levels count from 1 and rows from 0, so level 1 takes row 0. This comes before the first
  // assignment: a level that the table lacks throws while the player is still unchanged.
  const auto& level = tables.upgrade.at(person->level - 1);
  player.name = person->name;
  player.money = person->money;
  player.gold = person->gold;
  player.level = person->level;
  player.exp = level.Experience;
  player.stamina = level.maxSP;
  player.expansion = person->expansion;
  player.scene = person->scene;
  furnish(player, tables);
  player.character.sex = person->sex;
  player.character.avatarId = person->outfit;
  // Appends, so a second settle() of the same player would add the outfit once more.
  player.character.list.emplace_back().avatarId = person->outfit;
  // Has to come last: ownEverything() goes by the sex and the worn outfit set above.
  if (roleOf(player.uin) == Role::Everything) ownEverything(player, tables);
}

}  // namespace velora::sandbox
