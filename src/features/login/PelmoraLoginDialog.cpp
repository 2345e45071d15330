/*
 * Takes an account and a password and drives a ZrLogin attempt to its outcome. onlogin() checks
 * the inputs, swaps them for a running text and starts the attempt. Each outcome comes to take(),
 * which finishes the sign-in, tells of a failure or opens the picture box, whose code or refresh
 * leads to take() again. The requests, the dots and the pause after a failure all live in
 * attempt_, and showInputs(true) ends it, so bringing back the inputs also drops whatever is
 * pending.
 */
#include "features/login/PelmoraLoginDialog.h"

#include <SDL_keycode.h>

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/NetworkChecker.h"
#include "core/MobileLoaderManager.h"
#include "core/NetClient.h"
#include "features/login/PictureCode.h"
#include "runtime/net/WebAddress.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

rt::Timers& timers() {
  return rt::Runtime::current().timers();
}

}  // namespace

void PelmoraLoginDialog::onCompCreated() {
  label_ver->setText("Ver." + GDef::VERSION);
  LoginSettings settings;
  settings.hosts = Servers::current().login;
  settings.everybodysPassword = Servers::current().password;
  httpLogin_ = std::make_unique<ZrLogin>(settings);

  label_anyNumber->setVisible(Servers::current().builtIn);
  btn_login->setClickHandler([this] { onlogin(); });
  button_clearCache->setClickHandler([this] {
    MobileLoaderManager::clearCache();
    inf_.clear();
  });
  wireInputs();
  // The list has the latest account first, so the player finds the one used last.
  if (!inf_.getUserList().empty()) fill(inf_.getUserList().front());
  EventCenter::instance().addActionListener(this, EventDef::MOUSE_UP);
  if (!InterfaceMgr::g_netWorkState->hasWifi()) {
    InterfaceMgr::g_boxes->showUIYesNo(
        scope,
        "检测到您当前没有wifi网络,继续玩Velora手机版(测试版未优化过流量消耗),可能产生非常多流量,要继续么?",
        {}, [] { rt::Runtime::current().quit(); });
  }
}

void PelmoraLoginDialog::wireInputs() {
  input_uinInput->on(scope, rt::Event::Change, [this] {
    group_tip->setVisible(false);
    label_kx->setVisible(input_uinInput->text().empty());
  });
  input_passWordInput->on(scope, rt::Event::Change, [this] {
    group_tip1->setVisible(false);
    label_psw->setVisible(input_passWordInput->text().empty());
  });
  for (trelis::TextInput* input : {input_uinInput.get(), input_passWordInput.get()}) {
    replaces(input->textField());
  }
  rt::tabThrough(scope, {&input_uinInput->textField(), &input_passWordInput->textField()});
  trelis::App::stage().on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
    // Enter counts only while the inputs are up and no dialog lies above them. The hidden
    // group_login thus keeps a second attempt from starting during the first.
    const bool enter = event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER;
    if (enter && stage() && group_login->visible() && trelis::App::dialog().shown().empty()) onlogin();
  });
  chk_rem_pass->setClickHandler([this] {
    // A password is stored under its account, so remembering one needs the other.
    if (chk_rem_pass->selected()) chk_rem_uin->setSelected(true);
  });
  button_menuDown->setClickHandler([this] { showMenu(); });
  button_menuUp->setClickHandler([this] { hideMenu(); });
  radio_serverSelect->setVisible(InterfaceMgr::g_config->config.debugMode);
  for (int row = 0; row < kRows; ++row) {
    bItemArry_[row] = box_menuList->child<trelis::Box>("b" + std::to_string(row));
    pItemArry_[row] = bItemArry_[row]->child<trelis::Image>("p");
    itemArry_[row] = bItemArry_[row]->child<trelis::Label>("text_output");
    bItemArry_[row]->setClickHandler([this, row] { setUin(row); });
  }
}

