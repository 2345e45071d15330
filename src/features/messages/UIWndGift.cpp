/*
 * Leads the player through two steps, choosing a gift and ticking the friends, in two groups of
 * one pane of which one is visible at a time. pick() or setWantGift() opens the second step by
 * showFriends(), which sets gift_ and whether it is asked for or given. submit() checks the day's
 * limit and hands the ticked friends to MsgGiftMgr. Its signal, or the back button, leads to
 * back(), which clears gift_ and the friends.
 */
#include "features/messages/UIWndGift.h"

#include <ranges>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "club/Pictures.h"
#include "core/Containers.h"
#include "features/friends/IFriendList.h"
#include "features/messages/MsgGiftMgr.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

// A skin without this clip is left as it is.
void showFrame(rt::Container& view, const char* clip, int frame) {
  if (auto* found = view.child<rt::Clip>(clip)) found->gotoAndStop(frame);
}

}  // namespace

void UIItemGift::updateView() {
  const GiftRow* row = value().as<GiftRow>();
  if (!row) return;
  view().child<rt::TextField>("label_wupin")->setText(row->gift->name);
  tip_.msg = row->lock.empty() ? row->gift->desc : row->lock;
  auto& note = *view().child<rt::TextField>("label_tiaojian");
  note.setWordWrap(true);
  // What the gift still takes goes before its price, and one that is no treasure counts as free.
  note.setText(!row->lock.empty()           ? row->lock
               : row->gift->isTreasure != 0 ? std::to_string(row->gift->priceInGold) + "金币"
                                            : "免费");
  // Frame 3 is for a locked gift, 2 for the chosen one, 1 for one that can be chosen.
  showFrame(view(), "btn_danxuankuang", !row->lock.empty() ? 3 : row->chosen ? 2 : 1);
  picture_.show(*view().child("pic_icon"), pictureOf(*row->gift));
}

void UIItemGiftFriend::updateView() {
  const auto* friendly = value().as<GiftFriendInfo>();
  if (!friendly) return;
  auto& name = *view().child<rt::TextField>("label_wanjaimingzi");
  name.setEndsEarly(true);
  name.setText(friendly->name);
  view().child<rt::TextField>("label_dengji")->setText(std::to_string(friendly->level) + "级");
  showFrame(view(), "btn_duoxuankuang", friendly->selected ? 2 : 1);
  portrait_.show(*view().child("pic_touxiang"), friendly->urlPortrait);
}

// Members are initialised in the order of their declaration, so pane_, choice_ and picker_ have to
// stay declared before the lists that are built from them.
UIWndGift::UIWndGift(rt::Container& pane)
    : pane_(pane),
      choice_(*pane.child<rt::Container>("groud_xuanzheliwu")),
      picker_(*pane.child<rt::Container>("group_zengsongduixiang")),
      gifts_(choice_, "rect_liwu", *choice_.child<rt::Container>("item_liebiaoneirong"), "label_fenye"),
      friends_(picker_, "rect_wanjia", *picker_.child<rt::Container>("item_liebiaoneirong"), "label_fenye") {
  // The order must match the enum Tab, as showGifts() uses its values as indexes into tabs_.
  tabs_ = {button(pane_, "btn_mianfeiliwu", [this] { showGifts(GIFT_TYPE_NORMAL); }),
           button(pane_, "btn_zhenxiliwu", [this] { showGifts(GIFT_TYPE_RARITY); })};
  for (const Button& tab : tabs_) tab->setToggle(true);
  gifts_.tapped = [this](int index) { chooseGift(index); };
  friends_.tapped = [this](int index) { tick(index); };
  buttons_ = {button(choice_, "btn_fasongliwu", [this] { pick(false); }),
              button(choice_, "btn_suoquliwu", [this] { pick(true); }),
              button(picker_, "btn_fanhui", [this] { back(); }),
              button(*picker_.child<rt::Container>("group_yaoqinghaoyou"), "bt_cd_yaoqing", [] {})};
  // This means the last button of the list above. One added after it would be hidden in its place.
  buttons_.back()->setVisible(false);  // nobody can be invited from here
  random_ = button(picker_, "btn_suijixuanzhong", [this] { tickRandom(); });
  none_ = button(picker_, "btn_quxiaoxuanzhe", [this] { tickNone(); });
  give_ = button(picker_, "btn_fasongliwu", [this] { submit(); });
  ask_ = button(picker_, "btn_suoquliwu", [this] { submit(); });
  // After a failure the friends stay ticked, so the player can try again. Without gift_ the second
  // step isn't open, and there is nothing to leave.
  rt::the<MsgGiftMgr>().sent.listen(scope_, [this](bool done) {
    if (done && gift_) back();
  });
  showGifts(GIFT_TYPE_NORMAL);
}

// The listener is tied to scope_, so it ends with this object.
UIWndGift::Button UIWndGift::button(rt::Container& parent, const char* name, std::function<void()> tapped) {
  const Button made = zk::ButtonUtil::toButton(parent.child(name));
  made->on(scope_, rt::PointerEvent::Click, std::move(tapped));
  return made;
}

// --- gifts ---

void UIWndGift::showGifts(Tab tab) {
  for (const int each : {GIFT_TYPE_NORMAL, GIFT_TYPE_RARITY}) tabs_[each]->setSelected(each == tab);
  gifts_.rows.clear();
  for (const auto& item : ResManager::rows<cspkg::CSResPackage>()) {
    // The comparison keeps treasures on the rarity tab and the others on the normal one.
    if (item.canFetchByFriend && (item.isTreasure != 0) == (tab == GIFT_TYPE_RARITY)) {
      // The row points into the table and doesn't own the gift; gift_ later takes the same
      // pointer.
      gifts_.rows.push_back({.gift = &item, .lock = MsgGiftMgr::mayChoose(item).text});
    }
  }
  // The first gift without a lock is chosen in advance. If all are locked none is, and pick() then
  // does nothing.
  const auto first = std::ranges::find(gifts_.rows, "", &GiftRow::lock);
  if (first != gifts_.rows.end()) first->chosen = true;
  gifts_.reset();
  back();
}

