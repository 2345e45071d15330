/*
 * Lays an invisible area over a worker and unfolds a tip beside it while the pointer is on that
 * area. The tip clip is created at the first roll-over and kept, so later ones only place it anew
 * and play it from frame 1. What belongs to a single showing, its frame handlers and the loading
 * of the portrait, hangs on shown_, which ends at roll-out; scope_ holds the pointer handlers for
 * the whole life of the object.
 */
#include "features/staff/HireTip.h"

#include <algorithm>
#include <array>

#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"

namespace velora {

HireTip::HireTip(const Ref<Actor>& worker, HireInfo who) : worker_(worker), who_(std::move(who)) {
  const auto shape = make<rt::Shape>();
  // Fully transparent: the shape is there only to give the area a size that the pointer can hit.
  shape->rect({-29, -115, 58, 122}, {.fillAlpha = 0});
  area_->add(shape);
  worker_->addWrapper(area_);
  area_->on(scope_, rt::PointerEvent::RollOver, [this] { show(); });
  area_->on(scope_, rt::PointerEvent::RollOut, [this] {
    shown_.end();
    if (tip_) tip_->remove();
  });
}

HireTip::~HireTip() {
  // worker_ is a counted reference, so the actor still exists here to give the wrapper back.
  worker_->delWrapper(area_);
  if (tip_) tip_->remove();
}

void HireTip::show() {
  if (!tip_) tip_ = rt::Clip::create("wnd_guyongtips");
  auto* unfolding = tip_ ? tip_->child<rt::Clip>("tipsdonghua") : nullptr;
  if (!unfolding) return;
  tip_->setTakesPointer(false);
  tip_->setChildrenTakePointer(false);
  // The tip comes forward alone: the area would take the taps of signs beside the worker.
  GameMap& map = *InterfaceMgr::g_map;
  map.layerWrapperObject().add(tip_);
  const rt::Point feet{worker_->getWrapper()->x(), worker_->getWrapper()->y()};
  rt::Point place = feet + rt::Point{-35, -172};
  tip_->setPosition(place.x, place.y);
  // Unfolded it has to be seen whole, below the HUD or beside it.
  constexpr double kBelowHud = 92, kWidth = 146;
  const double scale = map.scale();
  // Covered is in stage pixels, the position in map units: a tip 30 pixels too high at scale 2
  // goes down by 15. As it would then cover the worker, it also moves to his right.
  if (const double covered = kBelowHud - tip_->toStage({}).y; covered > 0) {
    place = {feet.x + 35, place.y + covered / scale};
  }
  tip_->setPosition(place.x, place.y);
  const double left = tip_->toStage({}).x,
               room = rt::Runtime::current().stage().stageWidth() - kWidth * scale;
  // Keeps the tip between the stage's left and right edge. At scale 1 on a stage 960 wide room is
  // 814, so a tip at 900 moves left by 86. The inner max keeps clamp's bounds in order on a stage
  // narrower than the tip.
  tip_->setX(place.x + (std::clamp(left, 0.0, std::max(0.0, room)) - left) / scale);

  constexpr int kTime = 6, kPost = 13;
  constexpr std::array<const char*, StaffRules::kPosts> kPictures{"pic_dj", "pic_tiaojiushi", "pic_fuwuyuan",
                                                                  "pic_baoan", "pic_lingwu"};
  // The time is read as this frame is passed, so it is fresh at each unfolding.
  unfolding->onFrame(shown_, kTime, [this, unfolding] {
    auto* content = unfolding->child<rt::Container>("tipsneirong");
    auto* time = content ? content->child<rt::TextField>("label_guyongtime") : nullptr;
    if (time) time->setText(TimeUtil::UintToTime(who_.secondsLeft()));
  });
  unfolding->onFrame(shown_, kPost, [this, unfolding, kPictures] {
    for (int post = 0; post < StaffRules::kPosts; ++post) {
      if (rt::DisplayObject* picture = unfolding->child(kPictures[post])) {
        picture->setVisible(post == who_.jobType);
      }
    }
    unfolding->stop();
  });
  showPortrait();
  unfolding->gotoAndPlay(1);
}

void HireTip::showPortrait() {
  auto* unfolding = tip_->child<rt::Clip>("tipsdonghua");
  auto* frame = unfolding->child<rt::Container>("touxiang");
  rt::DisplayObject* place = frame ? frame->child("pic_touxiang") : nullptr;
  // The placeholder is hidden once the portrait is in, so its visibility tells whether to load. If
  // the pointer left too early, the next showing tries again.
  if (!place || !place->visible()) return;  // it has the portrait
  MobileLoaderManager::getBitmapLoader(shown_, who_.urlPortrait(),
                                       [frame, place](const Ref<rt::PictureData>& data) {
                                         const auto portrait = make<rt::Picture>(data);
                                         portrait->setPosition(place->x(), place->y());
                                         portrait->setWidth(place->width());
                                         portrait->setHeight(place->height());
                                         place->setVisible(false);
                                         frame->add(portrait);
                                       });
}

}  // namespace velora
