#include "shell/showList.h"

#include <algorithm>

#include "app/InterfaceMgr.h"
#include "base/Attempt.h"
#include "runtime/Runtime.h"
#include "runtime/input/Back.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {
// In milliseconds.
constexpr int kLook = 100;      // how often those who wait look whether the way is free
constexpr int kOpening = 1000;  // a window may have to wait for the loading bar before it is on the stage
constexpr int kBriefly = 3000;
}  // namespace

void showList::setUIInArray(Show show, Stay stay, Turn turn) {
  const auto place = std::find_if(waiting_.begin(), waiting_.end(), [turn](const Entry& entry) {
    return turn == BeforeOthers && entry.turn == InTurn;
  });
  waiting_.insert(place, {std::move(show), stay, turn});
  showNext();
}

bool showList::isFree() const {
  if (showing_ || InterfaceMgr::g_controller->isBuilding()) return false;
  if (!trelis::App::dialog().shown().empty()) return false;  // a question, or a purchase
  // Older screens that ask something dim what lies behind them.
  if (InterfaceMgr::g_ui && InterfaceMgr::g_ui->getUI(UIDefines::UIID_MBTOP_BG)) return false;
  const auto box = box_.get();
  return !box || (!box->stage() && rt::Runtime::current().clock().now() >= shownAt_ + kOpening);
}

void showList::showNext() {
  while (!waiting_.empty() && isFree()) {
    const Entry next = std::move(waiting_.front());
    waiting_.pop_front();
    showing_ = true;
    attempt("a box", [&] { box_ = next.show(); });
    showing_ = false;
    shownAt_ = rt::Runtime::current().clock().now();
    closing_.end();
    seen_ = 0;
    if (next.stay == Briefly) {
      closing_ = rt::Runtime::current().timers().every(scope_, kLook, [this] { closeBox(); });
    }
  }
  if (waiting_.empty()) {
    looking_.end();
  } else if (!looking_) {
    looking_ = rt::Runtime::current().timers().every(scope_, kLook, [this] { showNext(); });
  }
}

/// Its time stands still while another window or a dialog covers it.
void showList::closeBox() {
  const auto box = box_.get().as<rt::Container>();
  const auto& dialogs = trelis::App::dialog().shown();
  const bool isCovered = box && (!box->stage() || (!dialogs.empty() && dialogs.back() != box));
  if (!isCovered) seen_ += kLook;
  if (box && seen_ < kBriefly) return;
  closing_.end();
  if (box) rt::goBack(*box);
}

}  // namespace velora
