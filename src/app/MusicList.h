#pragma once

// The tracks of the club's music, as the music list names them.

#include <string>
#include <vector>

namespace velora {

struct MusicDesc {
  std::string ResId;
  std::string ResDesc;  // its title

  /// Relative to the game's files.
  std::string Url() const { return "music/" + ResId + ".mp3"; }
  /// Whether the file is on this device.
  bool IsLoaded() const;
};

/// From an XML file: a "music" element for each track, with its "resId" and "title". An id that would lead
/// out of the music folder is left out.
std::vector<MusicDesc> readMusicList(const std::string& xml);

}  // namespace velora
