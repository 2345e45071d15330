// Older screens around the guide that have no more to them than this.

#include "features/tasks/INewbieTask.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

/// A frame with an arrow: it marks a place of the screen and lets every tap through.
class UINewbieTips : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    skin->setTakesPointer(false);
    if (auto* frame = dynamic_cast<rt::Container*>(skin.get())) frame->setChildrenTakePointer(false);
    IUIModule::show(std::move(skin));
  }
};
const OlderScreen<UINewbieTips> mark(UIDefines::UIID_NEWBIE_TIPS_S);

/// The box that greets new players who come by the toolbar of a web page. Its button begins the guide.
class UIToolBarNewbieGift : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    dim();
    IUIModule::show(std::move(skin));
    closingButton("btn_malimalihong", [this] {
      close();
      g_newbieTask->checkNewbieTask();
    });
  }
};
const OlderScreen<UIToolBarNewbieGift> gift(UIDefines::UIID_TOOLBAR_GIFT);

}  // namespace

}  // namespace velora
