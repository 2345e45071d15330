/*
 * Two notices fed from WineNotice. UIUnlockTips shows one at a time, and a new call replaces its
 * text and picture. UISpecialWine keeps a queue whose front is on screen, and its button moves on
 * to the next or closes the window. Both need show() first, which makes their pictures.
 */
#include "features/wine/older/UIUnlockTips.h"

#include "base/Log.h"
#include "features/wine/WineRules.h"
#include "features/wine/older/SkinCell.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const OlderScreen<UIUnlockTips> drink(UIDefines::UIID_UIWINEIPS, [] {
  const auto notice = InterfaceMgr::g_ui->showUI(UIDefines::UIID_UIWINEIPS).as<UIUnlockTips>();
  if (notice) notice->updateWine(10016, "彩虹之夜", 5);
});
const OlderScreen<UISpecialWine> colour(UIDefines::UIID_UISPECIALWINE, [] {
  const auto notice = InterfaceMgr::g_ui->showUI(UIDefines::UIID_UISPECIALWINE).as<UISpecialWine>();
  if (notice) notice->setContent(1);
});

}  // namespace

void UIUnlockTips::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  picture_ = pictureFor(control("pic_bigicon"));
  // There is nobody here to share it with.
  share_ = button("btn_queding", [this] { close(); });
  closingButton("btn_quxiao", [this] { close(); });
}

void UIUnlockTips::say(const WineNotice& notice) {
  text("label_imiaoshu").setText(notice.text);
  picture_->setDataSource(notice.picture);
  // A level or unit count of 0 means that the notice isn't about it, and its group is hidden. A
  // stock notice also hides the confirm button.
  control("group_dengji").setVisible(notice.level > 0);
  control("pic_kucunjindutiao").setVisible(notice.units > 0);
  showFirst(getRes(), "pic_jiushuishengji", notice.level);
  showFirst(getRes(), "pic_kucun", notice.units);
  share_->setVisible(notice.units == 0);
}

void UISpecialWine::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  picture_ = pictureFor(control("pic_jiucao"));
  closingButton("btn_queding", [this] {
    // The shown notice stays in the queue until this press, so the front is dropped before the
    // next is shown.
    if (!waiting_.empty()) waiting_.pop_front();
    waiting_.empty() ? close() : showNext();
  });
}

void UISpecialWine::setContent(int type) {
  if (type < 1 || type > static_cast<int>(WineRules::kComfort.size())) {
    return trace("no colour of mixing places has the number ", type);
  }
  waiting_.push_back(WineNotice::colour(type - 1));
  // With more than one waiting, an earlier notice is still on screen and the new one has to wait
  // its turn.
  if (waiting_.size() == 1) showNext();
}

void UISpecialWine::showNext() {
  text("label_imiaoshu").setText(waiting_.front().text);
  picture_->setDataSource(waiting_.front().picture);
}

}  // namespace velora
