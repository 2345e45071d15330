#pragma once

// Where a new player chooses one of eight looks. It stays open until the character exists.

#include <array>

#include "actors/Avatar.h"
#include "core/Animation.h"
#include "features/login/JueseUI.h"

namespace cspkg {
struct CSResAvatar;
}

namespace velora {

class SelectGender : public JueseUI {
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
  void onCreated();
  void giveBack(const std::string& message);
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
  Ref<Animation> animation_;
  Scope request_;
};

}  // namespace velora
