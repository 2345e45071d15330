/*
 * Shows a person at a party with name, city and photograph, which is loaded only when its address
 * changes. A new address first takes away the old picture and its loading; showPhoto() then puts
 * the new one under the area that takes the pointer.
 */
#include "features/hall/UIItemPartyPhoto.h"

#include "core/MobileLoaderManager.h"
#include "features/hall/Cities.h"
#include "features/party/room.schema.h"
#include "features/profile/IPlayerCards.h"
#include "runtime/display/Stage.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

using Person = rtppkg::CSRoomGetRandomPlayerItem;

void UIItemPartyPhoto::initView() {
  createSkin("item_liebiaozhaopian");
  rt::DisplayObject& area = *view().child("rect_zhaopian");
  area.on(scope, rt::PointerEvent::RollOver, [this] {
    // Nothing is enlarged before the photograph has come or while the item is off the stage.
    if (stage() && photo_) large_.show(*stage(), photo_->data(), boundsIn(*stage()));
  });
  area.on(scope, rt::PointerEvent::RollOut, [this] { large_.hide(); });
  area.on(scope, rt::PointerEvent::Click, [this] {
    if (const auto* who = value().as<Person>()) g_playerCards->showCard(who->uin);
  });
  view().child("label_chengshimingcheng")->on(scope, rt::PointerEvent::Click, [this] { goThere(); });
  zk::ButtonUtil::toButton(view().child("btn_dingwei"))->on(scope, rt::PointerEvent::Click, [this] {
    goThere();
  });
}

void UIItemPartyPhoto::goThere() const {
  if (const auto* who = value().as<Person>()) g_party->searchAndJoinParty(who->roomId);
}

void UIItemPartyPhoto::updateView() {
  const auto* who = value().as<Person>();
  if (!who) return;
  view().child<rt::TextField>("label_paiming")->setText(who->name);
  view()
      .child<rt::TextField>("label_chengshimingcheng")
      ->setText(Cities::shortNameOf(PartyCity::of(who->cityId)));
  // Stores the new address and compares the old one: if they are equal, the picture or its loading
  // is left alone.
  if (std::exchange(address_, who->imageUrl) == who->imageUrl) return;
  // Without this, a slow picture for the address before could still arrive and be shown for this
  // person.
  loading_.end();
  large_.hide();
  if (photo_) photo_->remove();
  photo_ = nullptr;
  if (address_.empty()) return;
  MobileLoaderManager::getBitmapLoader(loading_, address_,
                                       [this](const Ref<rt::PictureData>& data) { showPhoto(data); });
}

/// As wide as its place. What is lower than that is cut off.
void UIItemPartyPhoto::showPhoto(const Ref<rt::PictureData>& data) {
  const rt::DisplayObject& area = *view().child("rect_zhaopian");
  const double scale = area.width() / data->width();
  photo_ = make<rt::Picture>(data);
  photo_->setTakesPointer(false);
  // The window is measured in pixels of the photograph, before scaling. For an area of 100 x 80
  // and a photograph of 200 x 300 the scale is 0.5, the window 200 x 160, and what is seen 100 x
  // 80.
  photo_->setWindow(rt::Rect{0, 0, data->width(), std::min(data->height(), area.height() / scale)});
  photo_->setScale(scale);
  photo_->setPosition(area.x(), area.y());
  // Takes the index of the area, which moves up by one and so stays in front for the pointer.
  view().addAt(photo_, view().indexOf(&area));
}

void UIItemPartyPhoto::offStage() {
  // The large picture was given to the stage and not to this item, so it has to be hidden
  // separately.
  large_.hide();
  ListItem::offStage();
}

}  // namespace velora
