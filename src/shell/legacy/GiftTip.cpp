/*
 * Lays out gifts in six slots and hands them over on OK. setContext() first settles the money of
 * the previous content, then arranges the rows and has fill() load each icon. A slot can fly only
 * after its icon has arrived, while money goes to flyMoney() whatever its icon does. The list of
 * gifts is emptied as it is handed over, which is what keeps money from being paid twice.
 */
#include "shell/legacy/GiftTip.h"

#include <algorithm>

#include "app/InterfaceMgr.h"
#include "club/Pictures.h"
#include "core/MobileLoaderManager.h"
#include "shell/GameScreen.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/AssetManager.h"

namespace velora {

namespace {

const GameScreen tip("GiftTip", [] {
  InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(
      {{GiftEntry::GOLD, 0, 5}, {GiftEntry::MONEY, 0, 500}, {GiftEntry::ITEM, 12005, 1}});
});

struct Look {
  std::string prefix;  // of the count
  std::string icon;    // "" when the tables do not know the gift
  int flyType;
};

// An outfit needs two look-ups, since its picture belongs to the action that its row names. An
// unknown type gives an empty icon and fly type 0, so it shows the placeholder and does not fly.
Look lookOf(const GiftEntry& gift) {
  switch (gift.type) {
    case GiftEntry::GOLD:
      return {"", "res/icon/item/10005.png", UIManager::FLYTYPE_GOLD};
    case GiftEntry::MONEY:
      return {"", "res/icon/item/10002.png", UIManager::FLYTYPE_MONEY};
    case GiftEntry::ITEM: {
      const auto* row = ResManager::row<cspkg::CSResPackage>(gift.giftID);
      return {"x", row ? pictureOf(*row) : "", UIManager::FLYTYPE_ITEM};
    }
    case GiftEntry::DECORATION: {
      const auto* row = ResManager::row<cspkg::CSResDecoration>(gift.giftID);
      return {"x", row ? pictureOf(*row) : "", UIManager::FLYTYPE_DECRATION};
    }
    case GiftEntry::AVATAR: {
      const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(gift.giftID));
      const auto* row = outfit ? ResManager::row<cspkg::CSResNPCAction>(outfit->actionId) : nullptr;
      return {"x", row ? pictureOf(*row) : "", UIManager::FLYTYPE_AVATAR};
    }
    case GiftEntry::STAMINA:
      return {"+", "res/icon/sp.png", UIManager::FLYTYPE_SP};
    case GiftEntry::EXPERIENCE:
      return {"+", "res/icon/exp.png", UIManager::FLYTYPE_EXP};
  }
  return {};
}

}  // namespace

void GiftTip::onCompCreated() {
  const Ref<trelis::Image> pictures[] = {pic_icon0, pic_icon1, pic_icon2, pic_icon3, pic_icon4, pic_icon5};
  const Ref<trelis::Label> counts[] = {label_1, label_2, label_3, label_4, label_5, label_6};
  // Notes the room that the layout gives each picture before fill() resizes any; later icons are
  // fitted to this, not to the size of the one before.
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    const trelis::Image& picture = *pictures[i];
    slots_[i] = {pictures[i], counts[i], {picture.x(), picture.y(), picture.width(), picture.height()}};
  }
  button_ok->setClickHandler([this] { onOk(); });
}

void GiftTip::setContext(const std::vector<GiftEntry>& giftList) {
  // The new list is stored before the old one's money is paid, so the old gifts are already out of
  // giftList_ when flyMoney() runs.
  for (const GiftEntry& gift : std::exchange(giftList_, giftList)) {
    if (gift.type == GiftEntry::MONEY) InterfaceMgr::g_ui->flyMoney(gift.count, {}, nullptr);
  }
  // Icons still loading for the old content must not land in slots that now show something else.
  icons_.end();
  constexpr double kRow = 66, kRowAlone = 112, kLeft = 238, kStep = 142;
  const int count = static_cast<int>(giftList.size());
  const auto centre = [](trelis::Box& row, int used) {
    // Each gift short of three moves the row right by half a step: three start at 238, two at 309,
    // one at 380. With four gifts the second row gets 1 and starts at 380; below that its count is
    // negative and clamped to 0.
    row.setX(kLeft + (3 - std::clamp(used, 0, 3)) * kStep / 2);
  };
  row0->setY(count > 3 ? kRow : kRowAlone);
  centre(*row0, count);
  centre(*row1, count - 3);
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    const bool used = i < giftList.size();
    slots_[i].picture->parent()->setVisible(used);
    if (used) fill(slots_[i], giftList[i]);
  }
}

void GiftTip::fill(Slot& slot, const GiftEntry& gift) {
  const auto show = [&slot](const Ref<rt::PictureData>& icon) {
    if (!icon) return;
    const rt::Rect& place = slot.place;
    // The smaller ratio keeps the proportions: an icon of 120×80 in a place of 60×60 is scaled by
    // 0.5 to 60×40 and centred, 10 from the top.
    const double scale = std::min(place.width / icon->width(), place.height / icon->height());
    const double width = icon->width() * scale, height = icon->height() * scale;
    slot.picture->setBitmapData(icon);
    slot.picture->setSize(width, height);
    slot.picture->setPosition(place.centre().x - width / 2, place.centre().y - height / 2);
  };
  const Look look = lookOf(gift);
  slot.count->setText(look.prefix + std::to_string(gift.count));
  // Forgets the previous gift's fly type, so that a placeholder is not sent flying.
  slot.flyType = 0;
  show(trelis::App::asset().getBitmapData("png.common.placeholder"));
  if (look.icon.empty()) return;
  MobileLoaderManager::getBitmapLoader(icons_, look.icon,
                                       [&slot, show, look](const Ref<rt::PictureData>& icon) {
                                         show(icon);
                                         slot.flyType = look.flyType;
                                       });
}

void GiftTip::onOk() {
  // Emptied before anything is paid, so a second tap on OK finds no gifts.
  const auto gifts = std::exchange(giftList_, {});
  UIManager& layer = *InterfaceMgr::g_ui;
  for (std::size_t i = 0; i < gifts.size(); ++i) {
    const bool shown = i < slots_.size();
    // Gifts past the sixth have no slot, so their money starts from the tip's own corner.
    const rt::Point from = shown ? slots_[i].picture->toStage({}) : toStage({});
    if (gifts[i].type == GiftEntry::MONEY) {
      layer.flyMoney(gifts[i].count, from);
    } else if (shown && slots_[i].flyType) {
      const auto picture = make<rt::Picture>(slots_[i].picture->bitmapData());
      // Starts at the size seen in the slot; one factor will do, as fill() kept the proportions.
      picture->setScale(slots_[i].picture->width() / picture->width());
      // The flight belongs to the layer's scope, so it outlasts the tip.
      layer.addFlyObjectExisted(layer.scope, picture, from, slots_[i].flyType);
    }
  }
  // Closing waits until the starting points have been read from the pictures on the stage.
  close();
}

}  // namespace velora
