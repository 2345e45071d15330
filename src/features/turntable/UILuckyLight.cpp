/*
 * Draws the state that VampireTableMgr keeps: bets, past results, the log and the title, each read
 * from there again when an event or the second timer asks for it. Its own state is little more
 * than where the light rests and where it is heading. A draw runs through biginLight(), a chain of
 * startMove() legs, setTurnOverState() and at last clearState(), all but the legs called by the
 * manager.
 */
#include "features/turntable/UILuckyLight.h"

#include <cmath>

#include "app/EventDef.h"
#include "app/PartyRules.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTrial.h"
#include "features/turntable/UIBet.h"
#include "features/turntable/VampireTableMgr.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

namespace {

constexpr int kVampires = VampireTableMgr::kVampires;
constexpr std::size_t kMarks = 10;
constexpr double kMarkStep = 28;

VampireTableMgr& table() {
  return rt::the<VampireTableMgr>();
}

std::string numbered(std::string_view name, int vampire) {
  return std::string(name) + std::to_string(vampire + 1);
}

// For the button in the room only: a window that is open stays as it is, and none is opened by
// hand while the light turns. The manager opens it for a draw without passing through here.
void open() {
  if (InterfaceMgr::g_ui->getUI(UIDefines::UIID_LUCKY_LIGHT)) return;
  if (table().isTurning()) return GameUtil::showUIOK("请等待本次结束");
  GameScreen::older(UIDefines::UIID_LUCKY_LIGHT)();
}

const OlderScreen<UILuckyLight> screen(UIDefines::UIID_LUCKY_LIGHT,
                                       PartyTrial::room(GameScreen::older(UIDefines::UIID_LUCKY_LIGHT)));
const HudButton button_("club_redu/btn_zhuanpan", open);

}  // namespace

void UILuckyLight::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  // Has to be read before the light is put on a vampire already drawn, since clearState() sends it
  // back to this place.
  home_ = control("pic_shengguang").x();
  if (!table().outcome().empty()) control("pic_shengguang").setX(middleOf(table().drawn()));
  for (int vampire = 0; vampire < kVampires; ++vampire) setUpVampire(vampire);
  // Serves as a pattern: hidden itself, it gives the place of the first mark and the parent for
  // all of them. Without a parent there are no marks, and showHistory() has nothing to do.
  rt::DisplayObject& first = control("rect_chenji");
  first.setVisible(false);
  firstMark_ = {first.x(), first.y()};
  while (first.parent() && marks_.size() < kMarks) {
    marks_.push_back(rt::Clip::create("pic_gougou"));
    first.parent()->add(marks_.back());
  }
  setUpLog();
  closingButton("btn_quxiao", [this] { close(); });
  showBets();
  showHistory();
  showTitle();
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTitle(); });
  listen(scope, EventDef::UI_UPDATE_BET_INFO, [this] { showBets(); });
  listen(scope, EventDef::UI_UPDATE_BET_RESULT, [this] { showHistory(); });
}

void UILuckyLight::setUpVampire(int vampire) {
  animate(vampire, false);
  const auto place = button(numbered("btn_v", vampire), [this, vampire] { bet(vampire); });
  place->on(scope, rt::PointerEvent::Over, [this, vampire] { animate(vampire, true); });
  // During a turn the pictures of the player's own bets keep moving, so leaving one with the
  // pointer must not stop it; setTurnOverState() stops them all.
  place->on(scope, rt::PointerEvent::Out, [this, vampire] {
    if (!table().isTurning()) animate(vampire, false);
  });
}

void UILuckyLight::animate(int vampire, bool moves) {
  if (auto* picture = dynamic_cast<rt::Clip*>(&control(numbered("pic_", vampire))))
    moves ? picture->gotoAndPlay(1) : picture->gotoAndStop(1);
}

// --- bets ---

void UILuckyLight::bet(int vampire) {
  if (table().isTurning()) return;
  const auto& room = g_partyManager->room();
  // A private party has to last until the turn is over. If the turn began 60 s ago it needs 120 s
  // more, so a party with 100 s left takes no bet.
  if (room.roomType == rtppkg::ROOM_TYPE_PRIVATE &&
      room.createTime + PartyRules::kLasts < table().startTime() + TurntableRules::kTurn) {
    return GameUtil::showUIOK("派对快结束了，不能继续下注");
  }
  // The manager keeps one amount for each vampire and overwrites it, so a second bet would replace
  // the first in own_.
  if (table().ownBet(vampire) > 0) return GameUtil::showUIOK("每个吸血鬼只能下注一次");
  UIBet::open(vampire);
}

