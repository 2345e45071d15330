/*
 * Two upgrade windows, for a drink's level and for the next mixing glass, on a common base. Each
 * calls prepare() and then showMaterials() in show(), and its update() hands the needed materials
 * to showNeeds(). A change in the bag runs update() again, so bought materials count at once.
 * Pressing the upgrade button goes through ask(), which tells what stands in the way or has the
 * player confirm the price.
 */
#include "features/wine/older/UIWineLevelUp.h"

#include "app/GameUser.h"
#include "club/Pictures.h"
#include "features/wine/UpgradeMaterials.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

const OlderScreen<UIWineLevelUp> level(UIDefines::UIID_WINE_LEVEL_UP, [] {
  const auto window = InterfaceMgr::g_ui->showUI(UIDefines::UIID_WINE_LEVEL_UP).as<UIWineLevelUp>();
  if (window) window->setContext(1);
});
const OlderScreen<UIWineMixGlassUp> glass(UIDefines::UIID_WINE_MIXGLASS_UP);

}  // namespace

// --- a material ---

void UIItemWineMaterial::initView() {
  SkinCell::initView();
  picture_ = pictureFor(part(icon_));
  buy_ = button("btn_buqicailiao", [this] {
    if (const auto* material = value().as<WineMixGlassInfo>()) askToBuyMissing(scope, {*material});
  });
  ask_ = button("btn_haoyousuoqu", [] { GameUtil::showUIOK("好友功能暂时没开~"); });
  tip_.addTip(Ref<rt::DisplayObject>(&part("tips_1")));
}

void UIItemWineMaterial::updateView() {
  const WineMixGlassInfo& material = *value().as<WineMixGlassInfo>();
  const auto* row = ResManager::row<cspkg::CSResPackage>(material.unlockMaterialID);
  const bool lacking = material.missing() > 0;
  // A material that the item table lacks keeps its place, but without name, tip or picture.
  say("label_cailiaoming", row ? row->name : "");
  say(count_,
      lacking ? std::to_string(material.held()) + "/" + std::to_string(material.unlockMaterialCount) : "");
  tip_.msg = row ? row->desc : "";
  part("pic_gou").setVisible(!lacking);
  buy_->setVisible(lacking);
  // Asking friends is offered only for a lacking material whose table row allows it.
  ask_->setVisible(lacking && row && row->canFetchByFriend != 0);
  picture_->setDataSource(row ? pictureOf(*row) : "");
}

// --- both windows ---

void UIWineUpgrade::prepare(Ref<rt::DisplayObject> skin, const std::string& submit,
                            std::function<void()> upgrade) {
  dim();
  IUIModule::show(std::move(skin));
  submit_ = button(submit, std::move(upgrade));
  buyAll_ = button("btn_quanbubuqi", [this] { askToBuyMissing(scope, materials_); });
  closingButton("btn_quxiao", [this] { close(); });
  listen(scope, EventDef::UI_UPDATE_BAG, [this] { update(); });
}

void UIWineUpgrade::showNeeds(std::vector<WineMixGlassInfo> materials, bool allowed) {
  materials_ = std::move(materials);
  const bool missing =
      std::ranges::any_of(materials_, [](const WineMixGlassInfo& each) { return each.missing() > 0; });
  buyAll_->setVisible(missing);
  // The grey is only a sign. Whether the upgrade may go ahead is decided in ask(), by the obstacle
  // worked out at the press.
  GameUtil::dislayObjToGray(submit_, missing || !allowed);
  // Comes after materials_ has been replaced, and needs the list to be there: showMaterials() must
  // run before the first update().
  list_->updateItem(false);
}

void UIWineUpgrade::ask(const Obstacle& obstacle, std::int64_t price, std::function<void()> upgrade) {
  if (obstacle) return obstacle.tell();
  // The price goes in as a negative number because it is spent. The upgrade is sent and the window
  // closed only once the player agrees.
  GameUtil::showMoneyUIYesNo(scope, "需要消耗钞票", -price, [this, upgrade = std::move(upgrade)] {
    upgrade();
    close();
  });
}

