#pragma once

// What lies around a club: a large picture in tiles, of which those in view are loaded.

#include <map>

#include "base/Scope.h"
#include "runtime/display/Container.h"
#include "runtime/display/Picture.h"

namespace velora {

class Surroundings : public rt::Container {
 public:
  /// Those of a scene or a background item. The old ones stay until something of the new ones is there; a small
  /// picture of the middle stands in for the tiles until they are.
  void change(int number);
  /// To be told which part is seen, in its own units. What has come far out of view is let go.
  void look(const rt::Rect& part);
  /// Whether all tiles of a part have come.
  bool showsAll(const rt::Rect& part) const;

 private:
  using Place = std::pair<int, int>;  // column and row

  /// Whether all tiles in view have come.
  bool complete() const;
  void load(Place place);
  void put(const Ref<rt::PictureData>& data, rt::Point at, Ref<rt::Picture>& as, int index);

  int number_ = -1;
  bool old_ = false;  // what is shown belongs to former ones
  Ref<rt::Picture> middle_;
  std::map<Place, Ref<rt::Picture>> tiles_;  // none for one that has not come yet
  Scope loading_;
};

}  // namespace velora
