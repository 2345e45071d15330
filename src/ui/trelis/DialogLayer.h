#pragma once

// The layer of pop-up dialogs. Shown ones stack, the latest in front, and while any is up the rest of the
// screen is dimmed and takes no touches. Each is scaled to the stage and centred, again whenever the stage
// changes. One that was placed somewhere stays there.

#include "ui/trelis/Layers.h"
#include "ui/trelis/Screens.h"

namespace velora::trelis {

class DialogManageProxy : public Box {
 public:
  /// Dims the screen and pops the dialog up. One that is shown already comes to the front.
  void show(const Ref<Dialog>& dialog, double x = 0, double y = 0);
  /// Puts it in front without dimming. At 0, 0 it is centred.
  void popup(const Ref<Dialog>& dialog, double x = 0, double y = 0);
  void remove(const Ref<Dialog>& dialog);
  void removeAll();

  const std::vector<Ref<Dialog>>& shown() const { return shown_; }

 protected:
  void createChildren() override;

 private:
  void centre(Dialog& dialog);
  void scale(Dialog& dialog);
  void stretchDim();
  void fit();

  std::vector<Ref<Dialog>> shown_;
  KeysFromBeneath keys_;
  Ref<rt::DisplayObject> dim_;
};

}  // namespace velora::trelis
