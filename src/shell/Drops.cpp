/*
 * Makes the things that fall onto a room's floor, and turns them into gains for the player. The
 * drop functions describe one kind each; add() throws the picture onto the map and keeps it in
 * lying_ under a number until a touch, a timer or an event collects it. Every way out goes through
 * pickUp(), which removes the entry first, so each drop pays once. collect() lets the picture fly
 * off to the interface, while takeAlong() just removes it.
 */
#include "shell/Drops.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/GuestScore.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UINumber.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

// --- kinds ---

Drop dropMoney(std::uint32_t money, rt::Point fallsTo) {
  return {.picture = rt::Clip::create("pic_money"),
          .collected = [money] { InterfaceMgr::g_user->collectMoney(money); },
          .flight = UIManager::FLYTYPE_MONEY,
          .digits = "num_moneyadd",
          .amount = money,
          .fallsTo = fallsTo};
}

// The bundles add up to the money, and none come of 0. 23,456 gives two of 10,000, three of 1,000
// and one of 456. The hundredth takes all that is left: 2,000,000 gives 99 of 10,000 and one of
// 1,010,000.
std::vector<std::uint32_t> bundlesOf(std::uint32_t money) {
  constexpr std::size_t kMost = 100;
  std::vector<std::uint32_t> bundles;
  for (const std::uint32_t size : {10'000u, 1'000u, 1u}) {
    for (; money >= size && money > 0; money -= bundles.back()) {
      const bool rest = size == 1 || bundles.size() + 1 == kMost;
      bundles.push_back(rest ? money : size);
    }
  }
  return bundles;
}

Drop dropBundle(std::uint32_t money, rt::Point fallsTo) {
  Drop drop = dropMoney(money, fallsTo);
  drop.picture = rt::Clip::create(money >= 10'000 ? "pic_1wan" : "pic_1qian");
  // Shifted by half the picture's size, so that its middle rather than its corner comes to lie on
  // the point.
  if (drop.picture) drop.fallsTo = fallsTo - rt::Point{drop.picture->width() / 2, drop.picture->height() / 2};
  return drop;
}

Drop dropExp(int exp, rt::Point fallsTo) {
  return {.picture = rt::Clip::create("pic_exp"),
          .collected = [exp] { InterfaceMgr::g_user->collectExp(exp); },
          .flight = UIManager::FLYTYPE_EXP,
          .digits = "num_clubexp",
          .amount = exp,
          .fallsTo = fallsTo};
}

Drop dropItem(const cspkg::CSDropMaterial& item, rt::Point fallsTo) {
  struct Loading {
    Scope scope;
  };
  const Ref<rt::Clip> picture = rt::Clip::create("pic_icon");
  const auto* row = ResManager::row<cspkg::CSResPackage>(item.id);
  rt::DisplayObject* frame = picture ? picture->child("icon") : nullptr;
  if (frame && row) {
    frame->setVisible(false);
    // Loads in a scope of its own, as the drop may be collected before the icon comes. The
    // callback holds the picture, and with it the hidden frame that lends the icon its place and
    // size.
    MobileLoaderManager::getBitmapLoader(rt::the<Loading>().scope, pictureOf(*row),
                                         [picture, frame](const Ref<rt::PictureData>& data) {
                                           const auto icon = make<rt::Picture>(data);
                                           icon->setPosition(frame->x(), frame->y());
                                           icon->setWidth(frame->width());
                                           icon->setHeight(frame->height());
                                           picture->addAt(icon, picture->indexOf(frame));
                                         });
  }
  return {.picture = picture,
          .collected = [item] { collectGains({.materials = {item}}); },
          .flight = UIManager::FLYTYPE_ITEM,
          .fallsTo = fallsTo};
}

// --- lying and being collected ---

Drops::Drops() {
  listen(scope_, EventDef::REMOVE_ALL_DROP, [this] { collectAll(); });
}

void Drops::add(RoomTile tile, Drop drop) {
  // Without a picture, or while the player builds, the gain is paid at once and nothing lies
  // about. `collected` is called unchecked, so every drop needs one.
  if (!drop.picture || InterfaceMgr::g_controller->isBuilding()) return drop.collected();
  const int number = ++last_;
  // Each entry is allocated by itself, so the reference that `landed` keeps stays good while other
  // drops come and go.
  auto& lying = *lying_.emplace(number, std::make_unique<Lying>()).first->second;
  lying.drop = std::move(drop);
  const Ref<rt::DisplayObject>& picture = lying.drop.picture;
  const auto collects = [this, number] { collect(number); };

  GameMap& map = *InterfaceMgr::g_map;
  const MapPoint middle = tileToPoint(toMap(tile));
  const rt::Point end = rt::Point{middle.x, middle.y} + lying.drop.fallsTo;
  const rt::Point start =
      lying.drop.thrownFrom ? map.fromStage(*lying.drop.thrownFrom) : rt::Point{middle.x, middle.y - 110};
  picture->setPosition(start.x, start.y);
  map.addDropObject(picture);
  if (lying.drop.tapped) {
    picture->setPosition(end.x, end.y);
    picture->on(lying.scope, rt::PointerEvent::Press, [collects, tapped = lying.drop.tapped] {
      collects();
      tapped();
    });
    return;
  }
  constexpr int kThrow = 500, kLies = 10'000;
  // Nobody means to touch what flies past the finger.
  const auto landed = [&lying, collects] {
    lying.drop.picture->on(lying.scope, rt::PointerEvent::RollOver, collects);
    rt::Runtime::current().input().lookAgain(*lying.drop.picture);
  };
  // The height bends towards a point 60 above the higher end. From 90 to 200 that is 30, so
  // halfway the drop is at 22.5 + 15 + 50 = 87.5.
  rt::Runtime::current().tweens().to(
      lying.scope, picture, kThrow,
      {{rt::prop::x, end.x}, {rt::prop::y, end.y, std::min(start.y, end.y) - 60}},
      {.ease = rt::Ease::Linear, .onEnd = landed});
  // Counted from the throw, so it lies for 9.5 seconds after landing.
  if (!lying.drop.staysUntilTouched) rt::Runtime::current().timers().after(lying.scope, kLies, collects);
}

void Drops::collectAll() {
  while (!lying_.empty()) collect(lying_.begin()->first);
}

void Drops::takeAlong() {
  while (!lying_.empty()) {
    const auto lying = pickUp(lying_.begin()->first);
    lying->drop.picture->remove();
    lying->drop.collected();
  }
}

// Null for a number already gone, which makes a touch and a timer for the same drop harmless to
// each other.
std::unique_ptr<Drops::Lying> Drops::pickUp(int number) {
  const auto found = lying_.find(number);
  if (found == lying_.end()) return nullptr;
  auto lying = std::move(found->second);
  lying_.erase(found);
  return lying;
}

void Drops::collect(int number) {
  const auto lying = pickUp(number);
  if (!lying) return;
  const Drop& drop = lying->drop;
  UIManager& ui = *InterfaceMgr::g_ui;
  // Taken while the picture still hangs on the map, before it is handed over to fly.
  const rt::Point from = drop.picture->toStage({});
  if (!drop.digits.empty()) {
    const auto number = make<UINumber>(drop.digits, -8);
    number->show(static_cast<double>(drop.amount), true);
    ui.addFlyObjectExisted(ui.scope, number, from + rt::Point{-40, 0}, UIManager::FLYTYPE_TIP);
  }
  // In the interface's scope, because the drop's own ends with this function and the flight has to
  // outlast it.
  ui.addFlyObjectExisted(ui.scope, drop.picture, from, drop.flight);
  drop.collected();
}

}  // namespace velora
