#pragma once

// An event that carries something. It can be sent on: a copy keeps what it says, and gets a target of its
// own.

#include "runtime/input/Event.h"
#include "ui/zk/Value.h"

namespace velora::zk {

class ObjectEvent : public rt::Event {
 public:
  explicit ObjectEvent(std::string_view type, Value data = {}, bool bubbles = false, bool cancelable = false)
      : Event(type, bubbles), data(std::move(data)), cancelable(cancelable) {}
  ObjectEvent(const ObjectEvent& other)
      : ObjectEvent(other.type(), other.data, other.bubbles(), other.cancelable) {}

  const Value data;
  const bool cancelable;

  /// For traces.
  std::string toString() const {
    return "[ObjectEvent type=\"" + std::string(type()) + "\" data=\"" + data.text() +
           "\" bubbles=" + (bubbles() ? "true" : "false") + " cancelable=" + (cancelable ? "true" : "false") +
           "]";
  }
};

}  // namespace velora::zk
