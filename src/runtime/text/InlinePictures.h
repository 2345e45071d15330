#pragma once

// The pictures in the lines of a text field. They are on the stage with the field, but are no children that
// anybody could take out of it.

#include <functional>
#include <string>

#include "runtime/display/Container.h"
#include "runtime/text/Markup.h"

namespace velora::rt {

class InlinePictures : public Container {
 public:
  /// Gives the picture for an img tag: anything that can be on the stage, or none.
  using Source = std::function<Ref<DisplayObject>(const std::string& source)>;

  /// Shows these. The first ones stay as they are for as long as they are what was shown before.
  void take(const std::vector<MarkedText::Picture>& asked, const Source& source);
  /// Puts the sizes that the pictures have in place of those asked for. One that is missing keeps the place
  /// of a letter.
  void measure(std::vector<MarkedText::Picture>& pictures, double letterSize) const;
  /// Places one by the middle of its left side.
  void place(int index, Point middle);
  void hide(int index);

  using Container::noticeEdits;
  using Container::paint;
  using Container::setStage;

 private:
  struct Item {
    MarkedText::Picture asked;
    Ref<DisplayObject> object;  // none when there is no such picture
    void fit() const;
  };
  std::vector<Item> items_;
};

}  // namespace velora::rt
