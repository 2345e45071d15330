/*
 * Fills two boxes with spy news. Each public tell() boils one server answer, or the tutorial's
 * sum, down to a News, and the private tell() opens the box and writes its text, head and holy
 * water picture from that. The report of losses goes another way: pagesOf() turns the list into
 * finished pages of markup, report() stores them in the box, and turn() shows one at a time. So
 * pages_ has to be set before the first turn().
 */
#include "features/vampires/UISpyMsg.h"

#include "app/GameUser.h"
#include "features/friends/IFriendList.h"
#include "features/vampires/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/HeadPictures.h"
#include "shell/ShortName.h"
#include "ui/trelis/Wheel.h"

namespace velora {

namespace {

// The sample has code 2, so the third holy water text shows, with the first friend's head, or
// person 0 when the list of friends is empty.
const OlderScreen<UISpyMsg> result(UIDefines::UIID_SPY_MSG, [] {
  const auto& friends = g_friendList->getBuddiesInfo();
  UISpyMsg::tell(cspkg::CSSpyVampireRecycleRsp{.moneyAdded = 123'456, .recycleCode = 2},
                 {.uin = friends.empty() ? 0 : friends.front()->uinKX});
});
const OlderScreen<UISpyMsgBox> losses(UIDefines::UIID_SPY_MSGBOX, [] {
  std::vector<UISpyMsgBox::Loss> all;
  // Ten samples give two pages, of seven and three entries, and go through the four recycle codes
  // in turn.
  for (std::uint32_t i = 0; i < 10; ++i) {
    all.push_back(
        {.setterName = "夜店之王", .moneyStolen = 1234 * i, .recycleCode = i % 4, .moneyStolenOrg = 5000});
  }
  all[4].helperUin = wire::UInt64(0, 1);
  all[4].helperName = "小雨";
  UISpyMsgBox::report(all);
});

// The text goes in as it is, so names have to be escaped before they come here, as pagesOf() does.
std::string coloured(const char* colour, const std::string& text) {
  return std::string("<font color='") + colour + "'>" + text + "</font>";
}

}  // namespace

// --- what came of one spy ---

void UISpyMsg::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  text("label_tips").setWordWrap(true);
  for (const char* name : {"btn_queding", "btn_quxiao"}) closingButton(name, [this] { close(); });
}

void UISpyMsg::tell(const News& news) {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_SPY_MSG).as<UISpyMsg>();
  if (!box) return;
  const std::string money = coloured("#90ff00", std::to_string(news.money));
  // The sum is put at the end of the text, so each text has to end where a number can follow.
  // Without hasMoney it stands alone.
  box->text("label_tips").setMarkup(news.text + (news.hasMoney ? money : ""));
  box->control("pic_shiyongshengsui").setVisible(news.holyWater);
  // The player's own record comes from getMyInfo(), other people's from the list of friends.
  // Somebody who is not found there leaves the name empty.
  const bool own = news.person == InterfaceMgr::g_user->userid;
  const auto person = own ? g_friendList->getMyInfo() : g_friendList->getBuddyInfo(news.person);
  box->text("label_name").setText(person ? person->name() : "");
  HeadPictures::getPortrait({{news.person, Ref<rt::DisplayObject>(&box->control("pic_touxiang"))}});
}

void UISpyMsg::tell(const cspkg::CSSpyVampireRecycleRsp& recalled, const FriendClub& club) {
  constexpr const char* kTexts[] = {
      "好友使用了圣水道具\n你侥幸回收了间谍吸血鬼\n获得【钞票】",
      "好友使用了圣水道具\n你的吸血鬼好不容易逃了出来\n只获得钞票",
      "好友使用了圣水道具\n你的吸血鬼身负重伤，变回蝙蝠逃了出来\n只获得钞票",
      "好友使用了圣水道具\n你的吸血鬼被抓住并严刑拷打\n所有钞票都被没收了",
  };
  const std::uint32_t code = recalled.recycleCode;
  // The code comes from the server and is the index into kTexts, so a code of 4 or more shows no
  // box at all.
  if (code >= std::size(kTexts)) return;
  // Code 0 alone does not tell whether holy water was in use, so the club's time left decides:
  // code 0 with no time left gives the plain text, code 0 with time left gives kTexts[0]. A higher
  // code means holy water whatever the club says.
  const bool holyWater = code > 0 || club.holyLeftTime > 0;
  // The field is unsigned but can carry a negative sum: 4294967295 reads as -1 here and is shown
  // as 0, not as four billion.
  const bool isLoss = static_cast<std::int32_t>(recalled.moneyAdded) < 0;
  tell({.text = holyWater ? kTexts[code] : "成功回收吸血鬼\n获得【钞票】",
        .money = isLoss ? 0 : recalled.moneyAdded,
        .hasMoney = code != cspkg::CS_SPY_VAMPIRE_RECYCLE_0_PERCENT,
        .holyWater = holyWater,
        .person = club.uin});
}

