#include "features/messages/GiftRecvTip.h"

#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

void GiftRecvTip::showInfo(const cspkg::CSGetAllRsp& got) {
  std::string text;
  const auto line = [&text](const std::string& what, const std::string& count) {
    text += "领取<font color='#00ff6c' size='16'>" + rt::escapeMarkup(what) + "</font>" + count + "<br>";
  };
  if (got.money != 0) line("钞票", std::to_string(got.money));
  if (got.exp != 0) line("经验", std::to_string(got.exp));
  for (const auto& item : got.goods) {
    if (const auto* row = ResManager::row<cspkg::CSResPackage>(item.id))
      line(row->name, std::to_string(item.num) + "个");
  }
  if (got.help != 0) text += "成功帮助好友";
  label_neirong->setText(text.empty() ? "剩下的消息请逐条处理" : text);
  panel->scrollReset();
  show();
}

namespace {
const GameScreen tip("GiftRecvTip", [] {
  InterfaceMgr::g_nuiDialog->getNUI<GiftRecvTip>()->showInfo(
      {.goods = {{.id = 10601, .num = 2}, {.id = 12013, .num = 1}}, .money = 100, .help = 1, .exp = 5});
});
}  // namespace

}  // namespace velora
