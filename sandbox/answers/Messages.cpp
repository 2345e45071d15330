// What waits under a player's message button.

#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSMessageCmd;
using cspkg::CSPkgBody;

/// Oldest first, as the lists go out.
struct Inbox {
  static constexpr const char* kName = "inbox";
  cspkg::CSMessageIn messages;
  std::uint32_t lastNumber = 0;  // numbers are unique over all kinds of messages
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Inbox, messages, lastNumber)
};

class Messages : public Answers, public Postbox {
 public:
  explicit Messages(World& world) : Answers(world) {
    on(&CSPkgBody::message, &CSMessageCmd::msgInfoReq, &CSMessageCmd::msgInfoRsp,
       [this](Player& player, std::uint32_t, cspkg::CSMessageInfo& info) {
         tell(player, info);
         return true;
       });
    on(&CSPkgBody::message, &CSMessageCmd::getGiftPackageReq, &CSMessageCmd::getGiftPackageRsp,
       [this](Player& player, std::uint32_t number, cspkg::CSMessageGiftPackage& contents) {
         return open(player, number, contents);
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override { tell(player, club.message); }

  void post(Player& player, cspkg::CSMessage message) override {
    Inbox& inbox = player.of<Inbox>();
    message.msgId = inbox.lastNumber = inbox.lastNumber % 0xFFFF + 1;
    message.time = wire::UInt64(std::uint64_t{world().now()});
    message.status = cspkg::CS_MSGSTATUS_NEW;
    inbox.messages.giftPackageMsg.msgs.push_back(message);
  }

 private:
  static void tell(Player& player, cspkg::CSMessageInfo& info) {
    info.messageIn = player.of<Inbox>().messages;
    auto& packages = info.messageIn.giftPackageMsg.msgs;
    if (packages.size() > cspkg::CS_MESSAGE_MAX_LIST) {
      packages.erase(packages.begin(), packages.end() - cspkg::CS_MESSAGE_MAX_LIST);
    }
  }

  bool open(Player& player, std::uint32_t number, cspkg::CSMessageGiftPackage& contents) const {
    auto& packages = player.of<Inbox>().messages.giftPackageMsg.msgs;
    const auto message = std::ranges::find(packages, number, &cspkg::CSMessage::msgId);
    if (message == packages.end()) return false;
    const auto& rows = world().tables().giftPackage;
    const auto row = std::ranges::find(rows, message->itemId, [](const auto& each) { return each.id; });
    if (row == rows.end()) return false;
    for (const auto& line : row->giftPackage) {
      if (line.type == 0) continue;
      auto& item = contents.items.emplace_back();
      item.id = line.ID;
      item.type = line.type;
      item.count = line.count;
      if (line.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_MONEY) player.earn(line.count);
      if (line.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_PROP) player.addToBag(line.ID, line.count);
    }
    packages.erase(message);
    return true;
  }
};

const Joins<Messages> joins;

}  // namespace

}  // namespace velora::sandbox
