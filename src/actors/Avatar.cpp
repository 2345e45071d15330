/*
 * Loads the still and the moving pictures of a look, and shares one object among those who show
 * it. Calls for the moving pictures queue in waiting_ behind a single request. Its arrival answers
 * them all and sets hasShow_; a failure drops them and leaves it unset, so a later call starts a
 * new request.
 */
#include "actors/Avatar.h"

#include <map>

#include "base/Attempt.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"

namespace velora {

void Avatar::loadViewPic(std::function<void(const Ref<Avatar>&)> done) {
  MobileLoaderManager::getBitmapLoader(scope_, pictureOf(id_),
                                       [this, done](const Ref<rt::PictureData>& picture) {
                                         viewPic_ = picture;
                                         done(Ref<Avatar>(this));
                                       });
}

void Avatar::loadShowPack(std::function<void(const Ref<Avatar>&)> done) {
  if (hasShow_) return done(Ref<Avatar>(this));
  waiting_.push_back(std::move(done));
  if (waiting_.size() > 1) return;
  const std::string file = "res/actor/" + id_ + ".pack";
  MobileLoaderManager::getAppDomainLoader(scope_, file, [this](const Ref<rt::Pack>& pack) {
    const Ref<Avatar> self(this);
    aniData_ = ActionAniData::read(*pack, id_ + "_show_1");
    hasShow_ = true;
    // The list is emptied before the calls are made, so one that asks again does not change the
    // list being walked.
    for (const auto& call : std::exchange(waiting_, {})) attempt("a figure", call, self);
  });
  MobileLoaderManager::onFailed(scope_, file, [this] { waiting_.clear(); });  // whoever asks next tries again
}

Ref<Avatar> Avatar::shared(const std::string& id) {
  struct Shown {
    std::map<std::string, WeakRef<Avatar>> all;
  };
  auto& all = rt::the<Shown>().all;
  // The map holds weak references, so it keeps no figure alive. Sweeping out the dead ones first
  // means that whatever is found below still exists.
  std::erase_if(all, [](const auto& each) { return each.second.expired(); });
  if (const auto shown = all.find(id); shown != all.end()) return shown->second.get();
  const auto made = make<Avatar>(id);
  all[id] = made;
  return made;
}

}  // namespace velora
