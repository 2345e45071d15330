/*
 * Runs the talks on the chat screen: partners_ gives the tabs, lines_ what has been said with an
 * account, unread_ one entry per line not yet seen, and chosen_ the account whose talk is shown.
 * Events from outside arrive through listenToChat and change these, after which the tabs, the
 * partner's side and the text are drawn from them. A line the player writes goes through say to
 * the server, and once sent comes back by the same event as a line from others. The tabs ask the
 * screen for their unread counts, so a line for a tab in the background is followed by
 * tabs_->updateItem.
 */
#include "features/chat/UIShakeChat.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/chat/ChatMsgMgr.h"
#include "features/chat/ChatSvrMgr.h"
#include "features/chat/ChatTrial.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UsrInfoMgr.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "runtime/net/WebAddress.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/PopUp.h"
#include "ui/zk/ListItem.h"

namespace velora {

namespace {

const OlderScreen<UIShakeChat> screen(UIDefines::UIID_SHAKE_CHAT, ChatTrial::talks());

/// In which the player's own lines stand. Others see the same index in a colour of theirs.
constexpr std::uint32_t kColours[] = {0xFFF5D4, 0xFFC600, 0x92FF5C, 0x00FFDE, 0x84D8FF,
                                      0x00FFDE, 0xFFD6E4, 0xFFAF96, 0xFFE991, 0xFFE71E};
constexpr int kMostWritten = 200;  // lines in the text; then those that have left their tab leave it, too
constexpr int kLevels = 5;
constexpr double kThumbWay = 181;

std::string ownName() {
  const GameUser& user = *InterfaceMgr::g_user;
  if (!user.personInfo.partyNickName.empty()) return user.personInfo.partyNickName;
  const auto self = g_friendList->getMyInfo();
  return self ? self->name() : std::to_string(user.userid);
}

std::string countOf(int number) {
  return number > 99 ? "99+" : std::to_string(number);
}

class UIItemChatUser : public zk::ListItem {
  void initView() override {
    createSkin("item_biaoqianye");
    close_ = zk::ButtonUtil::toButton(view().child("btn_guanbixiao"));
    keepsPresses(scope, *close_);
    close_->on(scope, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
      event.stop();
      if (const auto* partner = value().as<ShakeUsrInfo>()) fire(EventDef::ON_DEL_CHAT_USER, partner->uin);
    });
    // A finger is on a tab only to choose it.
    on(scope, rt::PointerEvent::RollOver, [this](rt::PointerEvent& event) { hover(!event.held); });
    on(scope, rt::PointerEvent::RollOut, [this] { hover(false); });
  }
  void updateView() override {
    auto* name = view().child<rt::TextField>("label_yonghuchengni");
    const auto* partner = value().as<ShakeUsrInfo>();
    if (!partner) return;
    name->setText(partner->name);
    const auto chat = UIShakeChat::shown();
    unread_ = chat ? chat->unread(partner->uin) : 0;
    view().child<rt::Container>("group_weidu")->child<rt::TextField>("label_num")->setText(countOf(unread_));
    showClose();
  }
  void setState(zk::MouseState state) override {
    ListItem::setState(state);
    showClose();
  }
  void hover(bool over) {
    hovered_ = over;
    showClose();
  }
  /// In its place stands what is unread; the name has it while there is neither.
  void showClose() {
    close_->setVisible(hovered_ || selected());
    // Cross and count share one place, and the cross wins. Three unread lines on a tab that is
    // neither hovered nor chosen show the count and a name 64 wide; hovering swaps in the cross at
    // the same width; with neither, the name gets 86.
    const bool isCounted = unread_ > 0 && !close_->visible();
    view().child("group_weidu")->setVisible(isCounted);
    constexpr double kBeside = 64, kAlone = 86;
    view().child("label_yonghuchengni")->setWidth(close_->visible() || isCounted ? kBeside : kAlone);
  }

  Ref<zk::BaseButton> close_;
  bool hovered_ = false;
  int unread_ = 0;
};

}  // namespace

// --- coming and going ---

Ref<UIShakeChat> UIShakeChat::shown() {
  return InterfaceMgr::g_ui->getUI(UIDefines::UIID_SHAKE_CHAT).as<UIShakeChat>();
}

void UIShakeChat::open(std::function<void()> then) {
  UIManager& layer = *InterfaceMgr::g_ui;
  InterfaceMgr::g_mdLoader->loadFor(layer.scope, UIDefines::UIID_SHAKE_CHAT,
                                    [&layer, then = std::move(then)] {
                                      // Looked at after loading, as the screen may have been
                                      // opened meanwhile. The callback comes after showUI, because
                                      // an event that it fires needs the listeners that show sets
                                      // up.
                                      if (!shown()) layer.showUI(UIDefines::UIID_SHAKE_CHAT);
                                      then();
                                    });
}

