/*
 * Tells whether an object shows on the stage and which of two is drawn later, by walking up
 * through their parents.
 */
#include "runtime/display/Seen.h"

namespace velora::rt {

bool isShown(const DisplayObject& object) {
  const DisplayObject* hidden = &object;
  while (hidden && hidden->visible()) hidden = hidden->parent();
  return object.stage() && !hidden;
}

bool isInFrontOf(const DisplayObject& object, const DisplayObject& other) {
  // Climbs to the child of the nearest container that holds both; there, the order of children
  // decides.
  const DisplayObject* own = &object;
  while (own->parent() && !own->parent()->holds(&other)) own = own->parent();
  const Container* both = own->parent();
  if (!both || both == &other) return both;  // what is in it is drawn over it
  const DisplayObject* its = &other;
  while (its->parent() != both) its = its->parent();
  return both->indexOf(own) > both->indexOf(its);
}

}  // namespace velora::rt
