/*
 * Asks the server to use one item of the bag and carries out here what the answer says. A granted
 * use goes to onUsed, which takes the item from the bag, lets apply change the player's data by
 * the one effect the answer carries, and then tells the rest of the game that the bag changed.
 * apply reports whether it has already told the player something, so that a plain success message
 * appears only when nothing better did. Refusals become a text, or for the potion an offer to buy
 * more.
 */
#include "features/shop/ItemUse.h"

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/Prizes.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "base/Day.h"
#include "club/GameMap.h"
#include "features/garden/IGardenHelp.h"
#include "features/messages/IMsgGift.h"
#include "features/shop/BuyItemWindow.h"
#include "features/shop/codes.schema.h"
#include "features/tasks/ITaskList.h"
#include "features/tasks/tasks.schema.h"
#include "runtime/text/Markup.h"
#include "shell/Act.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

const JoinsGame<ItemUse> joins(InterfaceMgr::g_bag);

// The one item for which running out leads to a question about buying, in whyRefused.
constexpr std::uint32_t kPotion = 10501;

std::uint32_t heldOf(std::uint32_t item) {
  const auto* held = InterfaceMgr::g_user->getBagItem(item);
  return held ? held->number : 0;
}

}  // namespace

void ItemUse::useItem(std::uint32_t itemID) {
  using Cmd = cspkg::CSUseItemUnion;
  // The number held is captured before sending, and isDone takes a smaller number as proof of use:
  // 3 before and 2 now is done. If none was held to begin with, the number cannot fall, so isDone
  // stays false.
  act(scope_, &cspkg::CSPkgBody::useItem, &Cmd::UseItemReq, {.id = itemID, .count = 1}, &Cmd::UseItemRsp,
      {.busy = &busy_,
       .take = [this](const cspkg::CSUseItemRsp& used) { onUsed(used); },
       .isDone =
           [itemID, held = heldOf(itemID)] {
             if (heldOf(itemID) >= held) return false;
             MsgBox::ShowMsgBox("使用成功");
             return true;
           },
       .refused = [this, itemID](wire::Said said) { return whyRefused(itemID, said.code); }});
}

void ItemUse::buyItem(std::uint32_t itemID) {
  // While the buying window is open a further request is ignored, so the item shown there does not
  // change under the player's hand.
  if (!InterfaceMgr::g_nuiDialog->isShowNUI<BuyItemWindow>()) BuyItemWindow::buy(itemID);
}

// The used item leaves the bag before the effect is applied, which may itself add things. The
// event comes last, so listeners see both changes at once. The name is escaped because it is set
// into message texts, and is empty if the table lacks the item.
void ItemUse::onUsed(const cspkg::CSUseItemRsp& used) {
  const auto* row = ResManager::row<cspkg::CSResPackage>(used.id);
  InterfaceMgr::g_user->removeFromBag(used.id, 1);
  const bool told = apply(used, row ? rt::escapeMarkup(row->name) : "");
  if (!told) MsgBox::ShowMsgBox("使用成功");
  fire(EventDef::UI_UPDATE_BAG);
}

