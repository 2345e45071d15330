#pragma once

// Presents a special guest who starts to come.

#include "features/guests/UnlockCustomerUI.h"
#include "tables/figures.schema.h"

namespace velora {

class UnlockCustomer : public UnlockCustomerUI {
 public:
  /// Comes up when no other box is in its way.
  static void announce(const cspkg::CSResSpecialGuest& guest);

 private:
  void onCompCreated() override;
  void update(const cspkg::CSResSpecialGuest& guest, const cspkg::CSResNPCAction& figure);
};

}  // namespace velora
