#pragma once

// Furnishing the club, from the HUD's decorate button until the player leaves.
//
// Pieces move on the map at once (BuildingEditor); what is bought and sold meanwhile is noted in GameUser.
// Saving sends it all: first the deal, if there is one, then the layout. Nothing else is sent.
//
// Whatever becomes of that, game and world agree afterwards. What can't be paid stays on the map, for the
// player to change. What can't be saved for another reason ends where the visit began: in the club and the
// storage as they were last saved. After a lost answer nobody knows what the world has done; then the club is
// asked for anew, as at sign-in.

#include "app/GameServer.h"
#include "club/ClubContent.h"
#include "features/building/IBuilding.h"
#include "features/building/decoration.schema.h"

namespace cspkg {
struct CSClubRsp;
struct CSDealRsp;
struct CSShopPkg;
}  // namespace cspkg

namespace velora {

class Building : public IBuilding {
 public:
  Building();

  void enter() override;
  bool buy(std::uint32_t decoration, RoomTile tile) override;
  /// With `stay` the player goes on furnishing afterwards. Nothing happens while the club has too many or too
  /// few pieces of a kind; the player is told. Asks first when guests would find no way to the bar.
  void save(bool stay);
  /// Asks whether to save if something has changed.
  void leave();
  void discard() override;

  /// The comfort that this visit has brought so far.
  int comfortAdded() const;

 private:
  using End = ServerReply::End;

  /// Whether the club or what was dealt differs from what was last saved.
  bool isChanged() const;
  void prepare();
  void keepState(std::vector<cspkg::CSStorageDecorationItem> storage);
  void dropOver();
  void send(bool stay);
  void sendBuyFrn();
  void onDeal(const cspkg::CSShopPkg* shop, End end);
  void takeDeal(const cspkg::CSDealRsp& deal);
  void sendEditScene();
  void onEditScene(const cspkg::CSDecorationRsp* laid, End end);
  /// The request has not come through. The player is told, and it is as it was, or as the world says.
  void fail(End end, const std::string& text);
  /// Shows the club as the server has it. When that isn't what was sent, the player reads `text`.
  void reload(const std::string& text);
  void onReload(const cspkg::CSClubRsp* club, const std::string& text);
  void show(const cspkg::CSClubDecorationList& club);
  void exitUI();

  double lifted_ = 0;  // by how much the club stands higher than before, so that the lists cover no signs
  ClubContent saved_;  // as the server has them
  std::vector<cspkg::CSStorageDecorationItem> savedStorage_;
  std::vector<cspkg::CSStorageDecorationItem> received_;  // since then
  int savedComfort_ = 0;
  ClubContent wanted_;  // what was sent
  bool stay_ = false;
  bool dealt_ = false;  // the server has taken the deal, or maybe more, but has not told the layout yet
  Scope scope_;
};

}  // namespace velora
