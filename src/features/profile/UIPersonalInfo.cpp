/*
 * Fills the card from a player's data and gathers what the owner writes on it. show() has to come
 * first, as it builds the album list and wires the buttons; then setOwn() or setPlayer() passes
 * the data through apply() and sets what may be edited. Changes stay in the fields, birthday_,
 * m_gender_ and city_ until onSave() puts them into one message. On the own card, events bring
 * later changes of album and city.
 */
#include "features/profile/UIPersonalInfo.h"

#include <algorithm>
#include <ctime>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "app/TimeUtil.h"
#include "base/Text.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "features/friends/IFriendList.h"
#include "features/hall/IPartyHall.h"
#include "features/profile/PhotoAlbum.h"
#include "features/profile/PlayerCards.h"
#include "features/profile/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/net/WebAddress.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "shell/legacy/UIManager.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr int kLongestName = 6, kLongestSignature = 100;
constexpr int kVipLevels = 5;

BirthdayFields::Date dateOf(std::int64_t milliseconds) {
  // tm_year counts from 1900 and tm_mon from 0, so 124 and 0 become 2024 and 1. The day is that of
  // the local time zone.
  const std::time_t seconds = milliseconds / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  return {static_cast<std::uint32_t>(date.tm_year + 1900), static_cast<std::uint32_t>(date.tm_mon + 1),
          static_cast<std::uint32_t>(date.tm_mday)};
}

}  // namespace

// --- coming and going ---

void UIPersonalInfo::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  photos_ = make<zk::SimpleTileList>(20, 2);
  photos_->setModel(make<zk::DefaultListModel>(scope, m_photoData_));
  photos_->setCellRenderer<UIItemPhoto>();
  photos_->setRectTarget(&control("rect_xiangce"));

  closingButton("btn_quxiao", [this] { close(); });
  button("btn_baocun", [this] { onSave(); });
  button("btn_xuanzhechengshi", [] { g_party->selectCity(); });
  button("btn_shangchuan", [this] { onUpload(); });
  button("btn_shangchuanzhaopian", [this] { onUpload(); });
  button("btn_bianjixiangce", [this] { pages_.setSel(PHOTOS); });
  renameTip_.msg = "点击开始修改昵称，可免费修改一次，再次修改需要消耗[改名卡]x1";
  renameTip_.addTip(button("pic_qianminka", [this] { onRename(); }));
  button("pic_qianmingxiugai", [this] { onRename(); });
  switchTip_.msg = "切换游戏形象/照片形象";
  // With the cover visible this asks for the figure, otherwise for the cover; without a cover it
  // asks for the figure.
  switchTip_.addTip(button("btn_qiehuan", [this] { showCoverOrFigure(cover_ && !cover_->visible()); }));
  // Though hidden, pic_xingxiang still gives the place and size for figure and cover. The switch
  // button returns once a cover has loaded.
  for (const char* name : {"btn_paiduichenhao", "pic_chenghao", "pic_xingxiang", "btn_qiehuan"}) {
    control(name).setVisible(false);
  }

  // The order gives the index, so it has to follow Page: the first is PROFILE, the second PHOTOS.
  for (const char* name : {"btn_gerenxinxi", "btn_xiangxixinxi"}) {
    pages_.addBtn(zk::ButtonUtil::toButton(&control(name)));
  }
  // The first stands for male, since apply() selects 0 for it.
  for (const char* name : {"btn_shuaige", "btn_meinv"}) {
    sexes_.addBtn(zk::ButtonUtil::toButton(&control(name)));
  }
  pages_.setClickFunc([this](int page) { selectPage(page); });
  sexes_.setClickFunc([this](int sex) { m_gender_ = static_cast<std::uint32_t>(sex); });
  pages_.setSel(PROFILE);
  listenToFields();
  dim();

  // These events concern the player's own data, which mustn't get onto another player's card.
  listen(scope, EventDef::UI_UPDATE_PERSONAL_INFO, [this](const cspkg::CSPersonalInfo& info) {
    if (own_) showAlbum(info.headImg);
  });
  listen(scope, EventDef::SELECT_CITY, [this](const PartyCity& city) {
    if (own_) showCity({city.provId, city.cityIdx});
  });
}

