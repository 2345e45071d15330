#pragma once

// The screens of the game, one of each class.
//
//   InterfaceMgr::g_nuiDialog->showNUI<SelectGender>();
//   if (InterfaceMgr::g_nuiDialog->isShowNUI<SelectGender>()) ...
//
// A screen is built when it is first asked for and used again for as long as it is shown or somebody holds
// it. After that the next call builds a new one.

#include <typeindex>
#include <unordered_map>

#include "ui/trelis/Screens.h"

namespace velora {

class EzDialogController {
 public:
  template <class T>
  Ref<T> getNUI() {
    auto& kept = nuicache_[typeid(T)];
    if (auto screen = kept.get()) return screen.template as<T>();
    auto made = make<T>();
    nuicache_[typeid(T)] = Ref<trelis::Component>(made);  // making it may have made others
    return made;
  }
  /// Whether there is NO screen of this class at present: opening it has to build it first.
  template <class T>
  bool inUIinCache() const {
    const auto kept = nuicache_.find(typeid(T));
    return kept == nuicache_.end() || kept->second.expired();
  }

  template <class T>
  Ref<T> showNUI() {
    auto screen = getNUI<T>();
    screen->show();
    return screen;
  }
  /// The same.
  template <class T>
  Ref<T> popupNUI() {
    return showNUI<T>();
  }

  /// A window that a newer one covers does not count as shown.
  template <class T>
  bool isShowNUI() const {
    const auto kept = nuicache_.find(typeid(T));
    const auto screen = kept == nuicache_.end() ? Ref<trelis::Component>() : kept->second.get();
    return screen && screen->parent();
  }
  template <class T>
  void hideNUI() {
    if (isShowNUI<T>()) getNUI<T>()->close();
  }

 private:
  std::unordered_map<std::type_index, WeakRef<trelis::Component>> nuicache_;
};

}  // namespace velora
