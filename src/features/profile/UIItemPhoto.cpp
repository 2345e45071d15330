/*
 * Shows one photograph of the album as a tile, with a large view under the pointer and buttons for
 * cover and deletion. updateView() starts a load when the address changes, onLoadCompleted() fits
 * the picture in, and the large view uses that same picture. What is visible depends on the mouse
 * state and on the cell's value together, so setState() runs when either changes.
 */
#include "features/profile/UIItemPhoto.h"

#include "core/MobileLoaderManager.h"
#include "features/profile/PhotoAlbum.h"
#include "runtime/net/WebAddress.h"
#include "shell/GameUtil.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

void UIItemPhoto::initView() {
  createSkin("item_xiangche");
  if (rt::DisplayObject* area = view().child("rect_xiangce")) {
    // Made clear and not hidden, since the area has to take the roll events below.
    area->setAlpha(0);
    area->on(scope, rt::PointerEvent::RollOver, [this] { onShowPhoto(); });
    area->on(scope, rt::PointerEvent::RollOut, [this] { onHidePhoto(); });
  }
  const auto button = [this](const char* name, auto tapped) {
    rt::DisplayObject* skin = view().child(name);
    if (skin) skin->setVisible(true);  // the button hides instead
    const auto made = zk::ButtonUtil::toButton(skin);
    // Press and click stop here, so that the tile beneath doesn't take them as its own.
    made->on(scope, rt::PointerEvent::Press, [](rt::PointerEvent& event) { event.stop(); });
    made->on(scope, rt::PointerEvent::Click, [tapped](rt::PointerEvent& event) {
      event.stop();
      tapped();
    });
    return made;
  };
  btn_sheweifenmian_ = button("btn_sheweifenmian", [this] {
    if (const auto* shown = value().as<AlbumPhoto>()) rt::the<PhotoAlbum>().sendSetCover(shown->photo.id);
  });
  btn_shanchu_ = button("btn_shanchu", [this] { onDelPhoto(); });
  // Comes last because setState() uses both buttons without checking them.
  setState(zk::MouseState::Up);
}

void UIItemPhoto::updateView() {
  const auto* shown = value().as<AlbumPhoto>();
  if (!shown) return;
  // Stands before the comparison of addresses: the cover or the right to edit can change while the
  // photograph stays the same.
  setState(mouseState());
  if (std::exchange(url_, shown->photo.url) == shown->photo.url) return;
  // Without this, a late picture of the former photograph could land in a tile that now shows
  // another.
  loading_.end();
  if (m_photo_) m_photo_->setData(nullptr);
  onHidePhoto();
  if (!rt::webAddress(url_)) return;
  MobileLoaderManager::getBitmapLoader(
      loading_, url_, [this](const Ref<rt::PictureData>& picture) { onLoadCompleted(picture); });
}

void UIItemPhoto::onLoadCompleted(const Ref<rt::PictureData>& picture) {
  rt::DisplayObject* area = view().child("rect_xiangce");
  if (!area) return;
  // Taking the area's index puts the picture just beneath it, and the area stays on top for the
  // pointer.
  if (!m_photo_) view().addAt(m_photo_ = make<rt::Picture>(), view().indexOf(area));
  // The width decides and the bottom is cut. In an area of 100 by 80, a picture of 400 by 600 gets
  // scale 0.25 and a window 320 high, so it fills the area; one of 400 by 200 shows whole, 50
  // high.
  const double scale = area->width() / picture->width();
  m_photo_->setData(picture);
  m_photo_->setWindow(rt::Rect{0, 0, picture->width(), std::min(picture->height(), area->height() / scale)});
  m_photo_->setScale(scale);
  m_photo_->setPosition(area->x(), area->y());
}

void UIItemPhoto::setState(zk::MouseState state) {
  const auto* shown = value().as<AlbumPhoto>();
  const auto set = [this](const char* name, bool visible) {
    if (rt::DisplayObject* part = view().child(name)) part->setVisible(visible);
  };
  const bool rests = state == zk::MouseState::Up || state == zk::MouseState::Disabled;
  set("pic_xuanzhongkuang", !rests);
  // A press leaves the buttons as they are, so that the one being pressed doesn't vanish before
  // its click.
  if (state == zk::MouseState::Down) return;
  const bool edits = !rests && shown && shown->canEdit;
  set("pic_fenmian", edits && shown->isCover);
  btn_sheweifenmian_->setVisible(edits && !shown->isCover);
  btn_shanchu_->setVisible(edits);
}

void UIItemPhoto::onDelPhoto() {
  const auto* shown = value().as<AlbumPhoto>();
  if (!shown) return;
  // The id is copied when the question is asked, so the answer concerns that photograph even if
  // the tile shows another by then.
  GameUtil::showUIYesNo(asking_, "确定要删除照片么？",
                        [id = shown->photo.id] { rt::the<PhotoAlbum>().sendDelPhoto(id); });
}

// --- the large view ---

void UIItemPhoto::onShowPhoto() {
  if (stage() && m_photo_ && m_photo_->data()) large_.show(*stage(), m_photo_->data(), boundsIn(*stage()));
}

// A tile taken off the stage may get no roll-out, so the large view is hidden here as well.
void UIItemPhoto::offStage() {
  onHidePhoto();
  ListItem::offStage();
}

void UIItemPhoto::dispose() {
  onHidePhoto();
  loading_.end();
  asking_.end();
}

}  // namespace velora
