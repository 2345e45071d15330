// Players' profiles: what their cards tell, and their albums.
//
// A player without a name goes by the account number. The first new name is free; each later one takes a
// rename card, or its price in gold where there is none. An album takes pictures that lie in the photo store
// of this world.

#include "features/profile/profile.schema.h"

#include <chrono>
#include <ctime>

#include "base/Day.h"
#include "base/Text.h"
#include "features/friends/codes.schema.h"
#include "features/login/character.schema.h"
#include "features/profile/PlayerCards.h"
#include "features/profile/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Members.h"
#include "sandbox/People.h"
#include "sandbox/PhotoStore.h"
#include "sandbox/Profiles.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPersonalInfo;
using cspkg::CSPersonalInfoUnion;
using cspkg::CSPkgBody;

constexpr std::uint32_t kRenameCard = PlayerCards::NICK_NAME_CARD;
constexpr cspkg::CSPersonalInfoCity kFirstCity{.province = 4, .city = 1};  // where new players live

// What is kept for each player. Photos are kept by name and get their addresses only in shown.
struct Profile {
  static constexpr const char* kName = "profile";
  // False until kept has filled in the first values, so that they are not written over later
  // changes.
  bool begun = false;
  CSPersonalInfo info;  // the address of each photo is its name in the store
  std::uint32_t lastPhoto = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Profile, begun, info, lastPhoto)

  std::uint32_t addPhoto(std::string name, std::uint32_t time) {
    // Ids start at 1, which leaves 0 to mean that no picture is chosen. The counter does not go
    // back when a photo is deleted, so an old id never comes to mean another picture.
    info.headImg.items.push_back({.id = ++lastPhoto, .url = std::move(name), .lastModifiedTime = time});
    return lastPhoto;
  }
};

// True for a day that exists in the calendar and is not after today in local time. On 10 May 2024,
// that day passes, while 11 May 2024 and 30 February 2020 do not.
bool isDate(const cspkg::CSPersonalInfoBirthday& date, std::uint32_t now) {
  const std::chrono::year_month_day day{std::chrono::year(static_cast<int>(date.year)),
                                        std::chrono::month(date.month), std::chrono::day(date.day)};
  const std::time_t seconds = now;
  std::tm today{};
  localtime_r(&seconds, &today);
  // tm_year counts from 1900 and tm_mon from 0, so May 2024 is 124 and 4 there. The tuples compare
  // year, then month, then day.
  return day.ok() && std::tuple(int(date.year), int(date.month), int(date.day)) <=
                         std::tuple(today.tm_year + 1900, today.tm_mon + 1, today.tm_mday);
}

/// Blanks of all kinds, brackets and control characters are in no name.
bool isName(const std::string& name) {
  if (isBlank(name)) return false;
  // The loop has no step of its own: readCodePoint moves at past the character it reads.
  for (std::size_t at = 0; at < name.size();) {
    const char32_t c = readCodePoint(name, at);
    // One such character anywhere is enough, so "Ann Lee" is refused for its space. The range from
    // 0x7F ends with the no-break space, and 0x3000 is the wide space of Chinese and Japanese
    // text.
    if (c <= U' ' || c == U'<' || c == U'>' || (c >= 0x7F && c <= 0xA0) || c == 0x3000) return false;
  }
  return true;
}

