// The machine of the daily draw. Opening it draws; its reels stop one after another on what the server has
// drawn, then the sum below tells what it brings. The list of all prizes lies over it.

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MemberRights.h"
#include "features/membership/DailyLottery.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/LotteryRules.h"
#include "features/profile/IScreenPrinter.h"
#include "runtime/Runtime.h"
#include "runtime/input/DoubleClick.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UINumber.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

using Rules = LotteryRules;

std::string numbered(const char* name, int number) {
  return name + std::to_string(number);
}

/// "1.3"
std::string factorText(int row) {
  // Factors are kept in tenths: 13 becomes "1.3", and 20 becomes "2" without a decimal.
  const std::uint32_t tenths = Rules::factor(row);
  return std::to_string(tenths / 10) + (tenths % 10 ? "." + std::to_string(tenths % 10) : "");
}

// A draw passes through draw(), the drawn signal, onDrawn(), spin() for each reel, stopped() and
// the three steps of write(), and ends in finish(). In between canAgain_ is false and the closing
// button is hidden, so each way out of a draw has to reach finish().
class UILotto : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    begin();
  }
  // Both ways of showing the screen must run begin(), or the machine would have neither reels nor
  // handlers.
  void showNoTween(Ref<rt::DisplayObject> skin) override {
    IUIModule::showNoTween(std::move(skin));
    begin();
  }
  void hide() override {
    // The list lies over the machine and must not outlive it.
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_LOTTO_MONEY);
    lottery().setShown(false);
    IUIModule::hide();
  }

 private:
  static constexpr int kReels = 3, MAX_TWEEN_TIMES = 9;
  static constexpr int kStep = 300, kLastStep = 2000;  // ms
  static constexpr std::uint32_t kWhite = 0xFFFFFF, kChosen = 0xFFEA89;

  static DailyLottery& lottery() { return rt::the<DailyLottery>(); }

  void begin() {
    dim();
    button("btn_jiangjinliebiao", [] {
      if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_LOTTO_MONEY)) {
        InterfaceMgr::g_ui->showUI(UIDefines::UIID_LOTTO_MONEY);
      }
    });
    closingButton("btn_quxiao", [this] { close(); });
    button("btn_vipzaichouyici", rt::oncePerDoubleClick([this] {
             // A member sees this button during a draw too, so the press has to be checked here.
             canAgain_ ? draw() : GameUtil::showUIOK("请等待本次抽奖完成哦！");
           }));
    button("btn_queding", [this] {
      constexpr double kAboveButtons = 375;
      // Both corners are converted to the stage, so the height of the picture follows the scale of
      // the skin. The picture ends above the buttons.
      const rt::Point corner = getRes()->toStage({}), end = getRes()->toStage({0, kAboveButtons});
      g_screenPrinter->shareUI(corner.x, corner.y, getRect().width, end.y - corner.y,
                               "#Velora拍照分享#看我今天的摇奖结果，哈哈运气太好了！");
    });
    for (int row = 1; row < Rules::kRows; ++row) {
      text(numbered("label_", row))
          .setText("连续登录" + std::to_string(row) + "天             x" + factorText(row));
    }
    // The last row also covers longer runs of days. Its 5 is written out, so a change of kRows has
    // to be checked here as well.
    text(numbered("label_", Rules::kRows)).setText("连续登录5天以上       x" + factorText(Rules::kRows));
    lever_ = dynamic_cast<rt::Clip*>(&control("btn_yaojiang"));
    // Stops the lever on its last frame, so each gotoAndPlay(1) gives a single pull.
    if (lever_) lever_->onFrame(scope, lever_->frames(), [this] { lever_->stop(); });
    control("pic_shankuang").setAlpha(0);
    for (int reel = 0; reel < kReels; ++reel) putReel(reel);

    lottery().drawn.listen(scope, [this](const cspkg::CSResDayGift* row) { onDrawn(row); });
    for (const auto change : {EventDef::UI_UPDATE_VIP_GIFT_STATUS, EventDef::VIP_INFO_UPDATE}) {
      listen(scope, change, [this] { update(); });
    }
    update();
    lottery().setShown(true);
    // Comes last: the listener for the result, the reels and the marked row have to be ready
    // before a draw starts.
    draw();
  }

  /// Puts a reel in the place that the skin keeps for it, behind the glass.
  void putReel(int number) {
    rt::DisplayObject& place = control(numbered("rect_", number + 1));
    // One rectangle serves all the reels, so turn() relies on their places being of equal size.
    window_ = place.bounds();
    reels_[number] = UIManager::createClipRes("item_meirichoujiang");
    auto* parent = place.parent();
    if (!parent || !reels_[number]) return;
    reels_[number]->setPosition(window_.x, window_.y);
    // Put in at the index of the placeholder to keep its depth. The placeholder may go only after
    // that, since its index is needed here.
    parent->addAt(reels_[number], parent->indexOf(&place));
    place.remove();
    turn(number, 0);
  }

  /// Shows a reel this many windows further than at the beginning.
  void turn(int reel, double windows) {
    // The visible part moves up the strip, so the symbols seem to run down. With a height of 90,
    // 1.5 windows give y = -135.
    reels_[reel]->setScrollRect(rt::Rect{0, -windows * window_.height, window_.width, window_.height});
  }

  void update() {
    const int row = Rules::row(rt::the<MemberGifts>().loginDays);
    for (int each = 1; each <= Rules::kRows; ++each) {
      text(numbered("label_", each)).setColour(each == row ? kChosen : kWhite);
    }
    const rt::DisplayObject& chosen = control(numbered("label_", row));
    control("pic_xuanzhongkuang2").setPosition(chosen.x() - 5, chosen.y() - 2);
    // While the first draw runs, a player without membership does not see the button, because
    // canAgain_ is still false.
    const bool mayDraw = memberLevel() > 0 || canAgain_;  // also after a draw that came to nothing
    control("btn_vipzaichouyici").setVisible(mayDraw && DailyLottery::drawsLeft() > 0);
  }

  // --- a draw ---

  void draw() {
    // Comes before the request: should the answer arrive at once, finish() must have the last word
    // on canAgain_.
    begun();
    // Empties the field as well, so write() makes new figures for the next sum.
    if (const Ref<UINumber> number = std::exchange(numAdd_, nullptr)) number->remove();
    text("label_tips").setText("");
    control("pic_shankuang").setAlpha(0);
    if (lever_) lever_->gotoAndPlay(1);
    lottery().draw();
  }

  void begun() {
    canAgain_ = false;
    control("btn_quxiao").setVisible(false);
    update();
  }

  void onDrawn(const cspkg::CSResDayGift* row) {
    // No row means that nothing was drawn; the machine is just released again.
    if (!row) return finish();
    begun();  // also what was drawn for an earlier machine
    base_ = row->money;
    // Kept until the reels have stopped, so the sum uses the row that held when the result came.
    row_ = Rules::row(rt::the<MemberGifts>().loginDays);
    const std::uint32_t symbols[] = {row->icon1, row->icon2, row->icon3};
    // The reels get 12, 15 and 18 steps of 300 ms and a last one of 2000 ms. They stop after about
    // 5.6, 6.5 and 7.4 seconds, from left to right in their numbering.
    for (int reel = 0; reel < kReels; ++reel) spin(reel, symbols[reel], MAX_TWEEN_TIMES + 3 * (reel + 1));
  }

  void spin(int reel, std::uint32_t symbol, int steps) {
    // Where each symbol lies on the strip, in thirds of a window.
    constexpr int m_offset[] = {0, 1, 3, 2};
    const bool isLast = steps == 0;
    // An ordinary step runs one window and the next begins at 0 again, so the strip has to look
    // the same at both places. The last step adds the way to the symbol: symbol 3 has offset 2 and
    // ends at 1.67 windows. A symbol must lie between 0 and 3, the places of the table.
    const double way = isLast ? 1 + m_offset[symbol] / 3.0 : 1;
    // Even speed hides the joints between the steps; just the last one is eased, so the reel slows
    // to its stop.
    rt::Runtime::current().tweens().run(
        scope, reels_[reel].get(), 0, way, isLast ? kLastStep : kStep,
        [this, reel](double windows) { turn(reel, windows); },
        {.ease = isLast ? rt::Ease::Default : rt::Ease::Linear, .onEnd = [this, reel, symbol, steps, isLast] {
           isLast ? stopped(reel) : spin(reel, symbol, steps - 1);
         }});
  }

  void stopped(int reel) {
    if (base_ == 0) return finish();
    // The last reel has the most steps, so when it stops the others stand still already.
    if (reel + 1 < kReels) return;
    rt::DisplayObject& frame = control("pic_shankuang");
    rt::Runtime::current().tweens().to(scope, Ref<rt::DisplayObject>(&frame), 1000, {{rt::prop::alpha, 1}});
    const std::string sum = std::to_string(base_) + "  X  " + factorText(row_);
    // Three stages, each started by the end of the one before: "1000", then "1000  X  1.3", then
    // the same with the win. The sum is captured by value because the callbacks run long after
    // this method has returned.
    write(std::to_string(base_), base_, 1000, [this, sum] {
      write(sum, base_, 1000, [this, sum] {
        // The win is taken from the lottery and not worked out from the factor shown.
        const std::uint32_t win = lottery().win();
        write(sum + " = " + std::to_string(win), win, 2000, {});
        lottery().payOut(getRes()->toStage({150, 100}));
        // Follows the payout directly, so the machine is free while the last text is still fading
        // in.
        finish();
      });
    });
  }

  /// The sum so far, and in large figures what it comes to.
  void write(const std::string& sum, std::uint32_t money, int milliseconds, std::function<void()> then) {
    // Made at the first stage and reused by the later ones, until draw() takes it away.
    if (!numAdd_) {
      numAdd_ = make<UINumber>("num_moneyaddxixuegui", -4);
      numAdd_->setPosition(474, 333);
      if (auto* skin = dynamic_cast<rt::Container*>(getRes())) skin->add(numAdd_);
    }
    numAdd_->show(money, true);
    rt::TextField& result = text("label_tips");
    result.setText(sum);
    // Back to transparent, so that each stage fades in anew and its end can start the next.
    result.setAlpha(0);
    rt::Runtime::current().tweens().to(scope, Ref<rt::DisplayObject>(&result), milliseconds,
                                       {{rt::prop::alpha, 1}}, {.onEnd = std::move(then)});
  }

  void finish() {
    // Set before update(), which reads it to decide on the button for another draw.
    canAgain_ = true;
    control("btn_quxiao").setVisible(true);
    update();
  }

  Ref<rt::Clip> reels_[kReels];
  Ref<UINumber> numAdd_;
  rt::Rect window_;  // of a reel
  std::uint32_t base_ = 0;
  int row_ = 1;
  bool canAgain_ = false;
  // Null when the control in the skin is not a clip; the machine then draws without a moving
  // lever.
  rt::Clip* lever_ = nullptr;
};

// The list is filled from the table each time it is shown. The type of a row is the number in the
// name of its label, so each type needs a label in the skin.
class UILottoMoneyList : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    closingButton("btn_quxiao", [this] { close(); });
    for (const auto& row : ResManager::rows<cspkg::CSResDayGift>()) {
      text("label_" + std::to_string(row.type)).setText(std::to_string(row.money));
    }
  }
};

const OlderScreen<UILotto> machine(UIDefines::UIID_LOTTO);
const OlderScreen<UILottoMoneyList> prizes(UIDefines::UIID_LOTTO_MONEY);

}  // namespace

}  // namespace velora
