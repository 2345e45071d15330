/*
 * Keeps the list of icons that people have, and passes taps and collecting on to them. The list
 * holds bare pointers, so an icon has to get setActor(nullptr) before it goes. Where a click is to
 * follow, the icon is held by a Ref, because onClick() may make its person drop it.
 */
#include "actors/HeadIcon.h"

#include "app/JoinsGame.h"
#include "club/MapActor.h"
#include "club/SignTap.h"
#include "runtime/display/Clip.h"

namespace velora {

namespace {

const JoinsGame<HeadIconMgr> joins(InterfaceMgr::g_headIcons);

}  // namespace

HeadIcon::HeadIcon(std::string_view symbol) : HeadIcon(Ref<rt::DisplayObject>(rt::Clip::create(symbol))) {}

HeadIcon::HeadIcon(Ref<rt::DisplayObject> picture) : picture_(std::move(picture)) {
  if (!picture_) return;
  picture_->setTakesPointer(false);
  if (auto* container = dynamic_cast<rt::Container*>(picture_.get()))
    container->setChildrenTakePointer(false);
}

void HeadIcon::setActor(MapActor* actor) {
  auto& icons = rt::the<HeadIconMgr>().icons_;
  // Erased even when it goes to another person, or it would be listed twice.
  std::erase(icons, this);
  if (actor) icons.push_back(this);
  if (!actor) scope_.end();
  actor_ = actor;
}

void HeadIcon::flyup() {
  if (!actor_ || !picture_) return;
  constexpr int kTime = 600;
  const Ref<HeadIcon> self(this);
  rt::Runtime::current().tweens().to(
      scope_, picture_, kTime, {{rt::prop::y, picture_->y() - 50}, {rt::prop::alpha, 0}}, {.onEnd = [self] {
        if (MapActor* actor = self->actor_) actor->removeHeadIcon();
      }});
}

HeadIconMgr::HeadIconMgr() {
  rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) {
    if (InterfaceMgr::g_controller->isBuilding()) return;
    for (HeadIcon* icon : icons_) {
      if (icon->getRes()) tap.offer(*icon->getRes(), [icon = Ref(icon)] { icon->onClick(); });
    }
  });
}

void HeadIconMgr::collectAll(int stamina) {
  constexpr int kBigStar = 10;  // takes as much stamina
  std::vector<Ref<HeadIcon>> found[HeadIcon::Nothing];
  for (HeadIcon* icon : icons_) {
    if (icon->collected() != HeadIcon::Nothing) found[icon->collected()].emplace_back(icon);
  }
  const auto tapFirst = [&](HeadIcon::Collected kind, int most, int cost) {
    for (const auto& icon : found[kind]) {
      if (most-- <= 0 || stamina < cost) return;
      stamina -= cost;
      icon->onClick();
    }
  };
  const int hearts = static_cast<int>(found[HeadIcon::Heart].size());
  // Hearts are taken only if stamina exceeds their number. With 25 stamina, 3 hearts and 3 big
  // stars, the hearts leave 22, two big stars leave 2, and two small stars use that up. With 3
  // stamina the same hearts are passed over.
  if (hearts < stamina) tapFirst(HeadIcon::Heart, hearts, 1);
  tapFirst(HeadIcon::BigStar, stamina, kBigStar);
  tapFirst(HeadIcon::SmallStar, stamina, 1);
}

}  // namespace velora
