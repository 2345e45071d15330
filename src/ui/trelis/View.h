#pragma once

// A component built from a layout: an XML element tree that names components, their nesting and their
// properties.
//
// Layouts stand as .xml files beside the code that uses them. The layout compiler checks each against the
// components' properties and writes its class: tiaojiu.xml becomes tiaojiuUI, with a typed member for every
// `var`. A screen derives from that class and wires its controls in onCompCreated(). What the framework
// itself does with a finished screen is done by then, so that nothing has to be called on from there.
//
//   <View width="360" height="200">
//     <Image url="png.common.kuang" width="360" height="200" sizeGrid="20,20,20,20"/>
//     <Button var="btn_ok" skin="png.common.btn_blue" label="确定" x="120" y="140"/>
//   </View>
//
// Document order is stacking order. A tag that is no component names another layout: <tong/> builds a tongUI.
// `var` binds a component to the member, `name` is for looking it up among its siblings.
//
// In the lists (List, FlingList, NoticeFlingList, DragFlingList) a child named "render" is built repeatX ×
// repeatY times, as item0, item1 and so on; "frender" three times for each, with item_prev and item_next
// below; "fakeRender" only shows a designer what will be there and is left out.

#include <typeindex>
#include <unordered_map>

#include "ui/trelis/Component.h"

namespace pugi {
class xml_node;
}

namespace velora::trelis {

/// Makes a component of one class.
struct ComponentClass {
  std::type_index type;
  Ref<Component> (*make)();
};
template <class T>
ComponentClass componentClass() {
  return {typeid(T), [] { return Ref<Component>(velora::make<T>()); }};
}

/// What the layout compiler writes for one layout.
struct Layout {
  const char* name;
  const char* xml;
  std::vector<std::pair<std::string_view, ComponentClass>> customTags;
};

/// Lets the game put a class of its own in place of a layout's, wherever its tag stands.
class ClassCast {
 public:
  ClassCast() {
    for (const auto& add : lasting()) add(*this);
  }
  template <class ViewClass, class RuntimeClass>
  void addClassCast() {
    static_assert(std::is_base_of_v<ViewClass, RuntimeClass> && !std::is_same_v<ViewClass, RuntimeClass>,
                  "a cast leads from a layout's class to one derived from it");
    casts_.insert_or_assign(typeid(ViewClass), componentClass<RuntimeClass>());
  }
  ComponentClass applyClassCast(const ComponentClass& viewClass) const {
    const auto cast = casts_.find(viewClass.type);
    return cast == casts_.end() ? viewClass : cast->second;
  }

 private:
  template <class ViewClass, class RuntimeClass>
  friend struct StandsFor;
  static std::vector<void (*)(ClassCast&)>& lasting() {
    static std::vector<void (*)(ClassCast&)> all;
    return all;
  }
  std::unordered_map<std::type_index, ComponentClass> casts_;
};

/// Does so in every game, by a line beside the class:
///
///   const trelis::StandsFor<BalanceUI, Balance> standsFor;
template <class ViewClass, class RuntimeClass>
struct StandsFor {
  StandsFor() {
    ClassCast::lasting().push_back([](ClassCast& casts) { casts.addClassCast<ViewClass, RuntimeClass>(); });
  }
};

class View : public Box {
 protected:
  /// Builds the tree, binds the members, then calls adoptComps() and onCompCreated().
  void createView(const Layout& layout);
  /// For the screen's own class: the whole tree exists and every member is bound.
  virtual void onCompCreated() {}
  /// The same for the framework's bases of screens, which do their part before the class does its own.
  virtual void adoptComps() {}
  /// Puts a component into the member of this name. Generated.
  virtual void bind(std::string_view /*var*/, const Ref<Component>& /*component*/) {}

 private:
  Ref<Component> createComps(const pugi::xml_node& element, const Layout& layout);
  void apply(const pugi::xml_node& element, const Ref<Component>& component);
  void repeat(const pugi::xml_node& element, Component& list, const pugi::xml_node& render,
              const Layout& layout);
};

}  // namespace velora::trelis
