#pragma once

// Cuts a portrait out of a photograph: the photograph lies in the middle of the dimmed stage, under a frame
// that the player moves and resizes, by pointer and keys. What the small preview shows is the portrait.

#include "features/profile/CropFrame.h"
#include "runtime/display/Picture.h"
#include "runtime/text/TextField.h"
#include "ui/trelis/Screens.h"

namespace velora {

class CropEditor : public trelis::Dialog {
 public:
  enum Tip { TIP_TIP = 1, TIP_FAULT };

  /// Covers the stage.
  static Ref<CropEditor> open(const Ref<rt::PictureData>& photo);

  /// The player is done. The editor stays until it is closed.
  std::function<void()> onSave;
  /// The portrait is on its way.
  bool saving = false;

  /// 150 × 220 pixels.
  const Ref<rt::PictureData>& portrait() const { return m_cutPhoto_->data(); }
  /// One line of marked-up text at the lower edge.
  void showTip(Tip kind, const std::string& text);

  /// What is shown of a picture, and at which scale: a large one is shrunk to the stage, one that would be
  /// smaller than a portrait gets margins.
  struct Fitted {
    Ref<rt::PictureData> picture;
    double scale = 1;
  };
  static Fitted fit(Ref<rt::PictureData> photo, rt::Point stage);

 protected:
  void createChildren() override;

 private:
  void showPhoto();
  void drawCutPhoto();
  void placeCut();
  void showMenu();
  void holdon(rt::PointerEvent& event);
  void onPointer(const rt::PointerEvent& event);
  void onKeyDown(rt::KeyEvent& event);
  void takeKeys();
  void placeTip();

  Ref<rt::PictureData> chosen_, frameArt_;
  CropFrame cut_;
  Ref<rt::DisplayObject> m_backGroud_, m_uiMenu_;
  Ref<rt::Picture> m_photo_, m_uiCut_, m_cutPhoto_, m_tip_;
  Ref<rt::Container> frame_;
  Ref<rt::TextField> m_tfTip_;
  rt::Point held_;  // of the frame, while it is dragged
  bool m_isInScale_ = false;
  Scope pointer_;  // while the pointer holds the frame
};

}  // namespace velora
