/*
 * Shows a figure's looping preview, scaled to the height of its place; the size is worked out
 * apart from the loading, so either may change alone.
 */
#include "features/shop/LookFigure.h"

#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const trelis::StandsFor<LookFigureUI, LookFigure> standsFor;

constexpr double kAbove = 148, kBelow = 12;  // the feet, of the tallest figure

}  // namespace

void LookFigure::onCompCreated() {
  animation_ = make<Animation>();
  stand->add(animation_);
  place();
}

void LookFigure::changeSize() {
  LookFigureUI::changeSize();
  place();
}

void LookFigure::place() {
  if (!stand) return;
  // At a height of 118 the scale is 118 / 160 = 0.7375, and the feet stand at 118 - 12 * 0.7375 =
  // 109.15.
  const double scale = height() / (kAbove + kBelow);
  stand->setScale(scale);
  stand->setPosition(width() / 2, height() - kBelow * scale);
}

void LookFigure::show(std::uint32_t figure) {
  const auto* row = figure ? ResManager::row<cspkg::CSResNPCAction>(figure) : nullptr;
  const std::string id = row ? row->ResID : "";
  if (preview_ && preview_->avaID() == id) return;
  // Ends the wait for the previous figure, whose late arrival would otherwise replace the new one.
  load_.end();
  animation_->setVisible(false);
  preview_ = id.empty() ? nullptr : Avatar::shared(id);
  if (!preview_) return;
  preview_->loadShowPack(load_.guard([this](const Ref<Avatar>& shown) {
    const ActionAniData& data = shown->animationData();
    animation_->setDataLoaded(data.hotPoint, data.numFrames, data.frameData, data.bd);
    animation_->play(true);
    animation_->setVisible(data.numFrames > 0);
  }));
}

}  // namespace velora
