/*
 * Follows an outfit through two tables to its animation, loads that and sets it beside the
 * placeholder in the display list. Ending the load scope keeps an earlier load from arriving late.
 */
#include "shell/legacy/FigureAt.h"

#include "runtime/display/Container.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

constexpr rt::Point kFeet{75, 215};  // from the placeholder's corner

}  // namespace

void FigureAt::clear() {
  load_.end();
  avatar_ = nullptr;
  figure_->remove();
}

void FigureAt::show(rt::DisplayObject& place, std::uint32_t outfit) {
  const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  const auto* action = row ? ResManager::row<cspkg::CSResNPCAction>(row->actionId) : nullptr;
  // Compares the resource, so outfits that share one count as the same, even during loading.
  if (avatar_ && action && avatar_->avaID() == action->ResID) return;
  clear();
  if (!action) return;
  avatar_ = Avatar::shared(action->ResID);
  avatar_->loadShowPack(load_.guard(
      [this, room = WeakRef<rt::DisplayObject>(Ref<rt::DisplayObject>(&place))](const Ref<Avatar>& arrived) {
        // The placeholder may have gone or left its parent during the load.
        const auto place = room.get();
        if (!place || !place->parent()) return;
        const ActionAniData& data = arrived->animationData();
        figure_->setDataLoaded(data.hotPoint, data.numFrames, data.frameData, data.bd);
        figure_->setPosition(place->x() + kFeet.x, place->y() + kFeet.y);
        figure_->play(true);
        // Takes the placeholder's index, and so lies just beneath it.
        place->parent()->addAt(figure_, place->parent()->indexOf(place.get()));
      }));
}

}  // namespace velora
