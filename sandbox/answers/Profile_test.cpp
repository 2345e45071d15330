/*
 * Plays a client against the sandbox server and checks how personal profiles are read, changed and
 * refused. Requests go through one helper that pairs a request with its reply, while server.change
 * reads or sets the world behind them. Photos take a second path, over HTTP to a file host that
 * the fixture starts beside the server: an upload gives back an address, and that address is then
 * added to the album by an ordinary request. The tests speak as player 10001 unless they sign in
 * somebody else first.
 */
#include "features/profile/profile.schema.h"

#include <gmock/gmock.h>

#include <ctime>

#include "features/login/character.schema.h"
#include "features/profile/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "runtime/display/PictureData.h"
#include "sandbox/AskingTest.h"
#include "sandbox/FileHost.h"
#include "sandbox/People.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPersonalInfo;
using cspkg::CSPersonalInfoUnion;
using testing::SizeIs;

// kCard is the bag item that a change of name uses up before gold is taken. kEverything is a
// player whose album already holds eight photos with a cover chosen.
constexpr std::uint32_t kCard = 12004, kEverything = 66666;
constexpr const char* kUpload = "/cgi-bin/upload/cgi_upload_post?picname=club";

class Profiles : public AskingTest {
 protected:
  // Both wrapper types are deduced from the member pointers alone; Request::Value takes no part in
  // deduction, which is what lets callers write the value as a braced list.
  template <class Request, class Answer>
  auto asks(Request CSPersonalInfoUnion::*request, const typename Request::Value& value,
            Answer CSPersonalInfoUnion::*reply) {
    return answer(&cspkg::CSPkgBody::personalInfo, request, value, reply);
  }
  // Later requests speak for this player, so one test can write a profile as its owner and read it
  // back as somebody else.
  void become(std::uint32_t uin) { JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin)); }
  // The date in local time, so many days from the test clock's today. tm_year counts from 1900 and
  // tm_mon from 0: 126 and 0 become 2026 and 1.
  cspkg::CSPersonalInfoBirthday dayAfter(int days) {
    // The clock gives milliseconds, and time_t takes seconds here.
    const std::time_t time = clock.date() / 1000 + days * 86400;
    // Copied at once, because localtime returns a pointer to storage that its next call
    // overwrites.
    const std::tm date = *std::localtime(&time);
    return {static_cast<std::uint32_t>(date.tm_year + 1900), static_cast<std::uint32_t>(date.tm_mon + 1),
            static_cast<std::uint32_t>(date.tm_mday)};
  }
  std::optional<CSPersonalInfo> seen(std::uint32_t uin) {
    const auto found =
        asks(&CSPersonalInfoUnion::getReq, {.uin = wire::UInt64(uin)}, &CSPersonalInfoUnion::getRsp);
    // Empty when no profile came back, as for a number that nobody has. Callers that dereference
    // the result rely on the player being there.
    return found ? std::optional(found->info) : std::nullopt;
  }
  std::uint32_t change(const CSPersonalInfo& info) {
    const auto changed =
        asks(&CSPersonalInfoUnion::changeReq, {.info = info}, &CSPersonalInfoUnion::changeRsp);
    // 99 stands for a reply that did not come, so that an empty optional is not read.
    return changed ? changed->result : 99;
  }
  // Starts from the stored profile, so the result depends on the name. The birthday is set because
  // an empty one is refused with a code of its own.
  std::uint32_t rename(const std::string& name) {
    CSPersonalInfo info = *seen(10001);
    info.partyNickName = name;
    info.birthday = {1990, 1, 1};
    return change(info);
  }
  // The reply arrives later through the callback, so the game is run until it is there. Without
  // one the expectation fails and a default reply is returned.
  rt::HttpReply fetch(const std::string& url, std::optional<rt::Bytes> body = {}) {
    std::optional<rt::HttpReply> got;
    rt::Runtime::current().http().send(
        scope, {.url = url, .headers = {{"Connection", "close"}}, .body = std::move(body)},
        [&](rt::HttpReply reply) { got = std::move(reply); });
    EXPECT_TRUE(game.until([&] { return got.has_value(); })) << url;
    return got.value_or(rt::HttpReply());
  }
  // Asks for the route first, as the upload follows it, then posts the picture. A refused picture
  // has no "url" in its reply and gives an empty string; the reply must be JSON either way.
  std::string upload(const rt::Bytes& body) {
    const std::string route =
        rt::textOf(fetch(files.photos() + "/GetRoute?UIN=10001&type=json&version=2").body);
    EXPECT_NE(route.find(files.photos().substr(7)), route.npos) << route;
    const rt::HttpReply reply = fetch(files.photos() + kUpload, body);
    return nlohmann::json::parse(reply.body).value("url", "");
  }
  // The same arguments give the same bytes each time, which a later test needs to compare a
  // fetched photo with a fresh one.
  static rt::Bytes jpeg() { return rt::PictureData::create(150, 220, 0xFF39D5FF, 1)->encodeJpeg(90); }
  std::uint32_t add(const std::string& url) {
    return asks(&CSPersonalInfoUnion::addPhotoReq, {.url = url}, &CSPersonalInfoUnion::addPhotoRsp)->result;
  }

  // The base class is complete before this member is built, so the callback may already use
  // server.
  FileHost files{dataFolder().parent_path(), [this](WebServer& web) { server.offer(web); }};
};

