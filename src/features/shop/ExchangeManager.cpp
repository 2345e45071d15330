/*
 * Sends an exchange to the server and, once it is granted, books it in the player's data. The
 * counts in done_ are the shared state: the server's list fills them, take raises them, and stock,
 * cups and comfort are worked out from them. sendExchange checks the time lock and mayExchange
 * before anything is sent; the answer then goes through take, which counts, pays the materials and
 * hands out the prizes in that order. Apart from that, checkExchangeTips searches the table for an
 * exchange that uses a newly gained item and offers it.
 */
#include "features/shop/ExchangeManager.h"

#include <algorithm>

#include "actors/Actor.h"
#include "app/Amount.h"
#include "app/ClubReplies.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/club.schema.h"
#include "club/Pictures.h"
#include "features/shop/Cups.h"
#include "features/shop/ExchangeIcon.h"
#include "features/shop/UIExchangeTip.h"
#include "features/shop/UINewCupUnlock.h"
#include "features/shop/codes.schema.h"
#include "features/shop/dressUp.h"
#include "shell/Act.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

const JoinsGame<ExchangeManager> joins(InterfaceMgr::g_exchangeManager, g_trader);
const Hears told(&cspkg::CSClubRsp::exchangeInfo, &ExchangeManager::onGetExchangeData);

constexpr std::uint32_t kPartyCredit = 5;  // the material that is no thing

// Party credit is kept in partyData and not in the bag, so its number must be caught before the
// bag is searched. An item that the bag does not have counts as 0.
std::uint32_t held(std::uint32_t material) {
  const GameUser& user = *InterfaceMgr::g_user;
  if (material == kPartyCredit) return user.partyData.credit;
  const auto* item = user.getBagItem(material);
  return item ? item->number : 0;
}

constexpr const char *kNoMaterial = "材料不够，无法兑换", *kNoStock = "达到最大兑换次数，无法继续兑换";

// Turns the server's code into the text for the player. Both limits, of stock and of count, read
// the same, and a code without a case shows its number: 37 gives "未知错误37，无法兑换".
std::string whyRefused(wire::Said said) {
  switch (said.code) {
    case 0:
      return "没有换成，请再试一次。";
    case cspkg::CS_EXCHANGE_PRIZE_ERROR_NO_ENOUGH_PROP:
      return kNoMaterial;
    case cspkg::CS_EXCHANGE_PRIZE_ERROR_INVALID_ID:
      return "id不正确，无法兑换";
    case cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_STOCK_REACHED:
    case cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_COUNT_REACHED:
      return kNoStock;
    default:
      return "未知错误" + std::to_string(said.code) + "，无法兑换";
  }
}

}  // namespace

// --- what was done ---

void ExchangeManager::onGetExchangeData(const cspkg::CSPropExchangeInfo& info) {
  // Replaces the whole list, so counts that take raised before give way to the server's.
  done_ = info.Cups;
}

// An exchange that was never done has no entry, which counts as 0.
int ExchangeManager::getExchangeCount(std::uint32_t id) const {
  const auto done = std::ranges::find(done_, id, &cspkg::CSPropExchangeInfoItem::id);
  return done == done_.end() ? 0 : static_cast<int>(done->currentCount);
}

// The comfort is worked out anew from the counts on each call, so nothing has to be kept in step.
// Entries whose row the table lacks add nothing.
int ExchangeManager::getExchangeComfort() const {
  std::uint32_t comfort = 0;
  for (const auto& done : done_) {
    const Row* row = ResManager::row<cspkg::CSResExchange>(static_cast<int>(done.id));
    if (row) comfort += Cups::of(*row, done.currentCount).comfort;
  }
  return static_cast<int>(comfort);
}

// --- what it takes and gives ---

std::vector<ExchangeManager::Material> ExchangeManager::materialsOf(const Row& row) {
  // Each slot yields an entry, so the result lines up with the slots of the row. A slot that is
  // neither credit nor a known item keeps the defaults: no name, and 0 held of 0 needed, which
  // passes as enough.
  std::vector<Material> materials;
  for (const auto& slot : row.exchangeMaterial) {
    Material& material = materials.emplace_back();
    const auto* item = ResManager::row<cspkg::CSResPackage>(slot.id);
    if (slot.id == kPartyCredit) {
      material = {"派对积分", "res/icon/item/10006.png", held(slot.id), slot.count};
    } else if (item) {
      material = {item->name, pictureOf(*item), held(slot.id), slot.count};
    }
  }
  return materials;
}

