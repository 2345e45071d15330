/*
 * Captures the stage as a bitmap, or takes a photograph from the web, and uploads the wanted part
 * as a JPEG. The selection mode, shareUI() and sharePhoto() all end in share(), which cuts out the
 * part and hands it to PhotoUpload; completeHandler() then tells the player how it went. The
 * selection mode is held back by isPrinting(), shareUI() by a timer, so that repeated taps don't
 * pile up.
 */
#include "features/profile/ScreenPrinter.h"

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "core/ExternalInterFaceProxy.h"
#include "core/MobileLoaderManager.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

namespace {

const JoinsGame<ScreenPrinter> joins(g_screenPrinter);
const GameScreen mode("ScreenPrinter", [] { g_screenPrinter->printScreen(); });

constexpr const char* kPack = "res/ui/ui_sharescr";
constexpr const char* kMessage = "#Velora拍照分享# 我的夜店我做主，show给你看看！";

}  // namespace

Ref<rt::PictureData> ScreenPrinter::snapshot() {
  rt::Stage& stage = rt::Runtime::current().stage();
  // The OR makes the background opaque: 0x102030 becomes 0xFF102030.
  const auto picture = rt::PictureData::create(stage.stageWidth(), stage.stageHeight(),
                                               0xFF000000 | stage.background, stage.density());
  picture->draw(stage);
  return picture;
}

void ScreenPrinter::printScreen() {
  if (isPrinting()) return;
  InterfaceMgr::g_mdLoader->load(scope_, kPack, [this](const Ref<Counted>&) {
    // Asked again because a second tap during the load passes the first check too, and would start
    // a second mode.
    if (isPrinting()) return;
    // The stars over guests hide, and come back.
    const auto flipStars = [] { fire(EventDef::GO_PRINT_STATE); };
    // The same event switches both ways, so the two calls must stay a pair with no way out between
    // them.
    flipStars();
    const Ref<rt::PictureData> picture = snapshot();
    flipStars();
    const Ref<PrintMode> mode = PrintMode::start(picture);
    mode_ = WeakRef<PrintMode>(mode);
    // The handler keeps the picture alive until the choice is made, while mode_ is weak and
    // doesn't keep the mode itself.
    mode->onShare = [this, picture](const rt::Rect& part) { share(*picture, part, kMessage); };
  });
}

void ScreenPrinter::shareUI(double x, double y, double width, double height, const std::string& msg) {
  // While the timer runs, further calls are dropped silently; after 2000 ms it empties the handle
  // and sharing is open again.
  if (m_hdrShare_) return;
  m_hdrShare_ = rt::Runtime::current().timers().after(scope_, kShareLock, [this] { m_hdrShare_.end(); });
  share(*snapshot(), {x, y, width, height}, msg);
}

void ScreenPrinter::sharePhoto(const std::string& photoUrl, const std::string& shareMsg) {
  if (photoUrl.empty()) return;
  MobileLoaderManager::getBitmapLoader(scope_, photoUrl, [this, shareMsg](const Ref<rt::PictureData>& photo) {
    // The sign is drawn on a copy, so the loaded picture stays as it came.
    const Ref<rt::PictureData> picture = photo->clone();
    if (const auto logo = UIManager::createClipRes("pic_LOGO")) {
      // A photo of 800 by 600 with a sign of 100 by 40 puts the sign at (700, 560).
      picture->draw(*logo,
                    rt::Matrix::move(photo->width() - logo->width(), photo->height() - logo->height()));
    }
    share(*picture, picture->rect(), shareMsg);
  });
}

void ScreenPrinter::share(const rt::PictureData& picture, const rt::Rect& part, const std::string& msg) {
  // A part of 300 by 200 units gives 300 by 200 pixels, even from a snapshot of density 2.
  const auto shared = rt::PictureData::create(part.width, part.height, 0xFFFFFFFF, 1);
  shared->copy(picture, part, {0, 0});
  PhotoUpload::start(scope_, shared->encodeJpeg(kQuality),
                     [msg](const PhotoUpload::Outcome& outcome) { completeHandler(outcome, msg); });
}

void ScreenPrinter::completeHandler(const PhotoUpload::Outcome& outcome, const std::string& msg) {
  using Outcome = PhotoUpload::Outcome;
  switch (outcome.end) {
    case Outcome::Stored:
      ExternalInterFaceProxy::call("share", msg, outcome.text);
      return GameUtil::showUIOK("图片已上传");
    case Outcome::Refused:
      // This text comes with the outcome, so it is escaped to be shown as written and not read as
      // markup.
      return GameUtil::showUIOK(rt::escapeMarkup(outcome.text));
    case Outcome::Untrusted:
      return GameUtil::showUIOK("上传图片出错啦(网络)");
    case Outcome::NotSent:
    case Outcome::Failed:
      return GameUtil::showUIOK("上传图片出错啦");
  }
}

}  // namespace velora
