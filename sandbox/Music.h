#pragma once

// The club's music when there is no server that has some: short tunes, made up of a bass, chords and a beat.

#include <string>

namespace velora::sandbox {

/// The list, as the game reads it.
std::string musicList();
/// A tune as a sound file, or nothing for an id that the list doesn't have.
std::string track(const std::string& id);

}  // namespace velora::sandbox
