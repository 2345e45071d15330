// The party hall: how the player stands at parties, who is most famous for theirs, what to wear at the next
// one, and all ways to it.

#include <algorithm>

#include "app/Amount.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/hall/RankMgr.h"
#include "features/hall/RoomManager.h"
#include "features/profile/IPlayerCards.h"
#include "features/shop/IWardrobe.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/CharmTitle.h"
#include "shell/legacy/FigureAt.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/social.schema.h"
#include "ui/zk/ListItem.h"

namespace velora {

namespace {

// Fills the hall from data that others keep and refreshes it when their events come. Rankings are
// built from RankMgr or from the friend list, as the tab says; turning a page asks for the details
// of the people on it, and BUDDY_INFO_LOADED then rebuilds the rows with names and portraits. The
// same events redraw the player's own standing, which draws on both sources. Outfits all pass
// through wear, whether tapped or preset by the fill, so that the stored choice, the large figure
// and the marked row agree.
struct Rank {
  std::uint32_t place = 0, uin = 0, hot = 0;
  std::string name, head;
  bool operator==(const Rank&) const = default;
};

class UIItemRank : public zk::ListItem {
  void initView() override { createSkin("item_paiming"); }
  void updateView() override {
    const auto* rank = value().as<Rank>();
    // A value that is no Rank leaves the row as it was.
    if (!rank) return;
    view().child<rt::TextField>("num_mingci")->setText(std::to_string(rank->place));
    view().child<rt::TextField>("label_mingzi")->setText(rank->name);
    view().child<rt::TextField>("label_paiming")->setText(std::to_string(rank->hot));
    head_.show(*view().child("pic_touxiang"), rank->head);
  }
  PictureAt head_;
};

/// The number of an outfit.
class UIItemPartyItem : public zk::ListItem {
  void initView() override { createSkin("item_renwuxuankuang"); }
  void updateView() override {
    // Goes from the outfit's number to its avatar row, from that row's actionId to the figure, and
    // from the figure's ResID to the picture. If either row is missing, the path is empty.
    const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<std::uint32_t>(value().number()));
    const auto* figure = row ? ResManager::row<cspkg::CSResNPCAction>(row->actionId) : nullptr;
    picture_.show(*view().child("rect_suoluetu"), figure ? Avatar::pictureOf(figure->ResID) : "");
  }
  PictureAt picture_;
};

class UIParty : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  // In the order in which setUpRanks adds the buttons.
  enum Tab { All, Friends };

  void setUpRanks(rt::Container& window);
  void setUpOutfits(rt::Container& window);
  void setUpButtons();
  void showStanding();
  void showTitle();
  void showRanks();
  std::vector<Rank> ranks() const;
  std::vector<Rank> ranksOfFriends() const;
  void wear(std::uint32_t outfit);

  UITabGroup tabs_;
  // Both page lists are built in show, since they need the skin's window.
  std::optional<Pages<UIItemRank, Rank>> ranks_;
  std::optional<Pages<UIItemPartyItem, std::uint32_t>> outfits_;
  PictureAt head_;
  FigureAt figure_;
  // Tied to label_meili once, in show; its text is renewed by showStanding.
  UITooltip charmTip_;
};

const OlderScreen<UIParty> screen(UIDefines::UIID_PARTY,
                                  [] { g_party->connectAndGetTZoneList(IPartyHall::Hall); });

void UIParty::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  auto& window = dynamic_cast<rt::Container&>(*getRes());
  setUpRanks(window);
  setUpOutfits(window);
  setUpButtons();
  charmTip_.addTip(Ref<rt::DisplayObject>(&control("label_meili")));
  for (const int event : {EventDef::UI_UPDATE_PARTY_NICKNAME, EventDef::UI_UPDATE_PARTY_DATA}) {
    listen(scope, static_cast<std::uint32_t>(event), [this] { showStanding(); });
  }
  showStanding();
}

// --- the player ---

