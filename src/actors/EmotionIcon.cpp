/*
 * Makes the bubble above a guest's head, with a picture in the place of one named child and a mark
 * for served or refused. The public constructors only choose the symbol and the picture's path;
 * the protected one does the work. A bubble with a picture stays hidden until the load has
 * succeeded or failed.
 */
#include "actors/EmotionIcon.h"

#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

using Picture = std::uint32_t cspkg::CSResWine::*;

// Gives an empty path when there is no drink or no row for its id and level. Nothing is loaded
// then, and the bubble is visible from the start.
std::string pictureOf(const std::optional<Actor::BuyWine>& wine, Picture size) {
  const auto* row = wine ? ResManager::row<cspkg::CSResWine>(wine->id, wine->level) : nullptr;
  return row ? "res/wine/" + std::to_string(row->*size) + ".png" : "";
}

}  // namespace

EmotionIcon::EmotionIcon(const std::optional<Actor::BuyWine>& wine, Status status)
    : EmotionIcon(kSmall, pictureOf(wine, &cspkg::CSResWine::resId2), status) {}

EmotionIcon::EmotionIcon(Emotion emotion)
    : EmotionIcon(kSmall, "res/icon/emotion/" + std::to_string(emotion) + ".png", Ordered) {}

BigEmotionIcon::BigEmotionIcon(const Actor::BuyWine& wine, Status status)
    : EmotionIcon({"pic_bubble2", "pic_icon"}, pictureOf(wine, &cspkg::CSResWine::resId1), status) {}

EmotionIcon::EmotionIcon(const Bubble& look, const std::string& picture, Status status)
    : HeadIcon(look.symbol) {
  auto* bubble = dynamic_cast<rt::Container*>(getRes().get());
  if (!bubble) return;
  const auto show = [bubble](std::string_view name, bool visible) {
    if (rt::DisplayObject* part = bubble->child(name)) part->setVisible(visible);
  };
  show(look.frame, false);
  show("pic_good", status == Served);
  show("pic_bad", status == Refused);
  const rt::DisplayObject* frame = bubble->child(look.frame);
  if (frame && !picture.empty()) {
    bubble->setVisible(false);  // until it has its drink
    MobileLoaderManager::getBitmapLoader(scope_, picture, [bubble, frame](const Ref<rt::PictureData>& data) {
      bubble->setVisible(true);
      const auto drink = make<rt::Picture>(data);
      drink->setPosition(frame->x(), frame->y());
      drink->setWidth(frame->width());
      drink->setHeight(frame->height());
      // Goes in at the index of the hidden frame, so parts that lay over the frame also lie over
      // the drink.
      bubble->addAt(drink, bubble->indexOf(frame));
    });
    MobileLoaderManager::onFailed(scope_, picture, [bubble] { bubble->setVisible(true); });
  }
  constexpr int kTime = 2000;
  if (status == Refused) return;
  // The time runs from the making of the icon, not from the arrival of its picture.
  rt::Runtime::current().timers().after(scope_, kTime, [this] { getActor()->removeHeadIcon(); });
}

}  // namespace velora
