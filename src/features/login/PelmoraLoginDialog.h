#pragma once

// The sign-in dialog: account, password, the remembered accounts, and what happens while the player signs in.
//
// Whatever goes wrong is told in the player's words, and the inputs come back. In debugMode it also offers
// the choice between the game servers of the settings.

#include "core/EventCenter.h"
#include "features/login/FileControl.h"
#include "features/login/PelmoraLoginDialogUI.h"
#include "features/login/kit/ZrLogin.h"

namespace velora {

class PictureCode;

class PelmoraLoginDialog : public PelmoraLoginDialogUI, public IActionListener {
 public:
  /// On every release anywhere: closes the list of accounts.
  void onAction(const IEvent& event) override;

 private:
  void onCompCreated() override;
  void wireInputs();
  void replaces(rt::InputField& field);
  void fill(const std::string& account);

  void showMenu();
  void hideMenu();
  void setUin(int row);

  void onlogin();
  void take(const LoginOutcome& outcome);
  void askPictureCode(const rt::Bytes& picture);
  void loginFailed(const std::string& message);
  void doLogin(std::uint32_t uin, const std::string& key);
  /// The one to play on: what the settings call it, and where it is.
  struct GameServer {
    std::string name, address;
  };
  GameServer gameServer() const;
  void showInputs(bool inputs);
  void outPut(const std::string& line);
  void showTip(trelis::Box& tip);

  static constexpr int kRows = 6;
  trelis::Box* bItemArry_[kRows] = {};
  trelis::Image* pItemArry_[kRows] = {};
  trelis::Label* itemArry_[kRows] = {};

  const rt::InputField* entered_ = nullptr;  // by the present tap

  FileControl inf_;
  std::unique_ptr<ZrLogin> httpLogin_;
  std::string account_, password_;  // of the attempt under way
  Subscription dots_;
  Subscription hiding_;  // of the list of accounts, since the last release
  Scope attempt_;
};

}  // namespace velora
