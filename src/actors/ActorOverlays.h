#pragma once

// What is shown at a person besides its figure: name and title, speech, a head icon, the glow of somebody who
// is pointed at, the health of one who fights, a costume in its place, and the area that feels the pointer.
//
// Most of it is in the wrapper, which follows the person's feet above everything that stands in the club.

#include <optional>
#include <string>

#include "actors/HeadIcon.h"
#include "base/Scope.h"
#include "club/MapActor.h"
#include "runtime/display/Clip.h"

namespace velora {

class ActorAction;

struct ActorTitle {
  std::string text;
  std::uint32_t colour = 0, board = 0;  // of its edge
};

class ActorOverlays : public MapActor {
 public:
  ~ActorOverlays() override;

  rt::Container* getWrapper() const override { return wrapper_.get(); }
  void addWrapper(const Ref<rt::DisplayObject>& overlay);
  void delWrapper(const Ref<rt::DisplayObject>& overlay);

  // --- name ---

  /// Colours of 0 are the usual ones. An empty name takes the label away.
  void setActorName(const std::string& name, std::uint32_t nameColour = 0, const ActorTitle& title = {});
  const std::string& getActorName() const { return name_; }
  void removeActorName() override { setActorName(""); }

  // --- speech ---

  /// Shows the first fifteen characters of what somebody says, for four seconds, in front of other names.
  void addChatInfo(const std::string& content);
  void removeChatInfo();

  // --- head icon ---

  /// In place of the one that the person has.
  void addHeadIcon(const Ref<HeadIcon>& icon);
  const Ref<HeadIcon>& getHeadIcon() const { return headIcon_; }
  /// Takes this one off, unless another one has taken its place.
  void removeHeadIcon(const HeadIcon& icon);
  void removeHeadIcon() override;

  // --- the pointer ---

  /// Tells by ACTOR_ROLL_OVER and ACTOR_ROLL_OUT when the pointer comes and goes. Without `wholeWrapper` name
  /// and icons don't count as the person.
  void regRollEvent(const rt::Rect& area = {-29, -115, 80, 120}, bool wholeWrapper = true);
  void unRegRollEvent();
  /// A glow around the figure.
  void setHighLight(bool on);

  // --- fighting ---

  /// A health bar above the figure. It reads from the left, also where the figure is mirrored; `forceFlip`
  /// says that it is.
  void setShowHP(bool show, bool forceFlip = false);
  /// Out of 100.
  void updateHP(int hp);
  /// Reddens the figure that is shown now.
  void updateHurtColor();
  void updateNormalColor();

  // --- costume ---

  const rt::DisplayObject* getLooks() const override { return disguised_ ? costume_.get() : getCurrAction(); }
  /// Shows a picture of the theme parties in place of the figure, which is hidden at once.
  void changePicView(int picture);
  void clearPicView();

 protected:
  /// Another figure is shown now.
  void figureShown(ActorAction& figure);
  /// Speech, health and the area that feels the pointer go.
  void releaseOverlays();

 private:
  rt::Clip* health();
  ActorAction* figure() const;

  const Ref<rt::Container> wrapper_ = make<rt::Container>();
  std::string name_;
  Ref<rt::DisplayObject> nameLabel_, speech_, rollRect_;
  Ref<HeadIcon> headIcon_;
  bool highLight_ = false, showHP_ = false, flipHP_ = false;
  Ref<rt::Clip> health_;
  bool disguised_ = false;
  Ref<rt::DisplayObject> costume_;
  Scope speaking_, rolling_, dressing_;
};

}  // namespace velora