// The request leaves headImg and avatarId at their defaults, and saving it must not wipe the
// stored ones.
TEST_F(Profiles, ChangeOnlyWhatACardWrites) {
  become(kEverything);
  const CSPersonalInfo before = *seen(kEverything);
  CSPersonalInfo sent;
  sent.partyNickName = "样样有";
  sent.gender = cspkg::CS_PERSONAL_INFO_GENDER_MALE;
  // A real date: 2000 is divisible by 400 and so a leap year.
  sent.birthday = {2000, 2, 29};
  sent.cityLocation = {21, 3};
  // A signature may hold spaces and markup, both of which are refused in a name.
  sent.signature = "你好 <b>&";
  ASSERT_EQ(change(sent), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK);

  // Reading as another player shows that the change is in the world and not just in the sender's
  // view.
  become(10001);
  const CSPersonalInfo after = *seen(kEverything);
  EXPECT_EQ(after.birthday, sent.birthday);
  EXPECT_EQ(after.cityLocation, sent.cityLocation);
  EXPECT_EQ(after.signature, sent.signature);
  EXPECT_EQ(after.gender, sent.gender);
  EXPECT_EQ(after.headImg, before.headImg);
  EXPECT_EQ(after.avatarId, before.avatarId);
  // Without this, the comparison above would also pass on two zeros.
  EXPECT_NE(after.avatarId, 0u);
}

