/*
 * Shows the talk of a room in two text fields, one for everything and one for private lines, and
 * sends what the player writes. Chat events reach add, which appends to the right field, while
 * send hands the written text to the shared PartyTalk. PartyTalk also keeps the partners, and
 * showPartner copies them into the rows behind the list whenever an event reports a change. The
 * views have to exist before the tabs are selected, since the tab callback reaches into them.
 */
#include "features/party/UIChat.h"

#include "app/EventDef.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/party/IPartyTrial.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/SpokenColours.h"
#include "shell/legacy/PopUp.h"
#include "ui/zk/ListItem.h"

namespace velora {

namespace {

const OlderScreen<UIChat> screen(UIDefines::UIID_CHAT, PartyTrial::room());

PartyTalk& talk() {
  return rt::the<PartyTalk>();
}

class UIItemChatDest : public zk::ListItem {
  void initView() override { createSkin("item_wanjiamingzi"); }
  void updateView() override {
    const auto* partner = value().as<PrivateChat>();
    if (auto* name = view().child<rt::TextField>("labelName"); name && partner)
      name->setText(partner->m_name);
  }
};

}  // namespace

void UIChat::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  setUpViews();
  const auto up = button("btn_up", {}), thumb = button("btn_middle", {}), down = button("btn_down", {});
  // The thumb's free way is the gap between its lower edge and the top of the down button,
  // measured before anything has moved.
  scroll_.emplace(*getRes(), up, thumb, down, down->bounds().y - thumb->bounds().bottom());
  writing_.emplace(*getRes(), kSpokenColours, [this] { send(); });
  setUpPartners();
  button("btn_suoqi", [this] { letDown(true); });
  button("btn_zhankai", [this] { letDown(false); });
  setScreenState(false);
  // The order of the names has to follow Mode, because the tab index picks the entry in views_.
  for (const char* tab : {"btn_paidui", "btn_shiliao"}) tabs_.addBtn(button(tab, {}));
  tabs_.setClickFunc([this](int mode) {
    for (int i = 0; i < 2; ++i) views_[i].text->setVisible(i == mode);
    scroll_->show(views_[mode].text);
    scrollToBottom();
  });
  // Selected only after the callback is set, which shows one view, hides the other and ties the
  // scroll bar to it.
  tabs_.setSel(CHAT_PUBLIC);

  listen(scope, EventDef::UI_UPDATE_CHAT, [this](const std::string& line) { add(CHAT_PUBLIC, line); });
  listen(scope, EventDef::UI_UPDATE_CHAT_PRIVATE, [this](const std::string& line) {
    // A private line goes into both views, so the public one stays complete.
    add(CHAT_PUBLIC, line);
    add(CHAT_PRIVATE, line);
  });
}

void UIChat::release() {
  if (partners_) partners_->dispose();
}

// --- what is said ---

void UIChat::setUpViews() {
  rt::DisplayObject& place = control("label_liaotianneirong");
  for (View& view : views_) {
    view.text = make<rt::TextField>();
    view.text->setPictureSource(Emoticons::picture);
    view.text->setFormat({.size = 14, .colour = 0xFFFFFF});
    view.text->setWordWrap(true);
    view.text->setPosition(place.x(), place.y());
    view.text->setWidth(place.width());
    view.text->setHeight(place.height());
    // The link's text is the other player's number in decimal; strtoul yields 0 when it does not
    // start with one.
    view.text->on(scope, rt::LinkEvent::Link, [](rt::LinkEvent& event) {
      talk().addPrivateChat(static_cast<std::uint32_t>(std::strtoul(event.text.c_str(), nullptr, 10)));
    });
    // Each field takes the placeholder's index among its siblings, which keeps it at the same
    // depth in the skin. The placeholder itself goes only after the loop, as both rounds read its
    // place and size.
    if (auto* parent = place.parent()) parent->addAt(view.text, parent->indexOf(&place));
  }
  place.remove();
}

