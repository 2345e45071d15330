#pragma once

// The pictures of a look, read from its pack and shared by all who have it.
//
// For each action and each facing a pack holds a sheet with all figures side by side, and a frame table that
// cuts them out. The look's row in the table of figures says how many facings each action has.

#include <map>
#include <memory>
#include <span>
#include <string>

#include "core/Animation.h"
#include "runtime/files/Pack.h"

namespace cspkg {
struct CSResNPCAction;
}

namespace velora {

struct ActionAniData {
  int numFrames = 0;
  Ref<rt::PictureData> bd;  // the sheet
  rt::Point hotPoint;       // the feet
  Animation::Frames frameData;

  /// Reads a frame table. None when it is broken, or cuts outside the sheet.
  static std::optional<ActionAniData> read(std::span<const std::uint8_t> table, Ref<rt::PictureData> sheet);
  /// The same from a pack by the sheet's name. What is missing or broken shows as a dark figure.
  static ActionAniData read(const rt::Pack& pack, const std::string& sheetName);
};

/// By action and facing: "walk1" is from the front, "walk2" from behind.
struct ActorAniData {
  std::map<std::string, ActionAniData> actions;

  const ActionAniData* getActionData(const std::string& key) const;
  static ActorAniData read(const rt::Pack& pack, const cspkg::CSResNPCAction& row);
};

/// An action and facing that a row lists.
struct ActionFacing {
  const char* name;
  int facing;
  std::string key() const { return name + std::to_string(facing); }
};
std::vector<ActionFacing> actionsOf(const cspkg::CSResNPCAction& row);

}  // namespace velora
