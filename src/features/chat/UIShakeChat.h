#pragma once

// The chat with people from the shake: up to five at a time, on a tab each with what has been said there.
// Beside it stands the partner of the chosen tab, moving or as a photograph.
//
// Whoever has something for it opens it first, and fires:
//   ON_ADD_CHAT_USER, a ShakeUsrInfo: opens a tab, or chooses the one that this person has, with the whole
//     talk that is kept
//   ON_GET_SHAKE_CHAT, a ShakeChat: adds a line to a tab, which counts it until it is chosen; without one the
//     line is in the history only
//   ON_DEL_CHAT_USER, an account: closes the tab
// Entering a party room closes the screen.

#include <map>
#include <optional>

#include "features/chat/ChatHistory.h"
#include "runtime/input/DoubleClick.h"
#include "shell/legacy/ChatInput.h"
#include "shell/legacy/FigureAt.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/TextScroll.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIShakeChat : public IUIModule {
 public:
  static constexpr std::size_t kMostPartners = 5;

  /// The one that is on the screen, or none.
  static Ref<UIShakeChat> shown();
  /// Shows it, if there is none yet, and then calls.
  static void open(std::function<void()> then);
  /// Shows it with the talk with this person.
  static void openTalk(std::uint32_t uin);

  /// To the chosen partner, if there is one. What has not left stands in the talk's input again.
  void say(const std::string& text);

  bool isFull() const { return partners_.size() >= kMostPartners; }
  /// The partner with this account, none without a tab.
  const ShakeUsrInfo* findUser(std::uint32_t uin) const;
  /// Lines that have come since the partner's tab was chosen.
  int unread(std::uint32_t uin) const;

  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override { hideNoTween(); }

 private:
  void release() override;
  void setUpTabs();
  void setUpLines();
  void setUpButtons();
  void listenToChat();

  /// The one whose tab is chosen; none while there are no tabs.
  const ShakeUsrInfo* partner() const;
  /// The player is told when there are five others.
  void addOneChatUser(const ShakeUsrInfo& user);
  void dleOneChatUser(std::uint32_t uin);
  void choose(int tab);
  /// What stands in the input belongs to the talk that is shown.
  void keepBegun();
  void showPartner();

  void addOneMessage(std::uint32_t uin, const ChatLine& line);
  void showLines();
  void invite();
  void showNews();

  std::vector<ShakeUsrInfo> partners_;                    // in the order of their tabs
  std::uint32_t chosen_ = 0;                              // of them, by account; 0 without any
  std::map<std::uint32_t, std::vector<ChatLine>> lines_;  // the latest ones of each
  std::vector<std::uint32_t> unread_;                     // who has sent them, the oldest first
  Ref<zk::SimpleTileList> tabs_;
  Ref<rt::TextField> text_;
  int written_ = 0;  // lines in the text, also those that have left their tab
  std::optional<TextScroll> scroll_;
  std::optional<ChatInput> writing_;
  rt::DoubleClick ending_;
  bool isHeld_ = false;  // by a finger that was put down here
  std::vector<Ref<zk::BaseButton>> needPartner_;
  FigureAt figure_;
  PictureAt photo_;
};

}  // namespace velora
