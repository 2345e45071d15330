// The rules of dice duels, which the skin carries, and how many the player has won.

#include "app/GameUser.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

namespace {

class UIDiceInfo : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    const auto& party = InterfaceMgr::g_user->partyData;
    const std::int64_t won = party.diceWineWinCount, lost = party.diceWineLoseCount;
    const std::int64_t rate = won + lost > 0 ? won * 100 / (won + lost) : 0;
    text("label_name2")
        .setText("我的战绩: 胜:" + std::to_string(won) + " 负:" + std::to_string(lost) +
                 " 胜率:" + std::to_string(rate) + "%");
    closingButton("btn_quxiao", [this] { close(); });
  }
};

const OlderScreen<UIDiceInfo> screen(UIDefines::UIID_DICE_INFO);
const HudButton rules("club_redu/btn_saizlidoujiu", GameScreen::older(UIDefines::UIID_DICE_INFO));

}  // namespace

}  // namespace velora
