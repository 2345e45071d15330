/*
 * Hangs lights along the two back walls and lets them flicker for a short show. create() loads the
 * pack on first use and hangs the lights; later calls hang them again at once for the present room
 * size. An event or a direct call starts beginColorDance, whose timer runs colorDance over the
 * shared list lights_ and finally hides them all. Load and show have scopes of their own, so
 * either can be ended without touching the event listeners.
 */
#include "features/lights/LightEffect.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"

namespace velora {

namespace {

const JoinsGame<LightEffect> joins;

constexpr const char *kPack = "res/effect/eff_010001.pack", *kLight = "eff_010001";
constexpr int kLooks = 3, kEvery = 3;  // tiles from light to light
constexpr double kWidest = 60;         // degrees, at the front end of a wall

/// What each light in turn adds to the colour of the one before: 1 brightens a channel, 0 darkens it.
constexpr int kColours[][3] = {{1, 0, 1}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}, {0, 1, 1}};

}  // namespace

LightEffect::LightEffect() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->lightEff = this;
  for (const auto reason : {EventDef::UPDATE_CLUB_LEVEL, EventDef::CLUB_LIGHT_SHOW}) {
    listen(scope_, reason, [this] { beginColorDance(kTicks); });
  }
}

LightEffect::~LightEffect() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->lightEff = nullptr;
}

void LightEffect::create() {
  if (loaded_) return hang();
  // Ends a load still under way, so that repeated calls before the pack arrives don't hang the
  // lights more than once.
  load_.end();
  MobileLoaderManager::getAppDomainLoader(
      load_, kPack,
      [this](const Ref<rt::Pack>&) {
        loaded_ = true;
        hang();
      },
      true);
}

void LightEffect::hang() {
  for (const auto& light : std::exchange(lights_, {})) light->remove();
  GameMap& map = *InterfaceMgr::g_map;
  int look = 0;
  const auto put = [&](RoomTile behind, double height, int side, double part) {
    const Ref<rt::Clip> light = rt::Clip::create(kLight);
    // A clip that can't be made is skipped; it leaves a gap, and look doesn't advance.
    if (!light) return;
    const MapPoint at = GameMap::tileToScreen(toMap(behind));
    const double shift = Random::getNumberRandom(1, 100) / 100 * GDef::TILESIZE;
    light->setPosition(at.x + side * 3 * shift, at.y - shift - height);
    // The tilt grows along the wall and is mirrored for the other one. On a wall of 10, lights at
    // 1, 4 and 7 turn by 6, 24 and 42 degrees.
    light->setRotation(-side * kWidest * part);
    // The count runs on across both walls, so the frames go 1, 2, 3, 1 without starting over at
    // the second wall.
    light->gotoAndStop(1 + look++ % kLooks);
    light->setVisible(false);
    light->setTakesPointer(false);
    light->setChildrenTakePointer(false);
    map.add(light);
    lights_.push_back(light);
  };
  for (int y = 1; y < map.sizeY(); y += kEvery) put({-1, y}, 100, 1, double(y) / map.sizeY());
  for (int x = 1; x < map.sizeX(); x += kEvery) put({x, -1}, 120, -1, double(x) / map.sizeX());
}

void LightEffect::beginColorDance(int ticks) {
  // Drops the ticks of a running show and also its final switching off, which would otherwise cut
  // the new show short.
  show_.end();
  rt::Timers& timers = rt::Runtime::current().timers();
  timers.every(
      show_, kTick, [this] { colorDance(); }, ticks);
  // Comes 1 ms after the last tick is due: 15 ticks of 150 ms give 2251 ms. The wide type keeps
  // the product from overflowing for large counts.
  timers.after(show_, std::int64_t{kTick} * ticks + 1, [this] {
    for (const auto& light : lights_) light->setVisible(false);
  });
}

void LightEffect::colorDance() {
  const int strength = Random::getIntRandom(100, 230);
  std::array<int, 3> colour;
  for (int& channel : colour) channel = Random::getIntRandom(-50, 20);
  int lit = 0;
  for (const auto& light : lights_) {
    // A light that shone in the last tick goes dark in this one, so none stays lit for two ticks
    // running.
    const bool shines = !light->visible() && Random::getIntRandom(0, 8) >= 5;
    light->setVisible(shines);
    if (!shines) continue;
    const auto& next = kColours[++lit % std::size(kColours)];
    // The sum carries on from light to light and is clamped only where it is handed over. From
    // 0,0,0 with strength 200 the first shining light gets 200,-100,-100 and the second
    // 100,100,-200.
    for (int i = 0; i < 3; ++i) colour[i] += next[i] ? strength : -100;
    const auto channel = [&](int i) { return std::clamp(colour[i], -255, 255); };
    light->setColourOffset({channel(0), channel(1), channel(2)});
  }
}

}  // namespace velora
