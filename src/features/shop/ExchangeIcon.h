#pragma once

// The sign over the trader once he has had his drink. It opens the exchange.

#include "actors/HeadIcon.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

class ExchangeIcon : public HeadIcon {
 public:
  ExchangeIcon() : HeadIcon("pic_duihuan") {
    constexpr double kAbove = 140;  // the feet
    if (const auto& sign = getRes()) sign->setPosition(-sign->width() / 2, -kAbove - sign->height() / 2);
  }
  void onClick() override {
    InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_EXCHANGE, [] {
      UIManager& ui = *InterfaceMgr::g_ui;
      if (!ui.getUI(UIDefines::UIID_EXCHANGE)) ui.showUI(UIDefines::UIID_EXCHANGE);
    });
  }
};

}  // namespace velora
