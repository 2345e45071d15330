/*
 * Decides which one of three symbols hangs over a piece and turns taps and pointer moves into
 * actions. update() keeps the reported state and leads to show(), which swaps the symbol; the
 * other methods go by shown_. While time is running, an unseen area lies over the piece, and the
 * pointer entering it brings up the time left. Taps arrive by way of SignTaps and end in collect()
 * or repair(), which send the request.
 */
#include "club/BusinessIcons.h"

#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "runtime/Runtime.h"
#include "runtime/text/TextField.h"

namespace velora {

namespace {

// These names are symbol names, keys of icons_ and values of shown_ at once.
constexpr const char* kRepair = "pic_xiuli";
constexpr const char* kTimeLeft = "tips_jiaju";
constexpr const char* kCollect = "pic_shangyeshouqian";
// The display covers so much of the stage on the left and above.
constexpr double kHudLeft = 106, kHudAbove = 112;

bool clubRuns() {
  return InterfaceMgr::g_controller->state() == IController::NORMAL;
}

/// Feels the pointer only where the piece is seen: those beside it may have areas, too.
class PieceArea : public rt::Container {
 public:
  explicit PieceArea(const Furniture& piece) : piece_(piece) {}
  rt::DisplayObject* hitInside(rt::Point local, rt::Point stage, Cover& cover) override {
    // Asks the map which piece is seen at this point and compares addresses. Elsewhere the area
    // reports no hit.
    const bool isSeen = InterfaceMgr::g_map->getHitFurniture(stage).get() == &piece_;
    return isSeen ? Container::hitInside(local, stage, cover) : nullptr;
  }

 private:
  const Furniture& piece_;
};

}  // namespace

BusinessIcons::BusinessIcons(Furniture& piece) : piece_(piece) {
  rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) { onTap(tap); });
}

// Takes symbol and area off the piece, which therefore must outlive this object.
BusinessIcons::~BusinessIcons() {
  show("");
  watchPointer(false);
}

void BusinessIcons::update(const BusinessFrn& state) {
  if (!GameMap::isOwnClub()) return;
  state_ = state;
  const bool broken = state.status == BusinessFrn::BROKEN;
  // Damage is shown in every state of the club. Otherwise the new state is kept, but the symbol
  // stays as it was.
  if (!broken && !clubRuns()) return;
  const bool running = !broken && state.leftSeconds > 0;
  watchPointer(running);
  if (!running) {
    show(broken ? kRepair : kCollect);
  } else if (shown_ == kTimeLeft) {
    updateTimeLeft();
  } else {
    // Takes away a sign that no longer holds; the time left waits for the pointer.
    show("");
  }
}

void BusinessIcons::show(const std::string& symbol) {
  if (shown_ == symbol) return;
  if (const Ref<rt::Clip> before = shown_.empty() ? nullptr : icons_[shown_]) {
    piece_.delWrapper(before);
    // The tip may have been moved to the map's layer by showWhole, so it is removed from wherever
    // it hangs.
    before->remove();
  }
  shown_ = symbol;
  if (symbol.empty()) return;
  auto& icon = icons_[symbol];
  if (!icon) icon = rt::Clip::create(symbol);
  piece_.addWrapper(icon);
}

void BusinessIcons::watchPointer(bool watch) {
  // The area is being watched exactly while it has a parent, so a repeated call changes nothing.
  if (watch == (area_ && area_->parent())) return;
  if (!watch) return piece_.delWrapper(area_);
  // Nothing is set up yet in this case; a later update with time left tries again.
  if (!piece_.IsResLoaded()) return;  // it is as large as the piece
  if (!area_) {
    area_ = make<PieceArea>(piece_);
    area_->on(scope_, rt::PointerEvent::RollOver, [this] {
      // Asked again here, for the club may have changed its state since the area was put up.
      if (!GameMap::isOwnClub() || !clubRuns()) return;
      show(kTimeLeft);
      updateTimeLeft();
    });
    area_->on(scope_, rt::PointerEvent::RollOut, [this] {
      // Only the tip goes; a sign that took its place meanwhile stays.
      if (shown_ == kTimeLeft) show("");
    });
  }
  auto shape = make<rt::Shape>();
  shape->rect(piece_.localBounds(), {.fillAlpha = 0});
  area_->removeChildren();
  area_->add(shape);
  piece_.addWrapper(area_);
}

void BusinessIcons::updateTimeLeft() {
  const Ref<rt::Clip>& tip = icons_[kTimeLeft];
  if (!tip) return;
  tip->setTakesPointer(false);
  tip->setChildrenTakePointer(false);
  if (auto* text = tip->child<rt::TextField>("label_tips")) {
    text->setText("收钱时间：" + TimeUtil::UintToTime(static_cast<std::uint32_t>(state_.leftSeconds)) +
                  "\n消费价格: " + std::to_string(piece_.row().consumePrice) +
                  "/人\n当前收入: " + std::to_string(state_.income));
  }
  if (rt::DisplayObject* bar = tip->child("jdt_1")) {
    // Minutes become seconds, and at least 1 keeps the division from zero. With a period of 5 and
    // 125 seconds left the bar stands at 175 / 300, about 0.58.
    const double whole = std::max(1, state_.gatherPeriod * 60);
    bar->setScaleX(std::clamp((whole - state_.leftSeconds) / whole, 0.0, 1.0));
  }
  showWhole(*tip);
}

/// In front of what floats over other pieces, and where the display leaves it to be seen. Only the tip comes
/// forward: the area that feels the pointer would take the taps of signs beside the piece.
void BusinessIcons::showWhole(rt::DisplayObject& tip) {
  GameMap& map = *InterfaceMgr::g_map;
  map.layerWrapperObject().add(Ref<rt::DisplayObject>(&tip));
  const rt::Point over{piece_.getWrapper().x(), piece_.getWrapper().y()};
  // Back over the piece first, since the bounds measured next depend on it.
  tip.setPosition(over.x, over.y);
  const rt::Rect there = tip.rootMatrix().bounds(tip.localBounds());
  const rt::Stage& stage = rt::Runtime::current().stage();
  // To the right out of the display, to the left from the stage's edge. A tip from 80 to 180 on a
  // stage 800 wide moves by 26.
  const rt::Point shift{std::max(0.0, kHudLeft - there.x) + std::min(0.0, stage.stageWidth() - there.right()),
                        std::max(0.0, kHudAbove - there.y)};
  // The shift was measured on the stage, the position counts inside the scaled map: at a scale of
  // 0.5, 26 become 52.
  tip.setPosition(over.x + shift.x / map.scale(), over.y + shift.y / map.scale());
}

void BusinessIcons::onTap(SignTap& tap) {
  if (!GameMap::isOwnClub() || (shown_ != kCollect && shown_ != kRepair)) return;
  const auto& icon = icons_.at(shown_);
  // Which action it is gets decided when the tap is answered, by what is shown then.
  if (icon) tap.offer(*icon, [this] { shown_ == kCollect ? collect() : repair(); });
}

void BusinessIcons::collect() {
  // Without a request that went out the sign stays and can be tapped again.
  if (clubRuns() && InterfaceMgr::g_businessFrnMgr->sendGetMoney(piece_.getUID())) show("");
}

// Does not ask whether the club runs, since damage is also shown while it is being furnished. The
// sign goes at once, without waiting for an answer.
void BusinessIcons::repair() {
  show("");
  InterfaceMgr::g_businessFrnMgr->sendRepair(piece_.getUID());
}

}  // namespace velora
