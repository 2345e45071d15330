/*
 * Fetches the details of players in groups and lays each one's picture over its placeholder.
 * Control runs from getPortrait through the callback of a group's answer to put, which starts the
 * load and adds the picture when the data arrives. Both waits hang on one shared scope and not on
 * a screen's, so a screen that closes doesn't end them; put therefore looks at the placeholder
 * again before it draws.
 */
#include "shell/HeadPictures.h"

#include "app/GDef.h"
#include "app/GameServer.h"
#include "app/Servers.h"
#include "core/MobileLoaderManager.h"
#include "features/friends/friends.schema.h"
#include "runtime/Runtime.h"
#include "runtime/display/Container.h"
#include "runtime/display/Picture.h"

namespace velora {

namespace {

struct Waiting {
  Scope scope;  // pictures on their way, for as long as the game runs
};

}  // namespace

void HeadPictures::put(const std::string& address, const Ref<rt::DisplayObject>& placeholder) {
  if (address.empty()) return;
  MobileLoaderManager::getBitmapLoader(rt::the<Waiting>().scope, address,
                                       [placeholder](const Ref<rt::PictureData>& data) {
                                         // The placeholder may have been taken off the screen
                                         // during the load, and without a parent there is nowhere
                                         // to add the picture.
                                         if (!placeholder->stage() || !placeholder->parent()) return;
                                         auto picture = make<rt::Picture>(data);
                                         picture->setPosition(placeholder->x(), placeholder->y());
                                         picture->setWidth(placeholder->width());
                                         picture->setHeight(placeholder->height());
                                         placeholder->parent()->add(picture);
                                       });
}

std::string HeadPictures::addressOf(std::uint32_t uin) {
  const std::string number = std::to_string(uin);
  return Servers::current().heads + "/plexa/" + number + "/" + number + "/100";
}

void HeadPictures::getPortrait(const std::vector<Wanted>& wanted) {
  constexpr std::size_t kMost = 50;  // players in one request
  // With 54 players the groups start at 0 and 50 and hold 50 and 4; an empty list sends nothing.
  for (std::size_t first = 0; first < wanted.size(); first += kMost) {
    const std::vector<Wanted> group(wanted.begin() + first,
                                    wanted.begin() + std::min(first + kMost, wanted.size()));
    cspkg::CSFriendListFriends request;
    for (const Wanted& each : group) request.friendUin.push_back(each.uin);
    request.friendCount = static_cast<std::uint32_t>(group.size());
    ask(rt::the<Waiting>().scope, &cspkg::CSPkgBody::friendList, &cspkg::CSFriendListCmd::getMoreDetailReq,
        request, &cspkg::CSFriendListCmd::getMoreDetailRsp,
        [group](const cspkg::CSFriendListMoreDetailInfo* details) {
          if (!details) return;
          for (const auto& player : details->friendInfo) {
            // Matched by uin, not by position, and the loop goes on after a match, so a player
            // wanted twice fills both placeholders.
            for (const Wanted& each : group) {
              if (each.uin != player.friendUin) continue;
              put(each.uin == GDef::TECHER_MIREL ? "res/actor/mirelle.png" : player.friendHeadImg,
                  each.placeholder);
            }
          }
        });
  }
}

}  // namespace velora
