/*
 * Puts the HUD together once its components exist: controllers for the regions, destinations for
 * flying rewards, and the links between menu, music panel and friends' bar. Changes of either
 * folder run through uiPartToggle, which closes the other one. inParty_ and the current track
 * together decide whether the music button shows.
 */
#include "features/hud/MobileMainHud.h"

#include "app/EventDef.h"
#include "app/MusicLogic.h"
#include "core/EventCenter.h"
#include "features/friends/IVisits.h"
#include "shell/HudButton.h"
#include "shell/legacy/UIManager.h"

namespace velora {

void MobileMainHud::onCompCreated() {
  // The controllers take references to the regions, so they can't be made before this callback;
  // the optionals hold them until then.
  mainTop1Con_.emplace(*top1);
  tasks_.emplace(*top1);
  mainTop2Con_.emplace(*top2);
  mainTop3Con_.emplace(*top3);
  mainBottomCon_.emplace(*bottom);
  mainHudMusicCon_.emplace(*part_music);

  UIManager& flights = *InterfaceMgr::g_ui;
  flights.setFlyDest(UIManager::FLYTYPE_MONEY, top2->group_money);
  // Items have no counter of their own here and fly to the money group.
  flights.setFlyDest(UIManager::FLYTYPE_ITEM, top2->group_money);
  flights.setFlyDest(UIManager::FLYTYPE_GOLD, top2->group_gold);
  flights.setFlyDest(UIManager::FLYTYPE_SP, top2->group_tili);
  flights.setFlyDest(UIManager::FLYTYPE_EXP, top1->group_head);
  flights.setFlyDest(UIManager::FLYTYPE_EVALUATE, top3->group_pingjia);

  trelis::Folder &menu = *bottom->folder, &music = *part_music->folder;
  menu.on(scope, rt::Event::Change, [this, &menu, &music] { uiPartToggle(menu, music); });
  music.on(scope, rt::Event::Change, [this, &menu, &music] { uiPartToggle(music, menu); });
  bottom->folder_special->on(scope, rt::Event::Change, [] { fire(EventDef::MOUSE_DOWN); });
  button_open->setClickHandler([this] {
    showMenu(false);
    HudButton::press("button_friend");
  });
  button_music->setClickHandler([&music] { music.toggleState(); });
  listen(scope, EventDef::MOBILE_MUSIC_CHANGE, [this] { showMusicButton(); });
  showMusicButton();
}

void MobileMainHud::showMenu(bool open) {
  bottom->folder->setStateOpen(open);
  if (!open) part_music->folder->setStateOpen(false);
}

void MobileMainHud::setInParty(bool inParty) {
  inParty_ = inParty;
  showMenu(false);
  // top2 is left out and so stays as it is. The music button is left out too, because it also
  // depends on a track and is set by showMusicButton below.
  for (trelis::Component* part : std::initializer_list<trelis::Component*>{
           top1.get(), top3.get(), bottom.get(), part_music.get(), button_open.get()}) {
    part->setVisible(!inParty);
  }
  showMusicButton();
}

void MobileMainHud::uiPartToggle(trelis::Folder& changed, trelis::Folder& other) {
  fire(EventDef::MOUSE_DOWN);
  fire(EventDef::MOBILE_BUTTOMDOWN_CHANGE, bottom->folder->state_open());
  mainBottomCon_->onMenu();
  // A folder that closed must not close the other. This also ends the round if closing the other
  // folder below raises Change again with the roles swapped.
  if (!changed.state_open()) return;
  g_visits->closeFriendBar();
  other.setStateOpen(false);
}

/// There is something to steer as soon as there is a track.
void MobileMainHud::showMusicButton() {
  button_music->setVisible(!inParty_ && InterfaceMgr::g_music_mobile->getCurMusic() != nullptr);
}

}  // namespace velora
