// Players' cards, albums and screenshots, as players use them.

#include <SDL_keycode.h>
#include <gmock/gmock.h>

#include <fstream>

#include "app/GameUser.h"
#include "features/friends/IFriendList.h"
#include "features/profile/CropEditor.h"
#include "features/profile/IPlayerCards.h"
#include "features/profile/IScreenPrinter.h"
#include "features/profile/PhotoAlbum.h"
#include "features/profile/codes.schema.h"
#include "runtime/text/InputField.h"
#include "tests/OtherPlayer.h"
#include "tests/Playing.h"
#include "ui/trelis/App.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using cspkg::CSPersonalInfoUnion;
using sandbox::GameServer;
using testing::SizeIs;

// The item in the bag that a change of name uses up.
constexpr std::uint32_t kCard = 12004;

// Looks at each change from up to three sides: what the game shows, what g_user holds, and what
// the world tells another player.
class Profile : public testing::Test {
 protected:
  // Needs a game that is in the club already. An ASSERT here ends only the helper, and the test
  // goes on.
  void openOwn(IPlayerCards::Page page = IPlayerCards::PROFILE) {
    g_playerCards->showOwnCard(page);
    game.settle();
    ASSERT_TRUE(game.control<rt::DisplayObject>("club_gerenxinxi"));
  }
  /// As a person types, in place of what stands there.
  void write(const char* name, const std::string& text) {
    auto* field = game.control<rt::InputField>(name);
    ASSERT_TRUE(field) << name;
    ASSERT_TRUE(field->editable()) << name;
    // Selecting everything first makes the typed text replace the old one instead of being added
    // to it.
    field->selectAll();
    field->type(text);
    game.pass(100);
  }
  void ok() {
    ASSERT_TRUE(game.tap("button_ok"));
    game.settle();
  }
  void press(int key, bool control = false) {
    game.runtime->input().setModifiers(control, false, false);
    game.runtime->input().keyDown(key);
    game.runtime->input().keyUp(key);
    // Released again, or the next key would still count as pressed together with control.
    game.runtime->input().setModifiers(false, false, false);
    game.pass(100);
  }
  cspkg::CSPersonalInfo seenByOthers(std::uint32_t uin) {
    // A player with a connection of its own asks the world, so the answer does not depend on what
    // the game believes. If the question fails, the result is an empty card, which equals no real
    // one.
    OtherPlayer other(*game.servers, 640320001);
    const auto seen = other.ask(&cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::getReq,
                                {.uin = wire::UInt64(0, uin)}, &CSPersonalInfoUnion::getRsp);
    return seen ? seen->info : cspkg::CSPersonalInfo();
  }
  // Goes by places on the stage and moves in a single step, for frames and selections that have no
  // name to drag by.
  void drag(rt::Point from, rt::Point to) {
    game.runtime->input().press(from);
    game.pass(100);
    game.runtime->input().move(to);
    game.pass(100);
    game.runtime->input().release(to);
    game.pass(200);
  }
  /// A photograph on the device, with a colour at the left and another at the right.
  std::string photograph(const char* name) {
    // The colours meet at x = 600, the middle. A part cut out around there shows by its colours
    // whether it was taken from the right place.
    const auto picture = rt::PictureData::create(1200, 800, 0xFFE03020, 1);
    picture->fill({600, 0, 600, 800}, 0xFF2040E0);
    const std::string file = (game.folder.path() / name).string();
    picture->savePng(file);
    return file;
  }
  std::vector<rt::Bytes> stored() {
    std::vector<rt::Bytes> pictures;
    const auto folder = game.folder.path() / "photo";
    // The folder appears with the first picture stored, so its absence means none. The order of
    // the files is not fixed, and tests that read the first one make sure that it is the only one.
    if (!std::filesystem::exists(folder)) return pictures;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      std::ifstream in(file.path(), std::ios::binary);
      pictures.emplace_back(std::istreambuf_iterator<char>(in), std::istreambuf_iterator<char>());
    }
    return pictures;
  }

  Playing game;
};

