/*
 * Shows one cell for each kind on offer and hands the id of the clicked one to the caller's
 * function. open() sets the dialog up completely, size, title, cells and pager, before it shows
 * it. Closing it by the button calls nothing.
 */
#include "features/garden/FlowerChoice.h"

#include "club/Pictures.h"
#include "features/garden/FlowerKindUI.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {
const GameScreen screen("FlowerChoice", [] {
  FlowerChoice::open(true, {{13001, 3}, {13004, 12}, {13006, 1}}, [](auto) {});
});
}  // namespace

void FlowerChoice::open(bool seeds, std::vector<Kind> kinds, Take take) {
  const auto dialog = make<FlowerChoice>();
  dialog->seeds_ = seeds;
  dialog->kinds_ = std::move(kinds);
  dialog->take_ = std::move(take);
  constexpr int kInRow = 4, kRow = 126;
  // Up to four kinds fit in one row, so the dialog loses the height of the second, and what lies
  // below the list moves up as far. Five kinds keep the full size.
  if (dialog->kinds_.size() <= kInRow) {
    dialog->panel->setHeight(dialog->panel->height() - kRow);
    dialog->list->setHeight(dialog->list->height() - kRow);
    dialog->pager->setY(dialog->pager->y() - kRow);
    dialog->button_close->setY(dialog->button_close->y() - kRow);
  }
  dialog->label_title->setText(seeds ? "种哪一种？" : "摆放哪一种？");
  // The cells get a plain pointer, as a Ref would let the dialog keep itself alive through its own
  // cells.
  trelis::showRows<FlowerKindUI>(
      *dialog->list, dialog->kinds_, [dialog = dialog.get()](FlowerKindUI& cell, const Kind& kind) {
        const auto id = static_cast<std::int32_t>(kind.id);
        const auto* seed = ResManager::row<cspkg::CSResSeed>(id);
        const auto* item = ResManager::row<cspkg::CSResPackage>(id);
        const bool isSeed = dialog->seeds_ && item;
        cell.label_name->setText(seed ? seed->name : "");
        cell.label_num->setText("x" + std::to_string(kind.count));
        // Seeds show the picture of the bag's item. A flower, or a seed without such an item,
        // shows the garden's picture, and an id in neither table shows none.
        cell.pic->setDataSource(isSeed ? pictureOf(*item)
                                : seed ? "res/garden/" + std::to_string(seed->iconId) + "_b.png"
                                       : "");
        cell.setClickHandler([dialog, id = kind.id] {
          const Take take = dialog->take_;
          dialog->close();
          take(id);
        });
      });
  dialog->showPage();
  dialog->show();
}

void FlowerChoice::onCompCreated() {
  button_close->setClickHandler([this] { close(); });
  list->on(scope, rt::Event::Change, [this] { showPage(); });
}

void FlowerChoice::showPage() {
  pager->updatePage(list->curPageIndex(), list->totalPage());
}

}  // namespace velora
