/*
 * Fills the two candy windows from the exchange table and keeps them current. Each show() calls
 * begin() for the skin, the buttons and the line about candies, then adds shelves, whose rows
 * fill() picks by exchange type and prize. Changes to the bag, the exchanges, the party data, the
 * wardrobe or the server time rewrite the line and refresh the shelves. The rows themselves are
 * chosen once, when a shelf is added.
 */
#include "features/shop/masquerade/CandyWindow.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/PartyRules.h"
#include "app/TimeUtil.h"
#include "features/hall/IPartyHall.h"
#include "features/shop/UIOnBuy.h"
#include "features/shop/codes.schema.h"
#include "features/shop/masquerade/MaskItems.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

const OlderScreen<UIMaskDress> costumes(UIDefines::UIID_MASKDRESS);
const OlderScreen<UIMasquerade> masquerade(UIDefines::UIID_MASQUERADE);
/// Of a room's top bar, and wherever a costume is missing.
const HudButton costume("club_fangzhudiban/btn_qunmoluanwu", [] {
  // older() returns a function, hence the second pair of parentheses. Nothing is opened when
  // getUI() already finds the window.
  if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_MASKDRESS)) GameScreen::older(UIDefines::UIID_MASKDRESS)();
});

constexpr std::uint32_t kExchanges = 10;  // the exchangeType of the masquerade

/// How many more the player can win today.
std::uint32_t candiesLeft() {
  const auto& won = InterfaceMgr::g_user->candyData;
  // candyTime is in seconds and the server time in milliseconds. The product needs 64 bits:
  // 1,350,000,000 s becomes 1,350,000,000,000 ms.
  const bool today = TimeUtil::isSameDaye(won.candyTime * std::int64_t{1000}, TimeUtil::getServerTime());
  return PartyRules::kCandiesADay - std::min(today ? won.candyCount : 0, PartyRules::kCandiesADay);
}

/// Does what leads to a party, from that level of the club on.
std::function<void()> from(int level, std::function<void()> call) {
  // The level is checked at the tap, not when the window opens, so a level gained meanwhile
  // counts.
  return [=] {
    const Obstacle obstacle = needsLevel(level);
    obstacle ? obstacle.tell() : call();
  };
}

}  // namespace

// Must come before addShelf() and the window's own buttons, which look up parts of the skin shown
// here. The listeners below keep the pointer to the line's name, so it has to outlive the window;
// both callers pass literals.
void CandyWindow::begin(Ref<rt::DisplayObject> skin, const char* line, const char* between) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_goumaitangguo", [] { UIOnBuy::buy(PartyRules::kCandy); });
  const auto tell = [this, line](const std::string& between) {
    const auto* held = InterfaceMgr::g_user->getBagItem(PartyRules::kCandy);
    // With a candyTime of 0 the line tells only what is held, and the text between the numbers is
    // not used.
    const bool canWin = InterfaceMgr::g_user->candyData.candyTime != 0;
    text(line).setText((canWin ? "今天还能获得" + std::to_string(candiesLeft()) + between : "当前已经拥有") +
                       std::to_string(held ? held->number : 0) + "个糖果");
  };
  tell(between);
  for (const auto change :
       {EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_EXCHANGE, EventDef::UI_UPDATE_PARTY_DATA,
        EventDef::UI_DRESSUP_UPDATE, EventDef::SERVER_TIME_EVENT /* another day */}) {
    listen(scope, change, [this, tell] {
      tell("/100个糖果，当前已经拥有");
      showShelves();
    });
  }
}

void CandyWindow::fill(const Ref<zk::SimpleTileList>& list, const char* place,
                       bool (*gives)(std::uint32_t prizeType)) {
  // A std::list leaves earlier shelves where they are when another is added, so the rows of the
  // first keep their place when UIMasquerade adds its second.
  Shelf& shelf = shelves_.emplace_back(Shelf{list, {}});
  for (const auto& row : ResManager::rows<cspkg::CSResExchange>()) {
    if (row.exchangeType == kExchanges && gives(row.prizeType)) shelf.rows.push_back(&row);
  }
  list->setModel(make<zk::DefaultListModel>(scope, shelf.rows));
  list->setRectTarget(&control(place));
}

void CandyWindow::showShelves() {
  for (const Shelf& shelf : shelves_) shelf.list->updateItem(false);
}

void CandyWindow::release() {
  for (const Shelf& shelf : shelves_) shelf.list->dispose();
}

void UIMaskDress::show(Ref<rt::DisplayObject> skin) {
  begin(std::move(skin), "label_tangguo", "个糖果，已经拥有");
  addShelf<UIItemMaskAvatar>("rect_fuzhuangduihuan", 2, 2,
                             [](std::uint32_t prize) { return prize == cspkg::CS_EXCHANGE_PRIZE_AVATAR; });
}

void UIMasquerade::show(Ref<rt::DisplayObject> skin) {
  begin(std::move(skin), "label_tanguo", "个糖果，当前已经拥有");
  button("btn_canjiapaidui",
         from(GDef::PARTY_JOIN_LEVEL, [] { g_party->connectAndGetTZoneList(IPartyHall::Rooms); }));
  button("btn_kaiwuhui",
         from(PartyRules::kHostLevel, [] { g_party->connectAndGetTZoneList(IPartyHall::Create); }));
  addShelf<UIItemMaskFrn>("rect_jiajuduihuan", -2, -2,
                          [](std::uint32_t prize) { return prize == cspkg::CS_EXCHANGE_PRIZE_DECORATION; });
  // Takes whatever the shelf above refuses, so each exchange of the masquerade is in exactly one
  // of the two. UIMaskDress is stricter and takes avatar prizes alone.
  addShelf<UIItemMaskAvatar>("rect_fuzhuang", -4, 0, [](std::uint32_t prize) {
    return prize != cspkg::CS_EXCHANGE_PRIZE_DECORATION;
  });
}

}  // namespace velora
