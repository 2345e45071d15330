/*
 * Reads the track list, shuffles it into a queue and plays from the front. musicInit fills list_,
 * startCycle makes toPlay_ from it, and fetchFirst downloads until a track can be handed to play.
 * NextMusic and PrevMusic move tracks between toPlay_, current_ and played_. Downloads bound to
 * fetch_ start the music when they arrive; those bound to scope_ only fill the cache.
 */
#include "app/MusicLogic.h"

#include <pugixml.hpp>
#include <random>

#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/InterfaceMgr.h"
#include "base/Log.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "core/NativeFileProxy.h"

namespace velora {

bool MusicDesc::IsLoaded() const {
  return MobileLoaderManager::fileCheck(Url());
}

std::vector<MusicDesc> readMusicList(const std::string& xml) {
  std::vector<MusicDesc> tracks;
  pugi::xml_document file;
  file.load_buffer(xml.data(), xml.size());
  for (const auto& music : file.document_element().children("music")) {
    const std::string id = music.child_value("resId");
    // The id becomes part of a path and a URL, so separators, a leading dot and characters such as
    // % or ? are refused.
    if (id.empty() || id.front() == '.' || id.find_first_of("/\\%?#:") != std::string::npos) {
      trace("music list: no track can be called \"", id, "\"");
      continue;
    }
    tracks.push_back({id, music.child_value("title")});
  }
  return tracks;
}

MusicLogic::MusicLogic() {
  rt::Runtime& game = rt::Runtime::current();
  game.deactivated.listen(scope_, [this] {
    inFront_ = false;
    setPaused();
  });
  game.activated.listen(scope_, [this] {
    inFront_ = true;
    setPaused();
  });
}

void MusicLogic::tellChange() {
  fire(EventDef::MOBILE_MUSIC_CHANGE);
}

void MusicLogic::musicInit() {
  // An empty list_ lets a later call try again after a failed load.
  if (!list_.empty()) return;
  MobileLoaderManager::getBinaryLoader(scope_, kList, [this](const rt::Bytes& file) {
    list_ = readMusicList(rt::textOf(file));
    if (list_.empty())
      MobileLoaderManager::clearOneCache(kList);  // a network's own page may have come in its place
    startCycle();
  });
}

void MusicLogic::startCycle() {
  played_.clear();
  toPlay_.assign(list_.begin(), list_.end());
  std::shuffle(toPlay_.begin(), toPlay_.end(), rt::Runtime::current().random());
  // If the last track heard came out first, it changes places with the back one; a list of one has
  // to repeat.
  if (current_ && toPlay_.size() > 1 && toPlay_.front().Url() == current_->Url()) {
    std::swap(toPlay_.front(), toPlay_.back());  // no track twice in a row
  }
  fetchFirst();
}

void MusicLogic::fetchFirst() {
  // Ends the earlier wait, so that an old download can't start a track later.
  fetch_.end();
  if (toPlay_.empty()) return;  // nothing can be had at present
  const MusicDesc track = toPlay_.front();
  toPlay_.pop_front();
  MobileLoaderManager::downloadFile(fetch_, track.Url(), [this, track] { play(track); });
  // Each failure has already taken its track off the queue, so this ends at the latest when the
  // queue is empty.
  MobileLoaderManager::onFailed(fetch_, track.Url(), [this] { fetchFirst(); });
}

void MusicLogic::play(const MusicDesc& track) {
  rt::Runtime& game = rt::Runtime::current();
  game.files().finish();  // it may still be on its way to the disk
  const auto file = NativeFileProxy::instance().path(track.Url());
  // No file and a sound that won't play both leave playing_ empty and take the branch below.
  playing_ = file ? game.sound().play(scope_, *file, 0, [this] { NextMusic(); }) : Subscription();
  if (!playing_) {
    MobileLoaderManager::clearOneCache(track.Url());  // it is fetched anew another time
    // With three tracks, the third failure in a row ends the search; without the count, a list of
    // damaged files would go round forever.
    if (++damaged_ < static_cast<int>(list_.size())) NextMusic();
    return;
  }
  damaged_ = 0;
  current_ = track;
  begun_ = true;
  // A new track must take on the pause that is in force, so this comes after playing_ is set.
  setPaused();
  if (!toPlay_.empty()) MobileLoaderManager::downloadFile(scope_, toPlay_.front().Url(), [] {});
}

void MusicLogic::stop() {
  fetch_.end();
  playing_.end();
  // begun_ is cleared here, so a second stop() doesn't enter the track twice.
  if (std::exchange(begun_, false)) played_.push_back(*current_);
  tellChange();
}

void MusicLogic::NextMusic() {
  stop();
  while (!toPlay_.empty()) {
    const MusicDesc track = toPlay_.front();
    toPlay_.pop_front();
    if (track.IsLoaded()) return play(track);
    // Not there in time: it is passed over for this cycle but fetched for a later one.
    MobileLoaderManager::downloadFile(scope_, track.Url(), [] {});
  }
  startCycle();
}

void MusicLogic::PrevMusic() {
  if (played_.empty()) return;
  const MusicDesc before = played_.back();
  played_.pop_back();
  // The current track goes back to the front of the queue, so NextMusic returns to it. stop()
  // isn't used here, as it would put that track among the played ones.
  if (std::exchange(begun_, false)) toPlay_.push_front(*current_);
  play(before);
}

void MusicLogic::choose(bool on) {
  InterfaceMgr::g_config->config.musicOn = on;
  InterfaceMgr::g_config->syncSetting();
}

void MusicLogic::setOn(bool on) {
  if (on_ == on) return;
  on_ = on;
  setPaused();
}

void MusicLogic::setPaused() {
  rt::Sound& sound = rt::Runtime::current().sound();
  const bool heard = on_ && inFront_;
  if (playing_) heard ? sound.resume() : sound.pause();
  tellChange();
}

}  // namespace velora