void UISpyMsg::tell(const cspkg::CSSpyVampireKillRsp& confiscated) {
  const std::uint32_t setter = confiscated.setterUin.low();
  // A setter who is not among the friends has no record to show, so the player's own name and head
  // stand in.
  tell({.text = "成功赶走吸血鬼，获得【钞票】",
        .money = confiscated.moneyAdded,
        .person = g_friendList->getBuddyInfo(setter) ? setter : InterfaceMgr::g_user->userid});
}

// The answer is shown with the owner of the club being visited, who is the friend that was helped.
void UISpyMsg::tell(const cspkg::CSSpyVampireReportRsp& reported) {
  tell({.text = "成功帮好友赶走间谍吸血鬼\n获得【钞票】",
        .money = reported.moneyAdded,
        .person = g_visits->clubUinKX()});
}

void UISpyMsg::tellTutorial(std::uint32_t money) {
  tell({.text = "回收吸血鬼\n获得【钞票】", .money = money, .person = InterfaceMgr::g_user->userid});
}

// --- what the club has lost ---

std::vector<std::string> UISpyMsgBox::pagesOf(const std::vector<Loss>& losses) {
  // pagesOf() starts a new page before the entries 0, 7, 14 and so on. No losses give no pages.
  constexpr int kOnePage = 7;
  const auto name = [](const std::string& of) {
    return coloured("#ffcc00", rt::escapeMarkup(shortName(of)));
  };
  const auto money = [](const char* colour, std::uint32_t amount) {
    return coloured(colour, std::to_string(amount)) + "钞票\n";
  };
  struct Kind {
    const char *what, *loss;
  };
  constexpr Kind kKinds[] = {
      {"侥幸回收了间谍吸血鬼\n", "损失"},
      {"的间谍吸血鬼被圣水赶走了\n", "挽回一半收入，损失"},
      {"的间谍吸血鬼被圣水重伤，变成蝙蝠逃走了\n", "挽回大部分收入，损失"},
      {"的间谍吸血鬼被圣水重伤，严刑拷打了一番！\n", "挽回全部收入"},
  };
  std::vector<std::string> pages;
  int count = 0;
  for (const Loss& loss : losses) {
    std::string entry = name(loss.setterName);
    // A helper goes before the recycle code: once one is named, the code is not looked at and the
    // loss is shown as reported.
    if (loss.helperUin.low() > 0) {
      entry += "在你家放的间谍吸血鬼被" + name(loss.helperName) + "举报了！\n挽回一半收入，损失" +
               money("#ff6b6b", loss.moneyStolen);
    } else if (loss.recycleCode < std::size(kKinds)) {
      const Kind& kind = kKinds[loss.recycleCode];
      // With this code nothing was lost in the end, so the entry gives the original sum in green
      // instead of the stolen one in red.
      const bool wonBack = loss.recycleCode == cspkg::CS_SPY_VAMPIRE_RECYCLE_0_PERCENT;
      entry += std::string(kind.what) + kind.loss +
               (wonBack ? money("#90ff00", loss.moneyStolenOrg) : money("#ff6b6b", loss.moneyStolen));
    } else {
      // An unknown code is left out before count goes up, so it takes no place on a page and
      // cannot open an empty one.
      continue;
    }
    if (count++ % kOnePage == 0) pages.emplace_back();
    pages.back() += entry;
  }
  return pages;
}

void UISpyMsgBox::report(const std::vector<Loss>& losses) {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_SPY_MSGBOX).as<UISpyMsgBox>();
  if (!box) return;
  box->pages_ = pagesOf(losses);
  // Turning by 0 draws the current page. With an empty list turn() returns early and the label
  // stays as it was.
  box->turn(0);
}

void UISpyMsgBox::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  text("label_tips").setWordWrap(true);
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_shangyiye", [this] { turn(-1); });
  button("btn_xiayiye", [this] { turn(1); });
  // The wheel passes its notches on as pages, through the same limits as the buttons.
  trelis::onWheel(scope, *getRes(), [this](int notches) { turn(notches); });
}

void UISpyMsgBox::turn(int pages) {
  const int count = static_cast<int>(pages_.size());
  // A step that would leave the range is dropped whole, not shortened: from the first of three
  // pages, 3 forward does nothing, while 2 forward shows "3/3".
  if (page_ + pages < 0 || page_ + pages >= count) return;
  page_ += pages;
  text("label_tips").setMarkup(pages_[page_]);
  text("label_fenyeshop").setText(std::to_string(page_ + 1) + "/" + std::to_string(count));
}

}  // namespace velora
