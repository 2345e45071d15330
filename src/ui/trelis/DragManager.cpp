/*
 * Runs one drag at a time. doDrag() starts it and listens to the stage's pointer through the drag_
 * scope, moving the image with the finger. A release leads to drop(), which looks for a receiver
 * under the image, clears the state and sends the closing events.
 */
#include "ui/trelis/DragManager.h"

#include "ui/trelis/App.h"

namespace velora::trelis {

DragManager& App::drag() {
  return rt::the<DragManager>();
}

void DragManager::doDrag(const Ref<rt::DisplayObject>& dragInitiator, const Ref<rt::DisplayObject>& dragImage,
                         const Value& data) {
  drag_.end();
  initiator_ = dragInitiator;
  image_ = dragImage ? dragImage : dragInitiator;
  data_ = data;
  rt::Stage& stage = App::stage();
  if (image_ != initiator_) {
    const rt::Point at = initiator_->toStage({0, 0});
    image_->setPosition(at.x, at.y);
    stage.add(image_);
  }
  const auto inParent = [this](rt::Point at) {
    return image_->parent() ? image_->parent()->fromStage(at) : at;
  };
  // Where the finger holds the image, in its parent's units, so that it doesn't jump. Pointer at
  // 120, image at 100: 20 is kept, and a pointer at 150 puts the image at 130.
  grabbed_ = inParent(rt::Runtime::current().input().pointer()) - rt::Point{image_->x(), image_->y()};
  initiator_->send(DragEvent(DragEvent::DRAG_START, initiator_, data_));
  stage.pointer.listen(drag_, [this, inParent](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Release.name) return drop(event.stage);
    const rt::Rect inside{0, 0, App::stage().stageWidth(), App::stage().stageHeight()};
    if (event.stage.x <= 0 || event.stage.y <= 0 || !inside.contains(event.stage)) return;
    const rt::Point at = inParent(event.stage) - grabbed_;
    image_->setPosition(at.x, at.y);
  });
}

void DragManager::drop(rt::Point at) {
  drag_.end();
  image_->setVisible(false);  // to see what lies under it
  Ref<rt::DisplayObject> target(App::stage().hit(at));
  image_->setVisible(true);
  // The nearest ancestor that listens takes the drop; with none, only the completion is sent.
  while (target && !target->hears(DragEvent::DRAG_DROP.name))
    target = Ref<rt::DisplayObject>(target->parent());
  if (image_ != initiator_) image_->remove();
  // Emptied before the events go out, so that a handler may begin another drag.
  const Ref<rt::DisplayObject> initiator = std::exchange(initiator_, nullptr);
  image_ = nullptr;
  const Value data = std::exchange(data_, {});
  if (target) target->send(DragEvent(DragEvent::DRAG_DROP, initiator, data));
  initiator->send(DragEvent(DragEvent::DRAG_COMPLETE, initiator, data));
}

}  // namespace velora::trelis
