/*
 * Opens a single screen by name and fills sample pages so that their components show particular
 * states. openScreen() looks first among the game's own screens, then in kPages, then among the
 * bare layouts, so an earlier group hides an equal name in a later one. The page classes prepare
 * themselves in onCompCreated(), partly with made-up pointer events that are left unfinished on
 * purpose to hold a state. Parts that are neither windows nor dialogs go onto the stage through
 * add(), beneath the dialog layer.
 */
#include "gallery/Gallery.h"

#include <SDL_keycode.h>

#include "actors/ActorGallery.h"
#include "club/ClubSample.h"
#include "club/GameMap.h"
#include "gallery/BarsUI.h"
#include "gallery/ButtonsUI.h"
#include "gallery/GalleryCardUI.h"
#include "gallery/GalleryDialogUI.h"
#include "gallery/GalleryWindowUI.h"
#include "gallery/ListsUI.h"
#include "gallery/TextsUI.h"
#include "shell/EasyMessageBoxController.h"
#include "shell/GameScreen.h"
#include "shell/MsgBox.h"
#include "shell/Rewards.h"
#include "shell/legacy/LegacyGallery.h"
#include "ui/trelis/AllLayouts.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/TipManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

using trelis::App;
using trelis::Value;

/// In front of the club, behind dialogs and tips.
void add(const Ref<trelis::Component>& part) {
  // Taking the dialog layer's own index pushes that layer up by one: if it was at 3, the part gets
  // 3 and the layer 4. A later part thus covers an earlier one.
  App::stage().addAt(part, App::stage().indexOf(&App::dialog()));
}

/// Puts a part of a screen in the middle.
void put(const Ref<trelis::Component>& part) {
  add(part);
  const rt::Point corner = trelis::centred(*part);
  part->setPosition(corner.x, corner.y);
}
// Takes no arguments, so that put<Buttons> and its like fit the function pointer in Page.
template <class T>
void put() {
  put(make<T>());
}

// The press is never followed by a release, which leaves btn_pressed held down.
class Buttons : public ButtonsUI {
  void onCompCreated() override { btn_pressed->send(rt::PointerEvent(rt::PointerEvent::Press, {}, true)); }
};

class Texts : public TextsUI {
  void onCompCreated() override {
    // escapeMarkup() keeps the sample player's <b> and & as plain characters, while the tags
    // around it take effect.
    label_markup->setMarkup(
        {"<b>粗体</b>、<u>下划线</u>、<font color='#ffc94d' size='22'>大金字</font>、"
         "<a href='event:visit'><font color='#39d5ff'><u>可以点的链接</u></font></a>。"
         "<br/>" +
         rt::escapeMarkup("玩家写的 <b> 不会变粗 & 不会丢") + "<br/>Emoji 也行：🍸🎉🕺"});
    std::string lines;
    for (int i = 1; i <= 14; ++i)
      lines += "第 " + std::to_string(i) + " 行：欢迎光临我的夜店，今晚有新调的鸡尾酒。\n";
    area->setText(lines);
  }
};

class Bars : public BarsUI {
  void onCompCreated() override {
    // The handler is connected before the index is set, so that this first selection can already
    // reach the stack.
    tab->setSelectHandler(stack->setIndexHandler);
    tab->setSelectedIndex(1);
    folder->setStateOpen(true);
  }
};

class Lists : public ListsUI {
  void onCompCreated() override {
    Value::List entries;
    for (int i = 1; i <= 16; ++i)
      entries.push_back(Value::Record{{"label", "第" + std::to_string(i) + "号"}});
    list->setDataSource(entries);
    list->setSelectedIndex(2);
    trelis::showRows<GalleryCardUI>(
        *fling, std::vector<int>{101, 102, 103, 104, 105, 106, 107}, [](GalleryCardUI& card, int room) {
          card.label->setText("包间 " + std::to_string(room));
          // Room 101 gets picture 20001, room 107 gets 20007.
          card.pic->setUrl("res/wine/" + std::to_string(20000 + room - 100) + ".png");
        });
    strip->setDataSource(entries);
    notices->setDataSource(Value::List(entries.begin(), entries.begin() + 5));
    for (int i = 1; i <= 8; ++i) {
      auto drink = make<GalleryCardUI>();
      drink->setDataSource(Value::Record{{"pic", "res/wine/" + std::to_string(20000 + i) + ".png"},
                                         {"label", "鸡尾酒" + std::to_string(i)}});
      panel->addElement(drink, (i - 1) * 130, 0);
    }
    // Half of the 130 between two cards, so the view starts in the middle of a step.
    panel->scrollSet(65, 0);
    // holdPages() needs stage coordinates, but put() sets the position only after adding the page.
    // The timer lets that happen first.
    on(scope, rt::Event::AddedToStage,
       [this] { rt::Runtime::current().timers().after(scope, 100, [this] { holdPages(); }); });
  }

