#include "features/login/SelectGender.h"

#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/login/character.schema.h"
#include "features/shop/outfits.schema.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

void SelectGender::onCompCreated() {
  if (const auto* outfits = ResManager::getResAvatar()) {
    for (const auto& outfit : *outfits) {
      const auto* figure = outfit.isDefault ? ResManager::findResNPCAction(outfit.actionId) : nullptr;
      if (figure) looks_.push_back({outfit.id, int(outfit.increaseCharm), figure->ResID, {}});
    }
  }
  animation_ = make<Animation>();
  animation_->setPosition(110, 226);
  stack->add(animation_);
  sex_radio->setSelectHandler([this] { onSex(); });
  actorList->selectHandler = [this](const trelis::Value& cell) { onLook(cell.integer()); };
  btn_submit->setClickHandler([this] { onSubmit(); });
  showLooks();
  actorList->setSelectedIndex(0);
}

void SelectGender::showLooks() {
  const int sex = sex_radio->selectedIndex();
  const int first = sex == Female ? half() : 0, last = sex == Male ? half() : static_cast<int>(looks_.size());
  trelis::Value::List cells;
  for (int i = first; i < last; ++i) {
    cells.push_back(trelis::Value::Record{{"icon", Avatar::pictureOf(looks_[i].figure)}});
  }
  actorList->setArray(cells);
}

void SelectGender::onSex() {
  const int cell = std::clamp(actorList->selectedIndex(), 0, std::max(half() - 1, 0));
  showLooks();
  actorList->setSelectedIndex(cell);
  onLook(cell);
}

void SelectGender::onLook(int cell) {
  const int look = sex_radio->selectedIndex() == Female ? cell + half() : cell;
  if (look < 0 || look >= static_cast<int>(looks_.size()) || look == selectIndex_) return;
  selectIndex_ = look;
  Look& chosen = looks_[look];
  if (chosen.loaded) return showPreview();
  if (chosen.preview) return;  // on its way
  chosen.preview = make<Avatar>(chosen.figure, look);
  chosen.preview->loadShowPack([this](const Ref<Avatar>& arrived) {
    looks_[arrived->resID()].loaded = true;
    if (arrived->resID() == selectIndex_) showPreview();
  });
}

void SelectGender::showPreview() {
  const ActionAniData& data = looks_[selectIndex_].preview->animationData();
  animation_->setVisible(data.numFrames > 0);
  animation_->setDataLoaded(data.hotPoint, data.numFrames, data.frameData, data.bd);
  animation_->play(true);
}

void SelectGender::onSubmit() {
  if (selectIndex_ < 0 || !request_.idle()) return;
  btn_submit->setDisabled(true);
  auto package = command(cspkg::CS_CMD_CHARACTER);
  auto& character = package.body.character.emplace();
  character.CharacterCmdID = cspkg::CS_CHARACTER_CMD_CREATE_REQ;
  auto& request = character.content.createCharacterReq.emplace();
  request.avatarId = looks_[selectIndex_].outfit;
  request.sex = selectIndex_ < half() ? cspkg::CS_CHARACTER_SEX_MALE : cspkg::CS_CHARACTER_SEX_FEMALE;
  askServer(
      request_, package,
      [this](const ServerReply& reply) {
        if (!reply.answered()) return giveBack("没有连上服务器，请再试一次。");
        if (reply.package.body.character->CharacterCmdID != cspkg::CS_CHARACTER_CMD_CREATE_RSP) {
          return giveBack("对不起，你的角色创建失败，请重新创建！");
        }
        onCreated();
      },
      "SelectGender:onSubmit");
}

void SelectGender::giveBack(const std::string& message) {
  request_.end();
  btn_submit->setDisabled(false);
  InterfaceMgr::g_boxes->showUIOK(message);
}

void SelectGender::onCreated() {
  const Look& look = looks_[selectIndex_];
  InterfaceMgr::dressup->initCharacterInfo(
      selectIndex_ < half() ? cspkg::CS_CHARACTER_SEX_MALE : cspkg::CS_CHARACTER_SEX_FEMALE, look.outfit);
  close();
  InterfaceMgr::g_user->addPartyCharm(look.charm);
  InterfaceMgr::g_task->checkNewbieTask();
}

}  // namespace velora
