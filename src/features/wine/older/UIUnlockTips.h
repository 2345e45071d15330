#pragma once

// The older notices of the cellar: what is new about a drink, and which colours of mixing places are open.

#include <deque>

#include "features/wine/WineNotices.h"
#include "shell/legacy/IUIModule.h"
#include "ui/trelis/Image.h"

namespace velora {

class UIUnlockTips : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void updatePage(int picId, const std::string& name) { say(WineNotice::drink(picId, name)); }
  void updateStore(int picId, const std::string& name, int units) {
    say(WineNotice::stock(picId, name, units));
  }
  void updateWine(int picId, const std::string& name, int level) {
    say(WineNotice::levelOf(picId, name, level));
  }

 private:
  void say(const WineNotice& notice);
  Ref<trelis::Image> picture_;
  Ref<zk::BaseButton> share_;
};

/// One colour after the other.
class UISpecialWine : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// 1 to 4.
  void setContent(int type);

 private:
  void showNext();
  std::deque<WineNotice> waiting_;  // the first one is shown
  Ref<trelis::Image> picture_;
};

}  // namespace velora
