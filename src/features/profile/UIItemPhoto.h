#pragma once

// A photograph in the album of a player's card. It is shown large while the pointer rests on it; on the own
// card it can be made the cover, or deleted.

#include "features/profile/profile.schema.h"
#include "runtime/display/Picture.h"
#include "shell/legacy/LargePicture.h"
#include "ui/zk/BaseButton.h"
#include "ui/zk/ListItem.h"

namespace velora {

/// What the cell shows.
struct AlbumPhoto {
  cspkg::CSPersonalInfoHeadImgItem photo;
  bool isCover = false, canEdit = false;
  bool operator==(const AlbumPhoto&) const = default;
};

class UIItemPhoto : public zk::ListItem {
 public:
  void dispose() override;
  /// Takes the large view away.
  void onHidePhoto() { large_.hide(); }

 protected:
  void initView() override;
  void updateView() override;
  void setState(zk::MouseState state) override;
  void offStage() override;

 private:
  void onLoadCompleted(const Ref<rt::PictureData>& picture);
  void onDelPhoto();
  void onShowPhoto();

  std::string url_;  // of what is shown, or on its way
  Ref<rt::Picture> m_photo_;
  Ref<zk::BaseButton> btn_sheweifenmian_, btn_shanchu_;
  LargePicture large_;
  Scope loading_, asking_;
};

}  // namespace velora
