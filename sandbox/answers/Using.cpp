// What using a thing of the bag does: canUse and except of its row in resPackage.table. What can't be used
// now stays in the bag.

#include <algorithm>

#include "app/GDef.h"
#include "app/codes.schema.h"
#include "base/Day.h"
#include "features/friends/visit.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/using.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/DailyTasks.h"
#include "sandbox/HelpPotions.h"
#include "sandbox/HolyWater.h"
#include "sandbox/Members.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using Effect = cspkg::CSUseItemEffectUnion;

// Applies the effects of an item from the bag and reports them to the player. A request goes
// through use, which takes the item and hands each filled effect of its row to apply; boxes go on
// to open, which draws a prize. What lasts is kept per player in Used: holy water, background,
// extra helps and the count of boxes. Sign-in, poll and a visit to the club read it from there,
// and other answers ask for it through the HolyWater and HelpPotions interfaces.
class Using : public Answers, public HolyWater, public HelpPotions {
 public:
  explicit Using(World& world) : Answers(world) {
    on(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, &cspkg::CSUseItemUnion::UseItemRsp,
       [this](Player& player, const cspkg::CSUseItemReq& asked, cspkg::CSUseItemRsp& reply) {
         reply.id = asked.id;
         reply.result = use(player, asked.id, reply.addEffect);
         // A refused effect may already have been filled in part, for example a box whose prize
         // couldn't be given, so it is emptied before the placeholder goes in. The false returned
         // below is what tells the caller of the refusal; use itself puts nothing back.
         if (reply.result != cspkg::CS_USEITEM_RESULT_OK) {
           reply.addEffect = {};
           wire::choose(reply.addEffect, &Effect::addStatus).emplace();  // some effect must be there
         }
         return reply.result == cspkg::CS_USEITEM_RESULT_OK;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.backgrdId = player.of<Used>().background;
  }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    state.holyWaterFinishTime = player.of<Used>().holyUntil;
  }
  // Shows the state of the host, not that of the visitor.
  void showClub(Player& host, Player&, cspkg::CSFriendListOneFriendDetailInfo& club) override {
    club.backgrdId = host.of<Used>().background;
    club.holyWaterFinishTime = host.of<Used>().holyUntil;
  }

  std::uint32_t holyUntil(Player& player) override { return player.of<Used>().holyUntil; }
  // Helps count only on the day they were added. An older number is read as 0, so no reset at the
  // change of day is needed.
  std::uint32_t moreHelps(Player& player) override {
    const Used& used = player.of<Used>();
    return used.helpDay == World::day(world().now()) ? used.helps : 0;
  }

 private:
  struct Used {
    static constexpr const char* kName = "used";
    std::uint32_t holyUntil = 0;
    // 0 as background means that the player's own scene is shown.
    std::uint32_t background = 0, sceneCard = 0;  // the card that has brought the background
    std::uint32_t helps = 0;                      // more helps for friends' gardens, on one day
    std::int64_t helpDay = 0;
    std::uint32_t boxes = 0;  // opened since the beginning
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Used, holyUntil, background, sceneCard, helps, helpDay, boxes)
  };

  std::uint32_t use(Player& player, std::uint32_t id, cspkg::CSUseItemEffect& effect) {
    const auto* row = world().row<cspkg::CSResPackage>(id);
    if (!row) return cspkg::CS_USEITEM_RESULT_NOT_EXIST;
    if (!player.takeFromBag(id, 1)) return cspkg::CS_USEITEM_RESULT_NOT_FIND;
    if (!row->canUse) return cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    // Stays like this if the row has no filled effect, so that such an item is refused instead of
    // being used up for nothing.
    std::uint32_t result = cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    for (const auto& except : row->except) {
      if (except.id == 0) continue;
      result = apply(player, id, except, effect);
      // The first refusal decides for the whole item, even if earlier effects have already been
      // applied.
      if (result != cspkg::CS_USEITEM_RESULT_OK) return result;
    }
    return result;
  }

