#pragma once

// The people of the club, for looking at them.

namespace velora {

/// Puts eight of them on the stage: standing, walking, dancing and sitting. Without the server's tables it
/// brings the few rows that it needs.
void showPeople();

}  // namespace velora
