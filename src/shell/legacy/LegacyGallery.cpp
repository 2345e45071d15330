#include "shell/legacy/LegacyGallery.h"

#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UIMBTop.h"
#include "shell/legacy/UIManager.h"
#include "shell/legacy/UINumber.h"
#include "shell/legacy/UITooltip.h"
#include "shell/legacy/mui_ToolTip.h"
#include "ui/trelis/App.h"

namespace velora {

namespace {

struct Page {
  Ref<UIManager> layer = make<UIManager>();
  std::vector<UIBarview> bars;
  UITooltip hoverTip;
  Scope scope;
};

void showNumbers(UIManager& layer) {
  const struct {
    const char* skin;
    int gap;
    double value;
    UINumber::Align align;
  } rows[] = {{"num_moneyadd", -8, 1205, UINumber::ALIGN_LEFT},
              {"num_clubexp", -8, -36, UINumber::ALIGN_MID},
              {"num_moneyaddxixuegui", -4, 2.5, UINumber::ALIGN_RIGHT}};
  double y = 60;
  for (const auto& row : rows) {
    const auto number = make<UINumber>(row.skin, row.gap, row.align, 160);
    number->show(row.value, true);
    number->setPosition(30, y += 40);
    layer.add(number);
  }
}

void showBars(Page& page) {
  for (int i = 0; i < 4; ++i) {
    const auto skin = UIManager::createClipRes("tips_jiaju");
    if (!skin) return;
    skin->setPosition(30, 240 + i * 56);
    skin->setScale(0.55);
    page.layer->add(skin);
    page.bars.emplace_back(Ref<rt::DisplayObject>(skin->child("jdt_1")), UIBarview::Mode_Right);
    page.bars.back().update(i * 10, 30);
  }
}

}  // namespace

void showLegacy() {
  Page& page = rt::the<Page>();
  UIManager& layer = *page.layer;
  InterfaceMgr::g_ui = &layer;
  trelis::App::stage().addAt(page.layer, 0);
  showNumbers(layer);
  showBars(page);

  const auto money = UIManager::createClipRes("pic_money");
  money->setPosition(640, 400);
  layer.add(money);
  if (const auto box = layer.showUI(UIDefines::UIID_MBTOP_OK).as<UIMBTop>()) {
    box->setContext("DJ台数量过少，客人都<font color='#ffe08a'>不想跳舞</font>了！",
                    [&layer] { layer.hideUI(UIDefines::UIID_MBTOP_OK); });
  }
  layer.listenUiLoad(page.scope, UIDefines::UIID_TIPS, [&page, money] {
    mui_ToolTip::showToolTipAtTarget(*money, "按住钞票，就能看到今天一共赚了多少钱。");
    page.layer->showUI(UIDefines::UIID_PENDING)->setTips("连接中...");
  });
  page.hoverTip.msg = "鼠标停在这里";
  page.hoverTip.isFollow = false;
  page.hoverTip.addTip(money);
  rt::Runtime::current().input().move({660, 420});
}

}  // namespace velora
