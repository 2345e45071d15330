#pragma once

// Shows the tip of the component under the pointer, after a short wait. A tip is a marked-up text, or a
// Handler that puts something of its own into this layer.

#include "runtime/text/TextField.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

class TipManager : public Box {
 public:
  void showTip(const Value& tip);
  void clear();
  void showDefaultTip(const std::string& text);

 protected:
  void createChildren() override;

 private:
  void place(rt::Point pointer);
  Scope shown_;
};

}  // namespace velora::trelis