void UIChat::add(Mode mode, const std::string& line) {
  View& view = views_[mode];
  if (++view.lines > kMostLines) {
    view.text->setMarkup("");
    view.lines = 1;
  }
  view.text->appendMarkup((view.lines > 1 ? "<br/>" : "") + line);
  scrollToBottom();
}

void UIChat::scrollToBottom() {
  for (const View& view : views_) view.text->setFirstLine(view.text->highestFirstLine());
}

// --- speaking ---

void UIChat::send() {
  const std::string said = writing_->written();
  if (said.empty()) return;
  const std::int64_t now = TimeUtil::clientTime();
  // A line that comes too soon stays in the input and leaves sent_ alone, so the pause still
  // counts from the last line that went out. With one sent at 1000 ms, 1499 is refused and 1500
  // passes.
  if (sent_ && now - *sent_ < kPause) {
    shown().appendMarkup("<br/><b>" + PartyTalk::coloured(0xFF0000, "【系统】：您说话太频繁了") + "</b>");
    return scrollToBottom();
  }
  if (!talk().sendChat(said, writing_->colour())) return autoChangeToPrivate(CHAT_PUBLIC);  // which says why
  sent_ = now;
  writing_->setText("");
  autoChangeToPrivate(talk().isPrivate() ? CHAT_PRIVATE : CHAT_PUBLIC);
}

// --- to whom ---

void UIChat::setUpPartners() {
  const auto opener = button("btn_liaotianduixiang", {});
  opener->add(Ref<rt::DisplayObject>(&text("labelType")));  // it lies on the button
  popUp(scope, opener, control("group_liaotianduixiang"));
  partners_ = make<zk::SimpleTileList>(2, 2);
  partners_->setModel(make<zk::DefaultListModel>(scope, partnerRows_));
  partners_->setCellRenderer<UIItemChatDest>();
  partners_->setRectTarget(&control("rect_liaotianduixiang"));
  partners_->on(scope, rt::Event::Change, [this] {
    talk().setPrivateChat(partners_->selectedIndex());
    control("group_liaotianduixiang").setVisible(false);
  });
  listen(scope, EventDef::UI_UPDATE_CHAT_DEST, [this] { showPartner(); });
  listen(scope, EventDef::UI_SET_CHAT_DEST, [this] {
    showPartner();
    // Once the press that has chosen is over, which takes the keyboard from wherever it did not go.
    rt::Runtime::current().timers().after(scope, 0, [this] { writing_->writeOn(); });
  });
  showPartner();
}

void UIChat::showPartner() {
  // The list model was made over partnerRows_, so the rows are replaced in place and the list is
  // then told to update.
  partnerRows_ = talk().getPrivateChatList();
  partners_->updateItem(false);
  text("labelType").setText(talk().partner().m_name);
}

// --- letting it down ---

void UIChat::setPos(int x, int y) {
  // x_ and y_ keep the raised position, whatever the state. At scale 1, a y of 400 puts a lowered
  // window at 560.
  x_ = x;
  y_ = y;
  IUIModule::setPos(x, y + static_cast<int>(isDown_ ? kLetDown * scale() : 0));
}

void UIChat::setScreenState(bool, bool) {
  control("btn_suoqi").setVisible(!isDown_);
  control("btn_zhankai").setVisible(isDown_);
}

void UIChat::letDown(bool down) {
  isDown_ = down;
  fire(EventDef::MOUSE_DOWN);
  setScreenState(false);
  constexpr int kTime = 500;
  rt::Tweens& tweens = rt::Runtime::current().tweens();
  // A press during the slide starts a new one from wherever the window is. The way is relative, so
  // the end may be off; setPos in onEnd then puts it exactly where the state wants it.
  tweens.stop(getRes());
  getRes()->setAlpha(1);
  const double way = (down ? kLetDown : -kLetDown) * scale();
  tweens.to(scope, Ref<rt::DisplayObject>(getRes()), kTime, {{rt::prop::y, getRes()->y() + way}},
            {.onEnd = [this] { setPos(x_, y_); }});
}

}  // namespace velora
