/*
 * Turns purchases and sales into shop requests and books the answers on the user. The public
 * functions fill a request and pass it to send, along with the function that books the answer and
 * a check of the player's holdings for when no answer comes. That check takes its starting counts
 * before the request goes out. The request runs under a scope of its own and the caller's scope
 * guards just the final callback, so a closed screen loses the notice but not the booking.
 */
#include "shell/ItemDeals.h"

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/UnsavedFurniture.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/Act.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

using cspkg::CSShopCmd;
using Line = cspkg::CSShopDealGoodsResultInfo;

constexpr const char *kInStorage = "购买成功，已经放入到你的仓库中哦！", *kInBag = "购买成功，已放入背包";

// Carries running deals and the question about holy water, apart from the screen that started
// them.
struct Deals {
  Scope scope;
};

// A newNumber other than 0 takes precedence over number.
std::uint32_t countOf(const Line& line) {
  return line.newNumber ? line.newNumber : line.number;
}

std::string nameOf(std::uint32_t id) {
  // Packages are searched before decorations, and an id found in neither is shown as its digits.
  const auto* item = ResManager::row<cspkg::CSResPackage>(id);
  const auto* piece = item ? nullptr : ResManager::row<cspkg::CSResDecoration>(id);
  return rt::escapeMarkup(item ? item->name : piece ? piece->Name : std::to_string(id));
}

void tellFailed(const std::vector<std::uint32_t>& ids, const char* what) {
  std::string names;
  for (auto id = ids.begin(); id != ids.end(); ++id) {
    // An id is named at its first occurrence only: 5, 7, 5 gives the names of 5 and 7.
    if (std::find(ids.begin(), id, *id) == id) names += (names.empty() ? "" : "、") + nameOf(*id);
  }
  if (!names.empty()) InterfaceMgr::g_boxes->showUIOK(names + what);
}

void tellSold(std::uint64_t money) {
  MsgBox::ShowMsgBox("出售成功，获得" + std::to_string(money) + "钞票");
}

std::uint64_t worthOf(std::uint32_t item, std::uint32_t count) {
  const auto* row = ResManager::row<cspkg::CSResPackage>(item);
  // Widened to 64 bits before the multiplication, so a large count doesn't wrap at 32. An item
  // without a row is worth 0.
  return row ? std::uint64_t{row->recyclePrice} * count : 0;
}

/// Holy water is wanted at once, mostly.
void offerHolyWater(std::uint32_t item) {
  const char* question = item == GDef::HOLY_1_ID   ? "是否立刻使用圣水（1天）"
                         : item == GDef::HOLY_7_ID ? "是否立刻使用圣水（7天）"
                                                   : nullptr;
  if (!question) return;
  InterfaceMgr::g_boxes->showUIYesNo(rt::the<Deals>().scope, question,
                                     [item] { InterfaceMgr::g_bag->useItem(item); });
}

void takeTotals(const cspkg::CSDealRsp& deal) {
  // The answer carries the balances left after the deal, so they replace the old ones and nothing
  // is added or subtracted here.
  InterfaceMgr::g_user->setGold(deal.totalMoneyInGoldLeft);
  InterfaceMgr::g_user->setMoney(deal.totalMoneyInPaperLeft);
}

void takeItems(const cspkg::CSDealRsp& deal) {
  GameUser& user = *InterfaceMgr::g_user;
  takeTotals(deal);
  // A single line passes true to addToBag. With several, that is false and checkExchangeTips runs
  // once after the loop, for the last item.
  const bool one = deal.buySuccessGoodsId.size() == 1;
  if (!deal.buySuccessGoodsId.empty()) MsgBox::ShowMsgBox(kInBag);
  for (const Line& line : deal.buySuccessGoodsId) {
    user.addToBag(line.ID, static_cast<int>(countOf(line)), one);
    offerHolyWater(line.ID);
  }
  if (!one && !deal.buySuccessGoodsId.empty()) {
    InterfaceMgr::g_exchangeManager->checkExchangeTips(static_cast<int>(deal.buySuccessGoodsId.back().ID));
  }
  std::uint64_t earned = 0;
  for (const Line& line : deal.sellSuccessGoodsId) {
    user.removeFromBag(line.ID, static_cast<int>(countOf(line)));
    earned += worthOf(line.ID, countOf(line));
  }
  if (earned > 0) tellSold(earned);
  fire(EventDef::UI_UPDATE_BAG);
}

void takeFurniture(const cspkg::CSDealRsp& deal) {
  takeTotals(deal);
  for (const Line& line : deal.buySuccessGoodsId) {
    receiveFurniture(line.ID, static_cast<int>(countOf(line)), line.endUseTime);
  }
  if (!deal.buySuccessGoodsId.empty()) MsgBox::ShowMsgBox(kInStorage);
}

Obstacle whyRefused(wire::Said said, bool selling) {
  // A shortage of money or gold comes first because it has its own text. Of the rest, just the id
  // error says that the item can't be traded; other refusals leave that open and ask for another
  // try.
  if (const Obstacle missing = missingFor(said)) return missing;
  if (said.member != cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP) return {.text = kTryAgain};
  return {.text = selling ? "该物品无法出售" : "该物品无法购买"};
}

/// What the player has of something, in the bag or in the storage.
int heldOf(std::uint32_t id) {
  const auto* item = InterfaceMgr::g_user->getBagItem(id);
  int held = item ? static_cast<int>(item->number) : 0;
  // The storage may list one id in several entries, so they are added up.
  for (const auto& piece : InterfaceMgr::g_user->buildItems) {
    if (piece.id == id) held += static_cast<int>(piece.number);  // what is rented stands apart
  }
  return held;
}

