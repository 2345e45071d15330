#pragma once

// The older box with two or three options. Without a second option it only tells something. New code asks by
// GameUtil::showUIOption().

#include <array>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

class UIMsgBoxOption : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    dim();
    IUIModule::show(std::move(skin));
  }
  /// `chosen` gets the option, from 0. Both buttons close the box.
  void setContext(const std::array<std::string, 3>& options, std::function<void(int)> chosen) {
    static constexpr const char* kButtons[] = {"btn_danxuan1", "btn_danxuan2", "btn_danxuani3"};
    for (int i = 0; i < 3; ++i) {
      text("label_content" + std::to_string(i + 1)).setMarkup(options[i]);
      const bool offered = !options[1].empty() && !options[i].empty();
      control(kButtons[i]).setVisible(offered);
      if (offered) option_.addBtn(button(kButtons[i], {}));
    }
    option_.setSel(0);
    button("btn_queding", [this, chosen = std::move(chosen)] {
      if (chosen && option_.curIndex() >= 0) chosen(option_.curIndex());
      close();
    });
    closingButton("btn_quxiao", [this] { close(); });
  }

 private:
  UITabGroup option_;
};

}  // namespace velora