// The handlers change the Profile that kept returns and answer with what shown makes of it.
// Whatever leaves this class as a profile or an album should go through shown, or the games would
// get store names in place of photo addresses.
class Profiles : public Answers, public ProfileBook {
 public:
  explicit Profiles(World& world) : Answers(world), photos_(world.folder()) {
    on(&CSPkgBody::personalInfo, &CSPersonalInfoUnion::getReq,
       [this](Player&, const cspkg::CSPersonalInfoGetReq& asked, cspkg::CSPersonalInfoPkg& reply) {
         // Account numbers here fit the low half; any other number, or one the world does not
         // know, gets no getRsp.
         if (asked.uin.high() != 0 || !this->world().knows(asked.uin.low())) return false;
         auto& found = wire::choose(reply, &CSPersonalInfoUnion::getRsp).emplace();
         found.uin = asked.uin;
         Player& who = this->world().player(asked.uin.low());
         found.info = shown(who);
         found.vipLevel = this->world().the<Members>().levelOf(who);
         return true;
       });
    on(&CSPkgBody::personalInfo, &CSPersonalInfoUnion::changeReq, &CSPersonalInfoUnion::changeRsp,
       [this](Player& player, const cspkg::CSPersonalInfoChangeReq& asked,
              cspkg::CSPersonalInfoChangeRsp& reply) {
         reply.result = change(player, asked.info);
         // Made after change, so it holds the new values, or the old ones if the request was
         // refused.
         reply.info = shown(player);
         // This relies on the order of the codes: OK and OK_USE_PROP have to be numbered below the
         // refusals.
         return reply.result <= cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP;
       });
    on(&CSPkgBody::personalInfo, &CSPersonalInfoUnion::addPhotoReq, &CSPersonalInfoUnion::addPhotoRsp,
       [this](Player& player, const cspkg::CSPersonalInfoAddPhotoReq& asked,
              cspkg::CSPersonalInfoAddPhotoRsp& reply) {
         reply.result = add(kept(player), asked.url);
         reply.headImg = shown(player).headImg;
         return reply.result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK;
       });
    on(&CSPkgBody::personalInfo, &CSPersonalInfoUnion::delPhotoReq, &CSPersonalInfoUnion::delPhotoRsp,
       [this](Player& player, const cspkg::CSPersonalInfoDelPhotoReq& asked,
              cspkg::CSPersonalInfoDelPhotoRsp& reply) {
         auto& album = kept(player).info.headImg;
         const bool found =
             std::erase_if(album.items, [&](const auto& photo) { return photo.id == asked.id; }) > 0;
         // The chosen picture may be the one deleted; 0 keeps the choice from pointing at a photo
         // that is gone.
         if (album.curHeadImgId == asked.id) album.curHeadImgId = 0;
         reply.result = found ? cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK
                              : cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_NONEXIST_ID;
         reply.headImg = shown(player).headImg;
         return found;
       });
    on(&CSPkgBody::personalInfo, &CSPersonalInfoUnion::setPhotoReq, &CSPersonalInfoUnion::setPhotoRsp,
       [this](Player& player, const cspkg::CSPersonalInfoSetPhotoReq& asked,
              cspkg::CSPersonalInfoSetPhotoRsp& reply) {
         auto& album = kept(player).info.headImg;
         const bool found = std::ranges::find(album.items, asked.id, &cspkg::CSPersonalInfoHeadImgItem::id) !=
                            album.items.end();
         if (found) album.curHeadImgId = asked.id;
         reply.result = found ? cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK
                              : cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INCORRECT_IMG_ID;
         // For an unknown id this is still the earlier choice.
         reply.curId = album.curHeadImgId;
         return found;
       });
  }

  CSPersonalInfo profileOf(Player& player) override { return shown(player); }
  void offer(WebServer& files) override { photos_.offer(files); }
  void signIn(Player& player, cspkg::CSClubRsp& club) override { club.personalInfo = shown(player); }
  void accepted(Player& player, const cspkg::CSPkg& asked, const cspkg::CSPkg&) override {
    const auto* character = wire::chosen(asked, &CSPkgBody::character);
    if (character && wire::chosen(*character, &cspkg::CSCharacterCmd::createCharacterReq)) {
      // kept sets the gender only on first use, and signing in already uses the profile, perhaps
      // before there is a character. So it is set again once the character is created.
      kept(player).info.gender = genderOf(player);
    }
  }

 private:
  static std::uint32_t genderOf(const Player& player) {
    return player.character.sex == cspkg::CS_CHARACTER_SEX_FEMALE ? cspkg::CS_PERSONAL_INFO_GENDER_FEMALE
                                                                  : cspkg::CS_PERSONAL_INFO_GENDER_MALE;
  }

  // Returns the player's own profile, to be changed in place, and fills it in on first use.
  // Players who are in the list of people get that person's details; others start with only a
  // gender and a city.
  Profile& kept(Player& player) const {
    Profile& profile = player.of<Profile>();
    // exchange marks the profile as begun and returns what the mark was before, so everything
    // below runs once for each player.
    if (std::exchange(profile.begun, true)) return profile;
    profile.info.gender = genderOf(player);
    profile.info.cityLocation = kFirstCity;
    const Person* person = findPerson(player.uin);
    if (!person) return profile;
    profile.info.partyNickName = person->name;
    profile.info.birthday = person->birthday;
    profile.info.cityLocation = person->city;
    profile.info.signature = person->signature;
    // Counts down so that the oldest photo is added first. With 3 photos, "_3" gets id 1 and is
    // three days old, and "_1" gets id 3, is one day old and ends up as the chosen one.
    for (std::uint32_t n = person->photos; n > 0; --n) {
      profile.info.headImg.curHeadImgId = profile.addPhoto(
          "res/photo/" + person->head + "_" + std::to_string(n) + ".jpg", world().now() - n * kDay);
    }
    // For this role the free change counts as used, so the next new name has to be paid for.
    profile.info.hasChangedPartyNickName = roleOf(player.uin) == Role::Everything;
    return profile;
  }

