// What players wear: a new player's first outfit, those that the shop sells, and which one is worn.

#include <algorithm>
#include <map>
#include <mutex>

#include "app/PartyRules.h"
#include "app/TimeUtil.h"
#include "base/Day.h"
#include "features/login/character.schema.h"
#include "features/shop/OutfitRules.h"
#include "features/shop/codes.schema.h"
#include "features/shop/outfits.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"
#include "sandbox/WebServer.h"

namespace velora::sandbox {

namespace {

using cspkg::CSCharacterCmd;
using cspkg::CSPkgBody;

// Handles what a player wears through three requests: creating the character with a first outfit,
// changing to another owned outfit, and buying one. All three work on player.character, and
// outfits that have run out wait in GoneBack until the game polls. Apart from that, the class
// serves head pictures over HTTP. Since that runs on other threads, the game side copies each
// player's head into heads_ under a lock, and the file side reads only that copy.
class Character : public Answers {
 public:
  explicit Character(World& world) : Answers(world) {
    on(&CSPkgBody::character, &CSCharacterCmd::createCharacterReq,
       [this](Player& player, const cspkg::CSCharacterCreateReq& choice, cspkg::CSCharacterPkg& reply) {
         const std::uint32_t error = create(player, choice);
         if (error != 0) {
           wire::choose(reply, &CSCharacterCmd::createCharacterErrorRsp).emplace().errorCode = error;
           return false;
         }
         wire::choose(reply, &CSCharacterCmd::createCharacterRsp).emplace();
         return true;
       });
    on(&CSPkgBody::character, &CSCharacterCmd::changeAvatarReq,
       [this](Player& player, const cspkg::CSCharacterChangeAvatarReq& asked, cspkg::CSCharacterPkg& reply) {
         const auto* row = rowOf(asked.avatarId);
         // Outfits for a masquerade can't be put on this way, even when the player owns them.
         if (!row || row->themePartyType == PartyRules::kMasquerade || !player.ownsOutfit(asked.avatarId)) {
           // An avatarId of 0 means that no character exists yet, which gets an error of its own.
           wire::choose(reply, &CSCharacterCmd::changeAvatarErrorRsp).emplace().errorCode =
               player.character.avatarId == 0
                   ? cspkg::CS_CHARACTER_CHANGE_AVATAR_ERROR_CHARACTER_NOT_CREATE_YET
                   : cspkg::CS_CHARACTER_CHANGE_AVATAR_ERROR_INVALID_AVATAR;
           return false;
         }
         player.character.avatarId = asked.avatarId;
         wire::choose(reply, &CSCharacterCmd::changeAvatarRsp).emplace().avatarId = asked.avatarId;
         return true;
       });
    on(&CSPkgBody::character, &CSCharacterCmd::buyAvatarReq, &CSCharacterCmd::buyAvatarRsp,
       [this](Player& player, const cspkg::CSBuyAvatarReq& asked, cspkg::CSBuyAvatarRsp& reply) {
         reply.avatar.avatarId = asked.avatarId;
         // buy writes the end straight into the reply. For an outfit without a time limit it isn't
         // touched.
         reply.res = buy(player, asked, reply.avatar.endUseTime);
         return reply.res == 0;
       });
  }

  void begin(Player& player) override {
    // Only the roles named here start with credit; the others get 0.
    const Role role = roleOf(player.uin);
    player.credit = role == Role::Rich         ? 88888
                    : role == Role::Everything ? 6666
                    : role == Role::Midway     ? 555
                                               : 0;
  }
  void passTime(Player& player, std::uint32_t now) override {
    // dropOver takes the outfits out of the character and returns them, so they can be shown once
    // more at sign-in.
    for (const auto& over : OutfitRules::dropOver(player.character, now)) {
      player.of<GoneBack>().outfits.push_back(over);
    }
  }
  void poll(Player& player, cspkg::CSOnTimerRsp&) override {
    if (!player.of<GoneBack>().outfits.empty()) player.of<GoneBack>().outfits.clear();
  }

  /// The head picture of account N is /plexa/N/N/100.
  void offer(WebServer& files) override {
    // The \1 demands the same number twice: /plexa/7/7/100 matches, /plexa/7/8/100 doesn't.
    files.server.Get(
        R"(/plexa/(\d{1,10})/\1/100)", [this](const httplib::Request& asked, httplib::Response& answer) {
          const auto uin = static_cast<std::uint32_t>(std::stoull(asked.matches[1]));
          const std::lock_guard lock(mutex_);
          // A remembered head comes first. Without one, an account that findPerson knows gets the
          // head that headOf gives for its number.
          if (const auto head = heads_.find(uin); head != heads_.end() || findPerson(uin)) {
            answer.set_redirect("/mobileRes/" + (head != heads_.end() ? head->second : headOf(uin, 0)));
          } else {
            answer.status = 404;  // there will be one, once the first look is chosen
          }
        });
  }
  // Refreshes the head whatever the request was, so a new look shows without another sign-in.
  void accepted(Player& player, const cspkg::CSPkg&, const cspkg::CSPkg&) override { rememberHead(player); }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    // heads_ starts empty with each run, so a player who made a character earlier is entered here.
    rememberHead(player);
    club.charater = player.character;
    const auto& back = player.of<GoneBack>().outfits;
    club.charater.list.insert(club.charater.list.end(), back.begin(), back.end());
  }

