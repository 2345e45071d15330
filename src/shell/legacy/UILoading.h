#pragma once

// The small busy box that is up while something is waited for.
//
//   if (const auto box = g_ui->showUI(UIDefines::UIID_PENDING)) box->setTips("连接中...");
//   g_ui->hideUI(UIDefines::UIID_PENDING);

#include "shell/legacy/IUIModule.h"

namespace velora {

class UILoading : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    setTips("");
    dim();
  }
  void setTips(const std::string& tips) override { text("label_content").setText(tips); }
};

}  // namespace velora
