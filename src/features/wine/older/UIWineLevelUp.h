#pragma once

// The older windows for the next level of a drink and for the next mixing glass: what they take, of which
// missing materials can be bought one by one or all at once.

#include "features/wine/ClubWine.h"
#include "features/wine/older/SkinCell.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

/// Two by two.
class WineMixGlassList : public zk::SimpleTileList {
 public:
  using SimpleTileList::SimpleTileList;

 protected:
  Grid gridFor(double, double) const override { return {2, 2}; }
};

/// A material. The two windows draw it differently.
class UIItemWineMaterial : public SkinCell {
 protected:
  UIItemWineMaterial(std::string skin, std::string count, std::string icon)
      : SkinCell(std::move(skin)), count_(std::move(count)), icon_(std::move(icon)) {}

 private:
  void initView() override;
  void updateView() override;

  const std::string count_, icon_;
  Ref<trelis::Image> picture_;
  Ref<zk::BaseButton> buy_, ask_;
  UITooltip tip_;
};
struct UIItemWineLevelUp : UIItemWineMaterial {
  UIItemWineLevelUp() : UIItemWineMaterial("item_jiushuishengji", "label_shuliang", "pic_icon") {}
};
struct UIItemWineMixGlass : UIItemWineMaterial {
  UIItemWineMixGlass()
      : UIItemWineMaterial("item_niangjiushengji", "label_cailiaoshuzhi", "rect_wupingtupian") {}
};

/// What both windows do.
class UIWineUpgrade : public IUIModule {
 protected:
  void prepare(Ref<rt::DisplayObject> skin, const std::string& submit, std::function<void()> upgrade);
  template <class Cell>
  void showMaterials(Ref<zk::SimpleTileList> list) {
    list_ = std::move(list);
    fillList<Cell>(*list_, scope, materials_, control("rect_jiuchaokuochongcailiao"));
  }
  /// `allowed` when only materials may be missing.
  void showNeeds(std::vector<WineMixGlassInfo> materials, bool allowed);
  virtual void update() = 0;
  /// Asks for the money, then upgrades and closes; or says what stands in the way.
  void ask(const Obstacle& obstacle, std::int64_t price, std::function<void()> upgrade);
  void release() override { list_->dispose(); }

 private:
  std::vector<WineMixGlassInfo> materials_;
  Ref<zk::SimpleTileList> list_;
  Ref<zk::BaseButton> submit_, buyAll_;
};

class UIWineLevelUp : public UIWineUpgrade {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void setContext(int wineID);

 private:
  void update() override;
  int wineID_ = 0;
  Ref<trelis::Image> picture_;
};

class UIWineMixGlassUp : public UIWineUpgrade {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void update() override;
};

}  // namespace velora
