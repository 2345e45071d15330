#include "features/party/UIChat.h"

#include <SDL_keycode.h>

#include <cmath>

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/party/PartyTrial.h"
#include "features/party/PopUp.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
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
  setUpScrolling();
  setUpPanels();
  setUpPartners();
  button("btn_suoqi", [this] { letDown(true); });
  button("btn_zhankai", [this] { letDown(false); });
  setScreenState(false);
  button("btn_send", [this] { send(); });
  for (const char* tab : {"btn_paidui", "btn_shiliao"}) tabs_.addBtn(button(tab, {}));
  tabs_.setClickFunc([this](int mode) {
    for (int i = 0; i < 2; ++i) views_[i].text->setVisible(i == mode);
    scrollToBottom();
  });
  tabs_.setSel(CHAT_PUBLIC);

  listen(scope, EventDef::UI_UPDATE_CHAT, [this](const IEvent& event) {
    if (const auto* line = event.context<std::string>()) add(CHAT_PUBLIC, *line);
  });
  listen(scope, EventDef::UI_UPDATE_CHAT_PRIVATE, [this](const IEvent& event) {
    const auto* line = event.context<std::string>();
    if (!line) return;
    add(CHAT_PUBLIC, *line);
    add(CHAT_PRIVATE, *line);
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
    view.text->setFormat({.size = 13, .colour = 0xFFFFFF});
    view.text->setWordWrap(true);
    view.text->setPosition(place.x(), place.y());
    view.text->setWidth(place.width());
    view.text->setHeight(place.height());
    view.text->on(scope, rt::LinkEvent::Link, [](rt::LinkEvent& event) {
      talk().addPrivateChat(static_cast<std::uint32_t>(std::strtoul(event.text.c_str(), nullptr, 10)));
    });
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

// --- scrolling ---

void UIChat::setUpScrolling() {
  up_ = button("btn_up", {});
  down_ = button("btn_down", {});
  thumb_ = button("btn_middle", {});
  trackTop_ = up_->y() + up_->height();
  trackBottom_ = down_->y() - thumb_->height();
  for (const auto& [arrow, lines] : {std::pair{up_, -1}, std::pair{down_, 1}}) {
    arrow->setAutoRepeat(true);
    arrow->on(scope, zk::BaseButton::Pressed, [this, lines = lines] { scroll(lines); });
  }
  for (const View& view : views_) view.text->on(scope, rt::Event::Scroll, [this] { showScrollBar(); });
  thumb_->on(scope, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {
    dragged_ = thumb_->parent()->fromStage(event.stage).y - thumb_->y();
  });
  rt::Runtime::current().stage().pointer.listen(scope, [this](const rt::PointerEvent& event) {
    if (!event.held) dragged_.reset();
    if (!dragged_) return;
    const double wanted = thumb_->parent()->fromStage(event.stage).y - *dragged_;
    const double part = std::clamp((wanted - trackTop_) / (trackBottom_ - trackTop_), 0.0, 1.0);
    shown().setFirstLine(1 + static_cast<int>(std::lround(part * (shown().highestFirstLine() - 1))));
  });
}

void UIChat::scroll(int lines) {
  shown().setFirstLine(shown().firstLine() + lines);
}

void UIChat::scrollToBottom() {
  for (const View& view : views_) view.text->setFirstLine(view.text->highestFirstLine());
  showScrollBar();
}

void UIChat::showScrollBar() {
  const int steps = shown().highestFirstLine() - 1;
  for (const auto& part : {up_, down_, thumb_}) part->setVisible(steps > 0);
  if (steps > 0) thumb_->setY(trackTop_ + (trackBottom_ - trackTop_) * (shown().firstLine() - 1) / steps);
}

// --- speaking ---

void UIChat::setUpPanels() {
  input_ = dynamic_cast<rt::InputField*>(&text("labelInput"));
  if (input_) {
    input_->setText("");
    input_->setMostCharacters(GDef::MAX_MESSAGE_SEND);
    input_->on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
      if (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER) send();
    });
  }
  popUp(scope, button("btn_zise", {}), control("group_zise"));
  popUp(scope, button("btn_biaoqing", {}), control("group_biaoqin"));
  const auto partner = button("btn_liaotianduixiang", {});
  partner->add(Ref<rt::DisplayObject>(&text("labelType")));  // it lies on the button
  popUp(scope, partner, control("group_liaotianduixiang"));

  rt::DisplayObject& colours = control("group_zise");
  control("pic_xuanzhong").setTakesPointer(false);
  for (std::uint32_t i = 0; i < PartyTalk::kColours.size(); ++i) {
    button("btn_clor" + std::to_string(i), [this, i, &colours] {
      chooseColour(i);
      colours.setVisible(false);
    });
  }
  chooseColour(0);

  auto* faces = dynamic_cast<rt::Container*>(&control("group_biaoqin"));
  auto* turns = dynamic_cast<rt::Container*>(&control("group_fenye"));
  faces_.emplace(*faces, "rect_liaotianbiaoqing", *turns, "label_fenyeshop");
  faces_->chosen = [this, faces](const std::string& code) {
    if (input_) input_->setText(input_->text() + code);
    faces->setVisible(false);
  };
}