void UIWndGift::chooseGift(int index) {
  if (!gifts_.rows[index].lock.empty()) return;
  // Comparing addresses leaves exactly one row chosen, whichever was chosen before.
  for (GiftRow& row : gifts_.rows) row.chosen = &row == &gifts_.rows[index];
  gifts_.update();
}

void UIWndGift::pick(bool ask) {
  const auto chosen = std::ranges::find(gifts_.rows, true, &GiftRow::chosen);
  if (chosen != gifts_.rows.end()) showFriends(*chosen->gift, ask);
}

// --- friends ---

void UIWndGift::showFriends(const cspkg::CSResPackage& gift, bool ask) {
  gift_ = &gift;
  asks_ = ask;
  choice_.setVisible(false);
  picker_.setVisible(true);
  for (const Button& tab : tabs_) tab->setVisible(false);
  picker_.child<rt::TextField>("label_wupin")->setText(gift.name);
  picture_.show(*picker_.child("pic_touxiang"), pictureOf(gift));

  const MsgGiftMgr& manager = rt::the<MsgGiftMgr>();
  friends_.rows = ask ? manager.getWantFriends() : manager.getSendFriends();
  // This account is taken out of both lists, before the first friends are ticked, so that it uses
  // up no tick.
  std::erase_if(friends_.rows, [](const auto& each) { return each.uinKX == GDef::TECHER_MIREL; });
  const int left = ask ? manager.leftToAsk() : manager.leftToGive();
  // The first ones are ticked without regard to what is left today. With ten ticked and three
  // left, submit() refuses until enough are unticked.
  for (auto& each : friends_.rows | std::views::take(MsgGiftMgr::kMostAtOnce)) each.selected = true;
  const bool somebody = !friends_.rows.empty();
  picker_.child("group_yaoqinghaoyou")->setVisible(!somebody);
  random_->setEnabled(somebody);
  none_->setEnabled(somebody);
  give_->setVisible(!ask);
  ask_->setVisible(ask);
  auto& rest = *picker_.child<rt::TextField>("label_shengyu");
  rest.setText("今天还可以" + std::string(ask ? "索取" : "赠送") + "\n" + std::to_string(left) + "位好友");
  friends_.reset();
}

// Clearing gift_ also makes submit() do nothing and lets the sent signal pass.
void UIWndGift::back() {
  gift_ = nullptr;
  friends_.rows.clear();
  friends_.update();
  picker_.setVisible(false);
  choice_.setVisible(true);
  for (const Button& tab : tabs_) tab->setVisible(true);
}

std::vector<std::uint32_t> UIWndGift::ticked() const {
  std::vector<std::uint32_t> uins;
  for (const auto& each : friends_.rows) {
    if (each.selected) uins.push_back(each.uinKX);
  }
  return uins;
}

// The limit holds only for adding a tick; one can be taken away at any time.
void UIWndGift::tick(int index) {
  GiftFriendInfo& friendly = friends_.rows[index];
  if (!friendly.selected && ticked().size() >= MsgGiftMgr::kMostAtOnce) {
    return GameUtil::showUIOK("一次最多只能选择10位好友");
  }
  friendly.selected = !friendly.selected;
  friends_.update();
}

void UIWndGift::tickNone() {
  for (auto& each : friends_.rows) each.selected = false;
  friends_.update();
}

void UIWndGift::tickRandom() {
  tickNone();
  // Counted from the first friend of the page shown, so earlier pages get no ticks.
  const int start = friends_.first(), rest = static_cast<int>(friends_.rows.size()) - start;
  // As many as are to be ticked, spread evenly over those of the page.
  int left = rest < MsgGiftMgr::kMostAtOnce ? rest : std::min(rest, friends_.perPage());
  // Goes through the candidates once and ticks one when the number drawn is below what may still
  // be ticked. With 6 candidates and a budget of 10 each draw is below it, so all six are ticked.
  // The budget keeps the result within kMostAtOnce.
  for (int i = start, budget = MsgGiftMgr::kMostAtOnce; left > 0 && budget > 0; ++i, --left) {
    if (Random::getNumberRandom(0, left) >= budget) continue;
    friends_.rows[i].selected = true;
    --budget;
  }
  friends_.update();
}

// Leaves the step open after handing over; the sent signal closes it. A refusal keeps the ticks:
// five friends with three left sends nothing at all.
void UIWndGift::submit() {
  const std::vector<std::uint32_t> friends = ticked();
  if (!gift_ || friends.empty()) return;
  MsgGiftMgr& manager = rt::the<MsgGiftMgr>();
  const std::string does = asks_ ? "索取" : "赠送";
  const int left = asks_ ? manager.leftToAsk() : manager.leftToGive();
  if (left <= 0) return GameUtil::showUIOK("今日" + does + "礼物数量已达每日上限");
  // The cast avoids comparing a signed number with an unsigned one.
  if (static_cast<int>(friends.size()) > left) {
    return GameUtil::showUIOK("当前" + does + "礼物数量已超过每日上限\n您今日还可以向" +
                              std::to_string(left) + "位好友" + does + "礼物");
  }
  asks_ ? manager.sendNewWantMsg(friends, *gift_) : manager.sendNewSendMsg(friends, *gift_);
}

}  // namespace velora