void UIPersonalInfo::hide() {
  renameTip_.removeTip();
  switchTip_.removeTip();
  fire(EventDef::UI_CLOSE_CITY);
  IUIModule::hide();
}

void UIPersonalInfo::release() {
  photos_->dispose();
}

// --- what stands on it ---

void UIPersonalInfo::setOwn(int page) {
  const GameUser& user = *InterfaceMgr::g_user;
  // Set before apply(), because showAlbum() copies it into canEdit of each photograph.
  own_ = true;
  m_showVipLv_ = static_cast<std::uint32_t>(memberLevel());
  apply(user.personInfo, InterfaceMgr::dressup->avatarId());
  const auto entry = g_friendList->getMyInfo();
  // Has to follow apply(), which writes the empty nickname into the field and would wipe this one
  // out.
  if (user.personInfo.partyNickName.empty() && entry) field("label_mingzi").setText(entry->name());
  setEditable(true, true);
  pages_.setSel(page);
}

void UIPersonalInfo::setPlayer(const cspkg::CSPersonalInfoGetRsp& player) {
  m_showVipLv_ = player.vipLevel;
  apply(player.info, player.info.avatarId);
  const auto entry = g_friendList->getBuddyInfo(player.uin.low());
  // The nickname goes first, then the name in the friend list, then the number: player 1234 with
  // neither is shown as "1234".
  showName(!player.info.partyNickName.empty() ? player.info.partyNickName
           : entry                            ? entry->name()
                                              : std::to_string(player.uin.low()));
  // Looking at oneself this way gives a card that can't be written on but still offers the upload
  // button.
  setEditable(false, player.uin.low() == InterfaceMgr::g_user->userid);
}

/// Names of others may be longer than the field.
void UIPersonalInfo::showName(std::string name) {
  rt::InputField& shown = field("label_mingzi");
  shown.setText(name);
  // One character goes from the end at a time, and the ellipsis is measured with the rest. Cutting
  // at the start of the last character keeps its bytes together: a name of two Chinese characters
  // shrinks from 6 bytes to 3. An empty name ends the loop, however narrow the field.
  while (shown.textWidth() > shown.width() - 2 * rt::TextField::kGutter && !name.empty()) {
    name.resize(previousCharacter(name, name.size()));
    shown.setText(name + "…");
  }
}

void UIPersonalInfo::apply(const cspkg::CSPersonalInfo& info, std::uint32_t outfit) {
  // Reads m_showVipLv_, which setOwn() and setPlayer() therefore set before they call apply().
  showBadge();
  birthday_.show(info.birthday);
  writeBirthday();
  sexes_.setSel(info.gender == cspkg::CS_PERSONAL_INFO_GENDER_MALE ? 0 : 1);
  showCity(info.cityLocation);
  field("label_mingzi").setText(info.partyNickName);
  field("label_gerenqianming").setText(info.signature);
  figure_.show(control("pic_xingxiang"), outfit);
  showAlbum(info.headImg);
}

void UIPersonalInfo::selectPage(int page) {
  control("group_gerenxinxi").setVisible(page == PROFILE);
  photos_->setVisible(page == PHOTOS);
  control("label_meiyouzhaopian").setVisible(page == PHOTOS && m_photoData_.empty());
  showBadge();
}

void UIPersonalInfo::showBadge() {
  // Level 3 shows the group with btn_vip3 alone; 0 or 6 hides the group, as does the album page.
  const bool shown = pages_.curIndex() == PROFILE && m_showVipLv_ >= 1 && m_showVipLv_ <= kVipLevels;
  control("group_vip").setVisible(shown);
  for (std::uint32_t level = 1; level <= kVipLevels; ++level) {
    control("btn_vip" + std::to_string(level)).setVisible(level == m_showVipLv_);
  }
}

void UIPersonalInfo::setEditable(bool own, bool mayUpload) {
  for (const char* name :
       {"btn_baocun", "pic_qianminka", "btn_xuanzhechengshi", "btn_shangchuan", "btn_bianjixiangce"}) {
    control(name).setVisible(own);
  }
  control("pic_qianmingxiugai").setVisible(own);
  control("btn_shangchuanzhaopian").setVisible(mayUpload);
  for (const char* name : {"label_nian", "label_yue", "label_ri", "label_gerenqianming"}) {
    field(name).setEditable(own);
  }
  // Locked on the own card too: openNickName() unlocks it once a renaming has been granted.
  field("label_mingzi").setEditable(false);
  sexes_.setEnabled(own);
}

