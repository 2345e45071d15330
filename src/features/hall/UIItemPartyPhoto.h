#pragma once

// Somebody who is at a party now, with a photograph. It is shown large while the pointer rests on it; a tap
// opens their card, the button leads to them.

#include "runtime/display/Picture.h"
#include "shell/legacy/LargePicture.h"
#include "ui/zk/ListItem.h"

namespace velora {

class UIItemPartyPhoto : public zk::ListItem {
  void initView() override;
  void updateView() override;
  void offStage() override;
  void showPhoto(const Ref<rt::PictureData>& data);
  void goThere() const;

  std::string address_;
  Ref<rt::Picture> photo_;
  LargePicture large_;
  Scope loading_;
};

}  // namespace velora
