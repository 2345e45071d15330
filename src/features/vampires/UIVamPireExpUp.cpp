/*
 * Announces a vampire's new level in a box that waits its turn, and offers to share the news.
 * announce() loads the module first and then queues a function, which opens the box and fills it
 * with setVampire() when its turn comes. For the first grown vampire, money is held back at the
 * announcement and given out in release(), which also begins the tutorial.
 */
#include "features/vampires/UIVamPireExpUp.h"

#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "core/ExternalInterFaceProxy.h"
#include "features/vampires/VampireTutorial.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/showList.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

// The sample is not kFirstGrown, so trying it out neither moves money nor begins the tutorial.
const OlderScreen<UIVamPireExpUp> screen(UIDefines::UIID_VAMPIREEXP, [] { UIVamPireExpUp::announce(7); });

}  // namespace

void UIVamPireExpUp::announce(std::uint32_t vampire) {
  // Held from now on, not from when the box opens, since other boxes may come before it. release()
  // collects the same sum, so the two have to stay in step.
  if (vampire == kFirstGrown) InterfaceMgr::g_user->holdMoney(kMoney);
  InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_VAMPIREEXP, [vampire] {
    rt::the<showList>().setUIInArray(
        [vampire]() -> Ref<rt::DisplayObject> {
          const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(vampire);
          // Without a table row no box is opened, and the queue gets null.
          const auto notice =
              row ? InterfaceMgr::g_ui->showUI(UIDefines::UIID_VAMPIREEXP).as<UIVamPireExpUp>() : nullptr;
          if (!notice) return nullptr;
          notice->setVampire(*row);
          return Ref<rt::DisplayObject>(notice->getRes());
        },
        showList::Briefly);
  });
}

void UIVamPireExpUp::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  // The placeholder is hidden and the text emptied until setVampire() fills them in.
  control("rect_xixueguishenji").setVisible(false);
  text("label_xiexueguimiaoshu").setText("");
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_fenxiang", [this] { share(); });
}

void UIVamPireExpUp::setVampire(const cspkg::CSResNeutralVampireAttr& vampire) {
  id_ = vampire.id;
  control("btn_fenxiang").setVisible(id_ != kFirstGrown);  // the tutorial comes first
  const std::string risen = vampire.name + "的等级提升至" + std::to_string(vampire.level) + "级";
  // One file name serves both folders: a resId of 12 gives T12.png for the box and for the shared
  // picture.
  const std::string figure = "T" + std::to_string(vampire.resId) + ".png";
  picture_.show(control("rect_xixueguishenji"), "res/vampire/" + figure);
  text("label_xiexueguimiaoshu").setText(risen + "\n每次光临消耗酒水就会增加");
  shareDesc_ =
      "#Velora#我夜店里的吸血鬼" + risen + "，每次来都把我店里的酒喝光光了！赶紧来参观膜拜一下哈哈！";
  sharePicture_ = InterfaceMgr::g_config->config.gameWebServerUrl + "res/vampire/vampire_share/" + figure;
}

void UIVamPireExpUp::share() {
  // release() leaves shareDesc_ and sharePicture_ alone, so they can still be read after close().
  close();
  ExternalInterFaceProxy::call("share", shareDesc_, sharePicture_);
}

void UIVamPireExpUp::release() {
  // Setting id_ to 0 makes the payment happen once, however often release() runs. A box that never
  // got a vampire has id 0 and pays nothing.
  if (std::exchange(id_, 0) != kFirstGrown) return;
  InterfaceMgr::g_user->collectMoney(kMoney);
  rt::the<VampireTutorial>().begin();
}

}  // namespace velora
