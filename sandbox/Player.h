#pragma once

// What the world keeps of one player: the numbers and belongings that all features share, and each feature's
// own state. A feature declares its state beside its rules:
//
//   struct Cellar {
//     static constexpr const char* kName = "cellar";
//     std::uint32_t glass = 1;
//     std::vector<Batch> queue;
//     NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Cellar, glass, queue)
//   };
//   player.of<Cellar>().queue.push_back(batch);
//
// A state is made with its first use. Members that join it later start with their defaults, also in worlds
// that were kept before. A member that changes its meaning needs a new name. Wire records can be members as
// they are.

#include <cstdint>
#include <optional>
#include <string>

#include "app/club.schema.h"
#include "sandbox/Advance.h"
#include "sandbox/States.h"

namespace velora::sandbox {

class Player {
 public:
  explicit Player(std::uint32_t uin) : uin(uin) {}

  std::uint32_t uin;
  std::string name;
  std::uint32_t money = 0, gold = 0;
  std::uint32_t credit = 0;  // earned at parties
  std::uint32_t level = 1, exp = 0;
  std::uint32_t stamina = 0;
  std::uint32_t staminaSince = 0;  // when it last grew, in seconds
  std::uint32_t expansion = 0, scene = 1;
  std::uint32_t score = 0;  // the day's rating
  std::uint32_t seen = 0;   // until when all that happens by itself has happened
  cspkg::CSClubDecorationList decoration;
  cspkg::CSStorageDecorationList storage;
  cspkg::CSClubPackageList bag;
  cspkg::CSCharacter character;

  // --- paying and getting ---

  /// Whether there is so much money. On the player's screen chance rules over the guests, so some of what they
  /// pay may have come there already and can be spent: what is missing is brought forward, and no more.
  bool has(std::uint64_t money);
  /// False, and nothing is taken, when one of them is not enough.
  bool pay(std::uint64_t money, std::uint64_t gold = 0);
  void earn(std::uint64_t money, std::uint64_t gold = 0);
  /// False, and none is taken, when it is not enough.
  bool spendStamina(std::uint32_t stamina);

  std::uint32_t inBag(std::uint32_t item) const;
  void addToBag(std::uint32_t item, std::uint32_t count);
  /// Whether so many more of an item fit in.
  bool hasRoomFor(std::uint32_t item, std::uint32_t count) const;
  /// False, and none is taken, when there are not so many.
  bool takeFromBag(std::uint32_t item, std::uint32_t count);

  /// Pieces of furniture, told apart by the end of their use; 0 for those that last.
  void addToStorage(std::uint32_t furniture, std::uint32_t count, std::uint32_t endUseTime = 0);

  bool ownsOutfit(std::uint32_t outfit) const;
  /// Until when it is owned now: what was given for longer before stays so. None when the wardrobe is full.
  std::optional<std::uint32_t> addOutfit(std::uint32_t outfit, std::uint32_t endUseTime = 0);

  /// Gives what is won or comes as a present, by its kind (CS_REWARDS_TYPE_). False for what can't be had,
  /// and when there is no room.
  bool win(std::uint32_t kind, std::uint32_t id, std::uint32_t count, std::uint32_t endUseTime = 0);

  Advance* advance = nullptr;  // the world's, which brings money forward

  // --- keeping ---

  /// The state of a feature.
  template <class State>
  State& of() {
    return states_.of<State>();
  }

  static Player load(std::uint32_t uin, const Store::Texts& kept, const Unreadable& unreadable);
  /// Calls with the name and the text of all that is not as it was.
  void changes(const Player& before, const States::Change& call) const;

 private:
  States states_;
};

}  // namespace velora::sandbox
