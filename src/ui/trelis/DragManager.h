#pragma once

// Drag and drop: a display object, or an image of it, follows the pointer until it is released over something
// that listens for a drop.

#include "runtime/Runtime.h"
#include "ui/trelis/Value.h"

namespace velora::trelis {

class DragEvent : public rt::Event {
 public:
  static constexpr rt::EventType<DragEvent> DRAG_START{"dragStart"};  // to the initiator
  static constexpr rt::EventType<DragEvent> DRAG_DROP{"dragDrop"};    // to what lies under the image
  static constexpr rt::EventType<DragEvent> DRAG_COMPLETE{
      "dragComplete"};  // to the initiator, after every drag

  DragEvent(rt::EventType<DragEvent> type, Ref<rt::DisplayObject> initiator, Value data)
      : Event(type.name), dragInitiator(std::move(initiator)), data(std::move(data)) {}
  Ref<rt::DisplayObject> dragInitiator;
  Value data;
};

class DragManager {
 public:
  /// Begins a drag; the pointer is down. Without an image the initiator itself moves.
  void doDrag(const Ref<rt::DisplayObject>& dragInitiator, const Ref<rt::DisplayObject>& dragImage = nullptr,
              const Value& data = {});

 private:
  void drop(rt::Point at);

  Ref<rt::DisplayObject> initiator_, image_;
  Value data_;
  rt::Point grabbed_;
  Scope drag_;
};

}  // namespace velora::trelis
