// What a party has brought its host: incomes, heat and praises, and a grade. Behind it, what the grades are
// worth and what members have of parties.

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/PartyRules.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "features/party/room.schema.h"
#include "shell/GameScreen.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/social.schema.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

namespace {

constexpr std::uint64_t kWhole = 10'000;  // of the parts in which grades and themes count

// Ascending by heat. Both the choice of the grade and the ranges in the rules rely on this order,
// since a grade begins where the one before it ends.
std::vector<cspkg::CSResPartyScore> grades() {
  const auto rows = ResManager::rows<cspkg::CSResPartyScore>();
  std::vector<cspkg::CSResPartyScore> sorted(rows.begin(), rows.end());
  std::ranges::sort(sorted, {}, &cspkg::CSResPartyScore::hotDegree);
  return sorted;
}

// Opens blank: show() clears the labels and hides all the grades, and the figures come later with
// UPDATE_PARTY_RESULT. It must therefore be shown before that event is fired, as sample() does, or
// the result is missed.
class UIPartyResult : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;

 private:
  void showResult(const rtppkg::CSRoomDestroyRsp& result);
  /// With what the theme adds, as "3000x 1.1".
  void showWith(const char* label, std::uint32_t amount, std::uint32_t added);

  PictureAt portrait_;
};

void sample() {
  InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_RESULT);
  fire(EventDef::UPDATE_PARTY_RESULT, rtppkg::CSRoomDestroyRsp{.roomHotDegree = 6420,
                                                               .great = 17,
                                                               .incomeByWine = 128500,
                                                               .incomeByGame = 46000,
                                                               .incomeByHotDegree = 3'960'000});
}

const OlderScreen<UIPartyResult> screen(UIDefines::UIID_PARTY_RESULT, sample);

// Leaves a window alone that is already there.
void openOnce(std::string_view id) {
  if (!InterfaceMgr::g_ui->getUI(id)) InterfaceMgr::g_ui->showUI(id);
}

void UIPartyResult::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (const char* label : {"label_jiushuishouru", "label_youxishouru", "label_jiangli", "label_redu",
                            "label_zanyige", "label_paiming", "label_name"}) {
    text(label).setText("");
  }
  for (const char* grade : {"d", "c", "b", "a", "s", "ss", "sss"})
    control("pic_" + std::string(grade)).setVisible(false);
  control("pic_jiamianwuhui1").setVisible(false);
  control("pic_touxiang").setAlpha(0);
  // Name and portrait are those of the first entry in the buddy list; with an empty list both stay
  // blank.
  if (const auto& friends = g_friendList->getBuddiesInfo(); !friends.empty()) {
    text("label_name").setText(friends.front()->name());
    portrait_.show(control("pic_touxiang"), friends.front()->urlPortrait);
  }
  closingButton("btn_queding", [this] { close(); });
  button("btn_pingfenguizhe", [] { openOnce(UIDefines::UIID_PARTY_RULE); });
  button("btn_vipDetails", [] { openOnce(UIDefines::UIID_PARTY_VIP_DETAILS); });
  listen(scope, EventDef::UPDATE_PARTY_RESULT,
         [this](const rtppkg::CSRoomDestroyRsp& result) { showResult(result); });
}

// The two windows opened from here go with it, so they don't stay behind on their own.
void UIPartyResult::hide() {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PARTY_RULE);
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PARTY_VIP_DETAILS);
  IUIModule::hide();
}

void UIPartyResult::showResult(const rtppkg::CSRoomDestroyRsp& result) {
  const auto theme = static_cast<std::int32_t>(g_partyManager->room().themePartyID);
  const auto* row = ResManager::row<cspkg::CSResThemeParty>(theme);
  control("pic_jiamianwuhui1").setVisible(theme == PartyRules::kMasquerade);
  // A theme without a row adds nothing, and the plain amount is shown.
  showWith("label_jiangli", result.incomeByHotDegree, row ? row->addMoney : 0);
  showWith("label_redu", result.roomHotDegree, row ? row->addHotDegree : 0);
  text("label_youxishouru").setText(std::to_string(result.incomeByGame));
  text("label_jiushuishouru").setText(std::to_string(result.incomeByWine));
  text("label_zanyige").setText(std::to_string(result.great));

  constexpr const char* kPictures[] = {"pic_d", "pic_c", "pic_b", "pic_a", "pic_s", "pic_ss", "pic_sss"};
  const auto rows = grades();
  if (rows.empty()) return;
  // hotDegree is where a grade ends, not where it begins, and a heat equal to it belongs to the
  // next one. With grades ending at 100, 300 and 600, a heat of 299 gives index 1 and 300 gives
  // index 2.
  const auto reached =
      std::ranges::upper_bound(rows, result.roomHotDegree, {}, &cspkg::CSResPartyScore::hotDegree) -
      rows.begin();
  // Heat beyond the last grade would point past the end, so it keeps the best one: with those
  // three grades, 600 gives 3 and is cut to 2. The number of pictures limits it as well, should
  // the table have more rows.
  const auto last = std::min<std::ptrdiff_t>(std::ssize(rows), std::ssize(kPictures)) - 1;
  control(kPictures[std::min(reached, last)]).setVisible(true);
}

