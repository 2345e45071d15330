/*
 * Fills three room windows from what StateRoomMgr holds at that moment and passes the player's
 * taps back to it. The board offers guests and a list of kept ones. It redraws on
 * UPDATE_SROOM_CALLACTOR, counts time on the second timer and follows the pointer at the start of
 * each frame. The chooser picks the room in which a guest is served, and the info window shows a
 * room's level or what unlocks it. Rooms, guests and list places are counted from 0 here, while
 * the skin's control names count from 1.
 */
#include "features/rooms/older/GuestScreens.h"

#include <sstream>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "app/TimeUtil.h"
#include "club/Pictures.h"
#include "club/PrivateRoom.h"
#include "features/friends/IFriendList.h"
#include "features/rooms/RoomRules.h"
#include "features/rooms/StateRoomMgr.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const OlderScreen<UISRoomInfo> info(UIDefines::UIID_SROOM_INFO);
const OlderScreen<UISRoomChoose> chooser(UIDefines::UIID_SROOM_CHOOSE);
const OlderScreen<UISRoomCallActor> board(UIDefines::UIID_SROOM_CALLACTOR);

StateRoomMgr& rooms() {
  return rt::the<StateRoomMgr>();
}
// Turns a position counted from 0 into a skin name counted from 1: numbered("label_lv", 0) gives
// "label_lv1".
std::string numbered(std::string_view name, int number) {
  return std::string(name) + std::to_string(number + 1);
}
// The division is in floating point, so 250 gives "2.5%" and 300 gives "3%", since the stream
// drops trailing zeros.
std::string percent(std::uint32_t hundredths) {
  std::ostringstream text;
  text << hundredths / 100.0 << "%";
  return text.str();
}

using Row = cspkg::CSResRoomGuestAttr;
const Row* rowOf(const cspkg::CSGuest& guest) {
  return ResManager::row<cspkg::CSResRoomGuestAttr>(static_cast<std::int32_t>(guest.id));
}
std::string gradeOf(const Row& row) {
  static constexpr const char* kGrades[] = {"普通客人", "时尚潮人", "明星", "超级明星", "大神"};
  // Levels count from 1 and the array from 0, so level 3 reads kGrades[2]. A level outside 1 to 5
  // gives an empty text instead of reading past the array.
  return row.level >= 1 && row.level <= 5 ? kGrades[row.level - 1] : "";
}
std::string stayOf(const Row& row) {
  return TimeUtil::getFormatedCountDown(row.stayTime * 60.0);
}

/// What one more place for guests takes, by how many there are.
struct Place {
  int level, price;  // in ten thousands
};
// Places 0 and 1 have no entry in kPlaces, so place i is found at kPlaces[i - 2]: place 3 needs
// level 40 and costs 1000 ten thousands. These two plus the entries of kPlaces must add up to
// kKept, or the loops over the kept places would index past the table.
constexpr int kFirstPlaces = 2;
constexpr Place kPlaces[] = {{35, 500}, {40, 1000}, {45, 2000}};

}  // namespace

// --- what a room is like ---

void UISRoomInfo::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  // Must be read before a room is shown, because showRoom writes other conditions into the same
  // label and needs this text again for room 0.
  firstCondition_ = text("label_tiaojian").text();
  for (int room = 0; room < PrivateRoom::kMost; ++room)
    tabs_.addBtn(button("btn_" + std::to_string(room + 1) + "haofang", {}));
  tabs_.setClickFunc([this](int room) { showRoom(room); });
  tabs_.setSel(0);
  button("btn_chakan", [] {
    if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_SROOM_CALLACTOR))
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_SROOM_CALLACTOR);
  });
  for (const char* name : {"btn_zhaugnxiu", "btn_quxiao"}) closingButton(name, [this] { close(); });
}

