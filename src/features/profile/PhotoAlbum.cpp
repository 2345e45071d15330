/*
 * Carries a chosen picture through the crop editor, the photo store and the game server into the
 * player's album. The store comes first, because the server is sent only the address under which
 * the portrait was stored. Server replies overwrite the album inside the profile, and tellChange()
 * then announces it. The steps after the editor hold it weakly, so an upload goes on when the
 * player closes it. Choosing a cover and deleting skip the store and share one busy mark.
 */
#include "features/profile/PhotoAlbum.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "base/Text.h"
#include "core/MobileLoaderManager.h"
#include "features/profile/ImageReader.h"
#include "features/profile/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/MsgBox.h"
#include "wire/codes.schema.h"

namespace velora {

namespace {

using cspkg::CSPersonalInfoUnion;

// Enters the editor with a bundled picture, without the file dialog; saving from there takes the
// same way as for a chosen one.
const GameScreen editor("PhotoAlbum", [] {
  MobileLoaderManager::getBitmapLoader(
      InterfaceMgr::g_ui->scope, "res/bg/bg5_s.jpg",
      [](const Ref<rt::PictureData>& photo) { rt::the<PhotoAlbum>().onLoadPhoto(photo); });
});

// A reference into the player's profile: assigning through it changes what everybody reads there.
cspkg::CSPersonalInfoHeadImg& album() {
  return InterfaceMgr::g_user->personInfo.headImg;
}

// Serves both the cover and the deletion, since each names a photo by its id.
Obstacle whyNotChanged(wire::Said said) {
  switch (said.code) {
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INCORRECT_IMG_ID:
      return {.text = "相片ID错误", .isNews = true};
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_NONEXIST_ID:
      return {.text = "相片不存在", .isNews = true};
    default:
      return {.text = "保存失败"};
  }
}

}  // namespace

bool PhotoAlbum::isFull() {
  return album().items.size() >= cspkg::CS_MAX_HEAD_IMG_NUM;
}

// Does not ask isFull() itself; PlayerCards::addPhoto() does that before it calls.
void PhotoAlbum::uploadPhoto() {
  ImageReader::read(scope_, [this](const Ref<rt::PictureData>& photo) { onLoadPhoto(photo); });
}

void PhotoAlbum::onLoadPhoto(const Ref<rt::PictureData>& photo) {
  const Ref<CropEditor> editor = CropEditor::open(photo);
  // The handler belongs to the editor, so it captures a bare pointer. A Ref in it would make the
  // editor keep itself alive.
  editor->onSave = [this, editor = editor.get()] { savePhoto(Ref<CropEditor>(editor)); };
}

// --- a new photograph ---

void PhotoAlbum::savePhoto(const Ref<CropEditor>& editor) {
  // Stops a second press from uploading the portrait twice. The mark is cleared in onNotAdded();
  // after a success the editor closes instead.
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
      // The limit counts UTF-16 units, not bytes. An address that reaches it is not sent and ends
      // in the general failure below.
      if (utf16Length(outcome.text) >= cspkg::CS_MAX_HEAD_IMG_URL_LEN) break;
      return sendSaveReq(outcome.text, editor);
    case Outcome::Refused:
      // The store's words are escaped, so that characters in them do not act as markup in the tip.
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
  // The editor says what went wrong, where the player can try again.
  const auto why = std::make_shared<std::string>("图片上传失败");
  // The text in `why` is shared because one handler may replace it and a later one shows it.
  // Without a refusal the general failure stands.
  act(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::addPhotoReq, {.url = url},
      &CSPersonalInfoUnion::addPhotoRsp,
      {.take = [](const cspkg::CSPersonalInfoAddPhotoRsp& added) { album() = added.headImg; },
       .isDone =
           [url] {
             // Success is read from the album itself: some item must carry the address that was
             // sent.
             const auto& photos = album().items;
             return std::ranges::find(photos, url, &cspkg::CSPersonalInfoHeadImgItem::url) != photos.end();
           },
       .refused =
           [why](wire::Said said) {
             if (said.code == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OVER_MAX_HEADIMG_NUM)
               *why = "已达上限无法保存";
             return *why;
           },
       .over = [this, editor, why](bool done) { done ? onAdded(editor) : onNotAdded(editor, *why); },
       .aloud = false});
}

void PhotoAlbum::onAdded(const Editor& editor) {
  // Only the closing depends on the editor. The change, the message and the task event come even
  // if it has gone.
  tellChange();
  if (const auto open = editor.get()) open->close();
  MsgBox::ShowMsgBox("照片已存入相册");
  fireTaskEvent(TaskFinishEvent::UPLOAD_PIC);
}

void PhotoAlbum::onNotAdded(const Editor& editor, const std::string& why) {
  const auto open = editor.get();
  // With the editor closed there is no place for the tip, and the failure stays silent.
  if (!open) return;
  open->saving = false;
  open->showTip(CropEditor::TIP_FAULT, why);
}

// --- those that are there ---

void PhotoAlbum::sendSetCover(std::uint32_t id) {
  // The change is announced whatever the outcome, so views that ran ahead of the server can fall
  // back to the profile.
  act(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::setPhotoReq, {.id = id},
      &CSPersonalInfoUnion::setPhotoRsp,
      {.busy = &changing_,
       .take = [](const cspkg::CSPersonalInfoSetPhotoRsp& set) { album().curHeadImgId = set.curId; },
       .isDone = [id] { return album().curHeadImgId == id; },
       .refused = whyNotChanged,
       .over = [](bool) { tellChange(); }});
}

void PhotoAlbum::sendDelPhoto(std::uint32_t id) {
  act(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::delPhotoReq, {.id = id},
      &CSPersonalInfoUnion::delPhotoRsp,
      {.busy = &changing_,
       .take = [](const cspkg::CSPersonalInfoDelPhotoRsp& deleted) { album() = deleted.headImg; },
       .isDone =
           [id] {
             const auto& photos = album().items;
             // Done means that the id is absent, so a photo that was gone already counts as
             // deleted.
             return std::ranges::find(photos, id, &cspkg::CSPersonalInfoHeadImgItem::id) == photos.end();
           },
       .refused = whyNotChanged,
       .over = [](bool) { tellChange(); }});
}

void PhotoAlbum::tellChange() {
  fire(EventDef::UI_UPDATE_PERSONAL_INFO, InterfaceMgr::g_user->personInfo);
}

}  // namespace velora
