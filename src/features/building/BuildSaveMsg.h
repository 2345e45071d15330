/*
 * Puts a question with three answers. setFunc() supplies text and functions; save and notSave
 * close the box, then run theirs, while the close button runs neither.
 */
#pragma once

// Asks whether to save what has changed, before the player leaves it.

#include "features/building/BuildSaveMsgUI.h"
#include "shell/Hostess.h"

namespace velora {

class BuildSaveMsg : public BuildSaveMsgUI {
 public:
  using Call = std::function<void()>;
  void setFunc(Call save, Call notSave, const std::string& text) {
    save_ = std::move(save);
    notSave_ = std::move(notSave);
    say(*hostess, text);
  }

 private:
  void onCompCreated() override {
    button_save->setClickHandler([this] { end(save_); });
    button_notSave->setClickHandler([this] { end(notSave_); });
    button_close->setClickHandler([this] { close(); });
  }
  void end(const Call& call) {
    close();
    // Runs from a copy, so the call may replace save_ or notSave_. An empty function is skipped.
    if (const Call held = call) held();
  }

  Call save_, notSave_;
};

}  // namespace velora
