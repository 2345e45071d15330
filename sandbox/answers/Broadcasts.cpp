// What all players are told with their polls.

#include "sandbox/Broadcasts.h"

#include "features/chat/codes.schema.h"
#include "sandbox/Answers.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

// Keeps one list of recent messages for the whole world: announce stamps and appends a message,
// and poll copies the list into a player's timer answer, so the same message comes again with
// later polls until it is old.
class News : public Answers, public Broadcasts {
 public:
  explicit News(World& world) : Answers(world) {}

  void announce(cspkg::CSBroadcastMsg news) override {
    news.broadcastTime = world().now();
    auto& items = world().of<Told>().items;
    std::erase_if(items, [this](const auto& each) { return isOld(each); });
    items.push_back(std::move(news));
    // One append adds one message, so dropping the oldest, at the front, restores the limit.
    if (items.size() > cspkg::CS_BROCAST_MAX_NUM) items.erase(items.begin());
  }

  void poll(Player&, cspkg::CSOnTimerRsp& state) override {
    for (const auto& each : world().of<Told>().items) {
      if (!isOld(each)) state.broadcastMsgList.items.push_back(each);
    }
  }

 private:
  struct Told {
    static constexpr const char* kName = "broadcasts";
    std::vector<cspkg::CSBroadcastMsg> items;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Told, items)
  };
  // A message of second 1000 is still told at 1600 and is old from 1601.
  bool isOld(const cspkg::CSBroadcastMsg& news) const { return news.broadcastTime + 600 < world().now(); }
};

const Joins<News> joins;

}  // namespace

}  // namespace velora::sandbox
