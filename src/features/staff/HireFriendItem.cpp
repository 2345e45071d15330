/*
 * Fills the list of candidates and turns a tap into a hire. update() builds the rows and remembers
 * which candidate each cell shows, so that updateTime() can redraw them every second without
 * building the list again. A tap on a friend asks once, while a tap on an assistant first asks for
 * how long and then, if contracts are missing, whether to pay for them. Both ways end in
 * HireManager::hire(), which checks again before it sends anything.
 */
#include "features/staff/HireFriendItem.h"

#include <array>

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

// Indexed by the assistant's number less one, so assistant 1 shows level 10 and assistant 3 level
// 99.
constexpr std::array<int, StaffRules::kGrades> kLevels{10, 45, 99};  // of the assistants

std::string coloured(const std::string& text, const char* colour = "#a16f11") {
  // Names are typed by players, so they are escaped; otherwise a "<" in one would be read as
  // markup.
  return std::string("<font color='") + colour + "'>" + rt::escapeMarkup(text) + "</font>";
}

std::string contractName(std::uint32_t assistant) {
  const auto* row = ResManager::row<cspkg::CSResPackage>(StaffRules::contractOf(assistant));
  return row ? row->name : "";
}

}  // namespace

std::vector<HireFriendItem::Candidate> HireFriendItem::candidates() {
  std::vector<Candidate> all;
  // The assistants fill exactly the first kGrades places, highest number first. The sort below
  // relies on it: it starts behind them, because they have no buddy to compare.
  for (std::uint32_t grade = StaffRules::kGrades; grade > 0; --grade) all.push_back({.assistant = grade});
  for (const auto& buddy : g_friendList->getBuddiesInfo()) {
    if (buddy->uinKX != InterfaceMgr::g_user->userid) all.push_back({.buddy = buddy});
  }
  // Sorts by a pair in which free comes before hired and the level is negated. Free friends of
  // level 12 and 40 and a hired one of level 90 come out as 40, 12, 90. Levels are widened first,
  // since negating an unsigned one would wrap.
  std::ranges::stable_sort(all.begin() + StaffRules::kGrades, all.end(), {}, [](const Candidate& who) {
    return std::pair(who.buddy->isHired(), -std::int64_t{who.buddy->level});
  });
  return all;
}

void HireFriendItem::update() {
  // The map is keyed by cell, so the old entries must go before the cells are given out anew.
  shown_.clear();
  trelis::showRows<guyongchakanduixiangUI>(list_, candidates(),
                                           [this](guyongchakanduixiangUI& cell, const Candidate& who) {
                                             shown_[&cell] = who;
                                             draw(cell, who);
                                             cell.setClickHandler([this, who] { onTap(who); });
                                           });
}

void HireFriendItem::updateTime() {
  for (const auto& [cell, who] : shown_) draw(*cell, who);
}

