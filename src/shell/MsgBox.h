#pragma once

// The toast: a short confirmation in the middle of the screen that fades in, stays a moment and drifts away.
// It takes no touch. What comes while one fades waits, so that each is seen.

#include <deque>
#include <string>

#include "ui/trelis/Component.h"

namespace velora {

class MsgBox : public trelis::Box {
 public:
  static void ShowMsgBox(const std::string& text, bool useHtml = false);
  /// With a link below the text, which opens in the browser.
  static void ShowLinkMsgBox(const std::string& text, const std::string& linkText,
                             const std::string& linkUrl);
  static void Hide();

 private:
  struct Message {
    std::string text;  // marked up
    std::string linkUrl;
  };
  static MsgBox& toast();

  void showMsg(Message message);
  void fadeOut();
  bool showNext();

  std::deque<Message> msgList_;
  bool fading_ = false;
  Subscription hold_;
};

}  // namespace velora