/// What is typed after the tap that leads into the field takes the place of what was remembered there.
void PelmoraLoginDialog::replaces(rt::InputField& field) {
  // Focus comes before the click of the same tap, so the click finds its field in entered_ and
  // selects the text. The exchange clears the mark: a further tap in the focused field selects
  // nothing and can place the cursor.
  field.on(scope, rt::Event::FocusIn, [this, &field] { entered_ = &field; });
  field.on(scope, rt::PointerEvent::Click, [this, &field] {
    if (std::exchange(entered_, nullptr) == &field) field.selectAll();
  });
}

// --- remembered accounts ---

void PelmoraLoginDialog::fill(const std::string& account) {
  const std::string password = inf_.getPwd(account);
  input_uinInput->setText(account);
  input_passWordInput->setText(password);
  // An account remembered without a password leaves the box unticked, and signing in then stores
  // no password unless the player ticks it.
  chk_rem_pass->setSelected(!password.empty());
}

void PelmoraLoginDialog::showMenu() {
  // The release that opened the list has already scheduled hideMenu() through onAction(). Without
  // this the list would close at once.
  hiding_.end();
  const auto& accounts = inf_.getUserList();
  // Older accounts beyond the six rows stay remembered but aren't offered.
  const int shown = std::min<int>(kRows, static_cast<int>(accounts.size()));
  box_menuList->setVisible(shown > 0);
  button_menuDown->setVisible(shown == 0);
  button_menuUp->setVisible(shown > 0);
  for (int row = 0; row < kRows; ++row) {
    bItemArry_[row]->setVisible(row < shown);
    if (row >= shown) continue;
    itemArry_[row]->setText(accounts[row]);
    pItemArry_[row]->setVisible(accounts[row] == input_uinInput->text());
  }
  // Each row takes 42 and the frame 4, so three accounts give a height of 130.
  pic_menuBg->setHeight(shown * 42 + 4);
}

void PelmoraLoginDialog::hideMenu() {
  box_menuList->setVisible(false);
  button_menuDown->setVisible(true);
  button_menuUp->setVisible(false);
}

// The delay of 0 lets the click of this release run first: setUin() still finds its row on the
// screen, and showMenu() can cancel the hiding.
void PelmoraLoginDialog::onAction(const IEvent&) {
  // The row or arrow under the finger hears of its click only after this.
  hiding_ = timers().after(scope, 0, [this] { hideMenu(); });
}

void PelmoraLoginDialog::setUin(int row) {
  fill(itemArry_[row]->text());
  hideMenu();
}

// --- signing in ---

void PelmoraLoginDialog::showTip(trelis::Box& tip) {
  tip.setVisible(true);
  timers().after(scope, 1000, [tip = &tip] { tip->setVisible(false); });
}

void PelmoraLoginDialog::onlogin() {
  // Both are kept for the whole attempt, since the picture code and doLogin() need them after the
  // inputs are hidden.
  account_ = input_uinInput->text();
  password_ = input_passWordInput->text();
  if (account_.empty()) return showTip(*group_tip);
  if (password_.empty()) return showTip(*group_tip1);

  text_output->setText("开始登录");
  const bool remember = chk_rem_pass->selected();
  outPut(remember ? "使用用户密码登录" : "不记住密码并登录");
  outPut("连接中.");
  showInputs(false);
  // The game server's address is checked before the login service is asked, so a wrong setting
  // shows up at once and not after a successful sign-in.
  if (const auto [name, address] = gameServer(); !rt::webAddress(address)) {
    return loginFailed("设置里的“" + name + "”不是网址，它要以http://或https://开头");
  }
  dots_.end();
  dots_ = timers().every(
      attempt_, 200, [this] { text_output->appendText("."); }, 99);

  const auto done = [this](const LoginOutcome& outcome) { take(outcome); };
  // The exchange gets no password, though doLogin() may still store the one that was typed.
  if (httpLogin_->isNeedLoginWithPasswd(account_)) {
    httpLogin_->loginWithPasswd(attempt_, account_, password_, remember, done);
  } else {
    httpLogin_->loginByExchangeSig(attempt_, account_, done);
  }
}

