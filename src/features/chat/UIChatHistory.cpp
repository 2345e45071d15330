/*
 * Lists the people with whom the player has talked and, on a second tab, those on the blacklist.
 * The list holds only account numbers and the blacklist flag; each row looks up the talk and the
 * profile anew when it is drawn. So redrawing the page is enough when a line or a profile changes,
 * while a change in who belongs on a tab needs the rows rebuilt by update.
 */
#include "features/chat/UIChatHistory.h"

#include <algorithm>
#include <ranges>

#include "app/EventDef.h"
#include "core/Emoticons.h"
#include "core/EventCenter.h"
#include "features/chat/ChatBlacklistMgr.h"
#include "features/chat/ChatMsgMgr.h"
#include "features/chat/ChatSvrMgr.h"
#include "features/chat/ChatTrial.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UIShakeChat.h"
#include "features/chat/UsrInfoMgr.h"
#include "features/profile/IPlayerCards.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/PopUp.h"

namespace velora {

namespace {

// The trial needs something to list, so it first shakes and opens talks, then hides the chat and
// opens this screen.
const OlderScreen<UIChatHistory> screen(UIDefines::UIID_CHAT_HISTORY, ChatTrial::talks([] {
                                          InterfaceMgr::g_ui->hideUI(UIDefines::UIID_SHAKE_CHAT);
                                          UIChatHistory::open();
                                        }));

enum { RECORDS, BLACK_LIST };

void addToBlacklist(std::uint32_t uin) {
  // The limit is checked before the server is asked: with MAX_NUM entries nothing is sent, and the
  // player is told.
  if (rt::the<ChatBlacklistMgr>().getBlackList().size() >= ChatBlacklistMgr::MAX_NUM) {
    return GameUtil::showUIOK("黑名单数量已达上限");
  }
  rt::the<ChatSvrMgr>().addToBlacklist(uin);
}

void goOn(std::uint32_t uin) {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_CHAT_HISTORY);
  UIShakeChat::openTalk(uin);
}

}  // namespace

// --- a row ---

void UIChatHistoryItem::initView() {
  createSkin("item_liaotianjilu");
  // The handler reads the row's value at the click, not when the button is made, because the same
  // view can be given another row later. A view without a value ignores the tap.
  const auto button = [this](const char* name, void (*tapped)(std::uint32_t uin)) {
    const auto made = zk::ButtonUtil::toButton(IUIModule::find(&view(), name));
    keepsPresses(scope, *made);
    made->on(scope, rt::PointerEvent::Click, [this, tapped] {
      const auto* row = value().as<ChatHistoryItem>();
      if (row && !tap_.isSecond()) tapped(row->uin);
    });
    return made;
  };
  button("pic_genxin2", [](std::uint32_t uin) { g_playerCards->showCard(uin); });
  button("btn_chakanjilu", goOn);
  button("btn_yizhiheimingdan", addToBlacklist);
  release_ =
      button("btn_jiechuheimingdan", [](std::uint32_t uin) { rt::the<ChatSvrMgr>().rmvFromBlacklist(uin); });
  view().child("pic_touxiang")->setVisible(false);
  view().child<rt::TextField>("label_cdplayname")->setPictureSource(Emoticons::picture);
}

void UIChatHistoryItem::updateView() {
  const auto* row = value().as<ChatHistoryItem>();
  if (!row) return;
  UsrInfoMgr& profiles = rt::the<UsrInfoMgr>();
  const ChatHistory* talk = rt::the<ChatMsgMgr>().getChatHistory(row->uin);
  // The profile kept with the talk is handed over before shown is asked, so that it can be drawn
  // upon for a partner not met in this session.
  if (talk) profiles.saveUsrInfo(talk->usrInfo);
  const ShakeUsrInfo partner = profiles.shown(row->uin);

  const std::size_t lines = talk ? talk->chatMsgRecord.size() : 0;
  ChatLine last = lines > 0 ? talk->chatMsgRecord.back() : ChatLine{};
  // The row is headed by the partner even when the last line is the player's own; the prefix below
  // then tells whose words they are.
  last.name = partner.name;  // with whom it is
  if (last.isOwn) last.text = "我：" + last.text;
  view().child<rt::TextField>("label_cdplayname")->setMarkup(last.markup());
  head_.show(*view().child("pic_touxiang"), partner.headIcon);

  auto* count = view().child<rt::Container>("group_xinxishu");
  count->setVisible(lines > 0);
  // 99 lines show as 99, and 100 as 99+. Without lines the whole badge is hidden.
  count->child<rt::TextField>("label_cdplayname")->setText(lines > 99 ? "99+" : std::to_string(lines));
  // The flag decides between the two sets of controls: a listed talk offers its own group, a
  // blacklisted person the release.
  view().child("group_liaotianjilu")->setVisible(!row->bInBlacklist);
  release_->setVisible(row->bInBlacklist);
}

