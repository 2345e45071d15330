/*
 * Ties the named parts of a chat skin to the input. Enter and the send button both end in the
 * caller's callback, which fetches the text through written(). Picking a colour recolours the
 * input and moves the frame, then reports to whoever has set recoloured.
 */
#include "shell/legacy/ChatInput.h"

#include <SDL_keycode.h>

#include "app/GDef.h"
#include "base/Text.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/SpokenColours.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PopUp.h"

namespace velora {

namespace {

template <class Part = rt::DisplayObject>
Part& part(rt::DisplayObject* skin, std::string_view name) {
  if (auto* found = dynamic_cast<Part*>(IUIModule::find(skin, name))) return *found;
  throw std::invalid_argument("a chat lacks " + std::string(name));
}

}  // namespace

// The colours are not copied, so what the span points to must outlive this object.
ChatInput::ChatInput(rt::DisplayObject& skin, std::span<const std::uint32_t> colours,
                     std::function<void()> send)
    : skin_(&skin),
      colours_(colours),
      input_(&part<rt::InputField>(&skin, "labelInput")),
      send_(zk::ButtonUtil::toButton(&part(&skin, "btn_send"))) {
  input_->setText("");
  input_->setMostCharacters(GDef::MAX_MESSAGE_SEND);
  input_->on(scope_, rt::KeyEvent::Down, [send](rt::KeyEvent& event) {
    if (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER) send();
  });
  send_->on(scope_, rt::PointerEvent::Click, [this, send] {
    writeOn();
    send();
  });
  setUpColours();
  auto& faces = part<rt::Container>(&skin, "group_biaoqin");
  popUp(scope_, zk::ButtonUtil::toButton(&part(&skin, "btn_biaoqing")), faces);
  faces_.emplace(faces, "rect_liaotianbiaoqing", part<rt::Container>(&faces, "group_fenye"),
                 "label_fenyeshop", *input_);
}

void ChatInput::writeOn() {
  rt::Runtime::current().stage().setFocus(input_.get());
}

void ChatInput::setUpColours() {
  rt::DisplayObject& group = part(skin_.get(), "group_zise");
  popUp(scope_, zk::ButtonUtil::toButton(&part(skin_.get(), "btn_zise")), group);
  part(skin_.get(), "pic_xuanzhong").setTakesPointer(false);
  // The skin needs a button for each colour, numbered from 0; a missing one throws.
  for (std::uint32_t i = 0; i < colours_.size(); ++i) {
    zk::ButtonUtil::toButton(&part(&group, "btn_clor" + std::to_string(i)))
        ->on(scope_, rt::PointerEvent::Click, [this, i, &group] {
          chooseColour(i);
          group.setVisible(false);
          writeOn();
          // Comes last, so that colour() already gives the new choice.
          if (recoloured) recoloured();
        });
  }
  chooseColour(0);
}

// An index past the end falls back to 0, so there must be at least one colour.
void ChatInput::chooseColour(std::uint32_t index) {
  colour_ = index < colours_.size() ? index : 0;
  const rt::DisplayObject& swatch = part(skin_.get(), "btn_clor" + std::to_string(colour_));
  rt::DisplayObject& frame = part(skin_.get(), "pic_xuanzhong");
  // Centres the frame on the swatch: a frame 40 wide around a swatch 30 wide at x 100 goes to 95.
  frame.setPosition(swatch.x() - (frame.width() - swatch.width()) / 2,
                    swatch.y() - (frame.height() - swatch.height()) / 2);
  input_->setColour(onDark(colours_[colour_]));
}

std::string ChatInput::written() const {
  if (isBlank(input_->text())) return "";
  // Counts bytes, not characters: at three bytes each in UTF-8, 84 Chinese characters (252) pass
  // and 85 (255) do not.
  if (input_->text().size() <= kMostBytes) return input_->text();
  GameUtil::showUIOK("聊天信息过长，请减少长度后重新尝试发送聊天信息");
  return "";
}

}  // namespace velora
