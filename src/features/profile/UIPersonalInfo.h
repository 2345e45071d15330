#pragma once

// A player's card: name, sex, birthday, city and signature beside the outfit or the cover photograph, and on
// a second page the album. The own card can be written on; PlayerCards opens it and saves it.

#include "features/profile/BirthdayFields.h"
#include "features/profile/UIItemPhoto.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/FigureAt.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIPersonalInfo : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;

  /// The player's own card.
  void setOwn(int page);
  void setPlayer(const cspkg::CSPersonalInfoGetRsp& player);

 protected:
  void release() override;

 private:
  enum Page { PROFILE, PHOTOS };

  void apply(const cspkg::CSPersonalInfo& info, std::uint32_t outfit);
  void showName(std::string name);
  void selectPage(int page);
  void showBadge();
  void showAlbum(const cspkg::CSPersonalInfoHeadImg& album);
  void showCover(const cspkg::CSPersonalInfoHeadImg& album);
  void showCoverOrFigure(bool cover);
  void showCity(const cspkg::CSPersonalInfoCity& city);
  void setEditable(bool own, bool mayUpload);
  void listenToFields();
  void writeBirthday();

  void onRename();
  void openNickName();
  void onSave();
  void onUpload();

  rt::InputField& field(std::string_view name);

  bool own_ = false;
  UITabGroup pages_, sexes_;
  std::uint32_t m_gender_ = 0;
  cspkg::CSPersonalInfoCity city_;
  BirthdayFields birthday_;
  std::uint32_t m_showVipLv_ = 0;
  bool m_isChanging_ = false;  // a renaming that costs something is under way

  std::vector<AlbumPhoto> m_photoData_;
  Ref<zk::SimpleTileList> photos_;
  std::string coverUrl_;  // of the cover that is shown, or on its way
  Ref<rt::Picture> cover_;
  FigureAt figure_;
  Ref<rt::InputField> missing_;  // stands in for one that the skin lacks
  UITooltip renameTip_, switchTip_;
  Scope coverLoading_;
};

}  // namespace velora
