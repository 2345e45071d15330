// The titles that charm earns, with a mark on those that the player has.

#include "app/GameUser.h"
#include "shell/GameScreen.h"
#include "shell/legacy/CharmTitle.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/Pages.h"
#include "ui/zk/ListItem.h"

namespace velora {

namespace {

// One title in the list. A row without a value is left as it was.
class UIItemCharmView : public zk::ListItem {
  void initView() override {
    createSkin("item_chenghao2");
    IUIModule::find(&view(), "pic_chenghao")->setVisible(false);
  }
  void updateView() override {
    const auto* row = value().as<cspkg::CSResCharm>();
    if (!row) return;
    // The mark depends on the level alone: with a charm level of 5, the titles of levels 1 to 5
    // are marked and 6 is not.
    IUIModule::find(&view(), "pic_gougou")
        ->setVisible(InterfaceMgr::g_user->partyData.charmLevel >= row->level);
    showCharmTitle(*view().child<rt::TextField>("label_chenhao"), row->level);
    view().child<rt::TextField>("label_dengji")->setText(std::to_string(row->level));
  }
};

// Fills the pages once, on opening, from the charm table.
class UIPartyCharmView : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    closingButton("btn_quxiao", [this] { close(); });
    auto& all = dynamic_cast<rt::Container&>(*getRes());
    titles_ = std::make_unique<Pages<UIItemCharmView, cspkg::CSResCharm>>(
        all, "rect_chenghao", dynamic_cast<rt::Container&>(control("group_fenye")), "label_fenye", 1);
    for (const auto& row : ResManager::rows<cspkg::CSResCharm>()) {
      // Levels without a nickname have no title to show and are left out, so they take up no place
      // on a page.
      if (!row.nickName.empty()) titles_->rows.push_back(row);
    }
    // Has to come after the rows are filled, so that the pages are laid out from the whole list.
    titles_->reset();
  }

 private:
  std::unique_ptr<Pages<UIItemCharmView, cspkg::CSResCharm>> titles_;
};

const OlderScreen<UIPartyCharmView> screen(UIDefines::UIID_PARTY_CHARM_VIEW);

}  // namespace

}  // namespace velora
