#pragma once

// What spies have brought: the box when one has been called back or driven out, and the report of what others
// have taken from the player's club.

#include "features/friends/IVisits.h"
#include "features/vampires/spies.schema.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"

namespace velora {

class UISpyMsg : public IUIModule {
 public:
  /// From this club.
  static void tell(const cspkg::CSSpyVampireRecycleRsp& recalled, const FriendClub& club);
  static void tell(const cspkg::CSSpyVampireKillRsp& confiscated);
  static void tell(const cspkg::CSSpyVampireReportRsp& reported);
  /// At the end of the tutorial.
  static void tellTutorial(std::uint32_t money);

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  struct News {
    std::string text;
    std::uint32_t money = 0;
    bool hasMoney = true, holyWater = false;
    std::uint32_t person = 0;  // whose head is shown
  };
  static void tell(const News& news);
};

class UISpyMsgBox : public IUIModule {
 public:
  using Loss = cspkg::CSSpyVampireLoseMoneyInfoItem;
  static void report(const std::vector<Loss>& losses);
  /// Marked-up text, seven of them on each page.
  static std::vector<std::string> pagesOf(const std::vector<Loss>& losses);

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void turn(int pages);
  std::vector<std::string> pages_;
  int page_ = 0;
};

}  // namespace velora