// The amount already contains what the theme adds, so it is divided out again. For 3300 with 1000
// added, the factor is 11000: 3300 * 10000 / 11000 is 3000, and tenths is 11, shown as "1.1".
// Further decimals are cut off, so 1500 added also reads "1.1". The product is taken in 64 bits,
// as an income of 3,960,000 times 10,000 would not fit into 32.
void UIPartyResult::showWith(const char* label, std::uint32_t amount, std::uint32_t added) {
  if (added == 0) return text(label).setText(std::to_string(amount));
  const std::uint64_t factor = kWhole + added, tenths = factor * 10 / kWhole;
  text(label).setText(std::to_string(amount * kWhole / factor) + "x " + std::to_string(tenths / 10) + "." +
                      std::to_string(tenths % 10));
}

// --- what the grades are worth ---

class UIItemPartyRule : public zk::ListItem {
  void initView() override { createSkin("item_pinfenguizhe"); }
  void updateView() override {
    const auto* row = value().as<cspkg::CSResPartyScore>();
    if (!row) return;
    const auto rows = grades();
    // The list is filled from grades() too, so the row is found; the steps to its neighbours below
    // depend on that.
    const auto place = std::ranges::find(rows, row->id, &cspkg::CSResPartyScore::id);
    // Each range runs from the end of the grade before to one less than its own end. Ends at 100,
    // 300 and 600 read "0 - 99", "100 - 299" and, for the best, 300 and above: its own end is not
    // shown, just as showResult() keeps that grade for any higher heat.
    const std::string from = place == rows.begin() ? "0" : std::to_string(std::prev(place)->hotDegree);
    const bool isBest = std::next(place) == rows.end();
    const auto* level = ResManager::row<cspkg::CSResUpgrade>(InterfaceMgr::g_user->clubLevel);
    // The coefficient of the grade counts in ten-thousandths of that of the club level: 500 with
    // 12000 gives 600. Without a row for the level it shows 0.
    const std::uint64_t reward =
        level ? std::uint64_t{level->rewardCoefficient} * row->rewardCoefficent / kWhole : 0;
    view().child<rt::TextField>("label_dengji")->setText(row->level);
    view()
        .child<rt::TextField>("label_redu")
        ->setText(from + (isBest ? "以上" : " - " + std::to_string(row->hotDegree - 1)));
    view().child<rt::TextField>("label_jianglishumu")->setText(std::to_string(reward));
  }
};

// Lists the grades from lowest to highest, one item for each row; the items work out their ranges
// and rewards themselves.
class UIPartyRule : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    list_->setModel(make<zk::DefaultListModel>(scope, rows_));
    list_->setCellRenderer<UIItemPartyRule>();
    list_->setRectTarget(&control("rect_pinfen"));
    closingButton("btn_quxiao", [this] { close(); });
  }

 private:
  // The list is made with the panel and not taken from the skin, so it is disposed of here.
  void release() override { list_->dispose(); }

  const std::vector<cspkg::CSResPartyScore> rows_ = grades();
  const Ref<zk::SimpleTileList> list_ = make<zk::SimpleTileList>(0, 1);
};

const OlderScreen<UIPartyRule> rules(UIDefines::UIID_PARTY_RULE);

// Has no content of its own to fill in; both buttons just close it.
class UIPartyVIPDetails : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    for (const char* name : {"btn_quxiao", "btn_queding"}) closingButton(name, [this] { close(); });
  }
};

const OlderScreen<UIPartyVIPDetails> rights(UIDefines::UIID_PARTY_VIP_DETAILS);

}  // namespace

}  // namespace velora
