#pragma once

// Little pictures for codes such as "[微笑]" in what players write.
//
//   text->setPictureSource(Emoticons::picture);
//   Emoticons::load(scope, [=] { text->setMarkup(Emoticons::markup(written, 18)); });
//
// Which code stands for which picture is told by res/face/face.xml: a picture file, a GIF that moves, or a
// clip of the shared packs.

#include <functional>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "runtime/display/DisplayObject.h"

namespace velora {

struct Emoticons {
  struct Icon {
    std::string code, address;
    bool hidden = false;  // no picker offers it
    std::function<Ref<rt::DisplayObject>()> show;
  };
  /// Empty until they have been loaded. Those whose pictures can't be had are left out.
  static const std::vector<Icon>& all();
  /// Calls once they are there, at once when they are already. Without them codes stay as they are written.
  static void load(Scope& scope, std::function<void()> done);

  /// Marked-up text that shows exactly `text`, with pictures of this height for its codes.
  static std::string markup(const std::string& text, int height);
  static Ref<rt::DisplayObject> picture(const std::string& source);
};

}  // namespace velora
