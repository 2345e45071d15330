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

 private:
  EmotionIcon(const std::string& picture, Status status);
};

}  // namespace velora
