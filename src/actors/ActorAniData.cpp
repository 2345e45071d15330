/*
 * Turns the sheets and frame tables of a look into animation data. ActorAniData lists the actions
 * of a row once, and getActionData fills an entry when it is asked for, so a sheet is read only
 * when it is needed. A table runs through Numbers, four for the head and eight for each frame, and
 * each frame is cut to the sheet. What cannot be read becomes a drawn dark figure, so a listed
 * action still gets data.
 */
#include "actors/ActorAniData.h"

#include <algorithm>

#include "base/Log.h"
#include "runtime/display/Shape.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

/// The actions that people in the club have, with their columns.
constexpr std::pair<const char*, std::uint32_t cspkg::CSResNPCAction::*> ACTION_NAME[] = {
    {"stand", &cspkg::CSResNPCAction::stand},     {"walk", &cspkg::CSResNPCAction::walk},
    {"dance_a", &cspkg::CSResNPCAction::dance_a}, {"dance_b", &cspkg::CSResNPCAction::dance_b},
    {"dance_c", &cspkg::CSResNPCAction::dance_c}, {"sit_a", &cspkg::CSResNPCAction::sit_a},
    {"sit_b", &cspkg::CSResNPCAction::sit_b},     {"dj", &cspkg::CSResNPCAction::dj},
    {"free", &cspkg::CSResNPCAction::free},       {"run", &cspkg::CSResNPCAction::run},
    {"attack", &cspkg::CSResNPCAction::attack},   {"beattack", &cspkg::CSResNPCAction::beattack},
    {"die", &cspkg::CSResNPCAction::die},         {"fear", &cspkg::CSResNPCAction::fear},
    {"talk", &cspkg::CSResNPCAction::talk},       {"stand_w", &cspkg::CSResNPCAction::stand_w},
    {"walk_w", &cspkg::CSResNPCAction::walk_w},   {"mixdrink", &cspkg::CSResNPCAction::mixdrink},
    {"free_dj", &cspkg::CSResNPCAction::free_dj}, {"stand_dj", &cspkg::CSResNPCAction::stand_dj},
};

/// Little-endian 32-bit numbers, as many as there are.
class Numbers {
 public:
  explicit Numbers(std::span<const std::uint8_t> bytes) : bytes_(bytes) {}
  std::size_t left() const { return bytes_.size() / 4; }
  // The caller checks left() first, as nothing here looks for the end of the span. The top byte is
  // made unsigned before the shift, because a promoted int shifted by 24 could reach its sign bit.
  int next() {
    const std::uint32_t value = bytes_[0] | bytes_[1] << 8 | bytes_[2] << 16 | std::uint32_t{bytes_[3]} << 24;
    bytes_ = bytes_.subspan(4);
    return static_cast<int>(value);
  }

 private:
  std::span<const std::uint8_t> bytes_;
};

/// Leaves of a frame what lies on the sheet, where it was.
void cutTo(const rt::PictureData& sheet, AnimationFrameData& frame) {
  // Clips the span from position to position + length to 0..end, and moves offset by what is lost
  // at the near side. Position -5, length 20, offset 3 and end 100 become position 0, length 15
  // and offset 8. A span wholly outside gets length 0. The sum is made in 64 bits so that large
  // table values cannot overflow, and position is written last because offset needs the old one.
  const auto cut = [](int& offset, int& length, int& position, double end) {
    const auto most = static_cast<std::int64_t>(end);
    const std::int64_t from = std::clamp<std::int64_t>(position, 0, most);
    const std::int64_t to = std::clamp<std::int64_t>(std::int64_t{position} + length, from, most);
    offset = static_cast<int>(offset + from - position);
    length = static_cast<int>(to - from);
    position = static_cast<int>(from);
  };
  cut(frame.offsetX, frame.width, frame.posX, sheet.width());
  cut(frame.offsetY, frame.height, frame.posY, sheet.height());
}