void UIParty::showStanding() {
  // Runs at opening and again after each nickname, party data, ranking or friend event, so it sets
  // every field anew and keeps nothing from the last time.
  const auto& own = user().partyData;
  const auto me = g_friendList->getMyInfo();
  const std::string& nick = user().personInfo.partyNickName;
  // The party nickname comes first, then the name in the friend list; until that entry is there,
  // the user's number stands in.
  text("label_player").setText(!nick.empty() ? nick : me ? me->name() : std::to_string(user().userid));
  head_.show(control("rect_touxiang"), g_friendList->detailOf(user().userid).urlPortrait);
  constexpr int kLimit = 1'000'000;
  text("label_renqi").setText("派对热度:" + shortAmount(own.popularity, kLimit));
  text("label_meili").setText("魅力等级:" + std::to_string(own.charmLevel));
  text("label_jifen").setText("派对积分:" + shortAmount(own.credit, kLimit));
  charmTip_.msg = "魅力值:" + std::to_string(own.totalCharm);
  // A place of 0 means not ranked; places count from 1.
  const std::uint32_t place = rt::the<RankMgr>().myRank();
  text("label_paiming").setText("派对排名:" + (place == 0 ? "未上榜" : std::to_string(place)));
  showTitle();
}

void UIParty::showTitle() {
  const std::uint32_t level = user().partyData.charmLevel;
  rt::TextField& title = text("label_chenhao");
  // Levels without a title get a line that invites the player to look at the titles.
  charmTitle(level) ? showCharmTitle(title, level) : title.setText("查看派对称号");
}

// --- who is famous ---

void UIParty::setUpRanks(rt::Container& window) {
  constexpr int kGap = 2;
  ranks_.emplace(window, "rect_paiming", window, "label_fenye", kGap);
  // Collects the numbers on the visible page and no others. With 13 rows, first() = 10 and 5 to a
  // page, the loop sees rows 10 to 12 and asks for three people; the check on i matters on earlier
  // pages, where the rows go on past the page's end.
  ranks_->turned = [this] {
    std::vector<std::uint32_t> shown;
    for (int i = ranks_->first(); i < static_cast<int>(ranks_->rows.size()); ++i) {
      if (i < ranks_->first() + ranks_->perPage()) shown.push_back(ranks_->rows[i].uin);
    }
    g_friendList->askDetails(shown);  // of those that are not known yet
  };
  for (const char* name : {"btn_zongpaiming", "btn_haoyoupaiming"}) {
    tabs_.addBtn(zk::ButtonUtil::toButton(&control(name)));
  }
  tabs_.setAsksAgain();
  // A failed ranking is asked for again by pressing a tab, as the text in showRanks promises.
  // showRanks comes before reset so that the pages start over on the rows of the new tab.
  tabs_.setClickFunc([this](int) {
    if (rt::the<RankMgr>().hasFailed()) rt::the<RankMgr>().ask();
    showRanks();
    ranks_->reset();
  });
  // Rankings and people's details arrive apart and in either order. Each event rebuilds the rows
  // from what is known by then, so a row may show a number first and a name later.
  for (const int event : {EventDef::GET_RANK_INFO, EventDef::BUDDY_INFO_LOADED}) {
    listen(scope, static_cast<std::uint32_t>(event), [this] {
      showRanks();
      showStanding();
    });
  }
  // Calls the click function, which fills the list for the first time; it therefore comes after
  // the buttons, the function and ranks_.
  tabs_.setSel(All);
}

void UIParty::showRanks() {
  const bool ofFriends = tabs_.curIndex() == Friends;
  // Tells an empty ranking from one that has not come. For the general tab an answer without
  // entries counts as known; for friends the list must hold somebody.
  const bool isKnown =
      ofFriends ? !g_friendList->getBuddiesInfo().empty() : rt::the<RankMgr>().getRankInfo().has_value();
  ranks_->rows = ofFriends ? ranksOfFriends() : ranks();
  ranks_->update();
  // The order decides: rows need no text, a known but empty ranking says that nobody is on it, and
  // only an unknown one is told apart into failed and still on its way.
  text("label_kong")
      .setText(!ranks_->rows.empty()            ? ""
               : isKnown                        ? "还没有人上榜"
               : rt::the<RankMgr>().hasFailed() ? "没连上排行榜，再点一次试试"
                                                : "正在看谁最热……");
}

