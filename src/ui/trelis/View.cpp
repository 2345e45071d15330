/*
 * Builds a tree of components from the XML of a layout. createView() sets the root's attributes on
 * the view itself, then createComps() makes each child, sets its attributes and goes down into its
 * own children; for the item templates of lists it hands over to repeat(), which calls it again
 * for each copy. Only when the tree stands do adoptComps(), the VIEW_CREATED event and
 * onCompCreated() follow, in that order.
 */
#include "ui/trelis/View.h"

#include <pugixml.hpp>

#include "base/Log.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Tags.h"

namespace velora::trelis {

namespace {

/// Each layout is parsed once.
const pugi::xml_node parsed(const Layout& layout) {
  // Keyed by the address of the XML text, not by what it says, so that text must stay in place.
  // Documents are never dropped, which keeps the nodes handed out valid.
  static std::unordered_map<const char*, std::unique_ptr<pugi::xml_document>> documents;
  auto& document = documents[layout.xml];
  if (!document) {
    document = std::make_unique<pugi::xml_document>();
    document->load_string(layout.xml);
  }
  return document->document_element();
}

bool isList(std::string_view tag) {
  return tag == "List" || tag == "FlingList" || tag == "NoticeFlingList" || tag == "DragFlingList";
}

/// "true" and "false" are meant as such; every other attribute is a text that the property converts.
Value valueOf(const pugi::xml_attribute& attribute) {
  const std::string_view text = attribute.value();
  if (text == "true") return true;
  if (text == "false") return false;
  return std::string(text);
}

}  // namespace

void View::createView(const Layout& layout) {
  const pugi::xml_node root = parsed(layout);
  const Ref<Component> self(this);
  // The root makes no component: this view is the root, and the name of its tag is not looked at.
  apply(root, self);
  for (const pugi::xml_node& child : root.children()) {
    if (auto component = createComps(child, layout)) add(component);
  }
  adoptComps();
  sendEvent(UIEvent::VIEW_CREATED.name);
  onCompCreated();
}

void View::apply(const pugi::xml_node& element, const Ref<Component>& component) {
  for (const pugi::xml_attribute& attribute : element.attributes()) {
    if (component->set(attribute.name(), valueOf(attribute))) continue;
    // Reached only when the component has no property of that name. Other unknown attributes are
    // passed over without a word.
    if (std::string_view(attribute.name()) != "var") continue;
    bind(attribute.value(), component);
    // A component with var="btn_ok" and no name so far can also be looked up as "btn_ok".
    if (component->name().empty()) component->setName(attribute.value());
  }
}

Ref<Component> View::createComps(const pugi::xml_node& element, const Layout& layout) {
  const std::string_view tag = element.name();
  Ref<Component> component;
  // The layout's own tags come before the built-in ones, and only they can be replaced through
  // ClassCast.
  for (const auto& [name, viewClass] : layout.customTags) {
    if (name == tag) component = App::classCast().applyClassCast(viewClass).make();
  }
  if (!component) {
    const Tag* known = findTag(tag);
    if (!known) {  // the layout compiler lets none through
      trace("layout ", layout.name, ": unknown tag ", tag);
      return nullptr;
    }
    component = known->make();
  }
  apply(element, component);
  for (const pugi::xml_node& child : element.children()) {
    const std::string_view name = child.attribute("name").value();
    // These names mean something only directly inside a list; elsewhere such a child is built like
    // any other.
    if (isList(tag) && (name == "render" || name == "frender")) {
      repeat(element, *component, child, layout);
    } else if (!isList(tag) || name != "fakeRender") {
      if (auto made = createComps(child, layout)) component->add(made);
    }
  }
  // Last, so that initItems() finds all the children in place, with their names and properties
  // set.
  if (auto* items = dynamic_cast<IItem*>(component.get())) items->initItems();
  return component;
}

void View::repeat(const pugi::xml_node& element, Component& list, const pugi::xml_node& render,
                  const Layout& layout) {
  // A missing attribute reads as 0, so a list that lacks repeatX or repeatY gets no copies.
  const int columns = element.attribute("repeatX").as_int(), rows = element.attribute("repeatY").as_int();
  const double spaceX = element.attribute("spaceX").as_int(), spaceY = element.attribute("spaceY").as_int();
  const bool triple = std::string_view(render.attribute("name").value()) == "frender";
  const auto place = [&](const char* name, int column, int row, bool onTop) {
    const Ref<Component> copy = createComps(render, layout);
    if (!copy) return;
    // Numbers run along the rows: with 3 columns, column 1 of row 2 is 1 + 2 * 3, "item7".
    copy->setName(name + std::to_string(column + row * columns));
    // Steps start from the template's own position: 50 wide with a spaceX of 10, column 2 lies 120
    // to the right of it.
    copy->setPosition(copy->x() + column * (spaceX + copy->width()),
                      copy->y() + row * (spaceY + copy->height()));
    // Items go on top in order. The others go in at the very bottom, so they lie below every item,
    // not just their own.
    list.addAt(copy, onTop ? list.count() : 0);
  };
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      place("item", column, row, true);
      if (!triple) continue;
      place("item_prev", column, row, false);
      place("item_next", column, row, false);
    }
  }
}

}  // namespace velora::trelis
