#pragma once

// A guest's thought: the drink that it orders, with a cross when there is none to be had, or a feeling. It
// goes after two seconds; one with a cross stays until the guest has left.

#include "actors/Actor.h"

namespace velora {

class EmotionIcon : public HeadIcon {
 public:
  enum Status { Ordered, Served, Refused };
  enum Emotion { EMOTION_GOOD = 10 };

  /// Without a drink the cross stands alone.
  EmotionIcon(const std::optional<Actor::BuyWine>& wine, Status status);
  explicit EmotionIcon(Emotion emotion);

 protected:
  /// A bubble's symbol, and the child in whose place the picture stands.
  struct Bubble {
    std::string_view symbol, frame;
  };
  static constexpr Bubble kSmall{"pic_bubble", "rect_icon"};
  EmotionIcon(const Bubble& bubble, const std::string& picture, Status status);
};

/// The large one of a vampire.
class BigEmotionIcon : public EmotionIcon {
 public:
  BigEmotionIcon(const Actor::BuyWine& wine, Status status);
};

}  // namespace velora
