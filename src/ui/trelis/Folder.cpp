/*
 * Shows one of two groups of parts depending on open_, and keeps buttons and message badges in
 * line with it. initItems() collects the tagged parts through search(), and updateState() then
 * applies the state to them. A click goes through toggleState() and setStateOpen(), which ends in
 * updateState() too.
 */
#include "ui/trelis/Folder.h"

#include "ui/trelis/TimerManager.h"

namespace velora::trelis {

namespace {
constexpr int kMoving = 600;  // ms that the parts take
}

void Folder::initItems() {
  opened_.clear();
  closed_.clear();
  search(*this);
  updateState();
}

void Folder::search(const rt::Container& in) {
  for (const auto& child : in.children()) {
    const auto component = child.as<Component>();
    if (!component) continue;
    std::string tag = component->tag.text();
    // Tags match in any case; the cast to unsigned char is there because std::tolower is undefined
    // for negative values.
    for (char& c : tag) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    if (tag == "opened") opened_.push_back(component);
    if (tag == "closed") closed_.push_back(component);
    if (const auto button = child.as<Button>(); button && tag.starts_with("btn_")) {
      if (tag == "btn_open") openButton_ = button;
      if (tag == "btn_close") closeButton_ = button;
      if (tag == "btn_toggle") {
        toggleButton_ = button;
        button->setToggle(true);
      }
      if (tag == "btn_open" || tag == "btn_close" || tag == "btn_openandclose" || tag == "btn_toggle") {
        button->setClickHandler([this] { toggleState(); });
      }
    }
    // A nested Folder can itself be a part here, but its children are not searched.
    if (child.as<Box>() && !child.as<Folder>()) search(*component);
  }
}

void Folder::setStateOpen(bool open) {
  const bool other = open != open_;
  open_ = open;
  if (other) send(rt::Event(rt::Event::Change.name));
  // On the stage the update goes through the Later, elsewhere it is done at once. It runs even if
  // the state is the same.
  stage() ? stateChanged() : updateState();
}

void Folder::updateState() {
  if (toggleButton_) toggleButton_->setSelected(open_);
  if (openButton_) openButton_->setVisible(!open_);
  if (closeButton_) closeButton_->setVisible(open_);
  for (const auto& part : opened_) part->setVisible(open_);
  for (const auto& part : closed_) part->setVisible(!open_);

  auto* outside = child("box_msg_ouiter");
  auto* inside = child("box_msg");
  // Ends a wait still running from an earlier opening; without this, closing within 600 ms would
  // let the inner badge appear on a closed folder.
  insideBadge_.end();
  if (_hasMsg) {
    if (outside) outside->setVisible(!open_);
    if (inside && !open_) inside->setVisible(false);
    if (inside && open_) {
      insideBadge_ = App::timer().doOnce(
          scope, kMoving, [inside = Ref<rt::DisplayObject>(inside)] { inside->setVisible(true); });
    }
  } else if (outside && inside) {
    outside->setVisible(false);
    inside->setVisible(false);
  }
}

void Folder::setOpenGroupPosition(double x) {
  for (const auto& part : opened_) part->setX(x);
}

}  // namespace velora::trelis
