// Giving a party: its name, who may come, where it takes place and what it costs. The window opens once the
// server says that the player may give one, and leads into the room.

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "app/PartyRules.h"
#include "app/TimeUtil.h"
#include "base/Text.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/hall/IPartyHall.h"
#include "features/party/IPartyManager.h"
#include "features/party/PartyRooms.h"
#include "features/shop/IWardrobe.h"
#include "runtime/Runtime.h"
#include "runtime/text/InputField.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "shell/legacy/Medals.h"
#include "shell/legacy/PopUp.h"
#include "shell/legacy/UITooltip.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/gifts.schema.h"
#include "tables/items.schema.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

// This is put into the field as ordinary text, so create has to compare against it and refuse it
// as a name.
constexpr const char* kNoName = "请输入派对名称";
// The smallest party, and also the limit when the expansion table has no row for the club.
constexpr int kFewest = 2;

PartyRooms& rooms() {
  return rt::the<PartyRooms>();
}

// The window collects the choices in its fields and sends them in create. The hall is the
// exception: it is kept in the shared PartyRooms, where suitsTheme reads it to know whose
// furniture to check.
class UIPartyCreate : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;

 private:
  // The values double as keys into the theme table and are sent as they are with the new party.
  enum Theme : std::uint32_t { Plain, Masquerade };
  /// A party room, and from which membership on it is open.
  struct Hall {
    const char *button, *locked;
    std::uint32_t level;
  };
  // The index is what goes into createPartyType and is compared with PARTY_MAIN_ROOM, so the order
  // must not change.
  static constexpr Hall kHalls[] = {{"btn_1hao", nullptr, 0},
                                    {"btn_2hao", "btn_vip3jiesuo", 3},
                                    {"btn_3hao", "btn_vip5jiesuo", 5},
                                    {"btn_dangqiannitevo", nullptr, 0}};  // the club as it is

  void setUpInput();
  void setUpMembers();
  void setUpHalls();
  void setUpThemes();
  void setUpCity();

  void addMembers(int change);
  void chooseHall(std::uint32_t hall);
  void chooseTheme(std::uint32_t theme);
  void showTheme();
  void showCity();
  bool suitsTheme() const;
  void create();
  /// What stands in the window itself, not the entry of the same name in a list.
  void showChoice(const std::string& name, bool shown);

  rt::InputField *name_ = nullptr, *password_ = nullptr;
  int members_ = 0, most_ = 0;
  std::int64_t price_ = 0;  // of a place
  std::uint32_t theme_ = Plain;
  PartyCity city_;
  UITooltip cityTip_;
};

// The window can be opened directly here, without waiting for the server's leave or for a room.
const OlderScreen<UIPartyCreate> screen(UIDefines::UIID_PARTY_CREATE,
                                        [] { InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_CREATE); });

void UIPartyCreate::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  setUpInput();
  setUpMembers();
  setUpHalls();
  setUpThemes();
  setUpCity();
  text("label_paiduishichang").setText(TimeUtil::getFormatedCountDown(PartyRules::kLasts));
  for (const char* unused : {"btn_paiduishichang", "group_tanchu", "group_chaopiaojiabei"})
    control(unused).setVisible(false);
  button("btn_kaishipaidui", [this] { create(); });
  closingButton("btn_quxiao", [this] { close(); });
}

void UIPartyCreate::hide() {
  fire(EventDef::UI_CLOSE_CITY);
  IUIModule::hide();
}

void UIPartyCreate::showChoice(const std::string& name, bool shown) {
  auto* window = dynamic_cast<rt::Container*>(getRes());
  // A picture that the window does not have is passed over quietly.
  if (auto* picture = window ? window->child(name) : nullptr) picture->setVisible(shown);
}

// --- name and password ---

void UIPartyCreate::setUpInput() {
  constexpr int kName = 8, kPassword = 6;
  name_ = dynamic_cast<rt::InputField*>(&text("label_name"));
  password_ = dynamic_cast<rt::InputField*>(&text("label_password"));
  if (!name_ || !password_) return;
  name_->setText(kNoName);
  name_->setMostCharacters(kName);
  name_->on(scope, rt::PointerEvent::Press, [this] {
    // Only the prompt is cleared; a name that the player has typed survives further presses.
    if (name_->text() == kNoName) name_->setText("");
  });
  password_->setText("");
  password_->setMostCharacters(kPassword);
  // Small letters, digits and the space are all that a password can hold.
  password_->setAllowed("a-z0-9 ");
  rt::tabThrough(scope, {name_, password_});
}

// --- how many, and what it costs ---

