#pragma once

// The preview of a look: its still picture, or it showing itself off.

#include <functional>
#include <string>
#include <vector>

#include "actors/ActorAniData.h"

namespace velora {

class Avatar : public Counted {
 public:
  /// `id` names the look's pictures (ResID of its figure); `resID` is for the creator's own use.
  explicit Avatar(std::string id, int resID = 0) : id_(std::move(id)), resID_(resID) {}

  const std::string& avaID() const { return id_; }
  int resID() const { return resID_; }
  const Ref<rt::PictureData>& viewPicture() const { return viewPic_; }
  const ActionAniData& animationData() const { return aniData_; }

  /// The one that others show already, or a new one. It goes with the last who holds it.
  static Ref<Avatar> shared(const std::string& id);

  /// Each calls once what it loads is there; at once when it is at hand. Who may be gone by then guards the
  /// call.
  void loadViewPic(std::function<void(const Ref<Avatar>&)> done);
  void loadShowPack(std::function<void(const Ref<Avatar>&)> done);

  static std::string pictureOf(const std::string& id) { return "res/actor/" + id + ".png"; }

 private:
  std::string id_;
  int resID_;
  Ref<rt::PictureData> viewPic_;
  ActionAniData aniData_;
  bool hasShow_ = false;
  std::vector<std::function<void(const Ref<Avatar>&)>> waiting_;  // for the moving pictures
  Scope scope_;
};

}  // namespace velora