void HireFriendItem::draw(guyongchakanduixiangUI& cell, const Candidate& who) const {
  // A candidate is a friend exactly when its assistant number is 0. The order of the test matters,
  // because an assistant's buddy is null.
  const bool isFriend = who.assistant == 0, isHired = isFriend && who.buddy->isHired();
  cell.image_bg_chaise->setVisible(!isHired);
  cell.image_bg_huise->setVisible(isHired);
  for (trelis::Component* mark :
       {(trelis::Component*)cell.label_biaoji.get(), (trelis::Component*)cell.label_yibeiguyong.get(),
        (trelis::Component*)cell.label_time.get()}) {
    mark->setVisible(isHired);
  }
  for (trelis::Component* part :
       {(trelis::Component*)cell.iamge_isNpc.get(), (trelis::Component*)cell.clip_gu.get(),
        (trelis::Component*)cell.label_num.get()}) {
    part->setVisible(!isFriend);
  }
  cell.name_1->setVisible(who.assistant == 1);
  cell.name_2->setVisible(who.assistant == 2);
  cell.name_3->setVisible(who.assistant == 3);
  cell.clip_dengji->setVisible(isFriend && who.buddy->nVipLv > 0);

  std::uint32_t comfort = 0;
  if (isFriend) {
    const BuddyInfo& buddy = *who.buddy;
    const auto* row = ResManager::row<cspkg::CSResHire>(static_cast<int>(buddy.level));
    comfort = row ? row->friendComfortAddition : 0;
    cell.label_name->setText(buddy.name());
    cell.label_dengji->setText("等级" + std::to_string(buddy.level));
    cell.icon_head->setDataSource(buddy.urlPortrait);
    // Frames count from 0 and levels from 1, so level 1 shows frame 0; the test keeps level 0 from
    // asking for frame -1.
    if (buddy.nVipLv > 0) cell.clip_dengji->setFrame(static_cast<int>(buddy.nVipLv) - 1);
    // Reckoned in signed 64 bits, so that a term that has run out gives a negative number and an
    // empty label, not a huge time.
    const std::int64_t left =
        std::int64_t{buddy.startEmployTime} + StaffRules::kTerm - TimeUtil::getServerSeconds();
    cell.label_time->setText(left < 0 ? "" : TimeUtil::UintToTime(static_cast<std::uint32_t>(left)));
  } else {
    comfort = StaffRules::comfortOf(who.assistant);
    cell.label_name->setText("");
    cell.label_dengji->setText("等级" + std::to_string(kLevels[who.assistant - 1]));
    cell.icon_head->setDataSource("res/actor/npc" + std::to_string(who.assistant) + ".png");
    // The frames run against the numbers: assistant 3 has frame 0 and assistant 1 frame 2.
    cell.clip_gu->setFrame(static_cast<int>(StaffRules::kGrades - who.assistant));
  }
  cell.label_shehua->setText("奢+" + std::to_string(HireManager::pointsOf(comfort)));
}

// --- hiring ---

void HireFriendItem::onTap(const Candidate& who) {
  if (!post_) return;
  if (who.buddy) {
    if (const Obstacle obstacle = HireManager::mayHire(who.buddy->uinKX)) return obstacle.tell();
    // The post and the friend are copied into the answer, so it still hires for the post that was
    // tapped if the list has moved on to another by then.
    return GameUtil::showUIYesNo(
        scope_, "您确定雇佣" + coloured(who.buddy->name()) + "?",
        [post = *post_, id = who.buddy->uinKX] { rt::the<HireManager>().hire(post, id); });
  }
  const std::string contract = coloured(contractName(who.assistant), "#ffe9a8");  // on a dark button
  // The order of these options is part of the reckoning in chooseTime(), which gets only the
  // index.
  GameUtil::showUIOption(
      scope_,
      {"12小时 需要" + contract + "x1", "24小时 需要" + contract + "x2", "48小时 需要" + contract + "x4"},
      [this, post = *post_, assistant = who.assistant](int choice) { chooseTime(post, assistant, choice); });
}

void HireFriendItem::chooseTime(int post, std::uint32_t assistant, int choice) {
  // Each longer term is a further block of kGrades ids. Assistant 2 is id 2 for the first choice,
  // 2 + 1 * 3 = 5 for the second and 8 for the third.
  const std::uint32_t id = assistant + static_cast<std::uint32_t>(choice) * StaffRules::kGrades;
  const auto contracts = HireManager::contractsFor(id);
  const auto hire = [post, id] { rt::the<HireManager>().hire(post, id); };
  // With enough contracts in the bag there is nothing to pay, so no second question is asked.
  if (contracts.missing == 0) return hire();
  const std::string price = std::to_string(contracts.price);
  const std::string missing =
      "物品不足，需要" + coloured(contractName(id)) + "x" + std::to_string(contracts.missing) + "！";
  GameUtil::showUIYesNo(scope_,
                        contracts.paperMoney ? missing + "<br/>是否花费" + price + "钞票直接雇佣？"
                                             : missing + "是否花费" + price + "金币直接雇佣？",
                        hire);
}

}  // namespace velora
