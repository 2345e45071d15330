// Choosing a province, then a city: for the own card, for a new party, or for the list of parties, which can
// be that of a whole province.

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/hall/Cities.h"
#include "features/hall/RoomManager.h"
#include "shell/GameScreen.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/UITooltip.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"
#include "ui/zk/ListItem.h"

namespace velora {

namespace {

// Lists provinces and cities from the table and announces the choice with SELECT_CITY; whoever
// opened the window listens for it. One window shows provinces beside their cities, the other
// provinces alone. Both rely on the order of the table, since a province's number is its row's
// place plus one.
class UIItemProvince : public zk::ListItem {
  void initView() override { createSkin("item_province"); }
  void updateView() override { view().child<rt::TextField>("label_city")->setText(value().text()); }
};

class UIItemCity : public zk::ListItem {
  void initView() override {
    createSkin("item_city");
    tip_.addTip(Ref<rt::DisplayObject>(this));
  }
  void updateView() override {
    const auto* city = value().as<Cities::City>();
    if (!city) return;
    const std::string shown = Cities::shortened(city->name);
    view().child<rt::TextField>("label_city")->setText(shown);
    // The tip is needed only where the name was cut; otherwise it stays empty.
    tip_.msg = shown == city->name ? "" : city->name;
  }
  UITooltip tip_;
};

class UISelectCity : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void showCities(int province);
  void choose(int city);

  // Counts from 0, whereas province numbers count from 1: the third row is 2 here and province 3
  // for Cities.
  int province_ = 0;  // its place in the table
  std::optional<Pages<UIItemProvince, std::string>> provinces_;
  std::optional<Pages<UIItemCity, Cities::City>> cities_;
};

const OlderScreen<UISelectCity> screen(UIDefines::UIID_SELECT_CITY, [] { g_party->selectCity(); });

void UISelectCity::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  auto& window = dynamic_cast<rt::Container&>(*getRes());
  constexpr int kGap = 2;
  provinces_.emplace(window, "rect_shengfen", window, "", kGap);
  // The cities turn their pages within a group of their own, apart from the provinces.
  cities_.emplace(window, "rect_chengshi", dynamic_cast<rt::Container&>(control("group_fenye")),
                  "label_fenye", kGap);
  for (const auto& row : ResManager::rows<cspkg::CSResPartyCity>()) {
    provinces_->rows.push_back(row.provinceName);
  }
  provinces_->tapped = [this](int index) { showCities(index); };
  cities_->tapped = [this](int index) { choose(index); };
  provinces_->reset();
  provinces_->select(0);
  // Fills the cities for the province marked above, so the window never opens with a province and
  // no cities.
  showCities(0);
  closingButton("btn_guanbi", [this] { close(); });
  // UIJoinParty fires this when it hides, so the chooser does not outlive the list it was opened
  // for.
  listen(scope, EventDef::UI_CLOSE_CITY, [this] { close(); });
}

void UISelectCity::showCities(int province) {
  province_ = province;
  // For the list of parties isShowAllCity is true, and Cities gets to know that the choice is a
  // wider one.
  cities_->rows =
      Cities::of(static_cast<std::uint32_t>(province) + 1, rt::the<RoomManager>().isShowAllCity());
  cities_->reset();
}

void UISelectCity::choose(int city) {
  // A second tap while the window is closing must not announce another city.
  if (isHiding()) return;
  // Uses the entry's own index and not its place among the rows, which need not be the same.
  // Worked out before close, as it reads the rows.
  const PartyCity chosen =
      Cities::atHome({static_cast<std::uint32_t>(province_) + 1, cities_->rows[city].index});
  close();
  fire(EventDef::SELECT_CITY, chosen);
}

// --- a province alone ---

class UISelectProvince : public IUIModule {
  void show(Ref<rt::DisplayObject> skin) override {
    dim();
    IUIModule::show(std::move(skin));
    auto& window = dynamic_cast<rt::Container&>(*getRes());
    constexpr int kGap = 2;
    provinces_.emplace(window, "rect_porvince", window, "label_fenyeshop", kGap);
    for (const auto& row : ResManager::rows<cspkg::CSResPartyCity>()) {
      // The table's first row appears as 全部 but keeps its place, so index + 1 still fits the rows
      // after it.
      provinces_->rows.push_back(provinces_->rows.empty() ? "全部" : row.provinceName);
    }
    provinces_->tapped = [this](int index) {
      if (isHiding()) return;
      close();
      // City 0 stands for the province as a whole. The first row gives {1, 0}, which UIJoinParty
      // takes as all places; the fifth gives {5, 0}.
      fire(EventDef::SELECT_CITY, PartyCity{static_cast<std::uint32_t>(index) + 1, 0});
    };
    provinces_->reset();
    closingButton("btn_quxiao", [this] { close(); });
  }
  std::optional<Pages<UIItemProvince, std::string>> provinces_;
};

const OlderScreen<UISelectProvince> provinces(UIDefines::UIID_SELECT_PROV);

}  // namespace

}  // namespace velora
