#pragma once

// The message board of a club: visitors write, the owner answers and deletes.

#include <array>

#include "features/messages/MessageBoard.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/FacePicker.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIMessage : public IUIModule {
 public:
  static constexpr int WordsNumPerPage = 17;  // lines
  static constexpr int SEND_DELAY = 2000;     // ms
  static constexpr std::array<std::uint32_t, 10> kColours{0xa1a1a1, 0xd17600, 0xc8a500, 0xaf9001, 0x98af01,
                                                          0x00db05, 0x00b132, 0x0170c1, 0x0060ff, 0x0096ff};

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  enum Link { OP_QUERY, OP_REPLY, OP_DEL };

  void setUpText();
  void setUpPanels();
  void updateAll();
  void showPage(int page);
  const MessageTopic* answered() const;
  void showRecipient();
  void chooseColour(std::uint32_t index);
  std::string lineOf(const Message& message, MessageBoard::Kind kind) const;
  void onLink(const std::string& link);
  void send();

  Ref<rt::TextField> board_;
  rt::InputField* input_ = nullptr;
  std::optional<FacePicker> faces_;
  int page_ = 0, pages_ = 1;
  std::uint32_t colour_ = 0;
  bool isPrivate_ = false;
  std::optional<Message> answered_;  // the entry that is being answered; its place changes with each new list
  std::optional<Message> sent_;      // the one that an answer is on its way to
  Subscription pause_;
};

}  // namespace velora
