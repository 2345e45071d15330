#pragma once

// Where a new player chooses one of eight looks. It stays open until the character exists.
//
// The character has the look that was sent, whatever is tapped meanwhile. When an answer is lost, the server
// may have made it all the same: then it says so to the next request, and the first look that was sent
// counts.

#include <array>

#include "actors/Avatar.h"
#include "app/GameServer.h"
#include "core/Animation.h"
#include "features/login/SelectGenderUI.h"

namespace cspkg {
struct CSCharacterPkg;
}

namespace velora {

class SelectGender : public SelectGenderUI {
 public:
  /// The look that is chosen at present, from 0; the first half are men.
  int selectIndex() const { return selectIndex_; }

 private:
  enum Sex { Female = 0, Male = 1 };  // the buttons

  void onCompCreated() override;
  void showLooks();
  void onSex();
  void onLook(int cell);
  void showPreview();
  void onSubmit();
  void onAnswer(const cspkg::CSCharacterPkg* answer, ServerReply::End end, int look);
  void onCreated(int look);
  void giveBack(const std::string& message);
  std::uint32_t sexOf(int look) const;
  int half() const { return static_cast<int>(looks_.size()) / 2; }

  struct Look {
    std::uint32_t outfit;  // its id, as the server knows it
    int charm;
    std::string figure;  // names its pictures
    Ref<Avatar> preview;
    bool loaded = false;
  };
  std::vector<Look> looks_;
  int selectIndex_ = -1;
  int unanswered_ = -1;  // the look that the server may have taken already
  Ref<Animation> animation_;
  Scope request_;
};

}  // namespace velora