TEST_F(Profile, IsWrittenOnTheOwnCardAndSeenByOthers) {
  ASSERT_TRUE(game.enterClub("10001"));
  openOwn();
  ASSERT_TRUE(game.tap("btn_baocun"));  // as it stands there: no renaming
  EXPECT_TRUE(game.until([&] { return game.sees("保存成功"); }));
  game.settle();
  // A save closes the card, so it has to be opened again.
  openOwn();
  ASSERT_TRUE(game.tap("pic_qianminka"));
  EXPECT_TRUE(game.until([&] { return game.sees("本次修改昵称免费"); }));
  ok();
  // Emptied with a key, as a person would do it. The key goes to what has the focus, which is why
  // the focus is set first.
  write("label_mingzi", "x");
  game.runtime->stage().setFocus(game.control<rt::InputField>("label_mingzi"));
  press(SDLK_BACKSPACE);
  ASSERT_TRUE(game.tap("btn_baocun"));
  EXPECT_TRUE(game.until([&] { return game.sees("昵称不能为空"); }));
  ok();
  write("label_mingzi", "小 明");
  ASSERT_TRUE(game.tap("btn_baocun"));
  EXPECT_TRUE(game.until([&] { return game.sees("昵称不能包含空格"); }));
  ok();
  write("label_mingzi", "小明");
  write("label_nian", "1992");
  write("label_yue", "11");
  // November has 30 days. The impossible date is not refused: others see the 30th below.
  write("label_ri", "31");
  ASSERT_TRUE(game.tap("btn_meinv"));
  // Signs that have a meaning in markup have to come through saving, loading and showing as they
  // are.
  write("label_gerenqianming", "今晚<都>来 & 跳舞");
  ASSERT_TRUE(game.tap("btn_baocun"));
  EXPECT_TRUE(game.until([&] { return game.sees("保存成功"); }));
  game.settle();
  EXPECT_FALSE(game.control<rt::DisplayObject>("club_gerenxinxi")) << "the card has closed";
  EXPECT_EQ(g_friendList->getMyInfo()->name(), "小明") << "friends' bar and club show it at once";

  const auto seen = seenByOthers(10001);
  EXPECT_EQ(seen.partyNickName, "小明");
  EXPECT_EQ(seen.birthday, (cspkg::CSPersonalInfoBirthday{1992, 11, 30}));
  EXPECT_EQ(seen.gender, cspkg::CS_PERSONAL_INFO_GENDER_FEMALE);
  EXPECT_EQ(seen.signature, "今晚<都>来 & 跳舞");
  // The new servers know only what was kept in world.db, and the new game only what they tell it.
  // The line breaks in the checks below make sure that the name and the year end there.
  game.restartServers();
  ASSERT_TRUE(game.enterClub("10001"));
  openOwn();
  EXPECT_TRUE(game.sees("小明\n"));
  EXPECT_TRUE(game.sees("今晚<都>来 & 跳舞"));
  EXPECT_TRUE(game.sees("1992\n"));
}

TEST_F(Profile, PaysForALaterNameWhatTheWorldTakes) {
  ASSERT_TRUE(game.enterClub("66666"));
  // The game keeps its own count of cards and gold beside the world's. Both have to come to the
  // same numbers, and an item that is missing from the bag counts as 0.
  const auto agree = [&](std::uint32_t cards, std::int64_t gold) {
    const auto* held = InterfaceMgr::g_user->getBagItem(kCard);
    EXPECT_EQ(held ? held->number : 0, cards);
    EXPECT_EQ(InterfaceMgr::g_user->clubGold, gold);
    game.servers->game.change([&](sandbox::World& world) {
      EXPECT_EQ(world.player(66666).inBag(kCard), cards);
      EXPECT_EQ(world.player(66666).gold, gold);
    });
  };
  // The question tells how the new name will be paid for, so each call names the one it expects
  // before it agrees.
  const auto rename = [&](const std::string& question, const std::string& name) {
    openOwn();
    ASSERT_TRUE(game.tap("pic_qianminka"));
    ASSERT_TRUE(game.until([&] { return game.sees(question); }));
    ok();
    write("label_mingzi", name);
    ASSERT_TRUE(game.tap("btn_baocun"));
    ASSERT_TRUE(game.until([&] { return game.sees("保存成功"); }));
    game.settle();
  };
  // One card goes and four are left. The 666 gold stay untouched.
  rename("修改昵称需要使用【改名卡】", "一");
  agree(4, 666);
  // Taken from both sides, as the game decides by its own count which question to ask. With no
  // card left, the name costs 10 gold: 666 becomes 656.
  game.servers->game.change([](sandbox::World& world) { world.player(66666).takeFromBag(kCard, 4); });
  InterfaceMgr::g_user->removeFromBag(kCard, 4);
  rename("是否花费10金币直接改名？", "二");
  agree(0, 656);
}

