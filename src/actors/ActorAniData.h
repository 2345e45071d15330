#pragma once

// The pictures of a look, read from its pack and shared by all who have it.
//
// For each action and each facing a pack holds a sheet with all figures side by side, and a frame table that
// cuts them out. The look's row in the table of figures says how many facings each action has.

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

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

  /// Reads a frame table. None when it is broken. A frame that reaches past the sheet is cut to it; a table
  /// without frames is a figure that shows nothing.
  static std::optional<ActionAniData> read(std::span<const std::uint8_t> table, Ref<rt::PictureData> sheet);
  /// The same from a pack by the sheet's name. What is missing or broken shows as a dark figure.
  static ActionAniData read(const rt::Pack& pack, const std::string& sheetName);
};

/// What is drawn for a row: an action, from the front (1) or from behind (2).
struct ActionFacing {
  std::string name;
  int facing = 1;
  auto operator<=>(const ActionFacing&) const = default;
};
std::vector<ActionFacing> actionsOf(const cspkg::CSResNPCAction& row);

/// All actions of a look. Each is read when somebody shows it, and shared for as long as somebody holds it.
class ActorAniData {
 public:
  ActorAniData(Ref<rt::Pack> pack, const cspkg::CSResNPCAction& row);
  /// None for an action that the row does not list.
  std::shared_ptr<const ActionAniData> getActionData(const ActionFacing& action) const;

 private:
  Ref<rt::Pack> pack_;
  std::string resID_;
  mutable std::map<ActionFacing, std::weak_ptr<const ActionAniData>> actions_;
};

}  // namespace velora
