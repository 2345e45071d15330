/*
 * Shows a player's membership in one window: a standing with a countdown, a growth bar, and two
 * columns of rights, one for the level held and one for a level to compare. The show method wires
 * the controls and ends in updateInfo, which refills the whole window whenever VIP_INFO_UPDATE
 * fires, while the second timer repeats only showStanding. The figures come from the user's
 * vipRights and the CSResVIPRights table, read afresh at each refresh. The two static text makers
 * work without an open window.
 */
#include "features/membership/UIVip.h"

#include <sstream>

#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MemberRights.h"
#include "app/Platform.h"
#include "app/TimeUtil.h"
#include "features/membership/MemberRules.h"
#include "shell/GameScreen.h"
#include "shell/WebPage.h"
#include "shell/legacy/PopUp.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

using Rules = MemberRules;

// Reads the user's rights at each call, so the callbacks below see the latest values and not those
// from when the window opened.
const cspkg::CSVIPRights& held() {
  return InterfaceMgr::g_user->vipRights;
}

/// The vampire after whose visit stars are giant, as the table counts them: from 1.
std::string vampire(std::uint32_t number) {
  // Row types count from 0 and the caller's numbers from 1: number 3 finds the row of type 2. A
  // number without a row gives an empty name.
  for (const auto& row : ResManager::rows<cspkg::CSResNeutralVampireAttr>()) {
    if (row.type + 1 == number) return row.name;
  }
  return "";
}

}  // namespace

void UIVip::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  for (const char* name : {"btn_kaitongvip", "btn_xufei"}) {
    button(name, [] {
      if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_BUY_VIP)) {
        InterfaceMgr::g_ui->showUI(UIDefines::UIID_BUY_VIP);
      }
    });
  }
  popUp(scope, button("btn_xiala", {}), control("group_tanchu"));
  // The controls for comparing carry the digit twice: level 3 is chosen with btn_vip33, while
  // btn_vip3 marks the level held in updateInfo.
  for (int level = 1; level <= Rules::kLevels; ++level) {
    const std::string number = std::to_string(level) + std::to_string(level);
    button("group_tanchu/btn_vip" + number, [this, level] {
      control("group_tanchu").setVisible(false);
      showLevel(level);
    });
  }
  const auto& sites = InterfaceMgr::g_config->config;
  button("group_vermoyouhui/btn_vermo", [&sites] { openPage(sites.payCentre, "/plexa/index.shtml"); });
  button("group_calixyouhu/btn_kaitongcalix", [&sites] { openPage(sites.payCentre, "/kxgame/index.shtml"); });
  const auto isOn = [](std::initializer_list<std::string_view> platforms) {
    return std::ranges::find(platforms, Platform::word) != platforms.end();
  };
  control("group_vermoyouhui").setVisible(isOn({"plexa", "amicor", "home"}));
  control("group_calixyouhu").setVisible(isOn({"kxgame", "ludexa"}));

  // The bar has to exist before updateInfo runs, from here or from an event, since that method
  // dereferences the optional without a check.
  growth_.emplace(Ref<rt::DisplayObject>(&control("jdt_vip")), UIBarview::Mode_Right);
  control("jdt_vip").setTakesPointer(true);
  // The text is made in the callback, so it has the growth of that moment.
  tip_.addTip(Ref<rt::DisplayObject>(&control("jdt_vip")),
              [this] { tip_.msg = "当前成长值:" + std::to_string(held().exp); });
  for (const char* name : {"label_dangqianjibiejieshao", "label_default1", "label_default2"}) {
    text(name).setWordWrap(true);
  }
  listen(scope, EventDef::VIP_INFO_UPDATE, [this] { updateInfo(); });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showStanding(); });
  updateInfo();
}

// The purchase window that can be opened from here goes away together with this one.
void UIVip::hide() {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_BUY_VIP);
  IUIModule::hide();
}

void UIVip::updateInfo() {
  const int level = static_cast<int>(held().level);
  growth_->update(held().exp, Rules::kMostGrowth);
  showStanding();
  for (int each = 1; each <= Rules::kLevels; ++each) {
    control("btn_vip" + std::to_string(each)).setVisible(each == level);
  }
  showRights("label_default1", level);
  // The second column starts with the next level to reach; at the highest level it repeats that
  // level, as min keeps it within kLevels.
  showLevel(std::min(level + 1, Rules::kLevels));
}

// Level 0 is offered the opening of a membership. A level whose finishedTime is 0 has lapsed: it
// gets the second picture and, like a running one, the renewal button.
void UIVip::showStanding() {
  const bool wasMember = held().level > 0;
  text("label_dangqianjibiejieshao").setText(standing(held(), TimeUtil::getServerSeconds()));
  control("pic_tipvip").setVisible(!wasMember);
  control("pic_tipvip2").setVisible(wasMember && held().finishedTime.value() == 0);
  control("btn_kaitongvip").setVisible(!wasMember);
  control("btn_xufei").setVisible(wasMember);
}

