#pragma once

// The small box that shows a picture with a code in it and takes the code.

#include "features/login/PictureCodeUI.h"

namespace velora {

class PictureCode : public PictureCodeUI {
 public:
  std::function<void(const std::string& code)> onCode;
  std::function<void()> onRefresh, onCancel;

  void setPicture(const rt::Bytes& file);

 private:
  void onCompCreated() override;
};

}  // namespace velora