void UIShakeChat::show(Ref<rt::DisplayObject> skin) {
  showNoTween(std::move(skin));
  dim();
  control("pic_xingxiang").setVisible(false);
  control("pic_zhuan").setVisible(false);  // no platform's membership counts here
  // The order matters: showPartner uses writing_ and needPartner_, which setUpButtons makes, and a
  // chat event must find tabs_, text_ and scroll_ ready. With no partner yet, showPartner leaves
  // the input and the partner's buttons disabled.
  setUpTabs();
  setUpLines();
  setUpButtons();
  listenToChat();
  showPartner();
  showNews();
}

void UIShakeChat::release() {
  // The begun text is stored while the input still exists. Then the unread senders are handed back
  // to ShakeMgr, one call per line, so three unread lines from one account make three calls.
  keepBegun();
  for (const std::uint32_t uin : unread_) rt::the<ShakeMgr>().takeBack(uin);
  tabs_->dispose();
}

void UIShakeChat::setUpTabs() {
  tabs_ = make<zk::SimpleTileList>(0, 0);
  tabs_->setModel(make<zk::DefaultListModel>(scope, partners_));
  tabs_->setCellRenderer<UIItemChatUser>();
  tabs_->setRectTarget(&control("pic_fenye"));
  tabs_->on(scope, rt::Event::Change, [this] { choose(tabs_->selectedIndex()); });
}

void UIShakeChat::setUpLines() {
  text_ = Ref<rt::TextField>(&text("label_liaotianneirong"));
  text_->setPictureSource(Emoticons::picture);
  text_->setWordWrap(true);
  text_->setEndsEarly(false);
  const auto up = button("btn_gundongtiaoup", {}), thumb = button("btn_gundongtiao", {}),
             down = button("btn_gundongtiaodown", {});
  scroll_.emplace(*getRes(), up, thumb, down, kThumbWay);
  scroll_->show(text_);
  // The lines are written anew when the pictures have come. showLines needs text_ and scroll_, so
  // both are set up before this call.
  Emoticons::load(scope, [this] { showLines(); });
}

void UIShakeChat::setUpButtons() {
  closingButton("btn_quxiao", [this] { close(); });
  button("group_xiaoxi", [] { rt::the<ShakeMgr>().openMessages(); });
  writing_.emplace(*getRes(), kColours, [this] { say(writing_->written()); });
  writing_->chooseColour(rt::the<ChatMsgMgr>().getFontColor());
  // Whatever is tapped here, one goes on writing; a button that had the keyboard would take blanks for taps.
  rt::Runtime::current().stage().pointer.listen(scope, [this](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Press.name) isHeld_ = getRes()->holds(event.target());
    // Also when the finger has slipped off.
    if (event.type() == rt::PointerEvent::Release.name && std::exchange(isHeld_, false)) writing_->writeOn();
  });
  writing_->recoloured = [this] { rt::the<ChatMsgMgr>().setFontColor(writing_->colour()); };

  const auto clear = button("btn_qingpin", [this] {
    lines_[partner()->uin].clear();
    showLines();
  });
  const auto end = button("btn_guanbi", [this] { dleOneChatUser(partner()->uin); });
  const auto befriend =
      button("btn_jiaweihaoyou",
             rt::oncePerDoubleClick([this] { rt::the<ChatSvrMgr>().addRelation(partner()->uin); }));
  const auto invites = button("btn_yaoqinglaipaidui", rt::oncePerDoubleClick([this] { invite(); }));
  invites->setVisible(InterfaceMgr::g_partyState->isInParty());
  rt::the<PartyVisit>().left.listen(scope, [invites = invites.get()] { invites->setVisible(false); });
  // The handlers of these buttons use partner() without testing it for null and rely on
  // showPartner disabling them while nobody is chosen.
  needPartner_ = {clear, end, befriend, invites};
}

void UIShakeChat::listenToChat() {
  listen(scope, EventDef::ON_ADD_CHAT_USER, [this](const ShakeUsrInfo& user) { addOneChatUser(user); });
  listen(scope, EventDef::ON_DEL_CHAT_USER, [this](std::uint32_t uin) { dleOneChatUser(uin); });
  listen(scope, EventDef::ON_GET_SHAKE_CHAT,
         [this](const ShakeChat& said) { addOneMessage(said.uin, said.line); });
  listen(scope, EventDef::ON_GET_SHAKE_USER, [this](const ShakeUsrInfo& news) {
    const auto known = std::ranges::find(partners_, news.uin, &ShakeUsrInfo::uin);
    if (known == partners_.end() || *known == news) return;
    *known = news;
    tabs_->updateItem(false);
    if (&*known == partner()) showPartner();
  });
  rt::the<ShakeMgr>().waiting.listen(scope, [this] { showNews(); });
}

