#pragma once

// Takes pictures of the screen and shares them.
//
// A shared picture has one pixel for each unit of the stage, however large the window is. It holds the HUD
// and all screens that are open, but not the stars over guests.

#include "features/profile/IScreenPrinter.h"
#include "features/profile/PhotoUpload.h"
#include "features/profile/PrintMode.h"

namespace velora {

class ScreenPrinter : public IScreenPrinter {
 public:
  static constexpr int kQuality = 100;
  static constexpr int kShareLock = 2000;  // ms

  void printScreen() override;
  bool isPrinting() const override { return mode_.get() && mode_.get()->stage(); }
  void shareUI(double x, double y, double width, double height, const std::string& msg) override;
  /// Shares a picture from the web, with the game's sign in its corner.
  void sharePhoto(const std::string& photoUrl, const std::string& shareMsg);

  /// The whole stage.
  static Ref<rt::PictureData> snapshot();

 private:
  void share(const rt::PictureData& picture, const rt::Rect& part, const std::string& msg);
  static void completeHandler(const PhotoUpload::Outcome& outcome, const std::string& msg);

  WeakRef<PrintMode> mode_;
  Subscription m_hdrShare_;
  Scope scope_;
};

}  // namespace velora