void UIChat::chooseColour(std::uint32_t index) {
  colour_ = index;
  const rt::DisplayObject& swatch = control("btn_clor" + std::to_string(index));
  rt::DisplayObject& frame = control("pic_xuanzhong");
  frame.setPosition(swatch.x() - (frame.width() - swatch.width()) / 2,
                    swatch.y() - (frame.height() - swatch.height()) / 2);
  if (input_) input_->setColour(PartyTalk::kColours[index]);
}

void UIChat::send() {
  const std::string said = input_ ? input_->text() : "";
  if (said.empty()) return;
  const std::int64_t now = TimeUtil::clientTime();
  if (sent_ && now - *sent_ < kPause) {
    shown().appendMarkup("<br/><b>" + PartyTalk::coloured(0xFF0000, "【系统】：您说话太频繁了") + "</b>");
    return scrollToBottom();
  }
  sent_ = now;
  if (said.size() > kMostBytes) return GameUtil::showUIOK("聊天信息过长，请减少长度后重新尝试发送聊天信息");
  talk().sendChat(said, colour_);
  input_->setText("");
  autoChangeToPrivate(talk().isPrivate() ? CHAT_PRIVATE : CHAT_PUBLIC);
}

// --- to whom ---

void UIChat::setUpPartners() {
  partners_ = make<zk::SimpleTileList>(2, 2);
  partners_->setModel(make<zk::DefaultListModel>(scope, partnerRows_));
  partners_->setCellRenderer<UIItemChatDest>();
  partners_->setRectTarget(&control("rect_liaotianduixiang"));
  partners_->on(scope, rt::Event::Change, [this] {
    talk().setPrivateChat(partners_->selectedIndex());
    control("group_liaotianduixiang").setVisible(false);
  });
  for (const auto change : {EventDef::UI_SET_CHAT_DEST, EventDef::UI_UPDATE_CHAT_DEST})
    listen(scope, change, [this] { showPartner(); });
  showPartner();
}

void UIChat::showPartner() {
  partnerRows_ = talk().getPrivateChatList();
  partners_->updateItem(false);
  text("labelType").setText(talk().partner().m_name);
}

// --- letting it down ---

void UIChat::setPos(int x, int y) {
  x_ = x;
  y_ = y;
  IUIModule::setPos(x, y + (isDown_ ? kLetDown : 0));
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
  tweens.stop(getRes());
  getRes()->setAlpha(1);
  const double way = down ? kLetDown : -kLetDown;
  tweens.to(scope, Ref<rt::DisplayObject>(getRes()), kTime, {{rt::prop::y, getRes()->y() + way}},
            {.onEnd = [this] { setPos(x_, y_); }});
}

}  // namespace velora