TEST_F(Profile, LeavesAWayOnWhenASaveIsRefusedOrLost) {
  ASSERT_TRUE(game.enterClub("55555"));
  // Kept to show at the end that none of the three failed saves has changed anything in the world.
  const auto before = seenByOthers(55555);
  openOwn();
  write("label_gerenqianming", "新的签名");
  // A refusal has words of its own. An answer that cannot be read and none at all look the same to
  // the player.
  const std::pair<GameServer::Manner, const char*> troubles[] = {
      {GameServer::Manner::Failing, "保存失败"},
      {GameServer::Manner::Rubbish, "没有连上服务器"},
      {GameServer::Manner::Silent, "没有连上服务器"}};
  for (const auto& [manner, says] : troubles) {
    game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, manner);
    ASSERT_TRUE(game.tap("btn_baocun"));
    if (manner == GameServer::Manner::Silent) game.tap("btn_baocun");  // one save at a time
    // Twice the usual patience, as a save without an answer ends only when the game itself gives
    // up waiting.
    ASSERT_TRUE(game.until([&, says = says] { return game.sees(says); }, 120));
    game.settle();
    // Not every trouble has to come with a box, so one is closed only if it is there.
    if (game.control("button_ok")) ok();
    game.pass(5000);  // what is said in passing has gone
    EXPECT_TRUE(game.sees("新的签名")) << "what was written stays";
  }
  // Three saves and one look make four. Had the second tap on the button been sent too, it would
  // be five.
  EXPECT_EQ(game.servers->game.asked(cspkg::CS_CMD_PERSONAL_INFO), 4) << "with the look at the card";
  // Has to come before the next look from outside, which uses the same command and would get no
  // answer either.
  game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, GameServer::Manner::Answering);
  EXPECT_EQ(seenByOthers(55555), before);
  ASSERT_TRUE(game.tap("btn_baocun"));
  ASSERT_TRUE(game.until([&] { return game.sees("保存成功"); }));
  EXPECT_EQ(seenByOthers(55555).signature, "新的签名");
}

TEST_F(Profile, IsRightWhenWhatWasDoneIsNeverAnswered) {
  // The picture that the device hands over when the game asks for one.
  game.native.choice = photograph("a.png");
  ASSERT_TRUE(game.enterClub("66666"));
  openOwn();
  ASSERT_TRUE(game.tap("pic_qianminka"));
  ASSERT_TRUE(game.until([&] { return game.sees("修改昵称需要使用【改名卡】"); }));
  ok();
  write("label_mingzi", "没听见");
  // The world carries out what it is asked, but the answer is lost. The game has to find out that
  // it was done and must neither report a failure nor do it twice.
  game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, GameServer::Manner::Unheard);
  ASSERT_TRUE(game.tap("btn_baocun"));
  ASSERT_TRUE(game.until([&] { return game.sees("保存成功"); }, 120));
  game.settle();
  EXPECT_FALSE(game.control<rt::DisplayObject>("club_gerenxinxi"));
  // The world cannot be asked with this command for now, so the game's own data are checked here,
  // and compared with the world's at the end.
  EXPECT_EQ(InterfaceMgr::g_user->personInfo.partyNickName, "没听见");
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(kCard)->number, 4u) << "the world has taken one";

  PhotoAlbum& album = rt::the<PhotoAlbum>();
  const auto& photos = InterfaceMgr::g_user->personInfo.headImg;
  // The ids are copied because photos refers to the living list, which shrinks with the first
  // deletion. The album starts with eight, so 7 is the last place.
  const std::uint32_t first = photos.items[0].id, last = photos.items[7].id;
  album.sendDelPhoto(first);
  EXPECT_TRUE(game.until([&] { return photos.items.size() == 7; }, 120));
  album.sendSetCover(last);
  EXPECT_TRUE(game.until([&] { return photos.curHeadImgId == last; }, 120));
  album.uploadPhoto();
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_queding"); }));
  ASSERT_TRUE(game.tap("btn_queding"));
  EXPECT_TRUE(game.until([&] { return !game.control<CropEditor>("CropEditor"); }, 120));
  // Eight less one deleted and one uploaded: a photo sent twice would make nine.
  EXPECT_THAT(photos.items, SizeIs(8));
  game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, GameServer::Manner::Answering);
  // Answers arrive again, and now the album that the game has pieced together must be the one that
  // the world keeps.
  EXPECT_EQ(photos, seenByOthers(66666).headImg);
}