// At most one branch runs, for the member that the union carries. Those that show a message of
// their own return true; status, helps and a change of scene fall through to false, and onUsed
// then shows the general one.
bool ItemUse::apply(const cspkg::CSUseItemRsp& used, const std::string& item) {
  using Effect = cspkg::CSUseItemEffectUnion;
  GameUser& user = *InterfaceMgr::g_user;
  const auto& effect = used.addEffect;
  const std::int64_t now = TimeUtil::getServerSeconds();
  if (const auto* status = wire::chosen(effect, &Effect::addStatus)) {
    for (const auto& each : status->Status) user.setStatusValue(static_cast<int>(each.type), each.value);
  } else if (const auto* tasks = wire::chosen(effect, &Effect::task)) {
    MsgBox::ShowMsgBox("成功刷新日常任务");
    g_taskList->updateAllTask(*tasks);
    return true;
  } else if (const auto* holyUntil = wire::chosen(effect, &Effect::holyWaterFinishTime)) {
    MsgBox::ShowMsgBox("成功使用" + item);
    // The server sends the moment of the end, and the player's data keep the seconds left: an end
    // at 1000 with the clock at 940 gives 60. An end already past gives 0, not a negative time.
    user.nHolyLeftTime = static_cast<int>(std::max<std::int64_t>(*holyUntil - now, 0));
    fire(EventDef::UI_UPDATE_HOLY);
    return true;
  } else if (const auto* rights = wire::chosen(effect, &Effect::vipRights)) {
    // memberTimeLeft takes no argument, so the new rights are stored before it is called for the
    // text.
    user.vipRights = *rights;
    MsgBox::ShowMsgBox("成功使用" + item + "\n" + memberTimeLeft());
    fire(EventDef::VIP_INFO_UPDATE);
    g_msgGift->sendGetAllMsg();  // without the reminders
    return true;
  } else if (const auto* helps = wire::chosen(effect, &Effect::HelpCount)) {
    g_gardenHelp->addHelps(*helps);
  } else if (const auto* scene = wire::chosen(effect, &Effect::changeScene)) {
    changeScene(*scene);
  } else if (const auto* treasures = wire::chosen(effect, &Effect::treasures)) {
    return showPrizes(*treasures);
  } else if (const auto* lottery = wire::chosen(effect, &Effect::boxLottery)) {
    return showPrizes(*lottery);
  } else if (const auto* music = wire::chosen(effect, &Effect::musicBox)) {
    return showPrizes(*music);
  }
  return false;
}

// Choosing the background already in use changes nothing and adds no item. The choice is stored
// even when the player is in another club, but the map is only changed in their own. A background
// of 0 or less falls back to the one of the scene, sceneID.
void ItemUse::changeScene(const cspkg::CSChangeScene& scene) {
  GameUser& user = *InterfaceMgr::g_user;
  const int background = static_cast<int>(scene.backgrdId);
  if (background == user.bkID) return;
  user.bkID = background;
  if (GameMap::isOwnClub()) InterfaceMgr::g_map->changeBG(background > 0 ? background : user.sceneID);
  if (scene.addItemId != 0) user.addToBag(scene.addItemId, 1, false);
}

// The prizes are granted in the same call that lists them, so this must run once per answer. An
// empty box gives false, and onUsed then still confirms the use.
bool ItemUse::showPrizes(const cspkg::CSTreasureBox& box) {
  std::vector<Prize> prizes;
  for (const auto& line : box.id) prizes.push_back({.kind = line.type, .id = line.id, .count = line.count});
  if (prizes.empty()) return false;
  GameUtil::showGiftTipOK(grantPrizes(prizes));
  return true;
}

Obstacle ItemUse::whyRefused(std::uint32_t item, std::uint32_t result) {
  const bool none =
      result == cspkg::CS_USEITEM_RESULT_NOT_FIND || result == cspkg::CS_USEITEM_RESULT_IS_EMPTY;
  // The question takes the place of a message, and so no obstacle is returned; otherwise the
  // player would get both. The purchase is only opened on a yes.
  if (none && item == kPotion) {
    GameUtil::showUIYesNo(scope_, "体力恢复药水已经消耗光，现在购买？", [this] { buyItem(kPotion); });
    return Obstacle::none();
  }
  switch (result) {
    case cspkg::CS_USEITEM_RESULT_NOT_EXIST:
      return {.text = "道具id不存在"};
    case cspkg::CS_USEITEM_RESULT_NOT_FIND:
    case cspkg::CS_USEITEM_RESULT_IS_EMPTY:
      return {.text = "您没有这个道具"};
    case cspkg::CS_USEITEM_RESULT_LOW_CLUBLEVEL:
      return {.text = "夜店等级不够，不能使用该道具"};
    case cspkg::CS_USEITEM_RESULT_SP_IS_FULL:
      return {.text = "您的体力已经达到上限，不能使用该道具"};
    case cspkg::CS_USEITEM_RESULT_NO_TASK:
      return {.text = "每日任务刷新到达上限，不能使用该道具"};
    case cspkg::CS_USEITEM_RESULT_IS_VIP:
      return {.text = "您已经是VIP了\n不能够再使用VIP体验券"};
    case cspkg::CS_USEITEM_RESULT_HAS_USED:
      return {.text = "无法使用场景卡\n当前已经是这个场景了"};
    default:
      return {.text = "无法使用该道具"};
  }
}

}  // namespace velora
