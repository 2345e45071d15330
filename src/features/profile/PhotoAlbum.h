#pragma once

// The player's album of photographs: adds, deletes, and chooses the cover.
//
// The album itself is a part of the own profile (GameUser::personInfo). After each change all who show it
// hear EventDef::UI_UPDATE_PERSONAL_INFO with that profile.

#include "features/profile/CropEditor.h"
#include "features/profile/PhotoUpload.h"
#include "features/profile/profile.schema.h"
#include "shell/Act.h"

namespace velora {

class PhotoAlbum {
 public:
  static constexpr int kQuality = 90;

  static bool isFull();
  /// Lets the player choose a picture on the device, cut a portrait out of it, and add that.
  void uploadPhoto();
  void onLoadPhoto(const Ref<rt::PictureData>& photo);

  void sendSetCover(std::uint32_t id);
  void sendDelPhoto(std::uint32_t id);

 private:
  using Editor = WeakRef<CropEditor>;
  void savePhoto(const Ref<CropEditor>& editor);
  void onStored(const PhotoUpload::Outcome& outcome, const Editor& editor);
  void sendSaveReq(const std::string& url, const Editor& editor);
  void onAdded(const Editor& editor);
  void onNotAdded(const Editor& editor, const std::string& why);
  static void tellChange();

  Busy changing_;
  Scope scope_;
};

}  // namespace velora