// --- partners ---

const ShakeUsrInfo* UIShakeChat::findUser(std::uint32_t uin) const {
  // The pointer leads into partners_ and holds until a tab is added or removed. For that reason
  // chosen_ keeps an account and not a pointer or an index.
  const auto found = std::ranges::find(partners_, uin, &ShakeUsrInfo::uin);
  return found == partners_.end() ? nullptr : &*found;
}

const ShakeUsrInfo* UIShakeChat::partner() const {
  return findUser(chosen_);
}

int UIShakeChat::unread(std::uint32_t uin) const {
  return static_cast<int>(std::ranges::count(unread_, uin));
}

void UIShakeChat::addOneChatUser(const ShakeUsrInfo& user) {
  // Somebody who has a tab already gets past the limit, so with five tabs open their talks can
  // still be chosen. For a newcomer the profile is asked for, and arrives later as
  // ON_GET_SHAKE_USER.
  if (!findUser(user.uin)) {
    if (isFull()) return GameUtil::showUIOK("当前聊天窗口已经到上限");
    partners_.push_back(user);
    rt::the<UsrInfoMgr>().reqUsrInfo({user.uin});
  }
  if (const ChatHistory* talk = rt::the<ChatMsgMgr>().getChatHistory(user.uin))
    lines_[user.uin] = talk->chatMsgRecord;
  rt::the<ShakeMgr>().dropLines(user.uin);  // they are in the talk, too
  // findUser is called again because push_back may have moved the partners; the distance from the
  // first one is the tab's index.
  choose(static_cast<int>(findUser(user.uin) - partners_.data()));
  writing_->writeOn();
}

void UIShakeChat::dleOneChatUser(std::uint32_t uin) {
  const ShakeUsrInfo* gone = findUser(uin);
  // After a tab closes, its neighbour moves into its place, and the second tap of a double click
  // would close that one, too.
  if (!gone || ending_.isSecond()) return;
  const int tab = static_cast<int>(gone - partners_.data());
  partners_.erase(partners_.begin() + tab);
  lines_.erase(uin);
  std::erase(unread_, uin);
  if (partners_.empty()) return close();
  // The chosen partner remains, but may have moved: with tabs A, B, C and C chosen, closing A
  // takes the selection from index 2 to 1.
  if (const ShakeUsrInfo* stays = partner())
    return tabs_->setSelectedIndex(static_cast<int>(stays - partners_.data()));
  // The chosen tab itself was closed. Its right neighbour follows, or the new last one: of three
  // tabs, closing index 1 chooses 1, and closing index 2 chooses min(2, 1) = 1. chosen_ still
  // names the one who left, so choose stores the begun text for them.
  choose(std::min(tab, static_cast<int>(partners_.size()) - 1));
}

void UIShakeChat::keepBegun() {
  if (chosen_ != 0) rt::the<ChatMsgMgr>().begun(chosen_) = writing_->text();
}

void UIShakeChat::choose(int tab) {
  // Must come first, while chosen_ and the input still belong to the old talk. When the same tab
  // is chosen again, the text is stored and put straight back.
  keepBegun();
  tabs_->setSelectedIndex(tab);
  chosen_ = partners_[tab].uin;
  writing_->setText(rt::the<ChatMsgMgr>().begun(chosen_));
  std::erase(unread_, chosen_);
  showPartner();
  showLines();
}

void UIShakeChat::showPartner() {
  static const ShakeUsrInfo nobody;
  const ShakeUsrInfo* chosen = partner();
  const ShakeUsrInfo& shown = chosen ? *chosen : nobody;
  writing_->setEnabled(chosen);
  for (const auto& each : needPartner_) each->setEnabled(chosen);

  text("label_yonghuchengni").setText(shown.name);
  text("label_meilidengji").setText(chosen ? "魅力等级:" + std::to_string(shown.charmLv) : "");
  text("label_suozaidi").setText(shown.city);
  text("label_xingzuo").setText(shown.zodiac());
  control("pic_GG").setVisible(chosen && shown.gender == 0);
  control("pic_MM").setVisible(chosen && shown.gender != 0);
  const auto& home = InterfaceMgr::g_user->personInfo.cityLocation;
  // An unknown city is empty, and two empty names must not count as the same place.
  control("pic_xin1")
      .setVisible(!shown.city.empty() && shown.city == GameUtil::getCityName(home.province, home.city));
  for (int i = 1; i <= kLevels; ++i) {
    control("group_vip/btn_vip" + std::to_string(i)).setVisible(shown.vipLv == static_cast<std::uint32_t>(i));
  }

  rt::DisplayObject& place = control("pic_xingxiang");
  const bool hasPhoto = rt::webAddress(shown.photo).has_value();
  photo_.show(place, hasPhoto ? shown.photo : "");
  if (chosen && !hasPhoto) {
    figure_.show(place, shown.avatarID);
  } else {
    figure_.clear();
  }
}