void UIPartyCreate::setUpMembers() {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(user().clubExpandLevel);
  most_ = size ? static_cast<int>(size->MaxMemberCount) : kFewest;
  const std::uint32_t places = memberRights().maxMemberCount;
  // A limit that comes with membership replaces the club's own, even if it were the lower one; 0
  // means that membership sets none.
  if (places > 0) most_ = static_cast<int>(places);
  showMedal(control("group_vip"), places > 0 ? static_cast<std::uint32_t>(memberLevel()) : 0);
  text("label_neirong").setText("人数上限\n为" + std::to_string(most_) + "人");

  const auto* cost = ResManager::row<cspkg::CSResUpgrade>(user().clubLevel);
  // Without a row for the club's level the party is shown as free of charge.
  price_ = cost ? cost->partyCost : 0;
  members_ = most_;
  button("btn_zuo", [this] { addMembers(-1); });
  button("btn_you", [this] { addMembers(1); });
  // A change of 0 writes the number and the cost for the first time.
  addMembers(0);
}

void UIPartyCreate::addMembers(int change) {
  // std::clamp needs its lower bound not to exceed the upper, so a limit below 2 is taken as it
  // is. With a limit of 10, one more than 10 stays 10 and one fewer than 2 stays 2.
  members_ = most_ < kFewest ? most_ : std::clamp(members_ + change, kFewest, most_);
  text("label_num").setText(std::to_string(members_));
  // The price is per place: 300 for each of 5 places makes 1500. The number turns red as soon as
  // needsMoney reports an obstacle.
  const std::int64_t total = price_ * members_;
  text("label_jingfei").setColour(needsMoney(total) ? 0xFF0000 : 0xFFFFFF);
  text("label_jingfei").setText(std::to_string(total));
}

// --- where ---

void UIPartyCreate::setUpHalls() {
  text("label_tips").setText("在这可选择不同的派对主厅装修方案");
  rt::DisplayObject& hint = control("tips_guyong");
  hint.setVisible(true);
  // The hint goes at a click on it, after five seconds or when the list of halls is opened,
  // whichever comes first.
  hint.on(scope, rt::PointerEvent::Click, [&hint] { hint.setVisible(false); });
  constexpr int kHint = 5000;
  rt::Runtime::current().timers().after(scope, kHint, [&hint] { hint.setVisible(false); });

  popUp(scope, button("btn_xiala", {}), control("group_btn"), [&hint] { hint.setVisible(false); });
  for (std::uint32_t hall = 0; hall < std::size(kHalls); ++hall) {
    const Hall& each = kHalls[hall];
    // Membership 3 opens the second hall but not the third, which asks for 5. For a hall that has
    // a locked button, exactly one of the two is shown, and the locked one just shuts the list.
    const bool isOpen = memberLevel() >= static_cast<int>(each.level);
    button("group_btn/" + std::string(each.button), [this, hall] { chooseHall(hall); })->setVisible(isOpen);
    if (each.locked)
      button(each.locked, [this] { control("group_btn").setVisible(false); })->setVisible(!isOpen);
  }
  // The choice lives outside this window, so it is set back at each opening and does not carry
  // over from the last time.
  rooms().createPartyType = GDef::PARTY_MAIN_ROOM;
  for (std::uint32_t hall = 0; hall < std::size(kHalls); ++hall)
    showChoice(kHalls[hall].button, hall == rooms().createPartyType);
}

void UIPartyCreate::chooseHall(std::uint32_t hall) {
  control("group_btn").setVisible(false);
  // Set before suitsTheme is asked, which reads it to find the furniture of the new hall.
  rooms().createPartyType = hall;
  for (std::uint32_t each = 0; each < std::size(kHalls); ++each)
    showChoice(kHalls[each].button, each == hall);
  // A plain party suits any hall. Otherwise a hall that does not fit the theme is still taken, and
  // it is the theme that gives way.
  if (theme_ == Plain || suitsTheme()) return;
  const auto* row = ResManager::row<cspkg::CSResThemeParty>(static_cast<int>(theme_));
  GameUtil::showUIOK("当前房间中有不满足" + rt::escapeMarkup(row ? row->name : "") +
                     "主题派对要求的家具\n自动切换成普通派对");
  theme_ = Plain;
  showTheme();
}

// --- the theme ---

void UIPartyCreate::setUpThemes() {
  popUp(scope, button("btn_xiala2", {}), control("group_wuhuizhuti"));
  button("group_wuhuizhuti/btn_wuzhuti", [this] { chooseTheme(Plain); });
  button("group_wuhuizhuti/btn_jiamianwuhui", [this] { chooseTheme(Masquerade); });
  text("label_zuti").setWordWrap(true);
  showTheme();
}

void UIPartyCreate::showTheme() {
  // A plain party has no row here and gets the fixed description below.
  const auto* row =
      theme_ == Plain ? nullptr : ResManager::row<cspkg::CSResThemeParty>(static_cast<int>(theme_));
  showChoice("btn_wuzhuti", theme_ == Plain);
  showChoice("btn_jiamianwuhui", theme_ == Masquerade);
  text("label_zuti").setText(row ? row->desc : "普通派对，获得正常派对奖励");
}