void UIPersonalInfo::showCity(const cspkg::CSPersonalInfoCity& city) {
  // Kept even when no name is found for it, as onSave() sends these codes.
  city_ = city;
  const std::string name = g_party->nameOf({city.province, city.city});
  if (!name.empty()) text("label_suozaichengshi").setText(name);
}

// --- figure, cover and album ---

void UIPersonalInfo::showAlbum(const cspkg::CSPersonalInfoHeadImg& album) {
  m_photoData_.clear();
  for (const auto& photo : album.items) {
    m_photoData_.push_back({photo, photo.id == album.curHeadImgId, own_});
  }
  // The newest first, by their times as texts; and before all the cover.
  std::ranges::stable_sort(m_photoData_, [](const AlbumPhoto& one, const AlbumPhoto& other) {
    const auto order = [](const AlbumPhoto& each) {
      return std::pair(each.isCover, std::to_string(each.photo.lastModifiedTime));
    };
    // The greater pair goes first, and true is greater than false. A cover of time 5 beside
    // photographs of times 7 and 9 gives 5, 9, 7; equal times keep the order they came in.
    return order(one) > order(other);
  });
  // The cells are about to get other photographs, so a large view still open would show one that
  // has moved or gone.
  for (const auto& cell : photos_->cells()) {
    if (const auto photo = cell.as<UIItemPhoto>()) photo->onHidePhoto();
  }
  photos_->updateItem(false);
  // Selecting the same page again brings the notice for an empty album up to date.
  selectPage(pages_.curIndex());
  showCover(album);
}

void UIPersonalInfo::showCover(const cspkg::CSPersonalInfoHeadImg& album) {
  const auto photo =
      std::ranges::find(album.items, album.curHeadImgId, &cspkg::CSPersonalInfoHeadImgItem::id);
  // An id that the album lacks leaves the present cover alone, whereas 0 means that there is none.
  // After this line photo can be read whenever the id isn't 0, which the next line relies on.
  if (album.curHeadImgId != 0 && photo == album.items.end()) return;
  const std::string url = album.curHeadImgId == 0 || !rt::webAddress(photo->url) ? "" : photo->url;
  // The new address is stored and the old one compared, so an album update with the same cover
  // neither reloads it nor switches the view back from the figure.
  if (std::exchange(coverUrl_, url) == url) return;
  // Ends the load of the former cover, which could otherwise arrive late and replace the new one.
  // A cover already shown stays until its successor has loaded.
  coverLoading_.end();
  if (url.empty()) {
    if (cover_) cover_->remove();
    cover_ = nullptr;
    return showCoverOrFigure(false);
  }
  MobileLoaderManager::getBitmapLoader(coverLoading_, url, [this](const Ref<rt::PictureData>& picture) {
    const rt::DisplayObject& place = control("pic_xingxiang");
    if (!cover_) place.parent()->addAt(cover_ = make<rt::Picture>(), place.parent()->indexOf(&place));
    cover_->setData(picture);
    // The smaller ratio fits the whole picture in. A place of 200 by 300 and a picture of 400 by
    // 400 give scale 0.5, so 200 by 200, set 50 down to stand in the middle. The scale goes first
    // because the position is reckoned from the scaled size.
    cover_->setScale(std::min(place.width() / picture->width(), place.height() / picture->height()));
    cover_->setPosition(place.x() + (place.width() - cover_->width()) / 2,
                        place.y() + (place.height() - cover_->height()) / 2);
    showCoverOrFigure(true);
  });
}

void UIPersonalInfo::showCoverOrFigure(bool cover) {
  if (cover_) cover_->setVisible(cover);
  figure_.setVisible(!cover);
  control("btn_qiehuan").setVisible(cover_ != nullptr);
}

// --- writing on it ---

rt::InputField& UIPersonalInfo::field(std::string_view name) {
  // A text that is missing or can't be written in yields one spare field, shared by all such names
  // and never put on the card. Callers can therefore use the result unchecked.
  if (auto* found = dynamic_cast<rt::InputField*>(&text(name))) return *found;
  if (!missing_) missing_ = make<rt::InputField>();
  return *missing_;
}

