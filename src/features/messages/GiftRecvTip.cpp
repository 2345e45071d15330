#include "features/messages/GiftRecvTip.h"

#include "club/Pictures.h"
#include "shell/GameScreen.h"
#include "shell/Rewards.h"
#include "tables/ResManager.h"
#include "ui/trelis/Rows.h"

namespace velora {

void GiftRecvTip::showInfo(const cspkg::CSGetAllRsp& got) {
  std::vector<Reward> rewards;
  if (got.money != 0) rewards.push_back({"png.renwu.money", "+" + std::to_string(got.money)});
  if (got.exp != 0) rewards.push_back({"png.icon.vipgift.exp", "+" + std::to_string(got.exp)});
  for (const auto& item : got.goods) {
    const auto* row = ResManager::row<cspkg::CSResPackage>(static_cast<int>(item.id));
    if (row) rewards.push_back({pictureOf(*row), "×" + std::to_string(item.num)});
  }
  label_neirong->setText(got.help != 0 ? "成功帮助好友" : rewards.empty() ? "剩下的消息请逐条处理" : "");
  trelis::showRows<RewardTileUI>(*list, std::move(rewards), showReward);
  show();
}

void GiftRecvTip::onCompCreated() {
  btn_close->setClickHandler([this] { close(); });
}

namespace {
const GameScreen tip("GiftRecvTip", [] {
  InterfaceMgr::g_nuiDialog->getNUI<GiftRecvTip>()->showInfo(
      {.goods = {{.id = 10601, .num = 2}, {.id = 12013, .num = 1}}, .money = 100, .help = 1, .exp = 5});
});
}  // namespace

}  // namespace velora