void UILuckyLight::showBets() {
  for (int vampire = 0; vampire < kVampires; ++vampire) {
    const auto& total = table().total(vampire);
    text(numbered("label_vp", vampire))
        .setText(std::to_string(total.totalMoney) + "\n（" + std::to_string(total.totalPlayer) + "人，" +
                 VampireTableMgr::rateOf(vampire) + "倍）");
    const std::string mark = numbered("group_yazuvp", vampire);
    const std::uint32_t own = table().ownBet(vampire);
    // The amount stays known during a turn; only its mark is hidden until the light has stopped.
    control(mark).setVisible(own > 0 && !table().isTurning());
    text(mark + "/label_yazu").setText(std::to_string(own));
  }
}

// Columns are draws, the oldest on the left, and rows are vampires. A third result of vampire 4
// stands 56 to the right of the first mark and 112 below it.
void UILuckyLight::showHistory() {
  const auto& results = table().getVampireTurntableHistoryResult();
  for (std::size_t i = 0; i < marks_.size(); ++i) {
    if (!marks_[i]) continue;
    marks_[i]->setVisible(i < results.size());
    if (i < results.size())
      marks_[i]->setPosition(firstMark_.x + kMarkStep * i, firstMark_.y + kMarkStep * results[i]);
  }
}

void UILuckyLight::setUpLog() {
  rt::TextField& log = text("label_xianchangqingkuang");
  log.setWordWrap(true);
  log.setMarkup("");
  const auto thumb = button("btn_middle", {}), up = button("btn_up", {}), down = button("btn_down", {});
  // The last argument is how far the thumb can travel: with the thumb at 20 and 30 high, and the
  // lower button at 250, that is 200.
  scroll_.emplace(*getRes(), up, thumb, down, down->y() - thumb->height() - thumb->y());
  scroll_->show(Ref<rt::TextField>(&log));
  const auto add = [this, &log](const std::string& line) {
    log.appendMarkup((log.text().empty() ? "" : "<br/>") + line);
    scroll_->toEnd();
  };
  // The lines so far are written before listening starts, so a window opened in the middle of a
  // turn has the earlier bets too, in order.
  for (const std::string& line : table().lines()) add(line);
  for (const auto bet : {EventDef::UI_UPADTE_SELF_BET, EventDef::UPDATE_BET_INFO}) listen(scope, bet, add);
}

// --- the light ---

void UILuckyLight::biginLight(int vampire) {
  constexpr int kAside = 30;  // from the middle, so that it never stops at the same place
  target_ = middleOf(vampire) + Random::getIntRandom(-kAside, kAside);
  for (int each = 0; each < kVampires; ++each) {
    if (table().ownBet(each) > 0) animate(each, true);
  }
  showTitle();
  showBets();
  // Ends a run that may still be under way; otherwise two would pull at the same light.
  light_.end();
  startMove(0);
}

double UILuckyLight::middleOf(int vampire) {
  const rt::DisplayObject& picture = control(numbered("pic_", vampire));
  return picture.x() + picture.width() / 2;
}

// Even legs go to the last vampire and odd ones back to the first, each started by the end of the
// one before; the seventh goes to target_. Together they take 12.5 s, just under the 13 s after
// which the manager shows the result, so a longer leg needs a larger kShown there.
void UILuckyLight::startMove(int leg) {
  constexpr int kLegs[] = {750, 1500, 1500, 1500, 1500, 2000, 3750};  // ms
  constexpr int kLast = static_cast<int>(std::size(kLegs)) - 1;
  if (leg > kLast) return;
  const double x = leg == kLast ? target_ : middleOf(leg % 2 == 0 ? kVampires - 1 : 0);
  rt::Runtime::current().tweens().to(light_, Ref<rt::DisplayObject>(&control("pic_shengguang")), kLegs[leg],
                                     {{rt::prop::x, x}},
                                     {.ease = leg == kLast ? rt::Ease::Default : rt::Ease::Linear,
                                      .onEnd = [this, leg] { startMove(leg + 1); }});
}

// The manager has set its turning flag to false before this call, which is why showBets() brings
// the marks of the own bets back.
void UILuckyLight::setTurnOverState() {
  for (int vampire = 0; vampire < kVampires; ++vampire) animate(vampire, false);
  showBets();
  showTitle();
}

void UILuckyLight::clearState() {
  // The move has to end first, or it would carry the light away from home_ again.
  light_.end();
  control("pic_shengguang").setX(home_);
  text("label_xianchangqingkuang").setMarkup("");
  showTitle();
}

// Shows one of three states: bets are taken, the light turns, or the result is known. It also runs
// each second, so the change from the first to the second needs no message from the server.
void UILuckyLight::showTitle() {
  const bool isClosed = table().isClosed();
  const std::string outcome = table().outcome();
  control("pic_yaojiangzhong").setVisible(isClosed && outcome.empty());
  control("group_jieguo").setVisible(!outcome.empty());
  text("group_jieguo/label_jieguo").setText(outcome);
  control("group_qingxiazhu").setVisible(!isClosed);
  text("group_qingxiazhu/label_time").setText(table().countdown());
}

}  // namespace velora
