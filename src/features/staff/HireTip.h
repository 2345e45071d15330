#pragma once

// Feels the pointer on somebody at work, and unfolds a tip with portrait, post and the time that is left.

#include "actors/Actor.h"
#include "features/staff/ClubStaff.h"
#include "runtime/display/Clip.h"

namespace velora {

class HireTip {
 public:
  HireTip(const Ref<Actor>& worker, HireInfo who);
  ~HireTip();
  HireTip(const HireTip&) = delete;
  HireTip& operator=(const HireTip&) = delete;

  /// What feels the pointer.
  const Ref<rt::Container>& area() const { return area_; }

 private:
  void show();
  void showPortrait();

  const Ref<Actor> worker_;
  const HireInfo who_;
  const Ref<rt::Container> area_ = make<rt::Container>();
  Ref<rt::Clip> tip_;
  Scope shown_, scope_;
};

}  // namespace velora