// --- the list ---

void UIChatHistory::open() {
  UIManager& layer = *InterfaceMgr::g_ui;
  InterfaceMgr::g_mdLoader->loadFor(layer.scope, UIDefines::UIID_CHAT_HISTORY, [&layer] {
    // Checked after the loading, so that two calls during it show the screen once.
    if (!layer.getUI(UIDefines::UIID_CHAT_HISTORY)) layer.showUI(UIDefines::UIID_CHAT_HISTORY);
  });
}

void UIChatHistory::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  constexpr int kGap = 2;
  pages_.emplace(dynamic_cast<rt::Container&>(*getRes()), "rect_mindan",
                 dynamic_cast<rt::Container&>(control("group_fenye")), "label_fenyeshop", kGap);
  // People go to other rooms, and change their names and pictures. What comes of it shows the same rows
  // again.
  pages_->turned = [this, asked = std::vector<std::uint32_t>()]() mutable {
    std::vector<std::uint32_t> shown;
    // Only the rows of the visible page: with first() at 6 and 6 to a page, those with indices 6
    // to 11. Past the end it is simply fewer.
    for (const ChatHistoryItem& row :
         pages_->rows | std::views::drop(pages_->first()) | std::views::take(pages_->perPage())) {
      shown.push_back(row.uin);
    }
    // asked keeps the numbers last requested. A profile that arrives redraws the page, and as the
    // numbers are the same, nothing is requested again; without this, each answer could cause the
    // next request. Another page or a changed list differs, and is asked for.
    if (shown != std::exchange(asked, shown)) rt::the<UsrInfoMgr>().reqUsrInfo(shown);
  };
  for (const char* tab : {"btn_liaotianjilu", "btn_heimingdan"}) tabs_.addBtn(button(tab, {}));
  tabs_.setClickFunc([this](int) {
    update();
    // The other tab has rows of its own, so the page reached in the former one means nothing
    // there.
    pages_->reset();
  });
  tabs_.setSel(RECORDS);
  listen(scope, EventDef::UI_UPDATE_CHAT_HISTORY, [this] { update(); });
  listen(scope, EventDef::ON_GET_SHAKE_USER, [this] { pages_->update(); });
  rt::the<ShakeMgr>().waiting.listen(scope, [this] { pages_->update(); });  // somebody has written
  listen(scope, EventDef::ON_GET_SHAKE_CHAT, [this](const ShakeChat& said) {
    // Somebody already listed needs only a redraw, but the first line of somebody new adds a row.
    const auto listed = std::ranges::find(pages_->rows, said.uin, &ChatHistoryItem::uin);
    listed == pages_->rows.end() ? update() : pages_->update();
  });
  Emoticons::load(scope, [this] { pages_->update(); });
}

void UIChatHistory::update() {
  const bool black = tabs_.curIndex() == BLACK_LIST;
  const ChatBlacklistMgr& blackList = rt::the<ChatBlacklistMgr>();
  const std::vector<std::uint32_t>& partners = rt::the<ChatMsgMgr>().getAllUsr();
  pages_->rows.clear();
  // With partners 5, 8 and 9 and a blacklist of 9 and 3, the records show 5 and 8. The blacklist
  // tab shows 9 from this loop, then 3 from the next, which adds those without a talk and skips 9
  // so that it is not listed twice.
  for (const std::uint32_t uin : partners) {
    if (blackList.has(uin) == black) pages_->rows.push_back({uin, black});
  }
  for (const std::uint32_t uin : blackList.getBlackList()) {
    if (black && std::ranges::find(partners, uin) == partners.end()) pages_->rows.push_back({uin, black});
  }
  control("pic_meiyou").setVisible(pages_->rows.empty());
  pages_->update();
}

}  // namespace velora
