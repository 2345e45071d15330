#pragma once

// The button above whoever sells a drink in a party room: which drink, how many cups are left, and for how
// long the player has to wait after the last one.

#include <functional>

#include "actors/HeadIcon.h"
#include "features/party/drinks.schema.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class SellWineIcon : public HeadIcon {
 public:
  using Buy = std::function<void(const rtppkg::CSPartyWine& wine)>;
  /// The party's owner sells, and is only told what is left: `buy` is for guests.
  SellWineIcon(std::string_view symbol, const rtppkg::CSPartyWine& wine, Buy buy);
  void onClick() override;

 private:
  void showCups();
  void showWine();
  void coolDown();

  const Buy buy_;
  rtppkg::CSPartyWine wine_;
  rt::Container* button_ = nullptr;
  std::optional<UIBarview> bar_;
  int wait_ = 0;  // seconds
  UITooltip tip_;
  Subscription waiting_;
};

}  // namespace velora
