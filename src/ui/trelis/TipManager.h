#pragma once

// Shows the tip of the component under the pointer, after a short wait and as long as it can be seen there.
//
// A tip is a marked-up text, or a Handler that puts something of its own into this layer.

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
  Scope waiting_;  // from the pointer's coming to its going
  Scope shown_;
};

}  // namespace velora::trelis
