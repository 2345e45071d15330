/*
 * Composes three tunes by calculation and hands them out as WAV files held in memory. musicList
 * names the ids, and track turns an id into sound: play and beat add their notes into one buffer
 * of samples, which wav then converts to 16 bits. Finished files stay in a map behind a mutex, so
 * each tune is calculated once.
 */
#include "sandbox/Music.h"

#include <cmath>
#include <cstdint>
#include <map>
#include <mutex>
#include <numbers>
#include <vector>

namespace velora::sandbox {

namespace {

// A chord root lasts one bar and the four repeat, while the sixteen lead notes span two bars of
// eight eighths.
struct Tune {
  const char* id;
  const char* title;
  int beatsPerMinute;
  int roots[4];  // of the chords, in half tones from the A below middle C
  int lead[16];  // half tones above the chord's root, one for each eighth; -1 for a rest
};
constexpr Tune kTunes[] = {
    {"neon",
     "霓虹之夜",
     118,
     {0, -4, 3, -2},
     {12, -1, 15, 19, -1, 15, 12, -1, 10, -1, 12, 15, -1, 19, 17, 15}},
    {"moon",
     "月光酒杯",
     96,
     {-2, 1, -4, 3},
     {15, 19, 22, -1, 19, -1, 15, -1, 14, 15, 19, -1, 22, -1, 19, -1}},
    {"dance",
     "舞池中央",
     126,
     {3, 0, -4, -2},
     {12, 12, -1, 19, -1, 17, 15, -1, 12, 12, -1, 22, -1, 19, 17, -1}},
};
constexpr int kRate = 22050, kBars = 16;

// Twelve half tones double the frequency: 0 gives 220 Hz, 12 gives 440 and -12 gives 110.
double pitch(int halfTones) {
  return 220 * std::pow(2, halfTones / 12.0);
}

/// A note that fades away: a soft mixture of the tone and its overtones.
void play(std::vector<float>& sound, double start, double seconds, double frequency, double volume,
          double fade, int overtones) {
  const auto first = static_cast<std::size_t>(start * kRate);
  // Notes may last beyond the end of the tune; the second condition cuts them off at the end of
  // the buffer.
  for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * kRate) && first + i < sound.size(); ++i) {
    const double t = double(i) / kRate;
    double value = 0;
    for (int n = 1; n <= overtones; ++n)
      value += std::sin(2 * std::numbers::pi * frequency * n * t) / (n * n);
    // Fades in over 5 ms and out over the last 10 ms, since a sudden start or stop would be heard
    // as a click.
    const double attack = std::min(1.0, t * 200), release = std::min(1.0, (seconds - t) * 100);
    sound[first + i] += static_cast<float>(value * volume * attack * release * std::exp(-t * fade));
  }
}

void beat(std::vector<float>& sound, double start, bool kick) {
  std::uint32_t noise = 1;
  const auto first = static_cast<std::size_t>(start * kRate);
  for (std::size_t i = 0; i < kRate / 6 && first + i < sound.size(); ++i) {
    const double t = double(i) / kRate;
    // Unsigned overflow wraps and is wanted here. The seed is the same in each call, so every hiss
    // is alike.
    noise = noise * 1664525 + 1013904223;
    const double hiss = double(noise >> 16) / 32768 - 1;
    sound[first + i] += static_cast<float>(
        kick ? 0.5 * std::sin(2 * std::numbers::pi * (50 + 90 * std::exp(-t * 30)) * t) * std::exp(-t * 18)
             : 0.07 * hiss * std::exp(-t * 60));
  }
}

// Writes the lowest byte first, as WAV requires. The argument's type sets the width of the field,
// hence the explicit types in wav.
template <class Number>
void put(std::string& file, Number number) {
  for (std::size_t i = 0; i < sizeof number; ++i) file += static_cast<char>(number >> (8 * i));
}

/// A mono sound file of 16 bits.
std::string wav(const std::vector<float>& sound) {
  const auto bytes = static_cast<std::uint32_t>(sound.size() * 2);
  std::string file = "RIFF";
  // The size counts what follows this field: 4 bytes for "WAVE", 24 for the format chunk and 8 for
  // the head of the data, then the samples.
  put(file, 36 + bytes);
  file += "WAVEfmt ";
  put(file, std::uint32_t{16});
  put(file, std::uint16_t{1});
  put(file, std::uint16_t{1});
  put(file, std::uint32_t{kRate});
  put(file, std::uint32_t{kRate * 2});
  put(file, std::uint16_t{2});
  put(file, std::uint16_t{16});
  file += "data";
  put(file, bytes);
  for (const float value : sound) {
    // tanh keeps the sum of overlapping notes between -1 and 1, so the result stays within 30000
    // and cannot overflow 16 bits.
    put(file, static_cast<std::uint16_t>(static_cast<std::int16_t>(std::tanh(value) * 30000)));
  }
  return file;
}

}  // namespace

// Ids and titles go in unescaped, so they must not contain markup characters.
std::string musicList() {
  std::string list = "<musics>\n";
  for (const Tune& tune : kTunes) {
    list += std::string("  <music><resId>") + tune.id + "</resId><title>" + tune.title + "</title></music>\n";
  }
  return list + "</musics>\n";
}

std::string track(const std::string& id) {
  // Composed when the first game asks, then kept for all. The file server answers on several threads.
  static std::mutex composing;
  static std::map<std::string, std::string> composed;
  // Held while composing, too: a second request for the same tune waits and then finds it in the
  // map.
  const std::lock_guard lock(composing);
  if (const auto known = composed.find(id); known != composed.end()) return known->second;
  for (const Tune& tune : kTunes) {
    if (id != tune.id) continue;
    // Half a beat in seconds. At 96 beats a minute that is 0.3125, so 16 bars last 40 seconds and
    // take 882000 samples.
    const double eighth = 30.0 / tune.beatsPerMinute;
    std::vector<float> sound(static_cast<std::size_t>(kBars * 8 * eighth * kRate));
    for (int bar = 0; bar < kBars; ++bar) {
      const int root = tune.roots[bar % 4];
      const double start = bar * 8 * eighth;
      for (const int third : {0, 3, 7}) play(sound, start, 8 * eighth, pitch(root + third), 0.07, 0.6, 2);
      for (int i = 0; i < 8; ++i) {
        const double at = start + i * eighth;
        play(sound, at, eighth * 0.9, pitch(root - 24), 0.22, 6, 3);
        if (i % 2 == 0) beat(sound, at, true);
        beat(sound, at + eighth / 2, false);
        // In bar 5 of "neon", i = 3 reads lead[11], which is 15; with the root -4 that makes
        // pitch(11), about 415 Hz. The lead is silent in the first four bars.
        const int lead = tune.lead[bar % 2 * 8 + i];
        if (bar >= 4 && lead >= 0) play(sound, at, eighth * 1.6, pitch(root + lead), 0.12, 4, 4);
      }
    }
    return composed[id] = wav(sound);
  }
  // An unknown id gives an empty string and is not stored.
  return "";
}

}  // namespace velora::sandbox
