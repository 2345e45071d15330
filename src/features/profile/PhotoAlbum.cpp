#include "features/profile/PhotoAlbum.h"

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "base/Text.h"
#include "core/MobileLoaderManager.h"
#include "features/profile/ImageReader.h"
#include "features/profile/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/Act.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "wire/codes.schema.h"

namespace velora {

namespace {

using cspkg::CSPersonalInfoUnion;

const GameScreen editor("PhotoAlbum", [] {
  MobileLoaderManager::getBitmapLoader(
      InterfaceMgr::g_ui->scope, "res/bg/bg5_s.jpg",
      [](const Ref<rt::PictureData>& photo) { rt::the<PhotoAlbum>().onLoadPhoto(photo); });
});

cspkg::CSPersonalInfoHeadImg& album() {
  return InterfaceMgr::g_user->personInfo.headImg;
}

}  // namespace

bool PhotoAlbum::isFull() {
  return album().items.size() >= cspkg::CS_MAX_HEAD_IMG_NUM;
}

void PhotoAlbum::uploadPhoto() {
  ImageReader::read(scope_, [this](const Ref<rt::PictureData>& photo) { onLoadPhoto(photo); });
}

void PhotoAlbum::onLoadPhoto(const Ref<rt::PictureData>& photo) {
  const Ref<CropEditor> editor = CropEditor::open(photo);
  editor->onSave = [this, editor = editor.get()] { savePhoto(Ref<CropEditor>(editor)); };
}

// --- a new photograph ---

void PhotoAlbum::savePhoto(const Ref<CropEditor>& editor) {
  if (editor->saving) return;
  editor->saving = true;
  editor->showTip(CropEditor::TIP_TIP, "保存中...请稍等...");
  PhotoUpload::start(
      scope_, editor->portrait()->encodeJpeg(kQuality),
      [this, editor = Editor(editor)](const PhotoUpload::Outcome& outcome) { onStored(outcome, editor); });
}

void PhotoAlbum::onStored(const PhotoUpload::Outcome& outcome, const Editor& editor) {
  using Outcome = PhotoUpload::Outcome;
  switch (outcome.end) {
    case Outcome::Stored:
      if (utf16Length(outcome.text) >= cspkg::CS_MAX_HEAD_IMG_URL_LEN) break;
      return sendSaveReq(outcome.text, editor);
    case Outcome::Refused:
      return onNotAdded(editor, "图片上传失败" + rt::escapeMarkup(outcome.text));
    case Outcome::NotSent:
      return onNotAdded(editor, "图片无法上传！");
    case Outcome::Untrusted:
      return onNotAdded(editor, "上传图片出错啦(网络)");
    case Outcome::Failed:
      break;
  }
  onNotAdded(editor, "图片上传失败");
}

void PhotoAlbum::sendSaveReq(const std::string& url, const Editor& editor) {
  const auto answered = [this, url, editor](const cspkg::CSPersonalInfoAddPhotoRsp* added,
                                            ServerReply::End end) {
    if (added && added->result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) {
      album() = added->headImg;
      return onAdded(editor);
    }
    if (added && added->result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OVER_MAX_HEADIMG_NUM) {
      GameUtil::showUIOK("已达上限无法保存");
    }
    if (!mayBeDone(end)) return onNotAdded(editor, "图片上传失败");
    InterfaceMgr::g_client->askOwned(scope_, [this, url, editor](const cspkg::CSClubRsp*) {
      const auto& photos = album().items;
      const bool isThere =
          std::ranges::find(photos, url, &cspkg::CSPersonalInfoHeadImgItem::url) != photos.end();
      isThere ? onAdded(editor) : onNotAdded(editor, "图片上传失败");
    });
  };
  ask(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::addPhotoReq, {.url = url},
      &CSPersonalInfoUnion::addPhotoRsp, answered);
}

void PhotoAlbum::onAdded(const Editor& editor) {
  tellChange();
  if (const auto open = editor.get()) open->close();
  fireTaskEvent(TaskFinishEvent::UPLOAD_PIC);
}

void PhotoAlbum::onNotAdded(const Editor& editor, const std::string& why) {
  const auto open = editor.get();
  if (!open) return;
  open->saving = false;
  open->showTip(CropEditor::TIP_FAULT, why);
}

// --- those that are there ---

void PhotoAlbum::sendSetCover(std::uint32_t id) {
  ask(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::setPhotoReq, {.id = id},
      &CSPersonalInfoUnion::setPhotoRsp,
      [this](const cspkg::CSPersonalInfoSetPhotoRsp* set, ServerReply::End end) {
        if (!set || set->result != cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) {
          return onRefused(set ? set->result : 0, end);
        }
        album().curHeadImgId = set->curId;
        tellChange();
      });
}

void PhotoAlbum::sendDelPhoto(std::uint32_t id) {
  ask(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::delPhotoReq, {.id = id},
      &CSPersonalInfoUnion::delPhotoRsp,
      [this](const cspkg::CSPersonalInfoDelPhotoRsp* deleted, ServerReply::End end) {
        if (!deleted || deleted->result != cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK) {
          return onRefused(deleted ? deleted->result : 0, end);
        }
        album() = deleted->headImg;
        tellChange();
      });
}

void PhotoAlbum::onRefused(std::uint32_t result, ServerReply::End end) {
  if (end == ServerReply::End::Cheater) return;  // has been told
  if (mayBeDone(end)) {
    return InterfaceMgr::g_client->askOwned(
        scope_, [](const cspkg::CSClubRsp* club) { club ? tellChange() : GameUtil::showUIOK(kNoServer); });
  }
  GameUtil::showUIOK(end == ServerReply::End::NotSent                                  ? kNoServer
                     : result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INCORRECT_IMG_ID ? "相片ID错误"
                     : result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_NONEXIST_ID      ? "相片不存在"
                                                                                       : "保存失败");
}

void PhotoAlbum::tellChange() {
  fire(EventDef::UI_UPDATE_PERSONAL_INFO, InterfaceMgr::g_user->personInfo);
}

}  // namespace velora