// Keeps the places that RankMgr gives, and leaves out people without heat. Whoever has no known
// name yet appears by number.
std::vector<Rank> UIParty::ranks() const {
  std::vector<Rank> rows;
  const auto& known = rt::the<RankMgr>().getRankInfo();
  // The conditional yields a vector of its own, a copy of the known ranking or an empty one, which
  // lives until the loop ends.
  for (const auto& each : known ? *known : std::vector<RankMgr::RankInfo>()) {
    if (each.hot == 0) continue;
    const auto who = g_friendList->detailOf(each.uin);
    rows.push_back({each.rank, each.uin, each.hot, who.name.empty() ? std::to_string(each.uin) : who.name,
                    who.urlPortrait});
  }
  return rows;
}

// Places are counted among the friends alone and have nothing to do with the general ranking.
// Heats of 50, 80, 0 and 50 give 80 the first place and the two 50s the second and third; the 0 is
// left out.
std::vector<Rank> UIParty::ranksOfFriends() const {
  std::vector<Rank> rows;
  for (const auto& each : g_friendList->getBuddiesInfo()) {
    if (each->hot == 0 || each->uinKX == GDef::TECHER_MIREL) continue;
    rows.push_back({0, each->uinKX, each->hot, each->name(), each->urlPortrait});
  }
  // Stable, so that friends of equal heat keep their order in the friend list and do not change
  // places at each refresh.
  std::ranges::stable_sort(rows, std::greater(), &Rank::hot);
  // Raised before it is assigned, so the first row gets 1. Equal heats still get different places.
  for (std::uint32_t place = 0; Rank & row : rows) row.place = ++place;
  return rows;
}

// --- what to wear ---

void UIParty::setUpOutfits(rt::Container& window) {
  constexpr int kGap = 2;
  outfits_.emplace(window, "rect_xuanren", window, "", kGap,
                   decltype(outfits_)::value_type::Buttons{"btn_Previous", "btn_next"});
  outfits_->tapped = [this](int index) { wear(outfits_->rows[index]); };
  // Runs now and after each change of dress. The rows have to be there before wear, which looks
  // the outfit up among them to mark it.
  const auto fill = [this] {
    outfits_->rows.clear();
    for (const auto* row : g_wardrobe->getOwnResNoTheme()) outfits_->rows.push_back(row->id);
    outfits_->update();
    // 0 means that nothing special was chosen for parties; then the outfit worn at present is
    // shown.
    const std::uint32_t chosen = g_party->partyOutfit();
    wear(chosen != 0 ? chosen : InterfaceMgr::dressup->avatarId());
  };
  listen(scope, EventDef::UI_DRESSUP_UPDATE, fill);
  fill();
}

void UIParty::wear(std::uint32_t outfit) {
  if (isHiding()) return;
  // The outfit worn anyway is stored as 0, so the party choice follows later changes of dress.
  // Wearing 7, a tap on 9 stores 9 and a tap on 7 stores 0; after changing to 8, the fill then
  // shows 8.
  rt::the<RoomManager>().setPartyOutfit(outfit == InterfaceMgr::dressup->avatarId() ? 0 : outfit);
  figure_.show(control("rect_renwudatu"), outfit);
  // An outfit that is not among the rows is still stored and shown as the figure; there is just no
  // row to mark.
  const auto row = std::ranges::find(outfits_->rows, outfit);
  if (row != outfits_->rows.end()) outfits_->select(static_cast<int>(row - outfits_->rows.begin()));
}

// --- where to go ---

void UIParty::setUpButtons() {
  button("btn_kuaishucanjia", [] { g_party->quickJoin(rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE); });
  button("btn_canjiapaidui", [this] {
    close();
    rt::the<RoomManager>().openRooms();
  });
  button("btn_chuanjianpaidui", [] { RoomManager::createParty(); });
  button("btn_duihuan", [] { HudButton::press("button_daban"); });
  button("btn_gerenxinxi", [] { g_playerCards->showOwnCard(); });
  button("btn_xiangce", [] { g_playerCards->showOwnCard(IPlayerCards::PHOTOS); });
  button("btn_paiduichenhao", [] { InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_CHARM_VIEW); });
  // Does nothing while a guide is running, so that the window it may point at stays open.
  closingButton("btn_quxiao", [this] {
    if (!InterfaceMgr::g_task->guiding()) close();
  });
}

}  // namespace

}  // namespace velora