/// Somebody in the dark.
ActionAniData unknownFigure() {
  constexpr int kWidth = 36, kHeight = 86;
  const auto shape = make<rt::Shape>();
  const rt::Shape::Paint dark{.fill = 0x3A2748, .line = 2, .lineColour = 0xC58CFF};
  shape->roundRect({6, 34, 24, 51}, 10, dark);
  shape->ellipse({2, 2, 32, 34}, dark);
  // The feet are at the middle of the lower edge, here 18, 86.
  ActionAniData figure{
      .numFrames = 1, .bd = rt::PictureData::create(kWidth, kHeight), .hotPoint = {kWidth / 2, kHeight}};
  figure.bd->draw(*shape);
  figure.frameData = std::make_shared<const std::vector<AnimationFrameData>>(
      1, AnimationFrameData{.width = kWidth, .height = kHeight});
  return figure;
}

}  // namespace

std::optional<ActionAniData> ActionAniData::read(std::span<const std::uint8_t> table,
                                                 Ref<rt::PictureData> sheet) {
  constexpr std::size_t kHead = 4, kFrame = 8;  // numbers
  Numbers numbers(table);
  if (!sheet || numbers.left() < kHead) return std::nullopt;
  numbers.next();  // not used
  ActionAniData action;
  action.hotPoint.x = numbers.next();
  action.hotPoint.y = numbers.next();
  action.numFrames = numbers.next();
  // Dividing what is left, instead of multiplying the count, cannot overflow, and it refuses a
  // huge count before the vector is allocated. With 20 numbers left, 20 / 8 is 2, so a count of 3
  // is broken. Zero frames pass.
  if (action.numFrames < 0 || numbers.left() / kFrame < static_cast<std::size_t>(action.numFrames))
    return std::nullopt;
  std::vector<AnimationFrameData> frames(action.numFrames);
  for (AnimationFrameData& frame : frames) {
    // The order of this list is the order of the numbers in the table.
    for (int* field : {&frame.delay, &frame.stay, &frame.offsetX, &frame.offsetY, &frame.width, &frame.height,
                       &frame.posX, &frame.posY}) {
      *field = numbers.next();
    }
    // Has to come before the cut, which would turn a negative length into 0 and hide that the
    // table is broken.
    if (frame.width < 0 || frame.height < 0) return std::nullopt;
    cutTo(*sheet, frame);
  }
  action.frameData = std::make_shared<const std::vector<AnimationFrameData>>(std::move(frames));
  action.bd = std::move(sheet);
  return action;
}

ActionAniData ActionAniData::read(const rt::Pack& pack, const std::string& sheetName) {
  const auto table = pack.data(sheetName + "con");
  if (table) {
    // A missing sheet needs no check of its own, since the other read refuses a null one.
    if (auto action = read(*table, pack.picture(sheetName))) return *action;
  }
  trace("no figure ", sheetName);
  return unknownFigure();
}

std::vector<ActionFacing> actionsOf(const cspkg::CSResNPCAction& row) {
  std::vector<ActionFacing> all;
  for (const auto& [name, column] : ACTION_NAME) {
    // The column holds the number of facings: 2 gives facings 1 and 2, and 0 gives none.
    for (int facing = 1; facing <= static_cast<int>(row.*column); ++facing) all.push_back({name, facing});
  }
  return all;
}

ActorAniData::ActorAniData(Ref<rt::Pack> pack, const cspkg::CSResNPCAction& row)
    : pack_(std::move(pack)), resID_(row.ResID) {
  // Indexing leaves an empty weak pointer for each listed action. That is how getActionData tells
  // an action that is not read yet from one that the row does not have.
  for (const ActionFacing& action : actionsOf(row)) actions_[action];
}

std::shared_ptr<const ActionAniData> ActorAniData::getActionData(const ActionFacing& action) const {
  const auto found = actions_.find(action);
  if (found == actions_.end()) return nullptr;
  auto data = found->second.lock();
  if (!data) {
    const std::string sheet = resID_ + "_" + action.name + "_" + std::to_string(action.facing);
    data = std::make_shared<const ActionAniData>(ActionAniData::read(*pack_, sheet));
    // The data holds its own reference to the sheet by now.
    pack_->letGo(sheet);
    // Only a weak pointer is kept, so the map does not hold pictures in memory. After the last
    // holder has gone, the next call reads the sheet again.
    found->second = data;
  }
  return data;
}

}  // namespace velora
