/*
 * Lets the player look through the scenes and start the move to the next one. browse() changes the
 * scene on show and updateInfo() redraws everything from its table row and the player's figures.
 * go() asks SceneManager whether a move is possible, then swaps this window for LoadingHome, whose
 * bar runs for three seconds before the request is sent to the server.
 */
#include "features/building/MoveHome.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "core/MobileLoaderManager.h"
#include "features/building/SceneManager.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "ui/trelis/StringUtils.h"

namespace velora {

namespace {

/// A line of a column: what it is about, as wide as five letters, and the figure.
std::string line(std::string about, const std::string& figure, const char* colour) {
  constexpr int kColumn = 5;
  // In UTF-8 every byte but the first of a character has 10 as its top bits, so this counts
  // characters, not bytes. "奢华度" is 9 bytes but 3 letters, and gets 2 wide spaces. It has to be
  // counted before escaping, which can lengthen the text.
  const auto letters = std::ranges::count_if(about, [](char c) { return (c & 0xC0) != 0x80; });
  about = rt::escapeMarkup(about);
  for (auto i = letters; i < kColumn; ++i) about += "\u3000";
  return about + "<font color='" + colour + "' size='16'>" + figure + "</font>";
}
std::string condition(const std::string& about, const std::string& figure, bool met) {
  return line(about, figure, met ? "#fffefe" : "#ff9a9a");
}

/// Who comes to a club there, each in a line.
std::string guestsOf(int scene) {
  std::string lines;
  for (const auto& guest : ResManager::rows<cspkg::CSResSpecialGuest>()) {
    if (static_cast<int>(guest.sceneId) != scene) continue;
    // A guest without a figure row still gets a line, with an empty name.
    const auto* figure = ResManager::row<cspkg::CSResNPCAction>(guest.resId);
    lines += line(figure ? figure->Name : "", "奢华度 " + std::to_string(guest.requireComfort), "#ffc94d") +
             "<br/>";
  }
  return lines;
}

}  // namespace

void MoveHome::onCompCreated() {
  closeBtn->setClickHandler([this] { close(); });
  preBtn->setClickHandler([this] { browse(scene_ - 1); });
  nextBtn->setClickHandler([this] { browse(scene_ + 1); });
  goBtn->setClickHandler([this] { go(); });
}

void MoveHome::onStage() {
  MoveHomeUI::onStage();
  const int own = InterfaceMgr::g_user->sceneID;
  // At the last scene there is no next row, and the window opens on the present one.
  scene_ = ResManager::row<cspkg::CSResScene>(own + 1) ? own + 1 : own;
  updateInfo();
}

void MoveHome::browse(int scene) {
  // Past either end of the table the number stays as it is, so the window keeps showing the same
  // scene.
  if (ResManager::row<cspkg::CSResScene>(scene)) scene_ = scene;
  updateInfo();
}

void MoveHome::updateInfo() {
  const GameUser& user = *InterfaceMgr::g_user;
  const auto* scene = ResManager::row<cspkg::CSResScene>(scene_);
  pic_ditu->setDataSource(scene ? "res/bg/bg" + std::to_string(scene_) + "_s.jpg" : std::string());
  pic_xinditu->setVisible(scene && scene_ > user.sceneID);
  // Moving goes one scene ahead of the present one, whatever is on show, so the group appears for
  // that scene alone.
  group_movebtn->setVisible(scene && scene_ == user.sceneID + 1);
  label_own->setVisible(scene && scene_ == user.sceneID);
  // Without a row all texts are emptied, or those of the scene shown before would remain.
  if (!scene) {
    for (const auto& label : {label_changjingmingzi, label_mianji, label_shouru, label_keren, label_dengji,
                              label_shehuadu, label_chaopiao}) {
      label->setText("");
    }
    return;
  }
  label_changjingmingzi->setText(scene->name);
  const auto* largest = ResManager::row<cspkg::CSResExpansion>(scene->expansionId);
  label_mianji->setText(
      largest ? "最大扩建面积：" + std::to_string(largest->XPos) + "X" + std::to_string(largest->YPos) : "");
  label_shouru->setText("提供消费收入：" + decimal(scene->wineIncomeIncrease, 2) + "%");
  const std::string guests = guestsOf(scene_);
  // Scene 1 without guests says that there are none; a later one says that its new guests are not
  // open yet.
  label_keren->setText(!guests.empty() ? guests : scene_ == 1 ? "[无]" : "[新客人暂未开放]");
  label_dengji->setText(condition("夜店等级", std::to_string(scene->requireClubLevel),
                                  static_cast<int>(scene->requireClubLevel) <= user.clubLevel));
  label_shehuadu->setText(condition("奢华度", std::to_string(scene->requireComfort),
                                    static_cast<int>(scene->requireComfort) <= user.clubComfort));
  label_chaopiao->setText(
      condition("钞票", shortAmount(scene->requireMoney, 0, 4), scene->requireMoney <= user.clubMoney));
}

void MoveHome::go() {
  // While a request is under way another press does nothing, not even tell an obstacle.
  if (rt::the<SceneManager>().isMoving()) return;
  if (const Obstacle obstacle = SceneManager::mayMove()) return obstacle.tell();
  close();
  InterfaceMgr::g_nuiDialog->showNUI<LoadingHome>();
}

void LoadingHome::onStage() {
  LoadingHomeUI::onStage();
  // The bar starts from nothing each time the window comes on stage.
  progress_ = 0;
  step();
}

void LoadingHome::step() {
  // The end is tested by equality, so kWhole has to be a multiple of kStep. Here 15 steps of 200
  // ms fill the bar, and the call that finds it full closes the window and sends the request.
  constexpr int kWhole = 3000, kStep = 200;
  bar_Progress->setValue(double(progress_) / kWhole);
  if (progress_ == kWhole) {
    close();
    return rt::the<SceneManager>().sendChangeScene();
  }
  progress_ += kStep;
  rt::Runtime::current().timers().after(scope, kStep, [this] { step(); });
}

namespace {
const GameScreen moving("MoveHome", GameScreen::window<MoveHome>());
const GameScreen underWay("LoadingHome", GameScreen::window<LoadingHome>());
}  // namespace

}  // namespace velora
