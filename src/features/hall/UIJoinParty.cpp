// The list of parties. It opens with those of the player's own city; tabs, a city, or a room's number show
// others. Beside it are photographs of people who are at parties now.

#include <SDL_keycode.h>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/ServerLink.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/hall/Cities.h"
#include "features/hall/RoomManager.h"
#include "features/hall/UIItemParty.h"
#include "features/hall/UIItemPartyPhoto.h"
#include "features/party/room.schema.h"
#include "features/profile/IPlayerCards.h"
#include "runtime/Runtime.h"
#include "runtime/text/InputField.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

namespace {

using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;
using Person = rtppkg::CSRoomGetRandomPlayerItem;

// Asks RoomManager for a list whenever a tab, a city or a room number is chosen, and draws what
// the manager holds once GET_ROOM_LIST comes. The event itself brings no rows: showRooms reads the
// manager's list and copies rows and total into rooms_. Photographs take another path: askPhotos
// connects photoLink_, wishForPhotos sends the request when the link is up, and takePhotos fills
// people_ from the answer. hide ends both, cutting the link and clearing the manager's list, and
// has the city chooser close as well.
constexpr const char* kHint = "输入房间号";

RoomManager& parties() {
  return rt::the<RoomManager>();
}

class UIJoinParty : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;
  void release() override { photos_->dispose(); }

 private:
  // The order is that in which show adds the buttons to tabs_, and that of kKinds in selectTab;
  // the three change together. Singles has to stay last: its button is added for a limited time,
  // and its absence must not shift the other indices.
  enum Tab { New, Hot, Friends, Search, Singles };

  void setUpSearch();
  void selectTab(int tab);
  void selectCity(PartyCity city);
  void showCity();
  void search();
  void showRooms();
  void sayWhyEmpty();
  // Sends no request yet; that follows in wishForPhotos, from onConnected.
  void askPhotos() { photoLink_.connect(parties().getRandomTZone()); }
  void wishForPhotos();
  void takePhotos(const rtppkg::CSTcpPkg& package);

  UITabGroup tabs_;
  // Taken from the player's own data in show, later from selectCity. PartyCity{} stands for no
  // city, {1, 0} for all places.
  PartyCity city_;
  // Stays null if the skin's label_soso is no input field; search then acts as if nothing had been
  // typed.
  rt::InputField* number_ = nullptr;
  // Optional because Pages needs the skin's window, which is there only from show on.
  std::optional<Pages<UIItemParty, RoomManager::Room>> rooms_;
  // The photo list's model is made on this vector once, in show. takePhotos replaces the contents
  // and updates the list without making a new model.
  std::vector<Person> people_;
  Ref<zk::SimpleTileList> photos_;
  // Nobody waits for photographs, nor signs in for them.
  ServerLink<TcpJVTUtil> photoLink_{
      &Servers::party,
      {.onConnected = [this] { wishForPhotos(); }, .onSaid = [this](const auto& said) { takePhotos(said); }},
      GameSocket::Pending::Hidden};
};

const OlderScreen<UIJoinParty> screen(UIDefines::UIID_PARTY_JOIN, [] { parties().openRooms(); });

