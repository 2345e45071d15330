#pragma once

// The layer of head-up displays, behind windows and dialogs. One is on display; each class has one, made when
// it is first asked for and kept.

#include <typeindex>
#include <unordered_map>

#include "ui/trelis/Screens.h"

namespace velora::trelis {

class HudManager : public Box {
 public:
  /// Makes the HUD of this class the current one, fits it to the stage and calls its onShow().
  template <class T>
  T& setCurHud() {
    auto& hud = huds_[typeid(T)];
    if (!hud) hud = velora::make<T>();
    const Ref<Hud> made = hud;
    show(made);
    return static_cast<T&>(*made);
  }
  Hud* getCurHud() const { return current_.get(); }
  /// None when it was never asked for.
  template <class T>
  T* getHud() const {
    const auto found = huds_.find(typeid(T));
    return found == huds_.end() ? nullptr : static_cast<T*>(found->second.get());
  }
  /// Puts a window into the current HUD, or takes it out again.
  void setViewToHud(const Ref<rt::DisplayObject>& window);
  void clearView(const Ref<rt::DisplayObject>& window);
  /// Whether something of the HUD can be seen under the pointer: an alpha of at least 128.
  bool hitTestAdv();

 protected:
  void createChildren() override;

 private:
  void show(const Ref<Hud>& hud);

  std::unordered_map<std::type_index, Ref<Hud>> huds_;
  Ref<Hud> current_;
};

}  // namespace velora::trelis
