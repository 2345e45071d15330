#pragma once

// The pictures of furniture that stands in the club, shared by all pieces of a kind; and the switch that
// stops its animations.
//
// What no piece uses any more is forgotten a few seconds later, so that a piece that is taken off and put
// down again needs no new look into its pack.

#include <map>
#include <memory>

#include "club/FrnRes.h"

namespace velora {

class FrnResManager {
 public:
  static constexpr int kPurge = 5000;  // ms

  FrnResManager();

  /// None when they are not at hand.
  std::shared_ptr<const FrnRes> getRes(int resID) const;
  /// Keeps them, unless others came first; answers what is kept.
  std::shared_ptr<const FrnRes> addRes(int resID, std::shared_ptr<const FrnRes> res);

  /// Whether furniture stands still and the dance floors keep their lights as they are.
  bool isCloseEffect() const { return closeEffect_; }
  void setCloseEffect(bool closed);

 private:
  std::map<int, std::shared_ptr<const FrnRes>> res_;
  bool closeEffect_ = false;
  Scope scope_;
};

}  // namespace velora