  /// Fingers hold the lists between two pages.
  void holdPages() {
    const auto at = [](const trelis::PagedList& list, double x) { return list.toStage({x, 60}); };
    rt::Input& input = rt::Runtime::current().input();
    // This list is dragged 140 to the left through the real input. The other two get their events
    // directly, 70 to the left, so that all three are held at once; none gets a release.
    input.press(at(*fling, 300));
    input.move(at(*fling, 160));
    for (trelis::PagedList* list :
         {static_cast<trelis::PagedList*>(strip.get()), static_cast<trelis::PagedList*>(notices.get())}) {
      list->send(rt::PointerEvent(rt::PointerEvent::Press, at(*list, 200), true));
      list->send(rt::PointerEvent(rt::PointerEvent::Move, at(*list, 130), true));
    }
  }
};

class GalleryWindow : public GalleryWindowUI {
  void onCompCreated() override {
    tab->setSelectHandler(pages->setIndexHandler);
    badge->label_messageCount->setText("5");
    Value::List entries;
    for (const char* name : {"小雨", "Kelly", "阿杰", "夜店之王·独孤求败的大老板", "小明"}) {
      // entries.size() is read before the new record is in: the first gets 0, hence new and one
      // hour old, the third gets 2, hence not new and three hours old.
      entries.push_back(Value::Record{
          {"pic_head", "res/actor/friend1.png"},
          {"pic_new", entries.size() < 2},
          {"label_name", name},
          {"label_time", std::to_string(entries.size() + 1) + "小时前"},
          {"label_text", "在你的夜店里喝了一杯鸡尾酒，留下了200现金。他还说今晚的音乐特别好听，明天还来。"}});
    }
    // Listens before the data arrives, so a change caused by setDataSource() is not missed. The
    // call after it sets the pager even if no change is reported.
    list->on(scope, rt::Event::Change,
             [this] { pager->updatePage(list->curPageIndex(), list->totalPage()); });
    list->setDataSource(entries);
    pager->updatePage(0, list->totalPage());
  }
};

void showRewardBox() {
  const auto box = make<RewardBoxUI>();
  box->pic_title->setUrl("png.dialogbgs.levelup");
  box->label_text->setText("夜店升到了12级！新的鸡尾酒和家具已经可以使用。");
  showRewards(*box,
              {{"png.elements.money", "1234567"}, {"png.elements.G2", "35"}, {"png.hudparts.star", "+5"}});
  put(box);
}

void showDialogs() {
  make<GalleryWindow>()->show();
  for (const char* text : {"先打开的对话框", "后打开的对话框在最上面，下面的内容变暗，也点不到。"}) {
    const auto dialog = make<GalleryDialogUI>();
    dialog->label_text->setText(text);
    // Captures the bare pointer, since a Ref held by the dialog's own button would keep the dialog
    // alive.
    dialog->btn_ok->setClickHandler([dialog = dialog.get()] { dialog->close(); });
    dialog->show();
    // Comes after show(), because the count must include this dialog. A count of 1 moves it by -20
    // and -15, a count of 2 by 20 and 15, so the two lie apart around the middle.
    dialog->setPosition(dialog->x() + App::dialog().shown().size() * 40 - 60,
                        dialog->y() + App::dialog().shown().size() * 30 - 45);
  }
}

void showLog() {
  App::log().info("信息：资源已装入");
  App::log().warn("load time out: res/icon/money.png");
  App::log().error("Miss Asset: png.common.unknown");
  rt::Input& input = rt::Runtime::current().input();
  // The modifier is set for this one key press and cleared again, or later keys would be taken as
  // combined with it.
  input.setModifiers(true, false, false);
  input.keyDown(SDLK_l);
  input.setModifiers(false, false, false);
}

EasyMessageBoxController& boxes() {
  return EasyMessageBoxController::instance();
}

/// The pages' questions are asked as long as the game runs.
Scope& asking() {
  // A type of its own gives rt::the() something to find this scope by, apart from other scopes.
  struct Asking {
    Scope scope;
  };
  return rt::the<Asking>().scope;
}

