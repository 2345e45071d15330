#pragma once

// A furnished club with people in it, for looking at the scene.

namespace velora {

/// Puts it on the stage. Without the server's tables it brings the few rows that it needs.
void showClubScene();

}  // namespace velora