void UIPersonalInfo::writeBirthday() {
  field("label_nian").setText(birthday_.year);
  field("label_yue").setText(birthday_.month);
  field("label_ri").setText(birthday_.day);
}

void UIPersonalInfo::listenToFields() {
  field("label_mingzi").setMostCharacters(kLongestName);
  rt::InputField& signature = field("label_gerenqianming");
  signature.setMostCharacters(kLongestSignature);
  signature.setWordWrap(true);

  // Ties one input to one part of the birthday, by pointers to members, so that year, month and
  // day share a handler. Each change stores the text, lets BirthdayFields work on it with today's
  // date, and writes all three back, so that whatever it altered is seen.
  const auto digits = [this](const char* name, int most, std::string BirthdayFields::*part,
                             void (BirthdayFields::*changed)(const BirthdayFields::Date&)) {
    rt::InputField& input = field(name);
    input.setMostCharacters(most);
    input.setAllowed("0-9");
    input.on(scope, rt::Event::Change, [this, &input, part, changed] {
      birthday_.*part = input.text();
      (birthday_.*changed)(dateOf(rt::Runtime::current().clock().date()));
      writeBirthday();
    });
  };
  digits("label_nian", 4, &BirthdayFields::year, &BirthdayFields::yearChanged);
  digits("label_yue", 2, &BirthdayFields::month, &BirthdayFields::monthChanged);
  digits("label_ri", 2, &BirthdayFields::day, &BirthdayFields::dayChanged);
}

// The first renaming is free, the next ones take a card if there is one, and gold otherwise. Only
// the way by gold sets m_isChanging_, which then keeps further taps from asking for the price
// again.
void UIPersonalInfo::onRename() {
  if (m_isChanging_) return;
  if (!InterfaceMgr::g_user->personInfo.hasChangedPartyNickName) {
    GameUtil::showUIOK("本次修改昵称免费");
    return openNickName();
  }
  if (PlayerCards::hasRenameCard()) {
    return GameUtil::showUIYesNo(scope, "修改昵称需要使用【改名卡】<br/>是否使用?",
                                 [this] { openNickName(); });
  }
  const std::uint32_t price = PlayerCards::renamingPrice();
  GameUtil::showUIYesNo(scope,
                        "修改昵称需要【改名卡】x1<br/>是否花费" + std::to_string(price) + "金币直接改名？",
                        [this, price] {
                          // Checked on the answer and not before the question, against the very
                          // price that was shown. Too little gold leaves m_isChanging_ unset, so
                          // the player can try again.
                          if (const Obstacle poor = needsGold(price)) return poor.tell();
                          m_isChanging_ = true;
                          openNickName();
                        });
}

void UIPersonalInfo::openNickName() {
  rt::InputField& name = field("label_mingzi");
  // A second tap while writing mustn't select everything again, or the next key would replace what
  // has been typed.
  if (name.editable()) return;
  name.setEditable(true);
  control("pic_qianmingxiugai").setVisible(false);
  rt::Runtime::current().stage().setFocus(&name);
  name.selectAll();
}

void UIPersonalInfo::onSave() {
  const std::string& name = field("label_mingzi").text();
  // A name of spaces alone gets this message; one such as "a b" gets the next.
  if (isBlank(name)) return GameUtil::showUIOK("昵称不能为空");
  if (name.find(' ') != name.npos) return GameUtil::showUIOK("昵称不能包含空格");
  cspkg::CSPersonalInfo info;
  info.partyNickName = name;
  info.gender = m_gender_;
  // Uses the server's day, while the fields work with the runtime's clock.
  info.birthday = birthday_.sent(dateOf(TimeUtil::getServerTime()));
  info.location.city = text("label_suozaichengshi").text();
  info.cityLocation = city_;
  info.signature = field("label_gerenqianming").text();
  // Closing is left to the callback, so what was written stays on the card until save() calls it.
  rt::the<PlayerCards>().save(scope, info, [this] { close(); });
}

void UIPersonalInfo::onUpload() {
  // When addPhoto() returns false, the album page is opened instead.
  if (!g_playerCards->addPhoto()) pages_.setSel(PHOTOS);
}

}  // namespace velora