struct Page {
  std::string name;
  // A plain function pointer, so the lambdas in kPages cannot capture anything.
  void (*show)();
};
/// The lights of the club's walls and dance floors, which the game keeps off for the most part.
void showLights() {
  // A club that is already there is kept; otherwise the sample scene has to provide g_map before
  // the next line uses it.
  if (!InterfaceMgr::g_map) showClubScene();
  InterfaceMgr::g_map->showEffects(true);
  constexpr int kTicks = 600;
  InterfaceMgr::g_map->lightEff->beginColorDance(kTicks);
}

/// The finger rests on a button.
void showTip() {
  const auto page = make<Buttons>();
  // The page must be in its place before toStage() works out where the pointer goes.
  put(page);
  page->btn_pressed->setToolTip("看见它时，手指正停在一个按钮上");
  rt::Runtime::current().input().move(page->btn_pressed->toStage({60, 20}));
}
const Page kPages[] = {
    {"Buttons", put<Buttons>},
    {"Texts", put<Texts>},
    {"Bars", put<Bars>},
    {"Lists", put<Lists>},
    {"Dialogs", showDialogs},
    {"GalleryWindow", [] { make<GalleryWindow>()->show(); }},
    {"RewardBox", showRewardBox},
    {"Tip", showTip},
    {"Log", showLog},
    {"Message", [] { boxes().showUIOK("夜店升级了！<br/>新的鸡尾酒和家具已经可以使用，快去看看吧。"); }},
    {"Question", [] { boxes().showUIYesNo(asking(), "真的要把这件家具卖掉吗？", {}); }},
    {"Recharge", [] { boxes().showUIYesNo(asking(), "G币不足，是否充值？", {}, {}, true); }},
    {"Price", [] { boxes().showMoneyUIYesNo(asking(), "扩建包间需要花费：", -12800, true, {}); }},
    {"Reward", [] { boxes().showMoneyUIOK("今天的客人很满意，你获得了：", 35, false); }},
    {"Options",
     [] {
       boxes().showOptionUI(asking(), "选择要雇佣的时间", {"1天 200", "3天 500", "7天 1000"}, 1, {});
     }},
    {"Gift",
     [] { boxes().showGiftTipOK("<b>你获得了：</b><br/>现金 2000<br/>体力恢复药水 × 2<br/>粉色沙发 × 1"); }},
    {"Toast", [] { MsgBox::ShowMsgBox("保存成功，朋友们现在就能看到你的新夜店了。"); }},
    {"Legacy", showLegacy},
    {"People", showPeople},
    {"Club", showClubScene},
    {"Lights", showLights},
};

}  // namespace

bool needsGame(const std::string& name) {
  return GameScreen::all().contains(name);
}

bool openScreen(const std::string& name) {
  // The comma runs the opener, drops whatever it returns and answers true.
  if (needsGame(name)) return GameScreen::all().at(name)(), true;
  for (const Page& page : kPages) {
    if (page.name == name) return page.show(), true;
  }
  for (const trelis::LayoutClass& layout : trelis::allLayouts()) {
    if (layout.name != name) continue;
    // The kind of component decides how it appears: windows and dialogs show themselves, an
    // AdaptView is stretched over the stage, and the rest is centred at its own size.
    const Ref<trelis::Component> screen = layout.make();
    if (const auto window = screen.as<trelis::NitekoWindow>()) {
      window->show();
    } else if (const auto dialog = screen.as<trelis::Dialog>()) {
      dialog->show();
    } else if (screen.as<trelis::AdaptView>()) {
      add(screen);
      screen->setSize(App::stage().stageWidth(), App::stage().stageHeight());
    } else {
      put(screen);
    }
    return true;
  }
  return false;
}

// The avatar is looked at only once the game runs; an avatarId of 0 counts as having no look yet.
bool isInClub() {
  return InterfaceMgr::g_map->gameRunning() && InterfaceMgr::dressup->avatarId() != 0;
}

std::vector<std::string> screenNames() {
  std::vector<std::string> names;
  for (const auto& [name, open] : GameScreen::all()) names.push_back(name);
  for (const Page& page : kPages) names.push_back(page.name);
  for (const trelis::LayoutClass& layout : trelis::allLayouts()) {
    // A layout whose name is already listed is left out, as openScreen() would stop at the earlier
    // entry and not reach it.
    if (std::find(names.begin(), names.end(), layout.name) == names.end()) names.emplace_back(layout.name);
  }
  return names;
}

}  // namespace velora
