#pragma once

// Says that the club has become larger.

#include "features/building/ExpendHomeUI.h"

namespace velora {

class ExpendHome : public ExpendHomeUI {
 public:
  /// The size of the room, such as "12x13".
  void updatePage(const std::string& rec) { label_size->setText(rec); }

 private:
  void onCompCreated() override {
    btn_ok->setClickHandler([this] { close(); });
  }
};

}  // namespace velora