// A room that getRoomInfo does not return counts as locked: the group with its condition replaces
// the one with its level, and nothing else is filled in.
void UISRoomInfo::showRoom(int room) {
  const cspkg::CSRoom* held = rooms().getRoomInfo(room);
  control("group_baofangxinxi1").setVisible(held);
  control("group_jiesuotiaojian").setVisible(!held);
  if (!held) {
    text("label_tiaojian").setText(room > 0 ? PrivateRoom::at(room).condition : firstCondition_);
    return;
  }
  // The table gives the bonus in hundredths of a percent, and a level without a row shows as 0%.
  const auto comfortAt = [](std::uint32_t level) {
    const auto* row = ResManager::row<cspkg::CSResRoomAttr>(static_cast<std::int32_t>(level));
    return percent(row ? row->addComfort : 0);
  };
  // The row of the next level also tells whether there is one. At level 3 with 40 experience and
  // 100 in the row of level 4 the label reads 40/100; without that row it says that the highest
  // level is reached and the preview of the next bonus stays empty.
  const auto* next = ResManager::row<cspkg::CSResRoomAttr>(static_cast<std::int32_t>(held->level + 1));
  text("label_m1").setText("包房等级:" + std::to_string(held->level));
  text("label_m2").setText("当前+奢华度" + comfortAt(held->level));
  text("label_m3")
      .setText(next ? "升级需要包房经验:" + std::to_string(held->exp) + "/" + std::to_string(next->exp)
                    : "已经满级");
  text("label_m4").setText(next ? "下一级+奢华度" + comfortAt(held->level + 1) : "");
}

// --- in which room ---

void UISRoomChoose::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    const cspkg::CSRoom* held = rooms().getRoomInfo(room);
    text(numbered("label_lv", room))
        .setText(!held                    ? "(未解锁)"
                 : held->curGuest.id != 0 ? "(正在接待)"
                                          : "(" + std::to_string(held->level) + "级)");
    button("btn_" + std::to_string(room + 1) + "hao", [this, room] { choose(room); });
  }
  closingButton("btn_quxiao", [this] { close(); });
  // Until this event comes kept_ stays false and the guest is taken from those on offer. It has to
  // be sent after the window is shown, as nothing listens earlier.
  listen(scope, EventDef::UPDATE_SROOM_CHOOSE_FROM, [this](bool kept) { kept_ = kept; });
}

// Turns down a locked or busy room with a message and leaves the window open, so another room can
// be tried. Only a call that went to StateRoomMgr closes it.
void UISRoomChoose::choose(int room) {
  const cspkg::CSRoom* held = rooms().getRoomInfo(room);
  if (!held) return GameUtil::showUIOK("包房未解锁,无法接待");
  if (held->curGuest.id != 0) return GameUtil::showUIOK("该包房正在接待客人\n请尝试其他包房");
  kept_ ? rooms().callListGuestReal(room) : rooms().callGuestReal(room);
  close();
}

// --- the board ---

void UISRoomCallActor::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (int i = 0; i < kOffered; ++i) {
    const std::string group = numbered("group_keren", i);
    button(group + "/btn_jiarumingdan", [i] { rooms().addGuestToList(i); });
    button(group + "/btn_jiedai1", [i] { rooms().callGuest(i); });
  }
  for (int i = 0; i < kKept; ++i) {
    serve_[i] = button(numbered("btn_jiedai", i), [i] { rooms().callListGuest(i); });
    button(numbered("btn_quxiaoxiao", i), [i] { rooms().removeListGuest(i); });
    // The callback asks tipOf for the text when it runs, so the tip fits the guest who is then at
    // this place, not the one who was there when the board opened.
    tips_[i].addTip(Ref<rt::DisplayObject>(&control(numbered("group_star", i))),
                    [this, i] { tips_[i].msg = tipOf(i); });
    // The first two places have no price, and going on with them would index kPlaces below 0.
    if (i < kFirstPlaces) continue;
    const Place& place = kPlaces[i - kFirstPlaces];
    const auto lock = button(numbered("pic_suomingdan", i), [this, i] { unlock(i); });
    locks_[i].msg =
        "需要夜店等级" + std::to_string(place.level) + "\n钞票" + std::to_string(place.price) + "万";
    locks_[i].addTip(lock);
  }
  button("btn_putongshuaxin", [this] { refresh(false); });
  button("btn_gaojishuaxin", [this] { refresh(true); });
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_kaitong", {});
  // The price of the gold refresh as shown; it has to stay equal to kGold in refresh(), which
  // checks the purse.
  text("label_jinbi").setText("10");
  listen(scope, EventDef::UPDATE_SROOM_CALLACTOR, [this] { update(); });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { updateTime(); });
  rt::Runtime::current().frameStart.listen(scope, [this] { updateRemoving(); });
  // Draws everything once now, as the listeners above act only when their next event comes.
  update();
  updateTime();
  updateRemoving();
}

