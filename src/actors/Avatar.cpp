#include "actors/Avatar.h"

#include "core/MobileLoaderManager.h"

namespace velora {

void Avatar::loadViewPic(std::function<void(const Ref<Avatar>&)> done) {
  MobileLoaderManager::getBitmapLoader(scope_, pictureOf(id_),
                                       [this, done](const Ref<rt::PictureData>& picture) {
                                         viewPic_ = picture;
                                         done(Ref<Avatar>(this));
                                       });
}

void Avatar::loadShowPack(std::function<void(const Ref<Avatar>&)> done) {
  MobileLoaderManager::getAppDomainLoader(scope_, "res/actor/" + id_ + ".pack",
                                          [this, done](const Ref<rt::Pack>& pack) {
                                            aniData_ = ActionAniData::read(*pack, id_ + "_show_1");
                                            done(Ref<Avatar>(this));
                                          });
}

}  // namespace velora
