/*
 * Shows one post and handles its button. show() is called with the current worker or null whenever
 * the hires change, and updateTime() only rewrites the time that is left. The button dismisses a
 * worker after a question, or calls the handler that the window has set for a vacant post.
 */
#include "features/staff/HireMainListItem.h"

#include <array>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/friends/IFriendList.h"
#include "features/staff/HireManager.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

const trelis::StandsFor<HireMainListItemUI, HireMainListItem> standsFor;

/// Frames of the pictures, by post. That of somebody at work follows that of the vacant post.
constexpr std::array<int, StaffRules::kPosts> kFigure{6, 8, 0, 2, 4}, kDescription{4, 1, 0, 2, 3};

}  // namespace

void HireMainListItem::show(int post, const HireInfo* worker) {
  post_ = post;
  // Keeps a copy and not the pointer, because the manager replaces its whole list of workers with
  // each answer.
  worker_ = worker ? std::optional(*worker) : std::nullopt;
  // Post 0 shows frame 6 while it is vacant and 7 once somebody works there.
  clip_guyong->setFrame(kFigure[post] + (worker ? 1 : 0));
  clip_miaoshu->setFrame(kDescription[post]);
  clip_miaoshu->setVisible(!worker);
  group_held->setVisible(worker != nullptr);
  label_guyongzhuangtai->setText(worker ? worker->knownName() : "未雇佣");
  button_guyong->setLabel(worker ? "解雇" : "雇佣");
  // Whether to hire or dismiss is decided at the tap, from the worker held then.
  button_guyong->setClickHandler([this] { worker_ ? dismiss() : chosen(); });
  if (!worker) return;
  icon_head->setDataSource(worker->urlPortrait());
  const auto buddy = g_friendList->getBuddyInfo(worker->uin());
  const int more = buddy && buddy->nSylexVip > 0 ? GDef::VIP_SYLEX_ADD : 0;
  label_shehua->setText("奢华度：+" + std::to_string(HireManager::pointsOf(worker->comfortAddition) + more));
  updateTime();
}

void HireMainListItem::updateTime() {
  if (worker_) label_time->setText(TimeUtil::UintToTime(worker_->secondsLeft()));
}

void HireMainListItem::dismiss() {
  if (const Obstacle obstacle = rt::the<HireManager>().mayDismiss(post_)) return obstacle.tell();
  const std::uint32_t cost = worker_->fireMoney;
  const std::string question =
      "您确定解雇<font color='#a16f11'>" + rt::escapeMarkup(worker_->knownName()) + "</font>?";
  const auto yes = [post = post_] { rt::the<HireManager>().dismiss(post); };
  if (cost == 0) return GameUtil::showUIYesNo(scope, question, yes);
  // The cost is widened before the minus sign: as an unsigned number, -500 would become
  // 4294966796.
  GameUtil::showMoneyUIYesNo(scope, question, -std::int64_t{cost}, yes);
}

}  // namespace velora