// --- a drink's level ---

void UIWineLevelUp::show(Ref<rt::DisplayObject> skin) {
  prepare(std::move(skin), "btn_shengjijiushui", [this] {
    const auto* drink = wine().getWineStoreInfoByID(wineID_);
    if (!drink) return;
    ask(wine().mayLevelUp(wineID_), drink->row().upgradeWinePaperMoney,
        [id = wineID_] { wine().upLvlWine(id); });
  });
  showMaterials<UIItemWineLevelUp>(make<zk::SimpleTileList>(2, 2));
  picture_ = pictureFor(control("pic_icon"));
  // Hidden until update() knows whether there is a next level to describe.
  text("label_meigeshoujia").setVisible(false);
}

void UIWineLevelUp::setContext(int wineID) {
  wineID_ = wineID;
  update();
}

void UIWineLevelUp::update() {
  const auto* drink = wine().getWineStoreInfoByID(wineID_);
  if (!drink) return;
  const auto& row = drink->row();
  // Levels are rows of their own under the same id. At the highest one there is no next row, and
  // the comparison stays hidden.
  const auto* next = ResManager::row<cspkg::CSResWine>(wineID_, drink->level + 1);
  const auto income = [](const cspkg::CSResWine& of) {
    // Widened before the product, so that a large one doesn't wrap at 32 bits. A price of 12 and
    // 50 portions give 600 for a unit.
    return std::to_string(std::uint64_t{of.sellPriceOfPerUnitWine} * of.numberPerUnitWine);
  };
  const GameUser& user = *InterfaceMgr::g_user;
  text("label_jiushuimingcheng").setText(row.name);
  picture_->setDataSource("res/wine/" + std::to_string(row.resId1) + ".png");
  showFirst(getRes(), "pic_lv", drink->level);
  text("label_meigeshoujia").setVisible(next != nullptr);
  // The next row gives only the income to expect. The comfort and money for the step stand in the
  // present level's row.
  if (next) {
    text("label_meigeshoujia")
        .setMarkup("当前等级：LV" + std::to_string(drink->level) + "  下一等级：LV" +
                   std::to_string(drink->level + 1) + "<br/>每格收入：" + income(row) + "--&gt;" +
                   income(*next) + "<br/>奢华度条件：" +
                   needed(row.upgradeWineComfort, user.clubComfort).text + "<br/>消耗钞票：" +
                   needed(row.upgradeWinePaperMoney, user.clubMoney).text);
  }
  // Too little comfort greys the button even with all materials at hand. Money isn't looked at
  // here; needed() deals with it in the text above.
  showNeeds(ClubWine::materialsOf(row), user.clubComfort >= static_cast<int>(row.upgradeWineComfort));
}

// --- the next glass ---

void UIWineMixGlassUp::show(Ref<rt::DisplayObject> skin) {
  prepare(std::move(skin), "btn_shengji", [this] {
    // Looked up again at the press, as the next glass may have changed since the window opened.
    // With none left the press does nothing.
    const auto* row = wine().nextGlass();
    if (row) ask(wine().mayAddGlass(), row->unlockPaperMoney, [] { wine().upLvlWineMixGlass(); });
  });
  const auto list = make<WineMixGlassList>(130, 0);
  list->setHorizontal(true);
  showMaterials<UIItemWineMixGlass>(list);
  // This window needs no id from outside, so it can fill itself here; the drink's window waits for
  // setContext().
  update();
}

void UIWineMixGlassUp::update() {
  const auto* row = wine().nextGlass();
  if (!row) return;
  text("label_shuzi").setMarkup(needed(row->unlockPaperMoney, InterfaceMgr::g_user->clubMoney).text);
  showNeeds(ClubWine::materialsOf(*row), true);
}

}  // namespace velora
