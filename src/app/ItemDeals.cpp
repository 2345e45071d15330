/*
 * Turns a shopping list into one deal request and brings the purse and bag on this side in line
 * with the answer. sendBuyItemsVec builds the request lines and sends them; take applies a deal
 * that came back, and only then does `done` hear true. Without a deal, `done` hears false, in some
 * cases only after a further question to the server.
 */
#include "app/ItemDeals.h"

#include <algorithm>

#include "app/GameManager.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"

namespace velora {

namespace {

void take(const cspkg::CSDealRsp& deal) {
  GameUser& user = *InterfaceMgr::g_user;
  user.setGold(deal.totalMoneyInGoldLeft);
  user.setMoney(deal.totalMoneyInPaperLeft);
  // Counts the answer's lines, not pieces. With several lines the exchange tips are checked once,
  // for the last one.
  const bool one = deal.buySuccessGoodsId.size() == 1;
  for (const auto& line : deal.buySuccessGoodsId) {
    user.addToBag(line.ID, static_cast<int>(line.newNumber), one);
  }
  if (!one && !deal.buySuccessGoodsId.empty()) {
    InterfaceMgr::g_exchangeManager->checkExchangeTips(static_cast<int>(deal.buySuccessGoodsId.back().ID));
  }
  EventCenter::instance().fireAction({}, EventDef::UI_UPDATE_BAG);
}

}  // namespace

void sendBuyItemsVec(Scope& scope, const std::vector<ItemToBuy>& items, BuyWith method,
                     std::function<void(bool)> done) {
  constexpr int kMostOfALine = 255;
  cspkg::CSDealMaterialReq deal;
  for (const ItemToBuy& item : items) {
    // A deal line holds at most 255 pieces, so 600 becomes lines of 255, 255 and 90; a count of
    // zero or less adds none.
    for (int left = item.count; left > 0; left -= kMostOfALine) {
      deal.buyGoodsInfo.push_back({.ID = item.id,
                                   .buyMethod = static_cast<std::uint32_t>(method),
                                   .number = static_cast<std::uint32_t>(std::min(left, kMostOfALine))});
    }
  }
  ask(
      scope, &cspkg::CSPkgBody::shop, &cspkg::CSShopCmd::dealMaterialReq, std::move(deal),
      &cspkg::CSShopCmd::dealRsp,
      [&scope, done = std::move(done)](const cspkg::CSDealRsp* deal, ServerReply::End end) {
        const auto finish = [done](bool bought) {
          if (done) done(bought);
        };
        if (deal) take(*deal);
        // Any other end without a deal settles the matter at once. After Lost or Unreadable the
        // server may have taken the deal, so the club is asked for before `done` hears false.
        if (deal || (end != ServerReply::End::Lost && end != ServerReply::End::Unreadable)) {
          return finish(deal != nullptr);
        }
        InterfaceMgr::g_client->askOwned(scope, [finish](const cspkg::CSClubRsp*) { finish(false); });
      },
      "ItemDeals:sendBuyItemsVec");
}

}  // namespace velora
