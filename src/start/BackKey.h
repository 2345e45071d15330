#pragma once

namespace velora {

/// What Escape and a device's back key do first: taps the button that closes the front screen, be it a box, a
/// window, an older screen or the furnishing of the club. A box that only tells something is confirmed. False
/// when no such button can be reached, as behind the guide.
bool closeFrontScreen();

}  // namespace velora