/// A theme asks for comfort, for a costume, and for furniture that suits it.
void UIPartyCreate::chooseTheme(std::uint32_t theme) {
  // The checks run from the table entry to comfort, costume and furniture, and the first that
  // fails ends the choice with its own message. The theme shown before then stays.
  control("group_wuhuizhuti").setVisible(false);
  const auto* row = ResManager::row<cspkg::CSResThemeParty>(static_cast<int>(theme));
  if (theme != Plain && !row) return GameUtil::showUIOK("敬请期待");
  if (row && user().clubComfort < static_cast<int>(row->comfort)) {
    return GameUtil::showUIOK("您的奢华度不足" + std::to_string(row->comfort) + "\n无法开启" +
                              rt::escapeMarkup(row->name) + "主题派对");
  }
  if (row && !g_wardrobe->haveThemeDress(static_cast<int>(theme))) {
    return GameUtil::showUIYesNo(
        scope, "您还没有群魔乱舞时装，不能创建" + rt::escapeMarkup(row->name) + "派对\n赶紧去换装吧",
        [] { HudButton::press("club_fangzhudiban/btn_qunmoluanwu"); });
  }
  // suitsTheme judges by theme_, so the new theme is set on trial and the old one put back if the
  // furniture does not fit.
  const std::uint32_t before = std::exchange(theme_, theme);
  if (row && !suitsTheme()) {
    theme_ = before;
    const std::string why = "假面舞会派对中的家具必须都是万圣节系列家具，您当前派对家具不符合";
    // Only the club can be furnished.
    if (rooms().createPartyType != GDef::PARTY_MAIN_ROOM) return GameUtil::showUIOK(why);
    return GameUtil::showUIYesNo(scope, why + "\n是否前往装修?", [this] {
      close();
      HudButton::press("button_zhuangxiu");
    });
  }
  showTheme();
}

// Every piece has to belong to the theme, apart from lights, luxuries and business furniture,
// which go with any. A piece without a table row fails. A place with no furniture at all passes,
// as all_of is true for an empty range.
bool UIPartyCreate::suitsTheme() const {
  const auto suits = [this](const cspkg::CSResDecoration* row) {
    if (!row) return false;
    const auto type = row->TypeID;
    return row->themePartyType == theme_ || type == Furniture::FRN_TYPE_LIGHT ||
           type == Furniture::FRN_TYPE_LUXURY || type == Furniture::FRN_TYPE_BUSINESS;
  };
  // The main room is judged by what stands on the map now, the other halls by their stored
  // contents. A hall whose contents are not found does not suit.
  if (rooms().createPartyType == GDef::PARTY_MAIN_ROOM) {
    return std::ranges::all_of(InterfaceMgr::g_map->getFurnitureList(),
                               [&](const auto& piece) { return suits(&piece->row()); });
  }
  const auto* room = rooms().getPartyRoomContent(static_cast<int>(rooms().createPartyType));
  return room && std::ranges::all_of(room->furnitures.items, [&](const auto& item) {
           return suits(ResManager::row<cspkg::CSResDecoration>(static_cast<int>(item.id)));
         });
}

// --- the city ---

void UIPartyCreate::setUpCity() {
  const auto& home = user().personInfo.cityLocation;
  // The player's home is the first suggestion; a choice made later arrives through the event and
  // replaces it.
  city_ = {home.province, home.city};
  cityTip_.addTip(Ref<rt::DisplayObject>(&control("label_chengshi")));
  button("btn_xuanzhechengshi", [] { g_party->selectCity(); });
  listen(scope, EventDef::SELECT_CITY, [this](const PartyCity& chosen) {
    city_ = chosen;
    showCity();
  });
  showCity();
}

void UIPartyCreate::showCity() {
  text("label_chengshi").setText("");
  // The name goes into the tooltip as well as the label, so both have to be renewed together after
  // each change.
  cityTip_.msg = g_party->nameOf(city_);
  text("label_suozaichengshi").setText(cityTip_.msg);
}

// --- and go ---

void UIPartyCreate::create() {
  const std::string name = name_ ? name_->text() : "";
  // The prompt counts as no name, just like blanks. Either way the window stays open for another
  // try.
  if (isBlank(name) || name == kNoName) return GameUtil::showUIOK("派对名称不能为空");
  // A city equal to a freshly made PartyCity means that none has been chosen, for instance when
  // the profile names no home.
  if (city_ == PartyCity{}) return GameUtil::showUIOK("要先选择城市哦");
  // The hall is not among these values; it has stood in PartyRooms since it was chosen. The fields
  // are read before the window closes.
  g_partyManager->createParty({.name = name,
                               .password = password_->text(),
                               .members = members_,
                               .city = city_.key(),
                               .theme = theme_});
  close();
}

}  // namespace

}  // namespace velora
