/*
 * Fills one shared page with samples of the older controls. showLegacy() points InterfaceMgr::g_ui
 * at the page's layer, puts that at the bottom of the stage, and builds the samples from a
 * listener for the loading of UIID_TIPS. The order of the calls there decides what lies in front.
 */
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

// Keeps what has to last after showLegacy() returns: the bars, the hover tip, and the scope of a
// listener that holds this page by reference.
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
  // Raised before each use, so the rows stand at 100, 140 and 180.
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
    // The four bars show 0, 10, 20 and 30 of 30, from nothing to full.
    page.bars.back().update(i * 10, 30);
  }
}

void showBoxes(UIManager& layer) {
  if (const auto notice = layer.showUI(UIDefines::UIID_MBTOP_OK).as<UIMBTop>()) {
    notice->setContext("DJ台数量过少，客人都<font color='#ffe08a'>不想跳舞</font>了！",
                       [&layer] { layer.hideUI(UIDefines::UIID_MBTOP_OK); });
    notice->setPos(220, 40);
  }
  if (const auto busy = layer.showUI(UIDefines::UIID_PENDING)) {
    busy->setTips("连接中...");
    busy->setPos(280, 270);
  }
}

void showTips(Page& page) {
  const char* kTexts[] = {"按住钞票，就能看到今天一共赚了多少钱。", "鼠标停在这里"};
  Ref<rt::DisplayObject> signs[2];
  for (int i = 0; i < 2; ++i) {
    signs[i] = UIManager::createClipRes("pic_money");
    if (!signs[i]) return;
    // The first sign stands at 380 and the second at 140.
    signs[i]->setPosition(700, 380 - i * 240);
    page.layer->add(signs[i]);
  }
  mui_ToolTip::showToolTipAtTarget(*signs[0], kTexts[0]);
  page.hoverTip.msg = kTexts[1];
  page.hoverTip.isFollow = false;
  page.hoverTip.addTip(signs[1]);
  // This is 20 to the right of and 20 below the position of the second sign, to bring up the hover
  // tip without a hand on the mouse.
  rt::Runtime::current().input().move({720, 160});
}

}  // namespace

void showLegacy() {
  Page& page = rt::the<Page>();
  InterfaceMgr::g_ui = page.layer.get();
  trelis::App::stage().addAt(page.layer, 0);
  page.layer->listenUiLoad(page.scope, UIDefines::UIID_TIPS, [&page] {
    showBoxes(*page.layer);
    showNumbers(*page.layer);  // in front of what the boxes darken
    showBars(page);
    showTips(page);
  });
}

}  // namespace velora
