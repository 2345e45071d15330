/*
 * Loads a clip, then puts it on a layer and off again by timers that live in scope_. A missing
 * clip, the last showing and a call from outside all end in stop(), which calls `ended`; by that
 * the manager lets go of an effect it holds.
 */
#include "actors/GeneralEffect.h"

#include <filesystem>

#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"

namespace velora {

void GeneralEffect::loadRes(const std::string& res) {
  if (playDelay_ == 0) return load(res);
  rt::Runtime::current().timers().after(scope_, playDelay_, [this, res] { load(res); });
}

void GeneralEffect::load(const std::string& res) {
  MobileLoaderManager::getAppDomainLoader(scope_, res, [this, res](const Ref<rt::Pack>& pack) {
    const auto clip = rt::Clip::create(std::filesystem::path(res).stem().string(), pack);
    if (!clip) return stop();
    clip->setTakesPointer(false);
    clip->setChildrenTakePointer(false);
    picture_ = clip;
    show();
  });
}

void GeneralEffect::show() {
  if (playTimes_ <= 0) return stop();
  --playTimes_;
  layer_->add(picture_);
  rt::Timers& timers = rt::Runtime::current().timers();
  timers.after(scope_, delay_, [this, &timers] {
    if (playTimes_ == 0) return stop();
    picture_->remove();
    timers.after(scope_, waitTime_, [this] { show(); });
  });
}

void GeneralEffect::stop() {
  // Ended first, so that no timer or load still under way can bring the picture back.
  scope_.end();
  playTimes_ = 0;
  if (picture_) picture_->remove();
  picture_ = nullptr;
  if (const auto call = std::exchange(ended, nullptr)) call();  // may be the last that holds this one
}

void GeneralEffectMgr::hold(const std::shared_ptr<GeneralEffect>& effect) {
  effectVec_.push_back(effect);
  // A bare pointer, only to compare: a shared one would let the effect keep itself alive.
  effect->ended = [this, over = effect.get()] {
    std::erase_if(effectVec_, [over](const auto& each) { return each.get() == over; });
  };
}

void GeneralEffectMgr::reset() {
  // The list is emptied beforehand, since each stop() erases from effectVec_ during the loop.
  for (const auto& effect : std::exchange(effectVec_, {})) effect->stop();
}

}  // namespace velora
