#include "features/shop/dressUp.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {
const JoinsGame<dressUp> joins(InterfaceMgr::dressup);
}

void dressUp::tell() {
  character_.count = static_cast<std::uint32_t>(character_.list.size());
  EventCenter::instance().fireAction({}, EventDef::UI_DRESSUP_UPDATE);
}

void dressUp::onGetCharacter(const cspkg::CSCharacter& character) {
  character_ = character;
  tell();
}

void dressUp::initCharacterInfo(int sex, std::uint32_t outfit) {
  character_.sex = sex;
  character_.avatarId = outfit;
  character_.list.resize(1);
  character_.list[0] = {.avatarId = outfit, .endUseTime = 0};
  tell();
}

void dressUp::addToAvatar(std::uint32_t outfit, std::uint32_t endUseTime) {
  const auto owned = std::find_if(character_.list.begin(), character_.list.end(),
                                  [&](const auto& each) { return each.avatarId == outfit; });
  if (owned != character_.list.end()) {
    const bool forEver = owned->endUseTime == 0 || endUseTime == 0;
    owned->endUseTime = forEver ? 0 : std::max(owned->endUseTime, endUseTime);
  } else {
    character_.list.push_back({.avatarId = outfit, .endUseTime = endUseTime});
    const auto* row = ResManager::findResAvatar(static_cast<int>(outfit));
    if (row) InterfaceMgr::g_user->addPartyCharm(static_cast<int>(row->increaseCharm));
  }
  tell();
}

void dressUp::checkAvatarTimeout() {
  const auto now = static_cast<std::uint32_t>(TimeUtil::getServerTime() / 1000);
  const auto over = [&](const cspkg::CSAvatar& each) {
    return each.endUseTime != 0 && each.endUseTime <= now;
  };
  int charm = 0;
  for (const auto& each : character_.list) {
    const auto* row = over(each) ? ResManager::findResAvatar(static_cast<int>(each.avatarId)) : nullptr;
    if (row) charm += static_cast<int>(row->increaseCharm);
  }
  if (std::erase_if(character_.list, over) == 0) return;
  if (charm > 0) InterfaceMgr::g_user->addPartyCharm(-charm);
  const bool worn = std::any_of(character_.list.begin(), character_.list.end(),
                                [&](const auto& each) { return each.avatarId == character_.avatarId; });
  if (!worn && !character_.list.empty()) character_.avatarId = character_.list.front().avatarId;
  tell();
}

}  // namespace velora
