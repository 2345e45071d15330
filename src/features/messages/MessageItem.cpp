/*
 * Fills a row from the texts worked out for its message and turns its two buttons into requests to
 * the manager. setMessage keeps both the message and the action, and accept later switches on that
 * action, so a tap always follows what the row last showed. The row doesn't change itself after a
 * request; it waits for setMessage or setStateOver to be called with the result.
 */
#include "features/messages/MessageItem.h"

#include "app/TimeUtil.h"
#include "features/messages/codes.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"

namespace velora {

void MessageItem::onCompCreated() {
  button_accept->setClickHandler([this] { accept(); });
  button_ignore->setClickHandler([this] { ignore(); });
}

void MessageItem::setMessage(const cspkg::CSMessage& message) {
  message_ = message;
  const MessageTexts texts = MessageTexts::of(message);
  const bool waits = rt::the<MsgGiftMgr>().isWaiting(message);
  action_ = texts.action;
  label_title->setText(texts.title);
  // A title without a body moves down from y 10 to y 26.
  label_title->setY(texts.body.empty() ? 26 : 10);
  text_information->setText(texts.body);
  pic_player->setVisible(!texts.portrait.empty());
  pic_player->setDataSource(texts.portrait);
  field_item->setVisible(texts.icon != 0);
  pic_item->setDataSource(texts.icon == 0 ? "" : "res/icon/item/" + std::to_string(texts.icon) + ".png");
  button_accept->setVisible(texts.action != MessageTexts::Nothing);
  button_accept->setLabel(texts.label);
  button_accept->setDisabled(waits || !texts.possible);
  button_ignore->setVisible(texts.canIgnore);
  button_ignore->setDisabled(waits);
}

void MessageItem::accept() {
  MsgGiftMgr& manager = rt::the<MsgGiftMgr>();
  // Once a gift is accepted, the same button offers to return it. The second of rest set below
  // keeps a double tap from sending that return as well.
  if (TimeUtil::clientTime() < restsUntil_) return;
  switch (action_) {
    case MessageTexts::Nothing:
    case MessageTexts::Visit:
      return;
    case MessageTexts::Fetch:
      // openFrom is 0 for everything but video gold, so no other message can be held back here.
      if (const std::int64_t open = MessageTexts::openFrom(message_); TimeUtil::getServerTime() < open) {
        return GameUtil::showUIOK("还未到领取时间哦，请在\n" + TimeUtil::formatDate(open) + "\n之后领取哦");
      }
      restsUntil_ = TimeUtil::clientTime() + 1000;
      return manager.sendFetchMsg(message_);
    case MessageTexts::Return:
      return manager.sendReturnMsg(message_);
    case MessageTexts::Help:
      return manager.sendHelpMsg(message_);
  }
}

void MessageItem::ignore() {
  // The message is copied because the player may confirm later, when the row could already hold
  // something else.
  const auto ignore = [message = message_] { rt::the<MsgGiftMgr>().sendDelMsg(message); };
  if (message_.itemType != cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE) return ignore();
  GameUtil::showUIYesNo(scope, "确定删除礼包？", ignore);
}

void MessageItem::setStateOver(MsgGiftMgr::Outcome outcome, std::function<void()> gone) {
  over_ = true;
  const std::string said = outcome == MsgGiftMgr::Ignored ? "已忽略!" : MessageTexts::answered(message_);
  if (!said.empty()) label_title->setText(said);
  button_accept->setVisible(false);
  button_ignore->setVisible(false);
  constexpr int kFade = 500, kRise = 150;
  rt::Runtime::current().tweens().to(scope, Ref<rt::DisplayObject>(this), kFade,
                                     {{rt::prop::y, y() - kRise}, {rt::prop::alpha, 0}},
                                     {.ease = rt::Ease::Linear, .onEnd = std::move(gone)});
}

}  // namespace velora
