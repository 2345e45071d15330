/*
 * Changes a person's look and dresses its figures as the pictures arrive. change makes a bare
 * figure for each action and calls load, which takes shared data or fetches the pack. wear then
 * dresses the figures that are on show, and figure dresses the others when they are asked for.
 * Each load runs under a scope of this object, which release ends before the next look begins.
 */
#include "actors/ActorLook.h"

#include "app/InterfaceMgr.h"
#include "core/MobileLoaderManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {
std::string packOf(const cspkg::CSResNPCAction& row) {
  return "res/npc/" + row.ResID + ".pack";
}
}  // namespace

bool ActorLook::change(int npcID) {
  const cspkg::CSResNPCAction* row = ResManager::row<cspkg::CSResNPCAction>(npcID);
  if (!row) return false;
  release();
  npcID_ = npcID;
  type_ = static_cast<int>(row->Profession);
  figures_.clear();
  dressed_.clear();
  for (const ActionFacing& action : actionsOf(*row)) figures_[action];

  const int substitute = row->Sex == 0 ? DEFAULT_FEMALE : DEFAULT_MALE;
  const bool atHand =
      InterfaceMgr::g_sharedActorResMgr->getActorData(npcID) || MobileLoaderManager::fileCheck(packOf(*row));
  if (!atHand) standIn(substitute);
  load(
      npcID, loading_,
      [this](SharedActorDataMgr::Data data) {
        loadingDefault_.end();
        wear(std::move(data));
      },
      [this, substitute] {
        if (!data_) standIn(substitute);
      });
  return true;
}

Ref<ActorAction> ActorLook::figure(const ActionFacing& action) {
  const auto found = figures_.find(action);
  if (found == figures_.end()) return nullptr;
  dress(found->first, found->second);
  // Moves the action to the end, so the front is the one that was shown longest ago.
  std::erase(dressed_, action);
  dressed_.push_back(action);
  if (dressed_.size() > kDressed) {
    // A fifth action pushes out the first. Its figure is replaced by a bare one and the entry
    // stays, so has() still finds it and figure() can dress it again.
    figures_[dressed_.front()] = {};
    dressed_.erase(dressed_.begin());
  }
  return found->second.action;
}

void ActorLook::release() {
  loading_.end();
  loadingDefault_.end();
  data_.reset();
  // Only the share in the look goes here. A figure keeps the pictures that it shows until it is
  // dressed anew or dropped.
  for (auto& [action, figure] : figures_) figure.wears.reset();
}

void ActorLook::standIn(int npcID) {
  if (npcID == npcID_) return;
  load(npcID, loadingDefault_, [this](SharedActorDataMgr::Data data) { wear(std::move(data)); }, {});
}

void ActorLook::load(int npcID, Scope& scope, std::function<void(SharedActorDataMgr::Data)> done,
                     std::function<void()> failed) {
  const cspkg::CSResNPCAction* row = ResManager::row<cspkg::CSResNPCAction>(npcID);
  if (!row) return;
  // For shared data, done runs before load returns.
  if (auto data = InterfaceMgr::g_sharedActorResMgr->getActorData(npcID)) return done(std::move(data));
  const std::string url = packOf(*row);
  MobileLoaderManager::getAppDomainLoader(scope, url, [npcID, done](const Ref<rt::Pack>& pack) {
    SharedActorDataMgr& shared = *InterfaceMgr::g_sharedActorResMgr;
    // Asked again, as another person may have added the same look while the pack was on its way.
    auto data = shared.getActorData(npcID);
    const cspkg::CSResNPCAction* row =
        ResManager::row<cspkg::CSResNPCAction>(npcID);  // the tables may be new ones
    if (!data && row) data = shared.addActorData(npcID, ActorAniData(pack, *row));
    if (data) done(std::move(data));
  });
  if (failed) MobileLoaderManager::onFailed(scope, url, std::move(failed));
}

void ActorLook::wear(SharedActorDataMgr::Data data) {
  data_ = std::move(data);
  for (auto& [action, figure] : figures_) {
    // Figures without a parent are left for figure() to dress, so pictures are not read for
    // actions that nobody sees.
    if (figure.action->parent()) dress(action, figure);
  }
}

/// Gives a figure the pictures that the person has now.
void ActorLook::dress(const ActionFacing& action, Figure& figure) {
  if (!data_ || figure.wears == data_) return;
  figure.wears = data_;
  figure.pictures = data_->getActionData(action);
  if (const auto& shown = figure.pictures) {
    figure.action->animation().setDataLoaded(shown->hotPoint, shown->numFrames, shown->frameData, shown->bd);
  }
}

}  // namespace velora
