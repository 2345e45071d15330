#pragma once

// What the player writes in a chat: the input, with the colours and the emoticons to pick from. Enter sends,
// as the button does.
//
//   writing_.emplace(*getRes(), kColours, [this] { send(); });
//   const std::string said = writing_->written();

#include <optional>
#include <span>

#include "runtime/text/InputField.h"
#include "shell/legacy/FacePicker.h"

namespace velora {

class ChatInput {
 public:
  static constexpr std::size_t kMostBytes = 253;

  /// The skins of chats name the parts alike.
  ChatInput(rt::DisplayObject& skin, std::span<const std::uint32_t> colours, std::function<void()> send);

  const std::string& text() const { return input_->text(); }
  void setText(const std::string& text) { input_->setText(text); }
  /// What is to be sent, or "". The player is told of a text that is too long.
  std::string written() const;

  /// Whether there is somebody to hear it.
  void setEnabled(bool enabled) { send_->setEnabled(enabled); }
  /// Gives it the keyboard.
  void writeOn();

  std::uint32_t colour() const { return colour_; }
  void chooseColour(std::uint32_t index);
  /// The player has picked a colour.
  std::function<void()> recoloured;

 private:
  void setUpColours();

  const Ref<rt::DisplayObject> skin_;
  const std::span<const std::uint32_t> colours_;
  Ref<rt::InputField> input_;
  Ref<zk::BaseButton> send_;
  std::optional<FacePicker> faces_;
  std::uint32_t colour_ = 0;
  Scope scope_;
};

}  // namespace velora