void UIJoinParty::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  auto& window = dynamic_cast<rt::Container&>(*getRes());
  constexpr int kGap = 2;
  rooms_.emplace(window, "rect_fangjianliebiao", window, "label_fenye", kGap);
  // Asks for more rooms while at most three pages lie behind the one shown. With 10 pages of 8
  // rows, first() = 40 leaves 10 - 5 - 1 = 4 and nothing happens; first() = 48 leaves 3, and
  // more() is called.
  rooms_->turned = [this] {
    constexpr int kPagesAhead = 3;
    if (rooms_->count() - rooms_->first() / rooms_->perPage() - 1 <= kPagesAhead) parties().more();
  };
  photos_ = make<zk::SimpleTileList>(kGap, kGap);
  photos_->setModel(make<zk::DefaultListModel>(scope, people_));
  photos_->setCellRenderer<UIItemPartyPhoto>();
  photos_->setRectTarget(&control("rect_wanjiazhaopian"));

  for (const char* name : {"btn_xinpaidui", "btn_remenpaidui", "btn_haoyoupaidui", "btn_sousuofenye"}) {
    tabs_.addBtn(zk::ButtonUtil::toButton(&control(name)));
  }
  // Outside this period the button is both hidden and kept out of tabs_, so that no press can lead
  // to index 4.
  const bool haveSingles = TimeUtil::isTimeInDuration("2012-11-08 00:00:00", "2012-11-15 23:59:59");
  control("btn_danshenqinggepaidui").setVisible(haveSingles);
  if (haveSingles) tabs_.addBtn(zk::ButtonUtil::toButton(&control("btn_danshenqinggepaidui")));
  // After a failure sayWhyEmpty tells the player to press the tab once more, so a press on the tab
  // already chosen has to count.
  tabs_.setAsksAgain();
  tabs_.setClickFunc([this](int tab) { selectTab(tab); });
  setUpSearch();
  button("btn_kanxinpaidui", [this] { tabs_.setSel(New); });
  button("btn_huanyipi", [this] { askPhotos(); });
  button("btn_shangchuanzhaopian", [] { g_playerCards->addPhoto(); });
  closingButton("btn_quxiao", [this] { close(); });

  // Listens before the first tab is set below, so that an answer to that request finds showRooms
  // ready.
  listen(scope, EventDef::GET_ROOM_LIST, [this] { showRooms(); });
  const auto& home = InterfaceMgr::g_user->personInfo.cityLocation;
  city_ = {home.province, home.city};
  showCity();
  // Runs selectTab, and so makes the first request; the buttons, the click function and city_ must
  // be in place by now. A home that Cities has no name for leads to the newest parties instead.
  tabs_.setSel(Cities::nameOf(city_).empty() ? New : Search);
  askPhotos();
}

// The base class goes first because showRooms returns while isHiding: clearing the manager's list
// then cannot empty the window as it leaves. UI_CLOSE_CITY is what UISelectCity closes on.
void UIJoinParty::hide() {
  IUIModule::hide();  // with its rows, which are not cleared on the way
  photoLink_.disconnect();
  parties().clear();
  fire(EventDef::UI_CLOSE_CITY);
}

void UIJoinParty::selectTab(int tab) {
  // Indexed by Tab.
  constexpr RoomManager::Kind kKinds[] = {RoomManager::Newest, RoomManager::Hottest, RoomManager::OfFriends,
                                          RoomManager::OfCity, RoomManager::Official};
  // Without a city there is nothing to ask for, so the Search tab starts out empty until a city or
  // a number is given.
  tab == Search&& city_ == PartyCity{} ? parties().clear() : parties().show(kKinds[tab], city_);
}

// --- the rows ---

void UIJoinParty::showRooms() {
  if (isHiding()) return;
  const RoomManager::List& list = parties().list();
  rooms_->rows = list.rooms;
  rooms_->total = list.total;
  // reset and update run with turned empty, so that a page change of theirs cannot call more() and
  // bring a further list by itself.
  const auto turned = std::exchange(rooms_->turned, {});  // only the player's hand asks for more
  list.rooms.empty() ? rooms_->reset() : rooms_->update();
  // Has to be put back, or turning pages would load nothing from here on.
  rooms_->turned = turned;
  // Of the three notices below at most one shows. Rows hide them all, even while more are being
  // asked for; an empty list shows the waiting picture as long as it is Asked, then the tips for a
  // number search or the group for other kinds.
  const bool isWaiting = list.state == RoomManager::List::Asked, isEmpty = list.rooms.empty() && !isWaiting;
  control("pic_dengdai").setVisible(list.rooms.empty() && isWaiting);
  control("pic_tips").setVisible(isEmpty && list.kind == RoomManager::Found);
  control("group_meiyou").setVisible(isEmpty && list.kind != RoomManager::Found);
  if (isEmpty) sayWhyEmpty();
}

