/*
 * Shows short messages one at a time in a single box on the stage. The static methods prepare
 * marked-up text for showMsg, which lays it out, fades it in for a second and holds it for 200 ms
 * before fadeOut takes it away. While fading_ is set new messages go to msgList_, and the end of
 * each fade takes the next from there through showNext. A message that comes during the hold
 * replaces the one shown.
 */
#include "shell/MsgBox.h"

#include "runtime/native/Native.h"
#include "runtime/text/Markup.h"
#include "runtime/text/TextField.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/Screens.h"

namespace velora {

namespace {

constexpr double kWidth = 334, kLeft = 18, kWrapWidth = 220;

struct Toast {  // the one of the running game
  Ref<MsgBox> box = make<MsgBox>();
};

}  // namespace

MsgBox& MsgBox::toast() {
  return *rt::the<Toast>().box;
}

void MsgBox::ShowMsgBox(const std::string& text, bool useHtml) {
  // showMsg reads its text as markup, so plain text has to be escaped here; with useHtml the
  // caller answers for it.
  toast().showMsg({useHtml ? text : rt::escapeMarkup(text), {}});
}

void MsgBox::ShowLinkMsgBox(const std::string& text, const std::string& linkText,
                            const std::string& linkUrl) {
  // The address stays out of the markup, which carries a fixed event; the listener in showMsg
  // opens it.
  toast().showMsg({rt::escapeMarkup(text) + "<a href=\"event:open\"><font color=\"#ffb574\"><u>" +
                       rt::escapeMarkup(linkText) + "</u></font></a>",
                   linkUrl});
}

void MsgBox::Hide() {
  // During a fade this does nothing, and what waits is still shown.
  if (toast().parent() && !toast().fading_) toast().fadeOut();
}

void MsgBox::showMsg(Message message) {
  if (fading_) {
    msgList_.push_back(std::move(message));
    return;
  }
  // The old message may be standing still, and its timer would fade out the new one too early.
  hold_.end();
  removeAllChild();
  remove();

  auto text = make<rt::TextField>();
  text->setFormat({.size = 20, .colour = 0xFFFFFF, .align = rt::TextAlign::Centre});
  text->setAutoSize(rt::TextField::AutoSize::Left);
  text->setMarkup(message.text);
  if (text->textWidth() >= kWrapWidth) {
    text->setWordWrap(true);
    text->setWidth(kWrapWidth);
  }
  const bool link = !message.linkUrl.empty();
  // Touches pass through the box, and its children take them only if there is a link to press.
  setTakesPointer(false);
  setMouseChildren(link);
  if (link) {
    text->on(scope, rt::LinkEvent::Link,
             [address = message.linkUrl] { rt::Runtime::current().native().openAddress(address); });
  }
  auto panel = make<trelis::Image>("png.common.bg");
  panel->setSizeGrid("15,15,15,15");
  const double height = text->height() + 20;
  panel->setSize(kWidth, height);
  addElement(panel, kLeft, 0);
  addElement(text, kLeft + (kWidth - text->width()) / 2, 10);

  // The panel is as large as that only with the next frame.
  rt::Stage& stage = trelis::App::stage();
  // The tighter side decides: a stage of 1600 by 1440 gives min(2, 3) = 2, and the box, 370 wide
  // with its margins, starts at (1600 - 740) / 2 = 430.
  const double scale = std::min(stage.stageWidth() / 800, stage.stageHeight() / 480);
  setScale(scale);
  setPosition((stage.stageWidth() - (kWidth + 2 * kLeft) * scale) / 2,
              (stage.stageHeight() - height * scale) / 2);
  setAlpha(0.5);
  stage.add(Ref<MsgBox>(this));
  fading_ = true;
  rt::Runtime& game = rt::Runtime::current();
  game.tweens().to(scope, Ref<MsgBox>(this), 1000, {{rt::prop::alpha, 1}}, {.onEnd = [this, &game] {
                     fading_ = false;
                     // With others waiting the hold is skipped.
                     if (!showNext()) hold_ = game.timers().after(scope, 200, [this] { fadeOut(); });
                   }});
}

void MsgBox::fadeOut() {
  hold_.end();
  fading_ = true;
  // The drift needs no undoing, since showMsg sets position and alpha anew.
  rt::Runtime::current().tweens().to(scope, Ref<MsgBox>(this), 1000,
                                     {{rt::prop::alpha, 0}, {rt::prop::y, y() - 40}}, {.onEnd = [this] {
                                       fading_ = false;
                                       if (!showNext()) remove();
                                     }});
}

bool MsgBox::showNext() {
  if (msgList_.empty()) return false;
  // fading_ must be false by now, or showMsg would put the message back at the end of the queue.
  Message next = std::move(msgList_.front());
  msgList_.pop_front();
  showMsg(std::move(next));
  return true;
}

}  // namespace velora
