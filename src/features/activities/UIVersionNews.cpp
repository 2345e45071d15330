// A notice of a new version, with a link to the news page. It was for some days of November 2012.

#include "app/GameConfig.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

class UIVersionNews : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    closingButton("btn_quxiao", [this] { close(); });
    text("text_lianjie").on(scope, rt::PointerEvent::Click, [] {
      rt::Runtime::current().native().openAddress(InterfaceMgr::g_config->config.newsSite +
                                                  "/news/version3.html");
    });
  }
};

const OlderScreen<UIVersionNews> screen(UIDefines::UIID_VERSION_NEWS);

}  // namespace

}  // namespace velora
