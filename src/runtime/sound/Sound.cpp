#include "runtime/sound/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "base/Attempt.h"
#include "base/Log.h"

namespace velora::rt {

Sound::~Sound() {
  stop();
  if (opened_) close();
}

/// Opens the player's device, or for a moment that of a certain driver.
bool Sound::open(const char* driver) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // as for the window, which may come later or never
  driver ? SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE)
         : SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  const int samples = driver ? 64 : 4096;  // two such buffers pass before it has closed
  if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, samples) == 0) return true;
  close();
  return false;
}

void Sound::close() {
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// Reads a file, for which a device has to be open.
bool Sound::load(const std::filesystem::path& file) {
  // What is inside counts, not what the file is called.
  SDL_RWops* source = SDL_RWFromFile(file.c_str(), "rb");
  music_ = source ? Mix_LoadMUSType_RW(source, MUS_NONE, 1) : nullptr;
  const double seconds = music_ ? Mix_MusicDuration(music_) : -1;
  length_ = static_cast<std::int64_t>(std::llround(seconds * 1000));
  return seconds >= 0;
}

/// Finds out by SDL's dummy how long a file is, which is all that it takes to play it unheard.
bool Sound::measure(const std::filesystem::path& file) {
  if (!open("dummy")) return false;
  const bool good = load(file);
  release();
  close();
  return good;
}

Subscription Sound::play(Scope& scope, const std::filesystem::path& file, std::int64_t from,
                         std::function<void()> onEnd) {
  stop();
  bool good = opened_ || measure(file);
  if (good && !opened_) {
    opened_ = open();
    if (!opened_) trace("no sound device: ", SDL_GetError());
    heard_ = opened_ && SDL_GetCurrentAudioDriver() != std::string_view("dummy");
  }
  if (opened_) good = load(file);
  position_ = std::clamp<std::int64_t>(from, 0, std::max<std::int64_t>(length_, 0));
  if (good && heard_ && position_ != length_)
    good = Mix_FadeInMusicPos(music_, 1, 0, static_cast<double>(position_) / 1000) == 0;
  if (!good) {
    trace("can't play ", file.string(), ": ", Mix_GetError());
    release();
    return {};
  }
  setVolume(volume_);
  since_ = clock_.now();
  paused_ = false;
  onEnd_ = std::move(onEnd);
  subscription_ = scope.hold(Subscription::open([this] { release(); }));
  return subscription_;
}

void Sound::stop() {
  subscription_.end();
}

void Sound::release() {
  if (music_) Mix_FreeMusic(std::exchange(music_, nullptr));  // stops it as well
  onEnd_ = nullptr;
}

void Sound::pause() {
  if (!playing()) return;
  position_ = position();
  paused_ = true;
  if (heard_) Mix_PauseMusic();
}

void Sound::resume() {
  if (!subscription_.active() || !paused_) return;
  since_ = clock_.now();
  paused_ = false;
  if (heard_) Mix_ResumeMusic();
}

std::int64_t Sound::position() const {
  if (!subscription_.active()) return 0;
  return paused_ ? position_ : std::min(position_ + clock_.now() - since_, length_);
}

void Sound::setVolume(double volume) {
  volume_ = std::clamp(volume, 0.0, 1.0);
  if (opened_) Mix_VolumeMusic(static_cast<int>(std::lround(volume_ * MIX_MAX_VOLUME)));
}

void Sound::poll() {
  if (!playing() || (heard_ ? Mix_PlayingMusic() != 0 : position() < length_)) return;
  const auto onEnd = std::move(onEnd_);
  stop();
  if (onEnd) attempt("the end of a piece", onEnd);
}

}  // namespace velora::rt