// --- lines ---

void UIShakeChat::openTalk(std::uint32_t uin) {
  UsrInfoMgr& profiles = rt::the<UsrInfoMgr>();
  if (const ChatHistory* talk = rt::the<ChatMsgMgr>().getChatHistory(uin))
    profiles.saveUsrInfo(talk->usrInfo);
  open([who = profiles.shown(uin)] { fire(EventDef::ON_ADD_CHAT_USER, who); });
}

void UIShakeChat::addOneMessage(std::uint32_t uin, const ChatLine& line) {
  // Tested before lines_[uin], which would make an entry for somebody without a tab.
  if (!findUser(uin)) return;
  std::vector<ChatLine>& lines = lines_[uin];
  lines.push_back(line);
  if (lines.size() > ChatHistory::MAX_LENGTH) lines.erase(lines.begin());
  if (chosen_ != uin) {
    // The player's own lines do not count as unread. They can arrive here when another tab was
    // chosen before the server answered.
    if (!line.isOwn) unread_.push_back(uin);
    return tabs_->updateItem(false);
  }
  // Between rebuilds the text may hold more lines than lines_ keeps. The 200th is still appended;
  // the next one, already in lines_, makes showLines write the text afresh and set written_ to the
  // number of lines it has.
  if (written_ >= kMostWritten) return showLines();
  text_->appendMarkup((written_++ > 0 ? "<br/>" : "") + line.markup());
  scroll_->toEnd();
}

void UIShakeChat::showLines() {
  std::string all;
  const ShakeUsrInfo* shown = partner();
  written_ = 0;
  if (shown) {
    for (const ChatLine& line : lines_[shown->uin]) all += (written_++ > 0 ? "<br/>" : "") + line.markup();
  }
  text_->setMarkup(all);
  scroll_->toEnd();
}

// --- speaking ---

void UIShakeChat::say(const std::string& text) {
  const ShakeUsrInfo* chosen = partner();
  if (text.empty() || !chosen) return;
  writing_->setText("");
  const std::uint32_t index = writing_->colour();
  // It may need a new link first, and goes on its way also when the chat closes meanwhile.
  rt::the<ChatSvrMgr>().chat(
      InterfaceMgr::g_ui->scope, chosen->uin, text, index, [text, index, to = *chosen](bool sent) {
        // The screen itself is not captured, as it may be gone by now. The line goes into the
        // history first; the event then shows it through addOneMessage, if there is still a tab
        // for it.
        if (sent) {
          const ChatLine line{ownName(), TimeUtil::getNowTime(), kColours[index], text, true};
          rt::the<ChatMsgMgr>().addMsg(to, line);
          fire(EventDef::ON_GET_SHAKE_CHAT, ShakeChat{to.uin, line});
          return;
        }
        // This is the entry that keepBegun writes, so what was typed meanwhile is in it before the
        // unsent text goes in front: if "hello" fails while "you there" stands in the input,
        // "hello you there" results. With another tab chosen, the stored text alone changes.
        std::string& begun = rt::the<ChatMsgMgr>().begun(to.uin);
        const auto chat = shown();
        const bool isShown = chat && chat->chosen_ == to.uin;
        if (isShown) chat->keepBegun();
        begun = begun.empty() ? text : text + " " + begun;
        if (isShown) chat->writing_->setText(begun);
      });
}

void UIShakeChat::invite() {
  const auto& room = g_partyManager->room();
  if (g_partyManager->getNumActors() >= static_cast<int>(room.maxMemberCount)) {
    return GameUtil::showUIOK("当前派对人数已满，不能邀请");
  }
  rt::the<ChatSvrMgr>().inviteToParty(partner()->uin, room.id);
}

void UIShakeChat::showNews() {
  const int waiting = rt::the<ShakeMgr>().msgNum();
  text("group_xiaoxi/label_num").setText(countOf(waiting));
  for (const char* part : {"group_xiaoxi/pic_num", "group_xiaoxi/label_num"})
    control(part).setVisible(waiting > 0);
  auto& letter = dynamic_cast<rt::Clip&>(control("btn_news"));
  // The letter is started only from its first frame, so further messages do not start it again
  // while it moves; with none left it goes back there.
  if (waiting == 0) {
    letter.gotoAndStop(1);
  } else if (letter.currentFrame() == 1) {
    letter.play();
  }
}

}  // namespace velora