TEST_F(Profile, OfOthersIsThereToLookAt) {
  ASSERT_TRUE(game.enterClub("55555"));
  g_playerCards->showCard(640320003);
  ASSERT_TRUE(game.until([&] { return game.sees("草莓味的夏天"); }));
  game.settle();
  EXPECT_TRUE(game.sees("夏天就要喝加冰的草莓气泡水"));
  // What changes a card must not be there on somebody else's, and the signature can only be read.
  for (const char* own : {"btn_baocun", "btn_shangchuan", "btn_shangchuanzhaopian", "pic_qianminka"}) {
    EXPECT_FALSE(game.control<rt::DisplayObject>(own)) << own;
  }
  EXPECT_FALSE(game.control<rt::InputField>("label_gerenqianming")->editable());
  g_playerCards->showCard(640320004);
  ASSERT_TRUE(game.until([&] { return game.sees("话不多，酒不少。"); }));
  game.settle();
  EXPECT_FALSE(game.sees("草莓味的夏天")) << "there is one card at a time";
  // An account that the world does not know gets a message instead of a card.
  g_playerCards->showCard(77777);
  EXPECT_TRUE(game.until([&] { return game.sees("找不到这位玩家的资料"); }));
}

TEST_F(Profile, GetsThePortraitThatThePreviewShows) {
  game.native.choice = photograph("旅行.PNG");
  ASSERT_TRUE(game.enterClub("10001"));
  openOwn();
  // Left unsaved on purpose: the news of the upload reaches the open card and must not write over
  // it.
  write("label_gerenqianming", "还没写完");
  ASSERT_TRUE(game.tap("btn_shangchuan"));
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_queding"); }));
  drag({400, 240}, {440, 200});  // moves the frame by 40 to the right
  // Moves the frame by keys as well, so that the portrait depends on both ways of steering.
  for (int i = 0; i < 3; ++i) press(SDLK_LEFT);
  press(SDLK_UP, true);
  const auto* editor = game.control<CropEditor>("CropEditor");
  ASSERT_TRUE(editor);
  // A copy, since the editor and its picture are gone when the stored one is compared.
  const Ref<rt::PictureData> portrait = editor->portrait()->clone();
  // With one colour all over, the comparison below would also pass for a part cut from the wrong
  // place.
  EXPECT_NE(portrait->at(5, 100), portrait->at(140, 100)) << "the border of both colours lies in it";
  press(SDLK_RETURN);
  // The second press comes while the first save is under way. One photo in the album and one
  // stored file show that it did nothing.
  press(SDLK_RETURN);
  ASSERT_TRUE(game.until([&] { return !game.control<CropEditor>("CropEditor"); }));
  EXPECT_TRUE(game.until([&] { return game.sees("照片已存入相册"); }));
  game.settle();
  EXPECT_TRUE(game.sees("还没写完")) << "the album's news leave what is being written";

  const auto album = seenByOthers(10001).headImg;
  ASSERT_THAT(album.items, SizeIs(1));
  ASSERT_THAT(stored(), SizeIs(1));
  const auto arrived = rt::PictureData::decode(stored()[0]);
  ASSERT_TRUE(arrived && arrived->pixelWidth() == 150 && arrived->pixelHeight() == 220);
  for (const rt::Point at : {rt::Point{5, 100}, {140, 100}, {75, 5}, {75, 215}}) {
    // Compares the three colour channels one by one and leaves out the alpha. Each may be off by
    // 24 of 255, so 224 may arrive as anything from 200 to 248.
    for (const int shift : {0, 8, 16}) {
      EXPECT_NEAR(int(arrived->at(at.x, at.y) >> shift & 255), int(portrait->at(at.x, at.y) >> shift & 255),
                  24);
    }
  }
}