/// Whether the player has by now what a deal was to bring. They are told then.
auto whether(const std::vector<ItemToBuy>& items, const char* bought) {
  std::vector<ItemToBuy> wanted = items;
  // Turns the counts into targets: with 2 held and 3 bought, 5 must be there later. This has to
  // happen before the deal is sent, or the new pieces would count as old ones.
  for (ItemToBuy& each : wanted) each.count += heldOf(each.id);
  return [wanted, bought] {
    const bool done =
        std::ranges::all_of(wanted, [](const auto& each) { return heldOf(each.id) >= each.count; });
    if (done) MsgBox::ShowMsgBox(bought);
    return done;
  };
}

/// `isDone` tells it when there is no answer.
template <class Request, class Deal>
void send(Scope& scope, Request CSShopCmd::*request, Deal deal, void (*take)(const cspkg::CSDealRsp&),
          DealDone done, std::function<bool()> isDone) {
  // The limit is on lines, not on pieces: 300 of one item are two lines. A deal above it is not
  // sent at all.
  if (deal.buyGoodsInfo.size() > cspkg::CS_SHOP_MAX_DEAL_COUNT) {
    return InterfaceMgr::g_boxes->showUIOK("一次买得太多了，请分几次购买。");
  }
  // Written by take and read by finish. It stays true when no answer was taken, so then the result
  // of isDone alone decides.
  const auto all = std::make_shared<bool>(true);  // a deal can be done in part
  const DealDone finish = scope.guard([all, done = std::move(done)](bool isDone) {
    if (done) done(isDone && *all);
  });
  // Read before `deal` is moved into the request; it chooses the wording of a refusal.
  const bool selling = deal.buyGoodsInfo.empty();
  const bool sent =
      act(rt::the<Deals>().scope, &cspkg::CSPkgBody::shop, request, std::move(deal), &CSShopCmd::dealRsp,
          {.take =
               [take, all](const cspkg::CSDealRsp& deal) {
                 take(deal);
                 tellFailed(deal.buyErrorGoodsId, "购买失败");
                 tellFailed(deal.sellErrorGoodsId, "出售失败");
                 *all = deal.buyErrorGoodsId.empty() && deal.sellErrorGoodsId.empty();
               },
           .isDone = std::move(isDone),
           .refused = [selling](wire::Said said) { return whyRefused(said, selling); },
           .over = finish});
  // A deal that didn't go out is reported as not done.
  if (!sent) finish(false);
}

}  // namespace

Obstacle missingFor(wire::Said refusal) {
  switch (refusal.member) {
    case cspkg::CS_SHOP_CMD_DEAL_PAPER_MONEY_ERROR_RSP:
      return {.text = "钞票不足，不能购买！", .lacks = Obstacle::Money};
    case cspkg::CS_SHOP_CMD_DEAL_GOLD_ERROR_RSP:
      return {.text = "金币不足，不能购买！", .lacks = Obstacle::Gold};
    default:
      // None tests as false in whyRefused, which then chooses a text itself.
      return Obstacle::none();
  }
}

void sendBuyItemsVec(Scope& scope, const std::vector<ItemToBuy>& items, BuyWith method, DealDone done) {
  constexpr int kMostOfALine = 255;
  cspkg::CSDealMaterialReq deal;
  for (const ItemToBuy& item : items) {
    // A count of 300 becomes lines of 255 and 45; 0 or less adds no line.
    for (int left = item.count; left > 0; left -= kMostOfALine) {
      deal.buyGoodsInfo.push_back({.ID = item.id,
                                   .buyMethod = static_cast<std::uint32_t>(method),
                                   .number = static_cast<std::uint32_t>(std::min(left, kMostOfALine))});
    }
  }
  send(scope, &CSShopCmd::dealMaterialReq, std::move(deal), takeItems, done, whether(items, kInBag));
}

void sendSellItem(Scope& scope, ItemToBuy item, DealDone done) {
  cspkg::CSDealMaterialReq deal;
  // The whole count goes into newNumber of one line, so a sale isn't split at 255 as a purchase
  // is.
  deal.sellGoodsInfo.push_back({.ID = item.id, .newNumber = static_cast<std::uint32_t>(item.count)});
  // With 5 held and 2 to sell, `left` is 3, and the sale counts as done once no more than 3 are
  // held. The check reports the proceeds itself, as takeItems has had no answer to do it from.
  send(scope, &CSShopCmd::dealMaterialReq, std::move(deal), takeItems, done,
       [item, left = heldOf(item.id) - item.count] {
         const bool sold = heldOf(item.id) <= left;
         if (sold) tellSold(worthOf(item.id, static_cast<std::uint32_t>(item.count)));
         return sold;
       });
}

void sendBuyFrn(Scope& scope, ItemToBuy piece, BuyWith method, DealDone done) {
  cspkg::CSDealReq deal;  // with an empty layout
  // One line for each piece, so here the limit in send does count pieces.
  for (int i = 0; i < piece.count; ++i) {
    deal.buyGoodsInfo.push_back(
        {.ID = piece.id, .buyMethod = static_cast<std::uint32_t>(method), .number = 1});
  }
  send(scope, &CSShopCmd::dealReq, std::move(deal), takeFurniture, done, whether({piece}, kInStorage));
}

}  // namespace velora