void PelmoraLoginDialog::take(const LoginOutcome& outcome) {
  switch (outcome.end) {
    case LoginOutcome::End::SignedIn:
      doLogin(outcome.user.userUin, outcome.sessionKey);
      break;
    case LoginOutcome::End::Failed:
      loginFailed(outcome.message);
      break;
    case LoginOutcome::End::NeedsPicture:
      askPictureCode(outcome.picture);
      break;
  }
}

void PelmoraLoginDialog::askPictureCode(const rt::Bytes& picture) {
  // The dots stop while the player reads the picture. The attempt itself stays open, because the
  // code and the refresh go on in the same attempt_; only a cancel ends it, through
  // showInputs(true).
  dots_.end();
  const auto done = [this](const LoginOutcome& outcome) { take(outcome); };
  auto box = make<PictureCode>();
  box->setPicture(picture);
  box->onCode = scope.guard([this, done](const std::string& code) {
    outPut("连接中.");
    httpLogin_->checkPictureAndLogin(attempt_, account_, code, done);
  });
  box->onRefresh = scope.guard([this, done] { httpLogin_->refreshPictureData(attempt_, account_, done); });
  box->onCancel = scope.guard([this] { showInputs(true); });
  box->show();
}

void PelmoraLoginDialog::loginFailed(const std::string& message) {
  dots_.end();
  outPut("操作失败！");
  outPut(message);
  constexpr std::int64_t kShown = 2000, kReading = 80;  // ms; at least, and for each byte
  // Up to 25 bytes the message stays for 2000 ms; one of 60 bytes stays for 4800 ms. The timer
  // belongs to attempt_, so it goes when the inputs come back earlier.
  timers().after(attempt_, std::max(kShown, kReading * std::ssize(message)), [this] { showInputs(true); });
}

void PelmoraLoginDialog::doLogin(std::uint32_t uin, const std::string& key) {
  dots_.end();
  outPut("恭喜你,登录成功!");
  GameUser& user = *InterfaceMgr::g_user;
  user.userid = uin;
  user.skey = key;
  // The account is stored as it was typed, not as the number that the service gave. With only the
  // account ticked, the empty password removes a stored one; with the account unticked, the whole
  // entry goes.
  if (chk_rem_uin->selected()) {
    inf_.saveUserInfo(account_, chk_rem_pass->selected() ? password_ : "");
  } else {
    inf_.deleteUserInfo(account_);
  }
  NetClient::instance().setServerIP(gameServer().address);
  close();
  // Makes the closed dialog ready for its next opening and ends the attempt.
  showInputs(true);
  InterfaceMgr::g_client->sendGetTableInfo();
}

// Outside debugMode the choice is fixed to the live server. In it, 1 is the test server, 2 the
// live one and any other index the development server. A chosen server without an address falls
// back to the live one, under the live one's name.
PelmoraLoginDialog::GameServer PelmoraLoginDialog::gameServer() const {
  const auto& config = InterfaceMgr::g_config->config;
  const GameServer live{"gameServer", Servers::current().game};
  constexpr int kTest = 1, kLive = 2;
  const int choice = config.debugMode ? radio_serverSelect->selectedIndex() : kLive;
  if (choice == kLive) return live;
  const GameServer chosen = choice == kTest ? GameServer{"testServer", config.testServer}
                                            : GameServer{"developmentServer", config.developmentServer};
  return chosen.address.empty() ? live : chosen;
}

void PelmoraLoginDialog::showInputs(bool inputs) {
  group_login->setVisible(inputs);
  text_output->setVisible(!inputs);
  if (inputs) attempt_.end();
}

void PelmoraLoginDialog::outPut(const std::string& line) {
  text_output->appendText("\n" + line);
}

}  // namespace velora
