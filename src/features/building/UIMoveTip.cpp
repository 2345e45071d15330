/*
 * Tells the player where the club has moved and what the scene pays, and offers to share it.
 * show() fills the labels from the current scene, or with a plain title when there is none, and
 * showScene() loads the scene's picture in the background; UIMoveIncrease uses that function too.
 */
#include "features/building/UIMoveTip.h"

#include "app/Amount.h"
#include "app/Servers.h"
#include "core/ExternalInterFaceProxy.h"
#include "core/MobileLoaderManager.h"
#include "features/building/SceneManager.h"
#include "runtime/display/Picture.h"
#include "shell/GameScreen.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

const OlderScreen<UIMoveTip> screen(UIDefines::UIID_MOVE_TIP);

}  // namespace

void UIMoveTip::showScene(Scope& scope, rt::DisplayObject& frame, std::uint32_t scene) {
  MobileLoaderManager::getBitmapLoader(scope, "res/bg/bg-" + std::to_string(scene) + ".png",
                                       [&frame](const Ref<rt::PictureData>& data) {
                                         // Runs when the picture has loaded, so the frame may have
                                         // left its parent by then and is asked again. The picture
                                         // takes the frame's place in the order, directly below
                                         // it; the frame is held by reference and has to outlive
                                         // the scope's callbacks.
                                         auto picture = make<rt::Picture>(data);
                                         picture->setPosition(frame.x(), frame.y());
                                         if (frame.parent()) {
                                           frame.parent()->addAt(picture, frame.parent()->indexOf(&frame));
                                         }
                                       });
}

void UIMoveTip::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  rt::DisplayObject& frame = control("rect_bg");
  frame.setVisible(false);
  std::string text, address;
  const auto* scene = SceneManager::getSceneInfo();
  IUIModule::text("label_biaoti").setText(scene ? "成功前往：" + scene->name : "搬   家");
  IUIModule::text("label_shuoming")
      .setText(scene ? "每日可获得【场景酒水收入奖励】\n价值为上次领取后至今的酒水收入的" +
                           decimal(scene->wineIncomeIncrease, 2) + "%"
                     : "搬   家");
  if (scene) {
    text = "#Velora#我的夜店搬到了【" + scene->name +
           "】，周围这景色，怎一个”美”字了得! 简直碉堡了！一起来喝杯酒，顺便欣赏一下风景吧！";
    address = Servers::current().files + "res/bg/bg" + std::to_string(scene->id) + "_s.jpg";
    showScene(scope, frame, scene->id);
  }
  // Text and address are copied into the handler, as they are locals of show(). Without a scene
  // both are empty.
  button("btn_fenxiang", [this, text, address] {
    ExternalInterFaceProxy::call("share", text, address);  // there is nobody to share with on this edition
    close();
  });
}

}  // namespace velora