// Each case spoils one field of a profile that is otherwise accepted, so the code can only come
// from that field.
TEST_F(Profiles, RefuseWhatIsNoProfile) {
  CSPersonalInfo right;
  right.partyNickName = "小明";
  // Today is the latest birthday allowed; the case with dayAfter(1) is one day over.
  right.birthday = dayAfter(0);
  const CSPersonalInfo before = *seen(10001);
  const auto with = [&](auto set) {
    CSPersonalInfo info = right;
    set(info);
    return info;
  };
  const std::pair<CSPersonalInfo, std::uint32_t> cases[] = {
      {with([](auto& i) { i.gender = 2; }), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_GENDER},
      {with([](auto& i) {
         // 1900 is divisible by 100 but not by 400, so it had no 29 February.
         i.birthday = {1900, 2, 29};
       }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_BIRTHDAY},
      {with([&](auto& i) { i.birthday = dayAfter(1); }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_BIRTHDAY},
      {with([](auto& i) { i.birthday = {}; }), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_BIRTHDAY},
      {with([](auto& i) {
         i.cityLocation = {2, 2};
       }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_CITY},
      {with([](auto& i) {
         i.cityLocation = {99, 1};
       }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_CITY},
      {with([](auto& i) { i.partyNickName = ""; }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY},
      {with([](auto& i) { i.partyNickName = "小 明"; }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY},
      {with([](auto& i) { i.partyNickName = "<b>"; }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY},
      {with([](auto& i) { i.partyNickName = "a\nb"; }),
       cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY},
  };
  for (const auto& [info, code] : cases) EXPECT_EQ(change(info), code) << info.partyNickName;
  // A refused change must leave no trace, not even in the fields that were valid.
  EXPECT_EQ(*seen(10001), before);
  // The unspoiled profile passes, which proves that the refusals above were due to the spoiled
  // fields.
  EXPECT_EQ(change(right), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) << "born today";
  EXPECT_FALSE(seen(77777)) << "nobody lives there";
}

// With one card and 15 gold: the first new name is free, the second takes the card, the third
// takes 10 gold and leaves 5, and the fourth is refused because 5 is too little.
TEST_F(Profiles, PayForEachNameAfterTheFirst) {
  const auto has = [&](std::uint32_t cards, std::uint32_t gold) {
    server.change([&](World& world) {
      EXPECT_EQ(world.player(10001).inBag(kCard), cards);
      EXPECT_EQ(world.player(10001).gold, gold);
    });
  };
  server.change([](World& world) {
    // The space would be refused in a new name, yet saving the name one already has must work and
    // must not count as the free change.
    world.player(10001).name = "旧 名";
    world.player(10001).gold = 15;
    world.player(10001).addToBag(kCard, 1);
  });
  EXPECT_EQ(rename("旧 名"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) << "the name that friends know";
  EXPECT_EQ(seen(10001)->hasChangedPartyNickName, 0u);
  EXPECT_EQ(rename("一"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK);
  // Repeating the current name costs nothing, so card and gold are still whole below.
  EXPECT_EQ(rename("一"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK);
  has(1, 15);
  EXPECT_EQ(rename("二"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP);
  has(0, 15);
  // The code is the same whether a card or gold has paid.
  EXPECT_EQ(rename("三"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP);
  has(0, 5);
  EXPECT_EQ(rename("四"), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_CAN_NOT_CHANGE_PARTY_NICKNAME);
  has(0, 5);
  EXPECT_EQ(seen(10001)->partyNickName, "三");
  server.change([](World& world) { EXPECT_EQ(world.player(10001).name, "三") << "to friends too"; });
}

TEST_F(Profiles, FillAlbumsFromThePhotoStore) {
  EXPECT_EQ(upload(rt::bytesOf("GIF89a")), "");
  // Only the opening bytes of a JPEG, so looking at the signature is not enough.
  EXPECT_EQ(upload(rt::bytesOf("\xFF\xD8\xFF")), "") << "a damaged one";
  const std::string url = upload(jpeg());
  ASSERT_NE(url, "");
  // Another host, a real address with a letter too many, a path that climbs out of the photo
  // folder, and the folder itself.
  for (const std::string& other : {std::string("http://other.example/photo/a.jpg"), url + "x",
                                   files.heads() + "/photo/../world.db", files.heads() + "/photo/"}) {
    EXPECT_NE(add(other), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) << other;
  }
  // The same address may be added again and again; each time makes an entry, and the ninth is over
  // the limit.
  for (int i = 0; i < 8; ++i) EXPECT_EQ(add(url), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK);
  EXPECT_EQ(add(url), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OVER_MAX_HEADIMG_NUM);

  const auto album = seen(10001)->headImg;
  ASSERT_THAT(album.items, SizeIs(8));
  // 0 means that no cover is chosen; adding photos does not choose one.
  EXPECT_EQ(album.curHeadImgId, 0u);
  const std::uint32_t id = album.items[3].id;
  EXPECT_EQ(asks(&CSPersonalInfoUnion::setPhotoReq, {.id = id}, &CSPersonalInfoUnion::setPhotoRsp)->curId,
            id);
  EXPECT_EQ(asks(&CSPersonalInfoUnion::setPhotoReq, {.id = 99}, &CSPersonalInfoUnion::setPhotoRsp)->result,
            cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INCORRECT_IMG_ID);
  EXPECT_EQ(seen(10001)->headImg.curHeadImgId, id);
  // Called twice: the first call deletes the photo, the second must find its id gone.
  const auto without = [&] {
    return *asks(&CSPersonalInfoUnion::delPhotoReq, {.id = id}, &CSPersonalInfoUnion::delPhotoRsp);
  };
  const auto left = without();
  EXPECT_THAT(left.headImg.items, SizeIs(7));
  EXPECT_EQ(left.headImg.curHeadImgId, 0u) << "there is no cover now";
  EXPECT_EQ(without().result, cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_NONEXIST_ID);
}

TEST_F(Profiles, TakePhotosFromGamesOnly) {
  // The last colon stands before the port, so port 8080 gives ":8080".
  const std::string door = files.heads().substr(files.heads().rfind(':'));
  // The port for heads must turn away both the route and the upload, whatever host name it is
  // called by.
  for (const std::string& guess :
       {files.heads(), "http://localhost" + door, "http://AbCdEfGhJk.localhost" + door}) {
    EXPECT_EQ(fetch(guess + "/GetRoute?UIN=10001&type=json&version=2").status, 404) << guess;
    EXPECT_EQ(fetch(guess + kUpload, jpeg()).status, 404) << guess;
  }
}

TEST_F(Profiles, FindTheirPhotosAfterEveryStart) {
  ASSERT_EQ(add(upload(jpeg())), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK);
  // A second host on the same folder stands for a later start. The stored photo must then be given
  // out under the new host's address.
  const FileHost moved(dataFolder().parent_path(), [this](WebServer& web) { server.offer(web); });
  const std::string url = seen(10001)->headImg.items.at(0).url;
  EXPECT_TRUE(url.starts_with(moved.heads() + "/")) << url;
  EXPECT_TRUE(fetch(url).body == jpeg()) << url;
}

TEST_F(Profiles, OfNeighboursAreWorthALook) {
  int withPhotos = 0, neighbours = 0;
  for (const Person& person : people()) {
    const CSPersonalInfo info = *seen(person.uin);
    EXPECT_NE(info.signature, "") << person.name;
    // Genders count from one lower than sexes: gender 0 goes with sex 1.
    EXPECT_EQ(info.gender + 1, person.sex) << person.name;
    // Player 10001 gets the name first, so saving it is no change of name and the rest of the
    // person's profile is what is judged.
    server.change([&](World& world) { world.player(10001).name = person.name; });
    CSPersonalInfo same = info;
    same.partyNickName = person.name;
    EXPECT_EQ(change(same), cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) << person.name << " could not save it";
    for (const auto& photo : info.headImg.items) {
      const auto picture = rt::PictureData::decode(fetch(photo.url).body);
      ASSERT_TRUE(picture) << photo.url;
      EXPECT_EQ(picture->width(), 150);
      EXPECT_EQ(picture->height(), 220);
    }
    if (isNeighbour(person.uin)) ++neighbours, withPhotos += !info.headImg.items.empty();
  }
  // Exactly half have photos. Multiplying avoids rounding: 7 of 15 would pass as 15 / 2, but 14 is
  // not 15.
  EXPECT_EQ(withPhotos * 2, neighbours);
  const CSPersonalInfo everything = *seen(kEverything);
  EXPECT_THAT(everything.headImg.items, SizeIs(8));
  EXPECT_NE(everything.headImg.curHeadImgId, 0u);
  EXPECT_EQ(everything.hasChangedPartyNickName, 1u);
}

TEST_F(Profiles, TakeTheirSexFromTheFirstCharacter) {
  const auto tables = loadTables(dataFolder() / "tables");
  const auto& outfits = tables->avatar;
  const auto lady = std::ranges::find_if(outfits, [](const auto& outfit) {
    return outfit.isDefault && outfit.sex == cspkg::CS_CHARACTER_SEX_FEMALE;
  });
  // Guards the use of lady->id below.
  ASSERT_NE(lady, outfits.end());
  EXPECT_EQ(seen(10001)->gender, cspkg::CS_PERSONAL_INFO_GENDER_MALE);
  ASSERT_TRUE(answer(&cspkg::CSPkgBody::character, &cspkg::CSCharacterCmd::createCharacterReq,
                     {.sex = cspkg::CS_CHARACTER_SEX_FEMALE, .avatarId = lady->id},
                     &cspkg::CSCharacterCmd::createCharacterRsp));
  EXPECT_EQ(seen(10001)->gender, cspkg::CS_PERSONAL_INFO_GENDER_FEMALE);
}

}  // namespace
}  // namespace velora::sandbox