// Failure is looked at before the kind, since an empty list says nothing about parties when the
// connection failed.
void UIJoinParty::sayWhyEmpty() {
  const RoomManager::List& list = parties().list();
  const bool isFailed = list.state == RoomManager::List::Failed;
  const bool isOfAll = list.kind == RoomManager::Newest || list.kind == RoomManager::Hottest;
  const char* what = isFailed                              ? "连接派对失败"
                     : isOfAll                             ? "现在还没有派对"
                     : list.kind == RoomManager::OfCity    ? "这里还没有派对"
                     : list.kind == RoomManager::OfFriends ? "好友们还没有开派对"
                                                           : "现在没有官方派对";
  text("label_meiyou").setText(what);
  text("label_meiyou2")
      .setText(isFailed  ? "再点一次上面的分类试试"
               : isOfAll ? "过一会儿再来，或者自己开一个！"
                         : "去看看刚刚开始的派对吧");
  // The button leads to the newest parties, which is of no use when those are what was empty or
  // when nothing could be reached.
  control("btn_kanxinpaidui").setVisible(!isFailed && !isOfAll);
}

// --- by number and by city ---

void UIJoinParty::setUpSearch() {
  button("btn_suosuo1", [this] { search(); });
  button("btn_anchengshishousuo", [] { parties().selectCity(true); });
  // The same event also carries cities picked for other purposes. isShowAllCity tells that the
  // choice was made for this list, as btn_anchengshishousuo asks with true.
  listen(scope, EventDef::SELECT_CITY, [this](const PartyCity& city) {
    if (parties().isShowAllCity()) selectCity(city);
  });
  number_ = dynamic_cast<rt::InputField*>(&text("label_soso"));
  if (!number_) return;
  number_->setText(kHint);
  number_->setAllowed("0-9");
  // The hint is ordinary text in the field, so it is taken out by hand here, and search has to
  // treat it as no number.
  number_->on(scope, rt::PointerEvent::Press, [this] {
    if (number_->text() == kHint) number_->setText("");
  });
  number_->on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
    if (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER) search();
  });
}

void UIJoinParty::search() {
  // Marks the tab without its callback, which would ask for the city's list in place of the
  // number's.
  tabs_.setSel_noCallBack(Search);
  const std::string number = number_ ? number_->text() : "";
  number.empty() || number == kHint ? parties().clear() : parties().search(number);
}

// Choosing {1, 0} means no particular place, so it goes to the newest parties; UISelectProvince
// sends it for its first row.
void UIJoinParty::selectCity(PartyCity city) {
  city_ = city;
  showCity();
  if (city == PartyCity{1, 0}) return tabs_.setSel(New);
  // A new city needs a new request even when Search is already the tab, hence the direct call in
  // that case.
  tabs_.curIndex() == Search ? selectTab(Search) : tabs_.setSel(Search);
}

void UIJoinParty::showCity() {
  const std::string name = Cities::nameOf(city_);
  text("label_chengshi").setText(city_ == PartyCity{1, 0} || name.empty() ? "所有" : name);
}

// --- photographs ---

void UIJoinParty::wishForPhotos() {
  // Sends the player's home and not city_, so the photographs do not follow the city chosen for
  // the list.
  const auto& me = InterfaceMgr::g_user->personInfo;
  photoLink_.send(&CSTcpPkgBody::room, &CSRoomUnion::getRandomPlayerReq,
                  {.province = me.cityLocation.province, .city = me.cityLocation.city, .sex = me.gender});
}

void UIJoinParty::takePhotos(const rtppkg::CSTcpPkg& package) {
  const auto* room = wire::chosen(package, &CSTcpPkgBody::room);
  const auto* found = room ? wire::chosen(*room, &CSRoomUnion::getRandomPlayerRsp) : nullptr;
  // Packages that carry something else leave the present photographs as they are.
  if (!found) return;
  people_ = found->players;
  photos_->updateItem(false);
}

}  // namespace

}  // namespace velora
