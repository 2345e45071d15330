#include "gallery/Gallery.h"

#include <SDL_keycode.h>

#include "gallery/BarsUI.h"
#include "gallery/ButtonsUI.h"
#include "gallery/GalleryDialogUI.h"
#include "gallery/GalleryWindowUI.h"
#include "gallery/ListsUI.h"
#include "gallery/TextsUI.h"
#include "ui/trelis/AllLayouts.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/TipManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

using trelis::App;

class Buttons : public ButtonsUI {
  void onCompCreated() override { btn_pressed->send(rt::PointerEvent(rt::PointerEvent::Press, {}, true)); }
};

class Texts : public TextsUI {
  void onCompCreated() override {
    label_markup->setMarkup(
        {"<b>粗体</b>、<u>下划线</u>、<font color='#ffc94d' size='22'>大金字</font>，还有"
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
    tab->setSelectHandler(stack->setIndexHandler);
    tab->setSelectedIndex(1);
    folder->setStateOpen(true);
  }
};

class Lists : public ListsUI {
  void onCompCreated() override {
    trelis::Value::List entries;
    for (int i = 1; i <= 16; ++i)
      entries.push_back(trelis::Value::Record{{"label", "第" + std::to_string(i) + "号"}});
    list->setDataSource(entries);
    list->setSelectedIndex(2);
    fling->setDataSource(entries);
    strip->setDataSource(entries);
    for (int i = 0; i < 8; ++i) {
      auto star = make<trelis::Image>("png.common.kuang");
      star->setSize(120, 120);
      panel->addElement(star, i * 130, 0);
    }
    on(scope, rt::Event::AddedToStage, [this] {  // a finger that holds the pages between two of them
      rt::Input& input = rt::Runtime::current().input();
      rt::Runtime::current().timers().after(scope, 100, [&input] {
        input.press({380, 300});
        input.move({240, 300});
      });
    });
  }
};

void showDialogs() {
  make<GalleryWindowUI>()->show();
  for (const char* text : {"先打开的对话框", "后打开的对话框在最上面，下面的内容变暗，也点不到。"}) {
    const auto dialog = make<GalleryDialogUI>();
    dialog->label_text->setText(text);
    dialog->btn_ok->setClickHandler([dialog = dialog.get()] { dialog->close(); });
    dialog->show();
    dialog->setPosition(dialog->x() + App::dialog().shown().size() * 40 - 60,
                        dialog->y() + App::dialog().shown().size() * 30 - 45);
  }
}

void showLog() {
  App::log().info("信息：资源已装入");
  App::log().warn("load time out: res/icon/money.png");
  App::log().error("Miss Asset: png.common.unknown");
  rt::Input& input = rt::Runtime::current().input();
  input.setModifiers(true, false, false);
  input.keyDown(SDLK_l);
  input.setModifiers(false, false, false);
}

struct Page {
  std::string name;
  void (*show)();
};
template <class T>
void put() {
  App::stage().addAt(make<T>(), 0);
}
const Page kPages[] = {
    {"Buttons", put<Buttons>}, {"Texts", put<Texts>},
    {"Bars", put<Bars>},       {"Lists", put<Lists>},
    {"Dialogs", showDialogs},  {"Tip", [] { App::tip().showTip("看见它时，手指正停在一个按钮上"); }},
    {"Log", showLog},
};

}  // namespace

bool openScreen(const std::string& name) {
  for (const Page& page : kPages) {
    if (page.name == name) return page.show(), true;
  }
  for (const trelis::LayoutClass& layout : trelis::allLayouts()) {
    if (layout.name != name) continue;
    const Ref<trelis::Component> screen = layout.make();
    if (const auto window = screen.as<trelis::NitekoWindow>()) {
      window->show();
    } else if (const auto dialog = screen.as<trelis::Dialog>()) {
      dialog->show();
    } else {
      App::stage().addAt(screen, 0);
      if (screen.as<trelis::AdaptView>())
        screen->setSize(App::stage().stageWidth(), App::stage().stageHeight());
    }
    return true;
  }
  return false;
}

std::vector<std::string> screenNames() {
  std::vector<std::string> names;
  for (const Page& page : kPages) names.push_back(page.name);
  for (const trelis::LayoutClass& layout : trelis::allLayouts()) names.emplace_back(layout.name);
  return names;
}

}  // namespace velora
