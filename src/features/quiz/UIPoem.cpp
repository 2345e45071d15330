// A question with four options and twenty seconds, which stand still while a box lies over it. A tap on an option
// is the answer.

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/party/IPartyTrial.h"
#include "features/quiz/RandQuestionMgr.h"
#include "runtime/display/Clip.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/IUIModule.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

constexpr int QUESTION_DELAY = 20;  // s

RandQuestionMgr& quiz() {
  return rt::the<RandQuestionMgr>();
}

// The screen works on its own copy of the question. Choosing, giving up and running out of time
// all end in answer(), which passes on the first of them.
class UIPoem : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void choose(int option);
  void onSecond();
  void answer(int option);

  // Copied when the screen is made, so the options shown and the number sent belong together even
  // if the manager takes another question meanwhile.
  const RandQuestionMgr::Question question_ = quiz().curQuestion;
  int secondsLeft_ = QUESTION_DELAY;
  bool hasAnswered_ = false;
};

const OlderScreen<UIPoem> screen(UIDefines::UIID_POEM, PartyTrial::room([] {
                                   quiz().ask({.questionID = 1,
                                               .question = "“春江潮水连海平，海上明月共潮生”出自哪一首诗？",
                                               .option = {"《春江花月夜》", "《静夜思》", "《望月怀远》",
                                                          "《水调歌头·明月几时有》"},
                                               .totoalSelf = 20,
                                               .alreadyAnwser = 12,
                                               .alreadyRight = 9});
                                 }));

void UIPoem::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (int i = 1; i <= 4; ++i) control("pic_guizhu" + std::to_string(i)).setVisible(false);
  for (const char* tier : {"btn_vermo", "btn_calix", "btn_kaitonghuiyuan"}) control(tier).setVisible(false);
  text("label_timu1").setWordWrap(true);
  text("label_timu1").setText(question_.curAsk);
  constexpr const char* kOptions[RandQuestionMgr::ITEM_NUM] = {"label_A", "label_B", "label_C", "label_D"};
  for (int i = 0; i < RandQuestionMgr::ITEM_NUM; ++i) {
    // With three options, i = 3 gets an empty label, a tap without effect and a hidden button.
    const bool has = i < static_cast<int>(question_.curContent.size());
    text(kOptions[i]).setText(has ? question_.curContent[i] : "");
    text(kOptions[i]).on(scope, rt::PointerEvent::Click, [this, i, has] {
      if (has) choose(i + 1);
    });
    button("btn_danxuankuang" + std::to_string(i + 1), [this, i] { choose(i + 1); })->setVisible(has);
  }
  text("label_tishu").setText("今天已完成题数:" + std::to_string(quiz().questionAnswered));
  text("label_zhengque")
      .setText("回答正确题数:" + std::to_string(quiz().questionRight) + "/" +
               std::to_string(quiz().maxQuestionCanAnswer));
  text("label_time").setText(std::to_string(secondsLeft_));
  // Before an answer, closing counts as giving up and is confirmed first; afterwards the window
  // just closes.
  closingButton("btn_quxiao", [this] {
    if (hasAnswered_) return close();
    GameUtil::showUIYesNo(scope, "您是否要放弃答题呢?", [this] {
      answer(RandQuestionMgr::kGivesUp);
      close();
    });
  });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  listen(scope, EventDef::UI_POEM_ANSWER_UPDATE, [this] { close(); });
}

void UIPoem::choose(int option) {
  if (hasAnswered_) return;
  for (int i = 1; i <= RandQuestionMgr::ITEM_NUM; ++i) {
    // Frame 2 marks the chosen box and frame 1 the others; a box that is missing or no clip is
    // passed over.
    if (auto* box = dynamic_cast<rt::Clip*>(find(getRes(), "btn_danxuankuang" + std::to_string(i))))
      box->gotoAndStop(i == option ? 2 : 1);
  }
  answer(option);
}

void UIPoem::answer(int option) {
  // The flag is set before the call, so whatever the call sets off can't send a second answer.
  if (!std::exchange(hasAnswered_, true)) quiz().answer(question_.curQuestionID, option);
}

void UIPoem::onSecond() {
  // The check for zero keeps a late tick from counting below it and closing twice.
  if (secondsLeft_ == 0 || !trelis::App::dialog().shown().empty()) return;
  text("label_time").setText(std::to_string(--secondsLeft_));
  if (secondsLeft_ > 0) return;
  // The clock runs on after a choice. If it reaches zero then, the window closes without this
  // message, and answer() sends nothing more. The flag has to be read before answer() sets it.
  if (!hasAnswered_) GameUtil::showUIOK("真可惜~答题超时了哟");
  answer(RandQuestionMgr::kGivesUp);
  close();
}

}  // namespace

}  // namespace velora
