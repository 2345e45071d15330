/*
 * Draws one room of the party list: texts and marks first, then drinks and games side by side in
 * six places. The skin and its listeners are made once in initView(), while updateView() writes
 * everything anew, so that nothing of a room shown before remains. showGoods() fills the places
 * from the first one on, and showGood() sets the picture and tip of one.
 */
#include "features/hall/UIItemParty.h"

#include "base/Bits.h"
#include "features/activities/IActivityMgr.h"
#include "features/hall/Cities.h"
#include "features/hall/RoomManager.h"
#include "runtime/Runtime.h"
#include "shell/legacy/Medals.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

struct Game {
  std::size_t flag;
  const char *picture, *tip;
};
// The order here is the order in which the games follow the drinks.
constexpr Game kGames[] = {{rmpkg::FLAG_LOTTERY, "res/icon/item/turntable.png", "幸运圣光游戏"},
                           {rmpkg::FLAG_DICE, "res/icon/item/dice.png", "骰子斗酒桌"},
                           {rmpkg::FLAG_QUESTION, "res/icon/item/poem.png", "吟诗女郎"}};

// FLAG_QUESTION needs the running activity besides its bit; the others need the bit alone.
bool offers(const rmpkg::CSGoodsInfo& goods, std::size_t flag) {
  const bool isOpen = flag != rmpkg::FLAG_QUESTION || g_activityMgr->isActive(ActivityDef::MIDAUTUMN);
  return isOpen && hasBit(goods.Flag, flag);
}

}  // namespace

void UIItemParty::initView() {
  createSkin("item_paiduiliebiao");
  for (std::size_t i = 0; i < kPlaces; ++i) {
    // Places count from 0, the names in the skin from 1: tips_[0] belongs to icon_jiushui1.
    tips_[i].addTip(Ref<rt::DisplayObject>(view().child("icon_jiushui" + std::to_string(i + 1))));
  }
  cityTip_.addTip(Ref<rt::DisplayObject>(view().child("label_chengshi")));
  zk::ButtonUtil::toButton(view().child("btn_canjia"))->on(scope, rt::PointerEvent::Click, [this] {
    // The room is read at the click, so it is the one shown then.
    if (const auto* room = value().as<rmpkg::RoomInfoBrief>()) rt::the<RoomManager>().join(*room);
  });
}

void UIItemParty::updateView() {
  const auto* room = value().as<rmpkg::RoomInfoBrief>();
  if (!room) return;
  const auto write = [this](const char* label, const std::string& text) {
    view().child<rt::TextField>(label)->setText(text);
  };
  const std::string number = std::to_string(room->roomId);
  const bool isOfficial = room->roomType == rmpkg::ROOM_TYPE_SYSTEM;
  write("label_xuhao", number);
  write("label_paimingmingcheng", isOfficial ? "官方房间" + number : room->name);
  write("label_paiming", isOfficial ? "官方派对" : room->creatorName);
  write("label_renshu", std::to_string(room->curMemberCount) + "/" + std::to_string(room->totalMemberCount));
  head_.show(*view().child("rect_touxiang"), isOfficial ? "res/actor/mirelle.png" : room->creatorPhotoUrl);
  view().child("pic_suo")->setVisible(room->isSetPasswd != 0);
  view().child("pic_jiamianwuhuitubiao")->setVisible(room->themePartyID != 0);
  showMedal(*view().child("group_v"), room->vipLevel);

  const PartyCity city = PartyCity::of(room->CityId);
  const std::string name = Cities::shortNameOf(city);
  write("label_chengshi", name);
  view().child("pic_dingwei")->setVisible(!name.empty());
  // Only a short name that ends in * gets the longer one as a tip; otherwise the old tip is
  // cleared.
  cityTip_.msg = name.ends_with('*') ? Cities::nameOf(city) : "";
  showGoods(room->goodsInfo);
}

void UIItemParty::showGoods(const rmpkg::CSGoodsInfo& goods) {
  std::size_t place = 0;
  for (std::size_t i = 0; i < goods.wineList.size(); ++i) {
    // Empty entries take no place: for the wines 7, 0, 9 the places 0 and 1 are used, while the
    // level of 9 is still read at index 2.
    if (goods.wineList[i] == 0) continue;
    // There may be fewer levels than wines; a missing one counts as 0 and lights no star.
    const std::uint32_t level = i < goods.wineLvList.size() ? goods.wineLvList[i] : 0;
    // A wine that the table does not have keeps its place, but without picture, tip or stars.
    const auto* wine = ResManager::row<cspkg::CSResWine>(goods.wineList[i], 1);
    auto* stars = view().child("group_lvsmall" + std::to_string(place + 1));
    stars->setVisible(wine != nullptr);
    for (std::uint32_t star = 1; star <= 5; ++star) {
      // Level 3 shows the stars 1 to 3 and hides 4 and 5.
      if (auto* drawn = IUIModule::find(stars, "pic_lv" + std::to_string(star)))
        drawn->setVisible(star <= level);
    }
    showGood(place++, wine ? "res/wine/" + std::to_string(wine->resId2) + ".png" : "",
             wine ? wine->name + "LV." + std::to_string(level) + "\n酒水等级越高，越有机会掉落酒谱" : "");
  }
  // Hides the stars where no drink is, or a game there could stand beside those of an earlier
  // room.
  for (std::size_t rest = place; rest < goods.wineList.size(); ++rest) {
    view().child("group_lvsmall" + std::to_string(rest + 1))->setVisible(false);
  }
  // Games go on where the drinks ended. What is left after them gets an empty picture and tip.
  for (const Game& game : kGames) {
    if (offers(goods, game.flag)) showGood(place++, game.picture, game.tip);
  }
  while (place < kPlaces) showGood(place++, "", "");
}

void UIItemParty::showGood(std::size_t place, const std::string& picture, const std::string& tip) {
  goods_[place].show(*view().child("icon_jiushui" + std::to_string(place + 1)), picture);
  tips_[place].msg = tip;
}

}  // namespace velora