 private:
  /// Rented outfits that the player's game may not have told of yet, as with furniture.
  struct GoneBack {
    static constexpr const char* kName = "outfits gone back";
    std::vector<cspkg::CSAvatar> outfits;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(GoneBack, outfits)
  };

  void rememberHead(const Player& player) {
    // Without an outfit there is no look to show, and no entry is made.
    if (player.character.list.empty()) return;
    const std::lock_guard lock(mutex_);
    heads_[player.uin] = headOf(player);
  }

  const cspkg::CSResAvatar* rowOf(std::uint32_t id) const { return world().row<cspkg::CSResAvatar>(id); }

  std::uint32_t create(Player& player, const cspkg::CSCharacterCreateReq& choice) const {
    // A character is created once. Later changes go through changeAvatarReq, which asks whether
    // the outfit is owned.
    if (player.character.avatarId != 0) return cspkg::CS_CHARACTER_CREATE_ERROR_ALREADY_CREATED;
    const auto* outfit = rowOf(choice.avatarId);
    // Only outfits marked as default are given away here, or a new player could pick one that has
    // a price.
    if (!outfit || !outfit->isDefault) return cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR;
    player.character.sex = choice.sex;
    player.character.avatarId = choice.avatarId;
    player.addOutfit(choice.avatarId);
    return 0;
  }

  /// 0, or why not. The codes are those of the creation, and mean here what dressUp says of them.
  std::uint32_t buy(Player& player, const cspkg::CSBuyAvatarReq& asked, std::uint32_t& endUseTime) const {
    const auto* row = rowOf(asked.avatarId);
    // Mind the direction: a value other than 0 keeps the outfit from being sold, though the name
    // suggests the opposite.
    if (!row || row->isShowInShop != 0) return cspkg::CS_CHARACTER_CREATE_ERROR_ADD_AVATAR;
    if (player.ownsOutfit(row->id)) return cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR;
    if (row->sex != player.character.sex) return cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_SEX;
    const std::int64_t now = std::int64_t{world().now()} * 1000;
    // Both sides are in milliseconds, and both limits belong to the time of sale: at exactly
    // endSellTime it can still be bought.
    if (row->isLimitTimeToSell && (now < TimeUtil::getTimeByDesc(row->startSellTime) ||
                                   now > TimeUtil::getTimeByDesc(row->endSellTime))) {
      return cspkg::CS_CHARACTER_CREATE_ERROR_NON_SELL_TIME;
    }
    if (row->onlyBuyByVermoVIP) return cspkg::CS_CHARACTER_CREATE_ERROR_ONLY_BUY_BY_VERMOVIP;
    if (row->onlyBuyByCalixVIP) return cspkg::CS_CHARACTER_CREATE_ERROR_ONLY_BUY_BY_CALIXVIP;
    // The checks on the outfit come first because pay takes the price at once.
    if (const std::uint32_t error = pay(player, *row, asked.buyType)) return error;
    if (row->isLimitTimeToUse) {
      // With limitDays 7 the time runs for seven days from the purchase. With 0 it ends for
      // everybody at the date in the row, which is turned from milliseconds into seconds.
      endUseTime = row->limitDays != 0
                       ? world().now() + row->limitDays * kDay
                       : static_cast<std::uint32_t>(TimeUtil::getTimeByDesc(row->endUseTime) / 1000);
    }
    return player.addOutfit(row->id, endUseTime) ? 0 : cspkg::CS_CHARACTER_CREATE_ERROR_ADD_AVATAR;
  }

  // Each way to pay must be allowed by the row. If it isn't, the break leads to the same error as
  // an unknown type, and nothing is taken.
  static std::uint32_t pay(Player& player, const cspkg::CSResAvatar& row, std::uint32_t buyType) {
    switch (buyType) {
      case cspkg::CS_CHARACTER_BUY_AVATAR_BY_CREDIT:
        if (!row.canExchangeWithPartyScore) break;
        // Compared before subtracting, so the credit can't fall below zero: 555 is refused for a
        // price of 556 and leaves 0 for 555.
        if (player.credit < row.partyScoreExchangePrice) {
          return cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_CREDIT;
        }
        player.credit -= row.partyScoreExchangePrice;
        return 0;
      case cspkg::CS_CHARACTER_BUY_AVATAR_BY_ZB:
        if (!row.canBuyInGold) break;
        return player.pay(0, row.goldPrice) ? 0 : cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_ZB;
      case cspkg::CS_CHARACTER_BUY_AVATAR_BY_MONEY:
        if (!row.canBuyInCash) break;
        return player.pay(row.cashPrice) ? 0 : cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_MONEY;
      default:
        break;
    }
    return cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_BUY_TYPE;
  }

  std::mutex mutex_;  // guards what follows: the file server has threads of its own
  std::map<std::uint32_t, std::string> heads_;
};

const Joins<Character> joins;

}  // namespace

}  // namespace velora::sandbox
