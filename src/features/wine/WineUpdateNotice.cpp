#include "features/wine/WineUpdateNotice.h"

#include "features/wine/WineNotices.h"
#include "features/wine/WineStore.h"
#include "shell/EzDialogController.h"
#include "shell/GameScreen.h"
#include "shell/showList.h"

namespace velora {

void WineUpdateNotice::onCompCreated() {
  button_ok->setClickHandler([this] { close(); });
}

void WineUpdateNotice::updatePage(int picId, const std::string& wineName) {
  say(WineNotice::drink(picId, wineName));
}

void WineUpdateNotice::updateStore(int picId, const std::string& wineName, int units) {
  say(WineNotice::stock(picId, wineName, units));
}

void WineUpdateNotice::updateWine(int picId, const std::string& wineName, int level) {
  say(WineNotice::levelOf(picId, wineName, level));
}

void WineUpdateNotice::say(const WineNotice& notice) {
  const auto& [text, picture, units, stars] = notice;
  label_texts->setText(text);
  pic_item->setDataSource(picture);
  label_texts->setY(units > 0 || stars > 0 ? 166 : 192);
  // What is there stands in the middle.
  const auto show = [this](trelis::Box& row, int count, double step) {
    row.setVisible(count > 0);
    int i = 0;
    for (const auto& mark : row.children()) mark->setVisible(i++ < count);
    row.setX((width() - count * step) / 2);
  };
  show(*group_storage, units, 40);
  show(*group_level, stars, 38);
}

namespace {

using Notice = void (*)(WineUpdateNotice&, const WineStoreInfo&);

void announce(const WineStoreInfo& drink, Notice notice) {
  rt::the<showList>().setUIInArray([drink, notice] {
    const auto box = InterfaceMgr::g_nuiDialog->showNUI<WineUpdateNotice>();
    notice(*box, drink);
    return box;
  });
}

const GameScreen unlocked("WineUnlocked", [] { WineNotices::unlocked({.id = 3}); });
const GameScreen moreRoom("WineMoreRoom", [] { WineNotices::moreRoom({.id = 7, .stockCount = 8}); });
const GameScreen levelUp("WineLevelUp", [] { WineNotices::levelUp({.id = 16, .level = 5}); });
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
  return {"恭喜您\n" + name + "升级到了" + std::to_string(level) + "级!",
          "res/wine/dd" + std::to_string(picId) + ".png", 0, level};
}

WineNotice WineNotice::colour(int colour) {
  static constexpr struct {
    const char *name, *picture;
  } kColours[] = {{"粉", "fenhong"}, {"绿", "lvse"}, {"黄", "huangse"}, {"橙", "chengse"}};
  return {"成功解锁" + std::string(kColours[colour].name) + "色调酒槽\n在该格调酒可获得特殊奖励",
          "res/icon/winecup/" + std::string(kColours[colour].picture) + ".png"};
}

void WineNotices::unlocked(const WineStoreInfo& drink) {
  announce(drink, [](WineUpdateNotice& box, const WineStoreInfo& drink) {
    box.updatePage(static_cast<int>(drink.row().resId1), drink.row().name);
  });
}

void WineNotices::moreRoom(const WineStoreInfo& drink) {
  announce(drink, [](WineUpdateNotice& box, const WineStoreInfo& drink) {
    box.updateStore(static_cast<int>(drink.row().resId1), drink.row().name, drink.stockCount);
  });
}

void WineNotices::levelUp(const WineStoreInfo& drink) {
  announce(drink, [](WineUpdateNotice& box, const WineStoreInfo& drink) {
    box.updateWine(static_cast<int>(drink.row().resId1), drink.row().name, drink.level);
  });
}

void WineNotices::colour(int colour) {
  rt::the<showList>().setUIInArray([colour] {
    const auto box = InterfaceMgr::g_nuiDialog->showNUI<WineUpdateNotice>();
    box->say(WineNotice::colour(colour));
    return box;
  });
}

}  // namespace velora