TEST_F(Profile, KeepsTheEditorOpenWhenAPictureCannotBeStored) {
  game.native.choice = photograph("a.png");
  ASSERT_TRUE(game.enterClub("10001"));
  openOwn();
  // A copy to go back to, as current() gives the one set of addresses that the running game uses.
  const Servers servers = Servers::current();
  ASSERT_TRUE(game.tap("btn_shangchuan"));
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_queding"); }));
  // The upload itself fails here. The next two tries get stuck further on: at the domain of the
  // photos, and then at the world, which does not answer. Each time the same button has to be
  // there for another try.
  Servers::current().photos = "http://127.0.0.1:1";
  ASSERT_TRUE(game.tap("btn_queding"));
  EXPECT_TRUE(game.until([&] { return game.sees("图片无法上传！"); }));
  Servers::current() = servers;
  Servers::current().photoDomain = "photos.example";
  ASSERT_TRUE(game.tap("btn_queding"));
  EXPECT_TRUE(game.until([&] { return game.sees("上传图片出错啦(网络)"); }));
  Servers::current() = servers;
  game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, GameServer::Manner::Silent);
  ASSERT_TRUE(game.tap("btn_queding"));
  EXPECT_TRUE(game.until([&] { return game.sees("图片上传失败"); }, 120));
  game.servers->game.behave(cspkg::CS_CMD_PERSONAL_INFO, GameServer::Manner::Answering);
  ASSERT_TRUE(game.tap("btn_queding"));
  EXPECT_TRUE(game.until([&] { return !game.control<CropEditor>("CropEditor"); }));
  // Four tries, but only the last has left a photo in the album.
  EXPECT_THAT(seenByOthers(10001).headImg.items, SizeIs(1));
}

TEST_F(Profile, LeavesAnotherEditorAloneWhenAPortraitArrivesLate) {
  game.native.choice = photograph("a.png");
  ASSERT_TRUE(game.enterClub("10001"));
  openOwn();
  ASSERT_TRUE(game.tap("btn_shangchuan"));
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_queding"); }));
  auto* first = game.control<CropEditor>("CropEditor");
  // Saves and closes at once, so the upload is still on its way when the next editor opens. The
  // pointer is not used after this.
  first->onSave();
  first->close();
  ASSERT_TRUE(game.tap("btn_shangchuan"));
  ASSERT_TRUE(game.until([&] { return InterfaceMgr::g_user->personInfo.headImg.items.size() == 1; }));
  game.settle();
  EXPECT_TRUE(game.control<CropEditor>("CropEditor"));
}

TEST_F(Profile, HasAnAlbumWithACover) {
  ASSERT_TRUE(game.enterClub("66666"));
  openOwn();
  // Eight photos fill the album, so the button leads to a message and not to the editor.
  ASSERT_TRUE(game.tap("btn_shangchuan"));
  EXPECT_TRUE(game.until([&] { return game.sees("相册已满，请先删除部分照片哦！"); }));
  ok();
  const auto before = seenByOthers(66666).headImg;
  const auto rest = [&](int cell) {
    const auto cells = game.control<rt::Container>("group_gerenxinxi");
    EXPECT_FALSE(cells) << "the album's page is shown";
    // Four cells in a row, 150 apart, with rows 144 apart: cell 1 is at 325, 160 and cell 5 at
    // 325, 304. Nothing is pressed, as the buttons of a photo show when the pointer rests on it.
    game.runtime->input().move({cell % 4 * 150 + 175.0, cell / 4 * 144 + 160.0});
    game.pass(300);
  };
  rest(0);
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_sheweifenmian")) << "it is the cover already";
  rest(1);
  ASSERT_TRUE(game.tap("btn_sheweifenmian"));
  // Asks the world each time, so the wait ends when the cover has changed there and not just on
  // the screen.
  EXPECT_TRUE(game.until([&] { return seenByOthers(66666).headImg.curHeadImgId != before.curHeadImgId; }));
  const std::uint32_t cover = seenByOthers(66666).headImg.curHeadImgId;
  game.settle();
  // The new cover has moved to the first place, so this deletes the cover itself, as the check of
  // the ids below confirms.
  rest(0);
  ASSERT_TRUE(game.tap("btn_shanchu"));
  ASSERT_TRUE(game.until([&] { return game.sees("确定要删除照片么？"); }));
  ok();
  EXPECT_TRUE(game.until([&] { return seenByOthers(66666).headImg.items.size() == 7; }));
  const auto left = seenByOthers(66666).headImg;
  // 0 stands for no cover: none of the seven photos left takes its place.
  EXPECT_EQ(left.curHeadImgId, 0u);
  for (const auto& photo : left.items) EXPECT_NE(photo.id, cover);
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_user->personInfo.headImg, left);
}

