/*
 * Each time the window comes on stage it copies the manager's notices and builds a card and a page
 * button for each. Scrolling or tapping a page button moves the list, and its Change event leads
 * to showCurrent, which marks the middle notice as seen and redraws the buttons. Cards, buttons
 * and notices_ share one index, while the list's page index is one lower.
 */
#include "features/messages/NoticeWindow.h"

#include <ctime>

#include "app/TimeUtil.h"
#include "features/messages/gonggaoitemUI.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

// The server's clock read in the device's time zone. tm_year counts from 1900 and tm_mon from 0,
// so 124 and 0 give 2024年1月.
std::string today() {
  static constexpr const char* kDays[] = {"周日", "周一", "周二", "周三", "周四", "周五", "周六"};
  const std::time_t now = TimeUtil::getServerSeconds();
  std::tm local{};
  localtime_r(&now, &local);
  return std::to_string(local.tm_year + 1900) + "年" + std::to_string(local.tm_mon + 1) + "月" +
         std::to_string(local.tm_mday) + "日  " + kDays[local.tm_wday];
}

}  // namespace

void NoticeWindow::onCompCreated() {
  empty->label_what->setText("今天还没有新鲜事");
  list_notices->on(scope, rt::Event::Change, [this] { showCurrent(); });
}

void NoticeWindow::onStage() {
  NoticeWindowUI::onStage();
  label_date->setText(today());
  notices_ = rt::the<SysMessageMgr>().getAdsList();
  empty->setVisible(notices_.empty());
  makeCards();
}

void NoticeWindow::makeCards() {
  trelis::showRows<gonggaoitemUI>(*list_notices, notices_, [](gonggaoitemUI& card, const auto& notice) {
    card.pic_notice->setDataSource("res/news/" + std::to_string(notice.imagId) + ".jpg");
    // The address is captured by value, since the tap comes long after the loop's reference is
    // gone.
    card.setClickHandler([url = notice.url] {
      if (!url.empty()) rt::Runtime::current().native().openAddress("http://" + url);
    });
  });
  constexpr double kStep = 44;
  box_pages->removeAllChild();
  pages_.clear();
  for (int i = 0; i < static_cast<int>(notices_.size()); ++i) {
    pages_.push_back(make<gonggaoyeUI>());
    // current() adds one to the page index, so button 0 asks for page -1.
    pages_.back()->button_page->setClickHandler([this, i] { list_notices->setCurPageIndex(i - 1); });
    box_pages->addElement(pages_.back(), i * kStep, 0);
  }
  // Centres the row of buttons: three take 132, and half of what remains of kWidth lies on either
  // side.
  box_pages->setX((kWidth - kStep * static_cast<double>(notices_.size())) / 2);
  list_notices->setCurPageIndex(-1);
  showCurrent();
}

void NoticeWindow::showCurrent() {
  // With no notices current() is 0 and so is the size, which ends it here before notices_ is
  // indexed.
  if (current() >= static_cast<int>(notices_.size())) return;
  SysMessageMgr& manager = rt::the<SysMessageMgr>();
  // Marked before the loop, so that the current notice's own button already loses its pic_new.
  manager.setAdsClicked(notices_[current()].id);
  for (int i = 0; i < static_cast<int>(pages_.size()); ++i) {
    pages_[i]->button_page->setSelected(i == current());
    pages_[i]->pic_new->setVisible(!manager.isAdsClick(notices_[i].id));
  }
}

namespace {
const HudButton notices("button_gonggao", HudButton::windowAtOnce<NoticeWindow>());
const GameScreen window("Notice", GameScreen::window<NoticeWindow>());
}  // namespace

}  // namespace velora