// A prizeStock of 0 means no limit, and gives nullopt. Otherwise it is what is left: a stock of 5
// done 3 times gives 2. The result can fall below 0 if the count exceeds the stock, so callers
// compare with <= 0.
std::optional<int> ExchangeManager::stockOf(const Row& row) const {
  if (row.prizeStock == 0) return std::nullopt;
  return static_cast<int>(row.prizeStock) - getExchangeCount(row.id);
}

// The first obstacle found is the one told: full stamina, then stock, then materials. Stamina only
// matters when it is the prize.
Obstacle ExchangeManager::mayExchange(const Row& row) const {
  if (row.prizeType == cspkg::CS_EXCHANGE_PRIZE_SP && InterfaceMgr::g_user->actorHP >= GDef::MAX_HP) {
    return {.text = "体力已满，无需兑换"};
  }
  // An exchange without a limit has no stock to compare, so value_or(1) lets it pass.
  if (stockOf(row).value_or(1) <= 0) return {.text = kNoStock};
  if (!std::ranges::all_of(materialsOf(row), &Material::enough)) return {.text = kNoMaterial};
  return Obstacle::none();
}

// A prize whose row is not in the tables, or whose type has no case, gives empty texts, so callers
// must cope with a missing name and picture.
ExchangeManager::Gives ExchangeManager::prizeOf(const Row& row) {
  const std::string amount = std::to_string(row.prizeValue);
  switch (row.prizeType) {
    case cspkg::CS_EXCHANGE_PRIZE_EXP:
      return {"[经验+" + amount + "]", "res/icon/exp.png"};
    case cspkg::CS_EXCHANGE_PRIZE_SP:
      return {"[体力+" + amount + "]", "res/icon/sp.png"};
    case cspkg::CS_EXCHANGE_PRIZE_MONEY:
      return {"[钞票+" + shortAmount(row.prizeValue, 10'001, 4) + "]", "res/icon/money.png"};
    case cspkg::CS_EXCHANGE_PRIZE_DECORATION: {
      const auto* piece = ResManager::row<cspkg::CSResDecoration>(row.prizeValue);
      if (piece) return {piece->Name, pictureOf(*piece)};
      break;
    }
    case cspkg::CS_EXCHANGE_PRIZE_PROP: {
      const auto* item = ResManager::row<cspkg::CSResPackage>(row.prizeValue);
      if (item) return {item->name, pictureOf(*item)};
      break;
    }
    case cspkg::CS_EXCHANGE_PRIZE_AVATAR: {
      // An outfit prize holds two ids, prizeValue for a male character and prizeValue2 otherwise.
      // The picture belongs to the figure and not to the outfit, hence the second lookup through
      // actionId.
      const bool male = rt::the<dressUp>().getSex() == cspkg::CS_CHARACTER_SEX_MALE;
      const std::uint32_t id = male ? row.prizeValue : row.prizeValue2;
      const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(id));
      const auto* figure = outfit ? ResManager::row<cspkg::CSResNPCAction>(outfit->actionId) : nullptr;
      if (figure) return {outfit->name, pictureOf(*figure)};
      break;
    }
    default:
      break;
  }
  return {};
}

// --- exchanging ---

void ExchangeManager::sendExchange(std::uint32_t id) {
  const Row* row = ResManager::row<cspkg::CSResExchange>(static_cast<int>(id));
  if (!row) return;
  if (lock_.active()) return MsgBox::ShowMsgBox(kStillBusy);
  if (const Obstacle obstacle = mayExchange(*row)) return obstacle.tell();
  // The timer's callback is empty because only its running matters: lock_.active() holds for kLock
  // ms. It starts after the checks, so a try that was turned down does not make the player wait.
  lock_ = rt::Runtime::current().timers().after(scope_, kLock, [] {});
  using Cmd = cspkg::CSChangePrizeCmd;
  // The count from before sending is captured here, and isDone takes a count that differs from it
  // as proof that the exchange went through. The take callback keeps a pointer to the table row,
  // so that row must still be there when the answer comes.
  act(scope_, &cspkg::CSPkgBody::exchangePrize, &Cmd::exchangeReq, {.exchangeId = id}, &Cmd::exchangeRsp,
      {.busy = &busy_,
       .take = [this, row](const cspkg::CSExchangePrizeRsp& given) { take(*row, given); },
       .isDone =
           [this, id, before = getExchangeCount(id)] {
             if (getExchangeCount(id) == before) return false;
             MsgBox::ShowMsgBox("兑换成功！");
             fire(EventDef::UI_UPDATE_EXCHANGE);
             return true;
           },
       .refused = whyRefused});
}

// Materials are paid by the row of the table, while the prizes come from the answer.
void ExchangeManager::take(const Row& row, const cspkg::CSExchangePrizeRsp& given) {
  GameUser& user = *InterfaceMgr::g_user;
  auto done = std::ranges::find(done_, row.id, &cspkg::CSPropExchangeInfoItem::id);
  if (done == done_.end()) done = done_.insert(done_.end(), {.id = row.id});
  // The count is raised before the cup is looked up, so wonAt sees the number of this exchange: 1
  // for the first, whose entry was just added.
  const Cups::Cup cup = Cups::wonAt(row, ++done->currentCount);
  // The last branch also catches None, but the value is then not used, since the announcement
  // needs a cup.
  const std::uint32_t comfort = cup == Cups::Copper   ? row.addComfortByCopper
                                : cup == Cups::Silver ? row.addComfortBySilver
                                                      : row.addComfortByGold;
  if (cup != Cups::None) UINewCupUnlock::announce(cup, comfort);
  // From here on getExchangeComfort already includes this exchange, because done_ holds the new
  // count.
  user.setCalComfort();

  for (const auto& material : row.exchangeMaterial) {
    if (material.id == kPartyCredit) {
      // The count is widened to 64 bits before it is negated. As an unsigned 32-bit number, minus
      // 3 would become 4294967293 and add credit instead of taking it.
      user.partyData.credit = clampedSum(user.partyData.credit, -std::int64_t{material.count});
      fire(EventDef::UI_UPDATE_PARTY_DATA);
    } else {
      user.removeFromBag(material.id, static_cast<int>(material.count));
    }
  }
  for (const auto& prize : given.prizes) tellGiven(prize);
  fire(EventDef::UI_UPDATE_BAG);
  fire(EventDef::UI_UPDATE_EXCHANGE);
}

// The type counts from 1 and picks the line of kinds: 4 is kinds[3], furniture, which goes to the
// "仓库". Kinds with a name of their own are amounts and use value; the others are things, use
// quantity and are named by grantPrizes. The order of the lines must therefore stay as it is. A
// type outside the list grants nothing and says nothing.
void ExchangeManager::tellGiven(const cspkg::CSExchangePrize& prize) {
  const struct {
    Prize::Kind kind;
    const char *name, *where;
  } kinds[] = {{Prize::Experience, "经验", nullptr}, {Prize::Stamina, "体力", nullptr},
               {Prize::Money, "钞票", nullptr},      {Prize::Furniture, nullptr, "仓库"},
               {Prize::Item, nullptr, "背包"},       {Prize::Outfit, nullptr, "衣柜"}};
  if (prize.type < 1 || prize.type > std::size(kinds)) return;
  const auto& kind = kinds[prize.type - 1];
  const std::string name =
      grantPrizes({{kind.kind, prize.id, kind.name ? prize.value : prize.quantity, prize.endUseTime}});
  MsgBox::ShowMsgBox(kind.name ? std::string("成功兑换[") + kind.name + "]+" + std::to_string(prize.value)
                               : "成功兑换[" + name + "]\n已放入您的" + kind.where);
}

// --- signs ---

const ExchangeManager::Row* ExchangeManager::tipFor(std::uint32_t item) const {
  const Row* best = nullptr;
  std::uint64_t least = 0;
  for (const Row& row : ResManager::rows<Row>()) {
    if (std::ranges::find(row.exchangeMaterial, item, &cspkg::CSResExchangeMaterial::id) ==
        row.exchangeMaterial.end()) {
      continue;
    }
    // What is lacking is summed over all materials, in 64 bits: 2 short of one and 1 short of
    // another make 3. The difference is only taken when too little is held, as the unsigned
    // subtraction would wrap otherwise.
    std::uint64_t lacks = 0;
    for (const Material& each : materialsOf(row)) lacks += each.enough() ? 0 : each.needed - each.held;
    // On a tie the earlier row stays, so with lacks of 3, 1 and 1 the second row is offered.
    if (best && lacks >= least) continue;
    best = &row;
    least = lacks;
  }
  return best;
}

void ExchangeManager::checkExchangeTips(int itemID) {
  // The offer is dropped, not put off, while a dialog is open, while sceneID is 1 or less, or
  // while another tip is showing.
  const bool covers = !trelis::App::dialog().shown().empty();
  if (covers || InterfaceMgr::g_user->sceneID <= 1 || InterfaceMgr::g_ui->getUI(UIDefines::UIID_EXCHANGE_TIP))
    return;
  if (const Row* row = tipFor(static_cast<std::uint32_t>(itemID))) UIExchangeTip::offer(*row);
}

void ExchangeManager::showSign(Actor& guest) {
  guest.addHeadIcon(make<ExchangeIcon>());
}

}  // namespace velora