void UIVip::showLevel(int level) {
  for (int each = 1; each <= Rules::kLevels; ++each) {
    const std::string number = std::to_string(each) + std::to_string(each);
    control("btn_vip" + number).setVisible(each == level);
  }
  showRights("label_default2", level);
}

void UIVip::showRights(const char* column, int level) {
  std::string lines = getVipDesc(level);
  if (!lines.empty()) lines.pop_back();  // an empty line would be one too many
  text(column).setText(lines);
}

// Inside, held is the parameter and not the function above. Level 0 has to be tested before the
// end, because a player without a level whose end is 0 would otherwise be told that the membership
// has lapsed.
std::string UIVip::standing(const cspkg::CSVIPRights& held, std::int64_t now) {
  const auto until = static_cast<std::int64_t>(held.finishedTime.value());
  const std::string level = std::to_string(held.level), growth = std::to_string(held.exp);
  if (held.level == 0) {
    return "当前级别:      升级还需**天\n当前成长值:    成长速度:0成长值/天";
  }
  if (until == 0) {
    return "当前级别:VIP" + level + "    升级还需**天\n当前成长值:" + growth + "  成长速度:-" +
           std::to_string(Rules::kLossADay) + "成长值/天\n您的VIP已过期，再续费VIP可享受特权";
  }
  const auto* next = ResManager::row<cspkg::CSResVIPRights>(static_cast<int>(held.level) + 1);
  // Growth stops at a level with no next row and once the end is reached. Speed 0 also makes the
  // days below unknown.
  const std::uint32_t speed = next && until > now ? Rules::growthADay(held.type) : 0;
  std::string text = "当前级别:VIP" + level;
  if (next) {
    // Both conditions guard the arithmetic: speed is the divisor, and the unsigned difference
    // would wrap if the growth were already past the next level's. The days are rounded up: 25
    // missing at 10 a day gives (25 + 9) / 10 = 3.
    const bool isKnown = speed > 0 && next->exp >= held.exp;
    text +=
        "  升级还需" + (isKnown ? std::to_string((next->exp - held.exp + speed - 1) / speed) : "**") + "天";
  }
  text += "\n当前成长值:" + growth;
  if (held.type == Rules::Voucher) {
    text += "  当前VIP体验券,无成长值";
  } else if (held.exp == Rules::kMostGrowth) {
    text += "  成长速度:已达到最大值";
  } else {
    text += "  成长速度:" + std::to_string(speed) + "成长值/天";
  }
  if (until > now)
    text += "\n您的VIP还有" + TimeUtil::getFormatedCountDown(static_cast<double>(until - now), 1) + "到期";
  return text;
}

std::string UIVip::getVipDesc(int level) {
  const auto* row = ResManager::row<cspkg::CSResVIPRights>(level);
  if (!row) return "";
  std::ostringstream text;
  int number = 0;
  // Numbers the lines as they are written, so a right that the level lacks leaves no gap. The
  // newline after the last one is what showRights takes off.
  const auto line = [&](const auto&... parts) {
    text << ++number << ".";
    (text << ... << parts) << "\n";
  };
  line("尊贵VIP名称标识");
  line("派对内买酒数量上限+5");
  line("可以进入人数已满的派对房间");
  if (row->expansionLv) line("夜店扩建要求降低", row->expansionLv, "级");
  if (row->goldfurniture) line("所有金币家具的购买等级降低", row->goldfurniture, "级");
  if (row->dayGift) line("VIP多抽", row->dayGift, "次每日摇奖");
  if (row->maxScoreNum) line("每日点星星数量上限+", row->maxScoreNum);
  if (row->wineLv == 5) line("新增请人喝的纯热度酒郎姆可乐");
  if (row->wineLv == 6) line("新增请人喝的纯热度酒郎姆可乐、撞墙的哈维");
  if (row->closeFriend) line("亲密好友增加", row->closeFriend, "个");
  if (row->largeScore) line("巨型星星将在召唤了", vampire(row->largeScore), "之后出现");
  // The table holds hundredths: 150 reads as 1.5. Dividing by a floating-point number keeps the
  // fraction.
  if (row->doubleHotDegree) line("派对请酒加热度翻", row->doubleHotDegree / 100.0, "倍");
  if (row->maxMemberCount) line("创建派对房间最大人数直接增加到", row->maxMemberCount, "人");
  if (row->mixWineAtOnce) line("额外增加", row->mixWineAtOnce, "次瞬间调酒完成");
  return text.str();
}

namespace {
const OlderScreen<UIVip> screen(UIDefines::UIID_VIP);
}  // namespace

}  // namespace velora
