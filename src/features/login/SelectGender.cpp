/*
 * Offers the default looks, plays a preview of the chosen one and asks the server to create the
 * character. looks_ holds the men in its first half and the women in its second, and selectIndex_
 * counts through all of it, while the cells of actorList count from 0 within what is shown.
 * onLook() turns a cell into a look and loads its preview once; onSubmit() sends the look, and
 * onAnswer() either finishes or gives the button back.
 */
#include "features/login/SelectGender.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/login/character.schema.h"
#include "features/profile/codes.schema.h"
#include "features/shop/IWardrobe.h"
#include "features/shop/codes.schema.h"
#include "features/shop/outfits.schema.h"
#include "features/tasks/INewbieTask.h"
#include "shell/Act.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {
const GameScreen looks("SelectGender", GameScreen::window<SelectGender>());
}

void SelectGender::onCompCreated() {
  // The order of the table decides the sex, as sexOf() takes the first half of looks_ for men. A
  // default outfit without a row for its figure is left out.
  for (const auto& outfit : ResManager::rows<cspkg::CSResAvatar>()) {
    const auto* figure = outfit.isDefault ? ResManager::row<cspkg::CSResNPCAction>(outfit.actionId) : nullptr;
    if (figure) looks_.push_back({outfit.id, int(outfit.increaseCharm), figure->ResID, {}});
  }
  animation_ = make<Animation>();
  stack->add(animation_);
  sex_radio->setSelectHandler([this] { onSex(); });
  actorList->selectHandler = [this](const trelis::Value& cell) { onLook(cell.integer()); };
  btn_submit->setClickHandler([this] { onSubmit(); });
  showLooks();
  actorList->setSelectedIndex(0);
}

void SelectGender::showLooks() {
  const int sex = sex_radio->selectedIndex();
  // With eight looks, Male shows 0 to 3, Female 4 to 7, and no choice yet shows all eight.
  const int first = sex == Female ? half() : 0, last = sex == Male ? half() : static_cast<int>(looks_.size());
  trelis::Value::List cells;
  for (int i = first; i < last; ++i) {
    cells.push_back(trelis::Value::Record{{"icon", Avatar::pictureOf(looks_[i].figure)}});
  }
  actorList->setArray(cells);
  constexpr double kTwoRows = 82, kOneRow = 166;
  actorList->setY(sex_radio->selectedIndex() < 0 ? kTwoRows : kOneRow);
}

void SelectGender::onSex() {
  // Keeps the place in the row when the sex changes: cell 6 of all eight becomes 3, the last of
  // four. The inner max keeps the upper bound from falling below 0 when there are no looks, which
  // std::clamp doesn't allow.
  const int cell = std::clamp(actorList->selectedIndex(), 0, std::max(half() - 1, 0));
  showLooks();
  actorList->setSelectedIndex(cell);
  // The same cell may now mean another look, so this doesn't rely on the list to report a change.
  // A repeated call ends at the check against selectIndex_.
  onLook(cell);
}

void SelectGender::onLook(int cell) {
  const int look = sex_radio->selectedIndex() == Female ? cell + half() : cell;
  if (look < 0 || look >= static_cast<int>(looks_.size()) || look == selectIndex_) return;
  selectIndex_ = look;
  Look& chosen = looks_[look];
  if (chosen.loaded) return showPreview();
  // The index of the look serves as the resID, by which the arriving pack finds its entry again.
  if (!chosen.preview) chosen.preview = make<Avatar>(chosen.figure, look);
  chosen.preview->loadShowPack([this](const Ref<Avatar>& arrived) {
    looks_[arrived->resID()].loaded = true;
    // A pack that arrives after another look was tapped is only marked as loaded.
    if (arrived->resID() == selectIndex_) showPreview();
  });
}

void SelectGender::showPreview() {
  const ActionAniData& data = looks_[selectIndex_].preview->animationData();
  animation_->setVisible(data.numFrames > 0);
  animation_->setDataLoaded(data.hotPoint, data.numFrames, data.frameData, data.bd);
  animation_->play(true);
}

std::uint32_t SelectGender::sexOf(int look) const {
  return look < half() ? cspkg::CS_CHARACTER_SEX_MALE : cspkg::CS_CHARACTER_SEX_FEMALE;
}

void SelectGender::onSubmit() {
  if (selectIndex_ < 0 || !request_.idle()) return;
  btn_submit->setDisabled(true);
  ask(request_, &cspkg::CSPkgBody::character, &cspkg::CSCharacterCmd::createCharacterReq,
      {.sex = sexOf(selectIndex_), .avatarId = looks_[selectIndex_].outfit},
      [this, look = selectIndex_](const cspkg::CSCharacterPkg* answer, ServerReply::End end) {
        onAnswer(answer, end, look);
      });
}

// An example: look 2 is sent and its answer is lost, so unanswered_ becomes 2. Then look 5 is sent
// and the server says that a character exists already: the player gets look 2. A further loss
// keeps the 2, while another kind of answer resets it to -1.
void SelectGender::onAnswer(const cspkg::CSCharacterPkg* answer, ServerReply::End end, int look) {
  if (answer && answer->CharacterCmdID == cspkg::CS_CHARACTER_CMD_CREATE_RSP) return onCreated(look);
  const auto* error =
      answer ? wire::chosen(*answer, &cspkg::CSCharacterCmd::createCharacterErrorRsp) : nullptr;
  if (error && error->errorCode == cspkg::CS_CHARACTER_CREATE_ERROR_ALREADY_CREATED) {
    return onCreated(unanswered_ < 0 ? look : unanswered_);
  }
  if (answer) unanswered_ = -1;  // it would know of a character
  if (mayBeDone(end) && unanswered_ < 0) unanswered_ = look;
  giveBack(answer ? "对不起，你的角色创建失败，请重新创建！" : kNoServer);
}

void SelectGender::giveBack(const std::string& message) {
  // Ending the request makes it idle again, without which onSubmit() would ignore the next tap.
  request_.end();
  btn_submit->setDisabled(false);
  InterfaceMgr::g_boxes->showUIOK(message);
}

void SelectGender::onCreated(int look) {
  const Look& created = looks_[look];
  g_wardrobe->initCharacterInfo(static_cast<int>(sexOf(look)), created.outfit);
  InterfaceMgr::g_user->personInfo.gender = sexOf(look) == cspkg::CS_CHARACTER_SEX_FEMALE
                                                ? cspkg::CS_PERSONAL_INFO_GENDER_FEMALE
                                                : cspkg::CS_PERSONAL_INFO_GENDER_MALE;
  close();
  InterfaceMgr::g_user->addPartyCharm(created.charm);
  // Fired after wardrobe, gender and charm are set, so that listeners read the new character.
  fire(EventDef::UI_UPDATE_ALL);  // there is a head picture now
  g_newbieTask->checkNewbieTask();
}

}  // namespace velora
