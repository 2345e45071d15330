/*
 * Words the cellar's announcements and shows them in two ways. A new drink, more room and a new
 * level go through tell to a passing message, which takes just the text. A colour opens a
 * WineUpdateNotice box through showList, with text and picture. The makers in WineNotice build the
 * words and the picture's address and leave the showing to WineNotices.
 */
#include "features/wine/WineUpdateNotice.h"

#include "features/wine/WineNotices.h"
#include "features/wine/WineStore.h"
#include "shell/EzDialogController.h"
#include "shell/GameScreen.h"
#include "shell/MsgBox.h"
#include "shell/showList.h"

namespace velora {

void WineUpdateNotice::onCompCreated() {
  button_ok->setClickHandler([this] { close(); });
}

void WineUpdateNotice::say(const WineNotice& notice) {
  label_texts->setText(notice.text);
  pic_item->setDataSource(notice.picture);
}

namespace {

/// The player has just paid for it: no box needs to say so.
void tell(const WineNotice& notice) {
  // Its size is in bytes, as substr counts, so the text handed in has to begin with exactly this
  // line. The colour notice does not begin so and takes the other way.
  constexpr std::string_view kCongratulation = "恭喜您\n";
  MsgBox::ShowMsgBox(notice.text.substr(kCongratulation.size()));
}

const GameScreen colour("WineColour", [] { WineNotices::colour(2); });

}  // namespace

WineNotice WineNotice::drink(int picId, const std::string& name) {
  return {"恭喜您\n解锁了" + name, "res/wine/dd" + std::to_string(picId) + ".png"};
}

WineNotice WineNotice::stock(int picId, const std::string& name, int units) {
  return {"恭喜您\n" + name + "库存升级到了" + std::to_string(units) + "格!",
          "res/wine/dd" + std::to_string(picId) + ".png", units};
}

WineNotice WineNotice::levelOf(int picId, const std::string& name, int level) {
  // The 0 fills units, so that the level lands in its own field.
  return {"恭喜您\n" + name + "升级到了" + std::to_string(level) + "级!",
          "res/wine/dd" + std::to_string(picId) + ".png", 0, level};
}

WineNotice WineNotice::colour(int colour) {
  // The colour is the index here and is not checked, so it has to be 0 to 3; 2 gives the third
  // entry.
  static constexpr struct {
    const char *name, *picture;
  } kColours[] = {{"粉", "fenhong"}, {"绿", "lvse"}, {"黄", "huangse"}, {"橙", "chengse"}};
  return {"成功解锁" + std::string(kColours[colour].name) + "色调酒槽\n在该格调酒可获得特殊奖励",
          "res/icon/winecup/" + std::string(kColours[colour].picture) + ".png"};
}

void WineNotices::unlocked(const WineStoreInfo& drink) {
  tell(WineNotice::drink(static_cast<int>(drink.row().resId1), drink.row().name));
}

void WineNotices::moreRoom(const WineStoreInfo& drink) {
  tell(WineNotice::stock(static_cast<int>(drink.row().resId1), drink.row().name, drink.stockCount));
}

void WineNotices::levelUp(const WineStoreInfo& drink) {
  tell(WineNotice::levelOf(static_cast<int>(drink.row().resId1), drink.row().name, drink.level));
}

void WineNotices::colour(int colour) {
  // The colour is captured by value, so the callback may run after this function has returned. It
  // fills the box before handing it to the list.
  rt::the<showList>().setUIInArray(
      [colour] {
        const auto box = InterfaceMgr::g_nuiDialog->showNUI<WineUpdateNotice>();
        box->say(WineNotice::colour(colour));
        return box;
      },
      showList::Briefly);
}

}  // namespace velora
