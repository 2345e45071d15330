#pragma once

// A symbol of an asset pack on the stage: named children in their places, over one or more frames.
//
//   Ref<Clip> bubble = Clip::create("pic_bubble");  // from all packs that have been loaded; none if unknown
//   bubble->child("pic_good")->setVisible(false);
//   digit->gotoAndStop(10);
//
// Frames count from 1 and may bear labels. A clip of several frames plays from the moment it is made, one
// frame of it in each frame of the game, and begins again after the last. Children do the same.

#include "base/Signal.h"
#include "runtime/display/Container.h"
#include "runtime/files/Pack.h"

namespace velora::rt {

/// The packs whose symbols everybody can use.
class Symbols {
 public:
  static Symbols& shared();

  /// What was added last is found first.
  void add(Ref<Pack> pack) { packs_.insert(packs_.begin(), std::move(pack)); }
  bool has(std::string_view name) const { return find(name) != nullptr; }
  /// The pack that holds a symbol, or none.
  Pack* find(std::string_view name) const;
  Ref<PictureData> picture(std::string_view name) const;

 private:
  std::vector<Ref<Pack>> packs_;
};

class Clip : public Container {
 public:
  static Ref<Clip> create(std::string_view symbol);
  /// From one pack; what the symbol is made of may come from the shared ones.
  static Ref<Clip> create(std::string_view symbol, const Ref<Pack>& pack);

  Clip(std::shared_ptr<const ClipData> data, Ref<Pack> pack);

  int frames() const { return data_->frames; }
  int currentFrame() const { return frame_; }
  /// The frame of a label; 0 for an unknown one.
  int frameOf(std::string_view label) const;

  void play();
  void stop() { playing_.end(); }
  bool playing() const { return playing_.active(); }
  /// Frames out of range are clamped.
  void gotoAndPlay(int frame);
  void gotoAndStop(int frame);
  void gotoAndPlay(std::string_view label) { gotoAndPlay(frameOf(label)); }
  void gotoAndStop(std::string_view label) { gotoAndStop(frameOf(label)); }

  /// Calls each time this frame is reached.
  Subscription onFrame(Scope& scope, int frame, std::function<void()> call);

 private:
  void created() override;
  Ref<DisplayObject> build(const ClipData::Child& child) const;
  void show(int frame);

  std::shared_ptr<const ClipData> data_;
  Ref<Pack> pack_;
  std::vector<Ref<DisplayObject>> parts_;  // one for each child of the data, shown or not
  int frame_ = 0;
  Signal<int> reached_;
  Subscription playing_;
  Scope scope_;
};

}  // namespace velora::rt
