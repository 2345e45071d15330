/*
 * Asks the game server for the list of the most famous and for the player's own place. The two are
 * answered apart, so GET_RANK_INFO can come twice for one call.
 */
#include "features/hall/RankMgr.h"

#include "app/EventDef.h"
#include "app/GameServer.h"
#include "core/EventCenter.h"
#include "features/hall/ranks.schema.h"
#include "runtime/Runtime.h"

namespace velora {

using cspkg::CSPkgBody;
using cspkg::CSRankCmd;

void RankMgr::ask() {
  // An answer still on its way for an earlier call no longer counts.
  asking_.end();
  hasFailed_ = false;
  velora::ask(asking_, &CSPkgBody::rankPkg, &CSRankCmd::getTopListReq, 0, &CSRankCmd::getTopListRsp,
              [this](const cspkg::CSRankTopList* top) {
                hasFailed_ = !top;
                if (top) {
                  // Replaces the old list, which stays when there is no answer. Places are counted
                  // here: the first row gets 0 + 1 = 1.
                  ranks_.emplace();
                  for (const auto& row : top->list)
                    ranks_->push_back({static_cast<std::uint32_t>(ranks_->size() + 1), row.Uin, row.Hot});
                }
                fire(EventDef::GET_RANK_INFO);
              });
  if (pause_.active()) return;
  constexpr int kPause = 10'000;
  // Counts from the question, so one that fails has to wait as well.
  pause_ = rt::Runtime::current().timers().after(scope_, kPause, [] {});
  velora::ask(scope_, &CSPkgBody::rankPkg, &CSRankCmd::getMyRankReq, 0, &CSRankCmd::getMyRankRsp,
              [this](const cspkg::CSMyRank* mine) {
                if (!mine) return;
                myRank_ = mine->rank;
                fire(EventDef::GET_RANK_INFO);
              });
}

}  // namespace velora