  std::uint32_t apply(Player& player, std::uint32_t item, const cspkg::CSResExcept& except,
                      cspkg::CSUseItemEffect& effect) {
    Used& used = player.of<Used>();
    const auto status = [&](std::uint32_t type, auto member, std::uint32_t value) {
      // Several status effects of one item share one list: the first creates it, later ones add to
      // it.
      if (!effect.value.addStatus) wire::choose(effect, &Effect::addStatus).emplace();
      auto& entry = effect.value.addStatus->Status.emplace_back();
      entry.type = type;
      entry.value.*member = value;
    };
    const std::uint32_t value = except.value;
    switch (except.id) {
      case cspkg::EXCEPT_ADDSTRENGTH:
        // Refused when full, so that no item is wasted; a partly useful one is accepted and cut at
        // the limit. With a limit of 100, 95 + 10 would give 100. The status carries the new
        // total, not the gain.
        if (player.stamina >= GDef::MAX_HP) return cspkg::CS_USEITEM_RESULT_SP_IS_FULL;
        player.stamina = std::min<std::uint32_t>(player.stamina + value, GDef::MAX_HP);
        status(cspkg::CS_ID_PLAYER_SP, &cspkg::CSClubStatusValue::sp, player.stamina);
        break;
      case cspkg::EXCEPT_ADDPAPERMONEY:
        player.earn(value);
        status(cspkg::CS_ID_PLAYER_MONEY, &cspkg::CSClubStatusValue::money, player.money);
        break;
      case cspkg::EXCEPT_ADDGOLDMONEY:
        player.earn(0, value);
        status(cspkg::CS_ID_PLAYER_ZB, &cspkg::CSClubStatusValue::ZB, player.gold);
        break;
      case cspkg::EXCEPT_REFRESHDAYTASK:
        return world().the<DailyTasks>().refresh(player, wire::choose(effect, &Effect::task).emplace());
      case cspkg::EXCEPT_HOLY_WATER:
        // Running water is prolonged, expired water starts from now: with two days left, a value
        // of 3 gives five days, with none left three. The product is made in 64 bits before the
        // sum is clamped.
        used.holyUntil = clampedSum(std::max(used.holyUntil, world().now()), std::int64_t{value} * kDay);
        wire::choose(effect, &Effect::holyWaterFinishTime) = used.holyUntil;
        break;
      case cspkg::EXCEPT_VIP_RIGHTS:
        return world().the<Members>().tryOut(player, value,
                                             wire::choose(effect, &Effect::vipRights).emplace())
                   ? cspkg::CS_USEITEM_RESULT_OK
                   : cspkg::CS_USEITEM_RESULT_IS_VIP;
      case cspkg::EXCEPT_CHANGE_BACKGRD: {
        // Compares what can be seen, not the stored numbers. With no background and scene 3, a
        // card for 3 is refused, and so is one for 0, which would lead back to the same scene.
        const std::uint32_t shown = used.background ? used.background : player.scene;
        if (shown == (value ? value : player.scene)) return cspkg::CS_USEITEM_RESULT_HAS_USED;
        // Has to be filled before sceneCard changes below, as it names the old card that returns
        // to the bag.
        wire::choose(effect, &Effect::changeScene) =
            cspkg::CSChangeScene{.addItemId = used.sceneCard, .backgrdId = value};
        if (used.sceneCard) player.addToBag(used.sceneCard, 1);
        used.background = value;
        // Going back to the own scene leaves no card to return next time.
        used.sceneCard = value ? item : 0;
        break;
      }
      case cspkg::EXCEPT_ADDHELP:
        // Must come before helpDay is set, or old helps would count as today's. After 5 yesterday,
        // a potion of 3 gives 3, and a second one today gives 6. The reply carries just the 3 that
        // were added.
        used.helps = moreHelps(player) + value;
        used.helpDay = World::day(world().now());
        wire::choose(effect, &Effect::HelpCount) = value;
        break;
      // The three kinds of boxes draw alike and differ in the field of the reply that holds the
      // prize.
      case cspkg::EXCEPT_TREASURE_BOX:
        return open(player, value, wire::choose(effect, &Effect::treasures).emplace());
      case cspkg::EXCEPT_BOX_LOTTERY:
        return open(player, value, wire::choose(effect, &Effect::boxLottery).emplace());
      case cspkg::EXCEPT_MUSIC_BOX:
        return open(player, value, wire::choose(effect, &Effect::musicBox).emplace());
      default:
        return cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    }
    return cspkg::CS_USEITEM_RESULT_OK;
  }

  /// Draws one line of a row of giftPackage.table. A line comes as often as its ratio says, against the
  /// others.
  std::uint32_t open(Player& player, std::uint32_t package, cspkg::CSTreasureBox& box) {
    const auto* row = world().row<cspkg::CSResGiftPackage>(package);
    if (!row) return cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    std::uint32_t all = 0;
    for (const auto& line : row->giftPackage) all += line.ratio;
    // Also keeps the remainder below from dividing by zero.
    if (all == 0) return cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    // The lot hangs on the number of the box, so that asking again after a refusal changes nothing.
    auto drawn = chanceOf(world(), "box", {player.uin, ++player.of<Used>().boxes})() % all;
    for (const auto& line : row->giftPackage) {
      // With ratios of 70, 20 and 10, a draw of 75 passes the first line, leaving 5, and falls on
      // the second. A line with ratio 0 is never taken.
      if (drawn >= line.ratio) {
        drawn -= line.ratio;
        continue;
      }
      box.id.push_back({.count = line.count, .id = line.ID, .type = line.type});
      const bool won = player.win(line.type, line.ID, line.count);
      return won ? cspkg::CS_USEITEM_RESULT_OK : cspkg::CS_USEITEM_RESULT_CANNOT_USE;
    }
    // drawn starts below the sum of the ratios, so one of the lines has been taken before this
    // point.
    return cspkg::CS_USEITEM_RESULT_CANNOT_USE;
  }
};

const Joins<Using> joins;

}  // namespace

}  // namespace velora::sandbox
