/*
 * Turns a number into a row of pictures, one for each character. show() makes the text and looks
 * up its characters in a store that all numbers share; layOut() then sets the pictures side by
 * side. setRectTarget() also ends in layOut(), so the two can be called in either order.
 */
#include "shell/legacy/UINumber.h"

#include <cmath>
#include <map>

#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"
#include "ui/zk/Value.h"

namespace velora {

namespace {

/// The digits of all number skins, each cut once.
class DigitPictures {
 public:
  /// None for a character that the skin does not have.
  Ref<rt::PictureData> get(const std::string& skin, char character) {
    // The place in this string is the index in the store: '1' is 0, '0' is 9, '-' is 11. A
    // character that is not in it gives npos, which fails the size check below.
    constexpr std::string_view kFrames = "1234567890+-.";
    const auto frame = kFrames.find(character);
    if (!cut_.contains(skin)) cut(skin);
    const auto pictures = cut_.find(skin);
    return pictures != cut_.end() && frame < pictures->second.size() ? pictures->second[frame] : nullptr;
  }

 private:
  // Without a clip no entry is made, so the next get() tries again.
  void cut(const std::string& skin) {
    const Ref<rt::Clip> clip = rt::Clip::create(skin);
    if (!clip) return;  // its pack may still come
    for (int frame = 1; frame <= clip->frames(); ++frame) {
      clip->gotoAndStop(frame);
      const rt::Rect drawn = clip->localBounds();
      // Measured from the origin and not from the drawing's own left edge, so space before a digit
      // is kept.
      auto picture = rt::PictureData::create(drawn.right(), drawn.bottom());
      picture->draw(*clip);
      cut_[skin].push_back(picture);
    }
  }
  std::map<std::string, std::vector<Ref<rt::PictureData>>> cut_;
};

}  // namespace

void UINumber::setRectTarget(rt::DisplayObject& placeholder) {
  const Ref<rt::DisplayObject> held(&placeholder);
  // Place and width are read before the placeholder leaves. The number goes in at its index first,
  // which keeps the depth among the other children.
  setPosition(placeholder.x(), placeholder.y());
  rectWidth_ = static_cast<int>(placeholder.width());
  if (rt::Container* parent = placeholder.parent()) {
    parent->addAt(Ref<rt::DisplayObject>(this), parent->indexOf(&placeholder));
    placeholder.remove();
  }
  layOut();
}

void UINumber::show(double value, bool sign) {
  value_ = value;
  removeChildren();
  // Zero counts as positive: with the sign it reads "+0".
  const std::string text = (sign ? value < 0 ? "-" : "+" : "") + zk::Value(std::abs(value)).text();
  for (const char character : text) {
    if (const auto picture = rt::the<DigitPictures>().get(skin_, character)) add(make<rt::Picture>(picture));
  }
  layOut();
}

void UINumber::layOut() {
  // Starts one gap short, as gaps lie only between pictures. Two pictures 11 wide with a gap of -8
  // make 8 + 3 + 3 = 14; in a box of 41 they start at 27 on the right and at 20 - 7 = 13 in the
  // middle.
  double total = -gap_;
  for (const auto& picture : children()) total += picture->width() + gap_;
  double x = align_ == ALIGN_LEFT    ? 0
             : align_ == ALIGN_RIGHT ? rectWidth_ - total
                                     : rectWidth_ / 2 - static_cast<int>(total) / 2;
  for (const auto& picture : children()) {
    picture->setX(x);
    x += picture->width() + gap_;
  }
}

}  // namespace velora