// Redraws offered guests, kept guests and locks together, since they depend on each other: a full
// list greys the buttons that add to it, and the number of unlocked places decides which locks
// show.
void UISRoomCallActor::update() {
  const auto& all = rooms().getAllInfo();
  const auto& user = *InterfaceMgr::g_user;
  const bool member = RoomRules::offered(memberLevel()) > 2;
  const auto& offered = all.guestList.guestList;
  for (int i = 0; i < kOffered; ++i) {
    // The third offer is open only to members with more than two offers. An open place shows
    // either its guest or the waiting picture, and an id of 0 counts as no guest.
    const bool open = i < 2 || member, here = i < static_cast<int>(offered.size()) && offered[i].id != 0;
    control(numbered("group_keren", i)).setVisible(open && here);
    control(numbered("pic_dengdaidingdan", i)).setVisible(open && !here);
    if (open && here) updateOffered(i, offered[i]);
  }
  control("group_vipjiesuo").setVisible(!member);
  const auto& kept = all.orderList.guestList;
  const int places = static_cast<int>(all.orderList.unlockCount);
  for (int i = 0; i < kOffered; ++i) {
    grey(numbered("group_keren", i) + "/btn_jiarumingdan", static_cast<int>(kept.size()) >= places);
  }
  for (int i = 0; i < kKept; ++i) {
    const bool here = i < static_cast<int>(kept.size());
    const auto* row = here ? rowOf(kept[i]) : nullptr;
    control(numbered("group_star", i)).setVisible(here);
    serve_[i]->setVisible(here);
    control(numbered("pic_suomingdan", i)).setVisible(!here && i >= places);
    const int level = i < kFirstPlaces ? 0 : kPlaces[i - kFirstPlaces].level;
    // Places are unlocked in order, so only the lock right after the open ones can be in colour,
    // and only at the needed club level. With three places open and club level 40, place 3 is in
    // colour and place 4 is grey.
    grey(numbered("pic_suomingdan", i), i != places || user.clubLevel < level);
    // Of the five pictures just the one for the guest's level shows, so level 3 shows pic_star3
    // alone. In updateOffered the stars add up instead.
    for (std::uint32_t star = 0; star < 5; ++star) {
      control(numbered("group_star", i) + numbered("/pic_star", star))
          .setVisible(row && row->level == star + 1);
    }
  }
  const std::uint32_t free = rooms().getFreeNum();
  // The price shown without free refreshes must match kMoney in refresh().
  text("label_chaopiao").setText(free > 0 ? std::to_string(free) + "次免费" : "10万");
}

void UISRoomCallActor::grey(const std::string& name, bool grey) {
  GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control(name)), grey);
}

void UISRoomCallActor::updateRemoving() {
  // The pointer is brought into the coordinates of the window's skin, the same in which the
  // rectangles below are measured.
  const rt::Point pointer = getRes()->fromStage(rt::Runtime::current().input().pointer());
  const std::size_t kept = rooms().getAllInfo().orderList.guestList.size();
  for (int i = 0; i < kKept; ++i) {
    rt::DisplayObject& remove = control(numbered("btn_quxiaoxiao", i));
    // The area joins the guest's group with the button itself, so the button does not vanish while
    // the pointer moves from the guest onto it.
    const rt::Rect place =
        control(numbered("group_star", i)).boundsIn(*getRes()).unite(remove.boundsIn(*getRes()));
    remove.setVisible(i < static_cast<int>(kept) && place.contains(pointer));
  }
}

