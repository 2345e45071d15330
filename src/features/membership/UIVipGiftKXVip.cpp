// The gifts for members of the KX tier: one for newcomers, one for each day, and one of an activity.

#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/VipGiftMgr.h"
#include "features/membership/codes.schema.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/WebPage.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

namespace {

// The query goes straight behind the path, so it has to bring its own question mark.
void openPayPage(const std::string& query = "") {
  openPage(InterfaceMgr::g_config->config.payCentre, "/kxvip/index.shtml" + query);
}

// Three tabs, each with its own group: the newcomers' gift, the daily one, and a description.
// Claims go through VipGiftMgr, which hides this window once either gift is marked as got; update
// handles the state of the buttons while it is open.
class UIVipGiftKXVip : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    for (const char* tab : {"btn_kxhuiyuanxinshou", "btn_kxmeirilibao", "btn_huiyuantequanjieshao"}) {
      tabs_.addBtn(button(tab, {}));
    }
    tabs_.setClickFunc([this](int shown) {
      control("group_1").setVisible(shown == 0);
      control("group_2").setVisible(shown == 1);
      control("group_huiyuan3").setVisible(shown == 2);
    });
    // Whoever has the newcomers' gift already starts at the daily one. The click function is set
    // before this, so that it is there for the first selection too.
    tabs_.setSel(VipGiftMgr::hasGot(kNewcomers) ? 1 : 0);

    closingButton("btn_quxiao", [this] { close(); });
    for (const auto& [type, claim] : kClaims) {
      button(claim, [type = type] {
        // The two claim buttons share one busy state, so both are grey while either request is
        // under way.
        rt::the<VipGiftMgr>().sendGiftReq(type);
      })->greyWhile(rt::the<VipGiftMgr>().claiming());
    }
    // Buttons are named with their group, since btn_kaitonghuiyuan exists in two of them.
    for (const char* name :
         {"group_1/btn_xufei", "group_2/btn_kaitonghuiyuan", "group_huiyuan3/btn_kaitonghuiyuan"}) {
      button(name, [] { openPayPage(); });
    }
    button("group_2/btn_kaituinianhuifeihuan", [] { openPayPage("?paytime=year"); });
    for (const auto change : {EventDef::UI_UPDATE_VIP_GIFT_STATUS, EventDef::UI_UPDATE_VIP}) {
      listen(scope, change, [this] { update(); });
    }
    update();
  }

 private:
  static constexpr std::uint32_t kNewcomers = cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT;
  // Pairs each type of gift with its button; show wires the buttons from this table and update
  // refreshes them, so a further gift needs an entry here and a flag in VipGiftMgr.
  static constexpr std::pair<std::uint32_t, const char*> kClaims[] = {
      {kNewcomers, "group_1/btn_lijilingquhuiyuan"},
      {cspkg::CS_VIP_TYPE_KXVIP, "group_2/btn_lijilingquhuiyuan"}};

  void update() {
    for (const auto& [type, name] : kClaims) {
      rt::DisplayObject& claim = control(name);
      claim.setVisible(!VipGiftMgr::hasGot(type));
      // The button is grey without the KX tier, but hidden only when the gift has been got, so
      // others still see what they could have.
      GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&claim), InterfaceMgr::g_user->nVipKX <= 0);
    }
  }

  UITabGroup tabs_;
};

// The window of the activity's gift. After a claim, VipGiftMgr changes the user's state and fires
// UI_ACT_KXVIP_UPDATE, which brings update to grey the button.
class UIKXVipActivity : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    closingButton("btn_quxiaohuang", [this] { close(); });
    button("btn_kxhuiyuan", [] { openPayPage(); });
    button("btn_yijianlingqu", [] {
      rt::the<VipGiftMgr>().claimActivity();
    })->greyWhile(rt::the<VipGiftMgr>().claiming());
    listen(scope, EventDef::UI_ACT_KXVIP_UPDATE, [this] { update(); });
    update();
  }

 private:
  void update() {
    // An obstacle converts to true when something stands in the way, so true means grey here.
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control("btn_yijianlingqu")),
                              bool(VipGiftMgr::mayClaimActivity()));
  }
};

const OlderScreen<UIVipGiftKXVip> gifts(UIDefines::UIID_VIP_KX_VIP);
const OlderScreen<UIKXVipActivity> activity(UIDefines::UIID_KXVIP_PROGRAM);

}  // namespace

}  // namespace velora