TEST_F(Profile, SharesAPartOfTheScreen) {
  ASSERT_TRUE(game.enterClub("55555"));
  openOwn();  // older screens get into the picture
  g_screenPrinter->printScreen();
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("club_jietutishi"); }));
  // This first choice is thrown away by the next button. Only the second may end up in the
  // picture.
  drag({500, 300}, {201, 101});
  ASSERT_TRUE(game.tap("btn_chongxinjietus"));
  drag({600, 320}, {301, 121});
  ASSERT_TRUE(game.tap("btn_fengxiangs"));
  EXPECT_FALSE(g_screenPrinter->isPrinting());
  ASSERT_TRUE(game.until([&] { return game.sees("图片已上传"); }));
  ASSERT_THAT(stored(), SizeIs(1));
  const auto shared = rt::PictureData::decode(stored()[0]);
  ASSERT_TRUE(shared);
  // Both ends belong to the selection: from 301 to 600 are 300 pixels, and from 121 to 320 are
  // 200. That it was drawn from the lower right to the upper left makes no difference.
  EXPECT_EQ(shared->pixelWidth(), 300);
  EXPECT_EQ(shared->pixelHeight(), 200);
  ok();

  g_screenPrinter->shareUI(10, 20, 300, 100, "一");
  // Asked for right after the first, and dropped rather than put off: even 2.5 seconds later there
  // are still two files, one from above and one from here.
  g_screenPrinter->shareUI(10, 20, 50, 50, "二");
  ASSERT_TRUE(game.until([&] { return stored().size() == 2; }));
  game.pass(2500);
  EXPECT_THAT(stored(), SizeIs(2)) << "the second one came too soon";
}

TEST_F(Profile, LeavesTheScreenshotModeAtAnyTime) {
  ASSERT_TRUE(game.enterClub("55555"));
  // Each way out is tried from a fresh start, which also shows that the one before has left
  // nothing behind that keeps the mode from starting.
  const auto start = [&] {
    g_screenPrinter->printScreen();
    ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("club_jietutishi"); }));
  };
  start();
  press(SDLK_a);
  press(SDLK_ESCAPE);
  EXPECT_FALSE(g_screenPrinter->isPrinting());
  EXPECT_FALSE(game.sees("退出Velora？")) << "the key was for the mode";
  start();
  // The stage keeps this size for the rest of the test, which decides the width of the last
  // picture.
  game.runtime->stage().fit(1280, 720);
  game.pass(100);
  EXPECT_FALSE(g_screenPrinter->isPrinting()) << "the frozen picture does not fit any more";
  start();
  ASSERT_TRUE(game.tap("btn_quxiaos"));
  EXPECT_FALSE(g_screenPrinter->isPrinting());
  start();
  // Pressed and released at the same place, so no area is drawn.
  game.tapAt({300, 300});
  ASSERT_TRUE(game.tap("btn_fengxiangs"));
  ASSERT_TRUE(game.until([&] { return stored().size() == 1; }));
  const auto shared = rt::PictureData::decode(stored()[0]);
  // The stage stays 480 units high, so 720 pixels make a scale of 1.5, and 1280 / 1.5 is 853 and a
  // bit.
  EXPECT_EQ(shared->pixelWidth(), 853) << "a tap takes the whole stage, a pixel for each unit";
  EXPECT_EQ(shared->pixelHeight(), 480);
}

}  // namespace
}  // namespace velora