// Fills the card of one offered guest, who stands for two persons. A guest without a table row has
// nothing to show, so the whole group is hidden.
void UISRoomCallActor::updateOffered(int place, const cspkg::CSGuest& guest) {
  const Row* row = rowOf(guest);
  if (!row) return control(numbered("group_keren", place)).setVisible(false);
  const std::string group = numbered("group_keren", place) + "/";
  for (std::uint32_t star = 0; star < 5; ++star) {
    control(group + "group_star/" + numbered("pic_star", star)).setVisible(star < row->level);
  }
  text(group + "label_content1").setText(stayOf(*row));
  text(group + "label_content2").setText(std::to_string(row->addExp));
  text(group + "label_content3").setText(std::to_string(row->addMoney) + " x 包房等级\n");
  std::string names;
  for (int person = 0; person < 2; ++person) {
    std::uint32_t outfit = guest.avatarId[person];
    std::string head;
    // Levels 3 and 4 look for friends by uin and level 5 for stars by famousId, so at most one of
    // the two lookups replaces the outfit. If neither finds anybody, avatarId stays in use and the
    // grade serves as name.
    const auto known =
        row->level == 3 || row->level == 4 ? g_friendList->getBuddyInfo(guest.uin[person]) : nullptr;
    if (known) {
      names += known->name() + " ";
      outfit = known->avatarID;
      head = known->urlPortrait;
    }
    const auto* star =
        row->level == 5
            ? ResManager::row<cspkg::CSResStarGuestAttr>(static_cast<std::int32_t>(guest.famousId[person]))
            : nullptr;
    if (star) {
      names += star->name + " ";
      outfit = star->npcID;
    }
    const auto* worn = ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(outfit));
    const auto* figure =
        worn ? ResManager::row<cspkg::CSResNPCAction>(static_cast<std::int32_t>(worn->actionId)) : nullptr;
    // Each place owns four pictures in a row: two heads, then two figures. For place 1 and person
    // 1 the head is number 5 and the figure number 7.
    pictures_[place * 4 + person].show(control(group + numbered("pic_touxiang", person)), head);
    pictures_[place * 4 + 2 + person].show(control(group + numbered("rect_suoluetu", person)),
                                           figure ? pictureOf(*figure) : "");
  }
  text(group + "label_name").setText(names.empty() ? gradeOf(*row) : names);
}

void UISRoomCallActor::updateTime() {
  constexpr std::int64_t kListTime = 7200;
  // The list lasts 7200 seconds from its last refresh, so 600 seconds after it 6600 are left. Once
  // the time is over the label keeps its last text.
  const std::int64_t left = rooms().getAllInfo().lastRefreshTime + kListTime - TimeUtil::getServerSeconds();
  if (left >= 0) text("label_time").setText(TimeUtil::UintToTime(static_cast<std::uint32_t>(left), true));
}

// Gives an empty text for a place without a guest, and also when the guest's row is missing.
std::string UISRoomCallActor::tipOf(int kept) const {
  const auto& guests = rooms().getAllInfo().orderList.guestList;
  const Row* row = kept < static_cast<int>(guests.size()) ? rowOf(guests[kept]) : nullptr;
  if (!row) return "";
  return gradeOf(*row) + "\n---------------\n+【包房经验】" + std::to_string(row->addExp) + "\n+【钞票】" +
         std::to_string(row->addMoney) + " x 包房等级\n包房时间：" + stayOf(*row);
}

// Gold refreshes always cost 10 gold; ordinary ones cost 100,000 money unless a free one is left.
// The cost is checked before the question about a five-star guest, so nobody is asked about a
// refresh they cannot pay.
void UISRoomCallActor::refresh(bool gold) {
  constexpr std::uint32_t kMoney = 100'000, kGold = 10;
  const Obstacle obstacle = gold                        ? needsGold(kGold)
                            : rooms().getFreeNum() == 0 ? needsMoney(kMoney)
                                                        : Obstacle::none();
  if (obstacle) return obstacle.tell();
  const auto& offered = rooms().getAllInfo().guestList.guestList;
  const bool famous = std::ranges::any_of(offered, [](const auto& guest) {
    const Row* row = rowOf(guest);
    return row && row->level == 5;
  });
  if (!famous) return rooms().freshGuest(gold);
  GameUtil::showUIYesNo(scope, "五星客人莅临，还要刷新吗？", [gold] { rooms().freshGuest(gold); });
}

void UISRoomCallActor::unlock(int place) {
  // Only the next place in order goes on. unlockList() takes no place, so without this test the
  // player could agree to the price of one place while another is opened.
  if (static_cast<int>(rooms().getAllInfo().orderList.unlockCount) != place) return;
  const Place& next = kPlaces[place - kFirstPlaces];
  const std::string price = std::to_string(next.price);
  if (const Obstacle obstacle = needsLevel(next.level)) return obstacle.tell();
  // Prices are kept in ten thousands and the purse in single units: place 3 costs 1000, which is
  // checked as 10,000,000.
  if (const Obstacle poor = needsMoney(next.price * 10'000)) return poor.tell();
  GameUtil::showUIYesNo(scope, "解锁需要消耗钞票" + price + "万\n是否解锁?", [] { rooms().unlockList(); });
}

}  // namespace velora
