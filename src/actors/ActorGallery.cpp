/*
 * Fills the stage with a grid of people, a line for each action and a column for each look.
 * showPeople first sees to it that the table of figures and the store of shared looks are there,
 * then asks for the interface pack, and fill builds the people once that has come. The order
 * matters because each Actor is made from its number alone.
 */
#include "actors/ActorGallery.h"

#include "actors/Actor.h"
#include "app/InterfaceMgr.h"
#include "core/FrameManager.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

namespace {

using Row = cspkg::CSResNPCAction;

/// Everybody here was drawn in these actions, from the front and from behind.
Row row(int id, const char* pictures, Actor::Type type, bool lady) {
  // The initialisers have to keep the order in which the row declares its fields.
  return {.Profession = static_cast<std::uint32_t>(type),
          .Sex = lady ? 0u : 1u,
          .ResID = pictures,
          .stand = 2,
          .walk = 2,
          .dance_a = 2,
          .sit_a = 2,
          .NPCID = static_cast<std::uint32_t>(id)};
}

std::vector<Row> rows() {
  return {row(4, "waiter", Actor::NPCTYPE_WAITER, false),
          row(21, "guest_lin", Actor::NPCTYPE_GUEST, false),
          row(22, "guest_ray", Actor::NPCTYPE_GUEST, false),
          row(27, "guest_ivy", Actor::NPCTYPE_GUEST, true),
          row(31, "guest_lily", Actor::NPCTYPE_GUEST, true),
          row(62, "vampire_rose", Actor::NPCTYPE_M_VAMPIRE, true),
          row(101, "look_m1", Actor::NPCTYPE_GUEST, false),
          row(106, "look_f2", Actor::NPCTYPE_GUEST, true)};
}

struct Page {
  SharedActorDataMgr shared;
  std::vector<Ref<Actor>> people;
  Scope scope;
};

void fill(Page& page, const std::vector<Row>& looks) {
  rt::Stage& stage = rt::Runtime::current().stage();
  const auto floor = make<rt::Shape>();
  floor->rect({0, 0, stage.stageWidth(), stage.stageHeight()}, {.fill = 0x5B3685});
  stage.addAt(floor, 0);
  const double column = stage.stageWidth() / static_cast<double>(looks.size()),
               line = stage.stageHeight() / 4;
  int place = 0;
  for (const char* action : {"stand", "walk", "dance_a", "sit_a"}) {
    for (const Row& look : looks) {
      const auto spot = make<rt::Container>();
      // Places count line by line: with eight looks, place 10 is x 2, y 1, the third person of the
      // walking line.
      const int x = place % static_cast<int>(looks.size()), y = place / static_cast<int>(looks.size());
      // The middle of the column, and near the lower end of the line because the figure rises from
      // its feet. On a stage 800 wide a column is 100, so x 2 stands at 250.
      spot->setPosition((x + 0.5) * column, (y + 0.92) * line);
      // The floor has index 0, so the spots start at 1, and lower lines lie in front of upper
      // ones.
      stage.addAt(spot, 1 + place++);
      const auto person = make<Actor>(static_cast<int>(look.NPCID));
      person->setHost({}, 0, spot.get());
      person->setAction(action, (x + y) % 4);
      page.people.push_back(person);
    }
  }
}

}  // namespace

void showPeople() {
  const std::vector<Row> looks = rows();
  // The first look stands for all: if its row is missing, all eight are handed in.
  if (!ResManager::row<cspkg::CSResNPCAction>(looks.front().NPCID)) {
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->npcAction = looks;
    set->npcActionCount = static_cast<std::uint32_t>(looks.size());
    ResManager::onCSResource(set);
  }
  Page& page = rt::the<Page>();
  // A store that is already set stays in use. ActorLook uses this pointer without a check, so it
  // has to be set before a look is changed, and the store has to outlive its users.
  if (!InterfaceMgr::g_sharedActorResMgr) InterfaceMgr::g_sharedActorResMgr = &page.shared;
  rt::the<FrameManager>();  // moves them

  // Their shadows are in here.
  MobileLoaderManager::getAppDomainLoader(
      page.scope, "res/ui/ui_main.pack", [&page, looks](const auto&) { fill(page, looks); }, true);
}

}  // namespace velora