  /// As the games see it.
  CSPersonalInfo shown(Player& player) const {
    // A copy on purpose: the loop below puts addresses over the names, which must stay names in
    // the kept profile.
    CSPersonalInfo info = kept(player).info;
    info.avatarId = player.character.avatarId;
    for (auto& photo : info.headImg.items) photo.url = photos_.addressOf(photo.url);
    return info;
  }

  // All checks come before the first write, and paying comes after all checks, so a refused
  // request changes nothing in the profile and costs nothing.
  std::uint32_t change(Player& player, const CSPersonalInfo& asked) const {
    CSPersonalInfo& info = kept(player).info;
    // The length counts UTF-16 units and must stay below room: 60 allows 59 units, and most emoji
    // take two or more.
    const auto fits = [](const std::string& text, std::size_t room) { return utf16Length(text) < room; };
    if (asked.gender >= cspkg::CS_PERSONAL_INFO_GENDER_MAX) {
      return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_GENDER;
    }
    if (!isDate(asked.birthday, world().now())) return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_BIRTHDAY;
    if (!isCity(asked.cityLocation)) return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_CITY;
    if (!fits(asked.location.province, 60) || !fits(asked.location.city, 60)) {
      return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_LOCATION_DIRTY;
    }
    if (!fits(asked.signature, cspkg::CS_RES_MAX_SIGNATURE_LEN)) {
      return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_SIGNATURE_DIRTY;
    }
    std::uint32_t result = cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK;
    // The name the player goes by now. Sending it back is no renaming: a nameless player 10001 who
    // changes only the signature sends "10001" and keeps the free change.
    const std::string present = !info.partyNickName.empty() ? info.partyNickName
                                : !player.name.empty()      ? player.name
                                                            : std::to_string(player.uin);
    if (asked.partyNickName.empty() || asked.partyNickName != present) {
      if (!isName(asked.partyNickName) || !fits(asked.partyNickName, 60)) {
        return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY;
      }
      if (info.hasChangedPartyNickName) {
        if (!payRenaming(player)) return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_CAN_NOT_CHANGE_PARTY_NICKNAME;
        // Tells the game that the new name was paid for, be it with a card or with gold.
        result = cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP;
      }
      info.partyNickName = asked.partyNickName;
      info.hasChangedPartyNickName = 1;
      // Friends know the player by it too, unless it is longer than their lists can hold.
      if (fits(info.partyNickName, cspkg::CS_FRIEND_LIST_MAX_NAME_LEN)) player.name = info.partyNickName;
    }
    info.gender = asked.gender;
    info.birthday = asked.birthday;
    info.location = asked.location;
    info.cityLocation = asked.cityLocation;
    info.signature = asked.signature;
    return result;
  }

  // A card is used before gold. If the card has no row there is no price to ask, and the renaming
  // is refused.
  bool payRenaming(Player& player) const {
    if (player.takeFromBag(kRenameCard, 1)) return true;
    const auto* card = world().row<cspkg::CSResPackage>(kRenameCard);
    return card && player.pay(0, card->priceInGold);
  }

  bool isCity(const cspkg::CSPersonalInfoCity& city) const {
    if (city.province == 0 && city.city == 0) return true;  // who has not told it yet
    const auto provinces = world().rows<cspkg::CSResPartyCity>();
    const auto province = std::ranges::find(provinces, city.province, &cspkg::CSResPartyCity::provinceId);
    // The province is found by its id, but the city is a position in its list, counted from 0.
    // City 1 of province 4 is thus the second entry under id 4. An entry without a name is no
    // city.
    return province != provinces.end() && city.city < province->citys.size() &&
           !province->citys[city.city].name.empty();
  }

  // A new photo only joins the album; it is setPhotoReq that makes it the chosen one.
  std::uint32_t add(Profile& profile, const std::string& address) const {
    if (profile.info.headImg.items.size() >= cspkg::CS_MAX_HEAD_IMG_NUM) {
      return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OVER_MAX_HEADIMG_NUM;
    }
    // Turns the address back into the name in the store, or into nothing if it does not belong to
    // an upload there.
    const auto name = photos_.uploadedTo(address);
    if (!name) return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INCORRECT_IMG_ID;
    profile.addPhoto(*name, world().now());
    return cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK;
  }

  PhotoStore photos_;
};

const Joins<Profiles> joins;

}  // namespace

}  // namespace velora::sandbox
