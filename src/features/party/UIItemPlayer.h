#pragma once

// A guest in the list beside a party room.

#include "features/party/room.schema.h"
#include "shell/legacy/PictureAt.h"
#include "ui/zk/ListItem.h"

namespace velora {

class UIItemPlayer : public zk::ListItem {
 private:
  void initView() override;
  void updateView() override;

  const rtppkg::CSPlayer* player() const { return value().as<rtppkg::CSPlayer>(); }

  PictureAt head_;
  Scope taps_;
};

}  // namespace velora
