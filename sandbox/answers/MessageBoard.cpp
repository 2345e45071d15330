// The boards of the clubs, on which visitors write and owners answer.
//
// An entry is named by its place in the list that the player was last sent. Neighbours answer what is written
// on their boards after five minutes, and write on the player's own one every day.

#include "app/GDef.h"
#include "base/Text.h"
#include "features/messages/board.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSMessageCmd;
using cspkg::CSPkgBody;

// Kept with the owner of the board. Fields that are absent from stored JSON take their default
// values.
struct Board {
  static constexpr const char* kName = "board";
  struct Entry {
    // Taken from lastId, which goes on rising when entries are deleted or the board is cleared. So
    // an answer that comes late can't land on a newer entry.
    std::uint32_t id = 0;
    cspkg::CSNewMsgContect text;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Entry, id, text)
  };
  std::vector<Entry> entries;  // oldest first
  std::uint32_t lastId = 0, readTime = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Board, entries, lastId, readTime)
};

/// The list that the player was last sent.
struct Shown {
  static constexpr const char* kName = "boardShown";
  std::uint32_t owner = 0;
  // In the order in which the entries were sent, without those held back, so that a place in the
  // client's list leads to the right id.
  std::vector<std::uint32_t> ids;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Shown, owner, ids)
};

/// What the player has written to neighbours who have not answered yet.
struct Awaited {
  static constexpr const char* kName = "boardAwaited";
  struct Answer {
    // The board written on, the entry there, and the second from which the answer may come.
    std::uint32_t owner = 0, id = 0, due = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Answer, owner, id, due)
  };
  std::vector<Answer> answers;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Awaited, answers)
};

struct Talk {
  const char* entry;
  const char* answer;  // "" for none
};
// visit picks a line by its turn, so adding or removing one changes which line falls on which day.
constexpr Talk kTalks[] = {
    {"今晚的灯光好漂亮，我跳到腿软/qqh", "哈哈，明天再来，我换一首更快的"},
    {"老板，柠檬酒还有吗？", "给你留了一杯"},
    {"路过，顺手帮你擦了吧台", ""},
    {"你家的DJ放的是什么歌？求歌名！", "秘密，来店里听"},
    {"新舞池太棒了，怎么做到的", "攒了一个月的钞票……"},
    {"周末开派对记得叫我", ""},
    {"我家的保安想跳槽到你这儿", "工资好商量"},
};

class MessageBoard : public Answers {
 public:
  explicit MessageBoard(World& world) : Answers(world) {
    on(&CSPkgBody::message, &CSMessageCmd::getFrdMsgReq, &CSMessageCmd::getFrdMsgRsp,
       [this](Player& player, std::uint32_t owner, cspkg::CSNewGetFrdMsg& board) {
         // Asked before show, which looks the owner up in the world and notes the board as the
         // last one sent.
         if (!this->world().knows(owner)) return false;
         show(player, owner, board);
         return true;
       });
    on(&CSPkgBody::message, &CSMessageCmd::writeFrdMsgReq, &CSMessageCmd::writeFrdMsgRsp,
       [this](Player& player, const cspkg::CSNewWriteMsg& text, std::uint32_t& result) {
         result = write(player, text) ? 0 : 1;
         return result == 0;
       });
    on(&CSPkgBody::message, &CSMessageCmd::replyFrdMsgReq, &CSMessageCmd::replyFrdMsgRsp,
       [this](Player& player, const cspkg::CSNewWriteMsg& text, std::uint32_t& result) {
         Board::Entry* entry = isFit(text) ? shown(player, text.index) : nullptr;
         // The request names the writer as well as the place, and both must match the entry.
         // Nobody can answer an entry of their own.
         result = entry && entry->text.uin == text.uin && text.uin != player.uin ? 0 : 1;
         if (result == 0) reply(player.uin, *entry, text);
         return result == 0;
       });
    on(&CSPkgBody::message, &CSMessageCmd::delFrdMsgReq, &CSMessageCmd::delFrdMsgRsp,
       [](Player& player, const cspkg::CSNewDelFrdMsg& asked, std::uint32_t& result) {
         result = remove(player, asked) ? 0 : 1;
         return result == 0;
       });
    on(&CSPkgBody::message, &CSMessageCmd::frdMsgDelReq, &CSMessageCmd::frdMsgDelRsp,
       [](Player& player, std::uint32_t, std::int32_t&) {
         player.of<Board>().entries.clear();
         return true;
       });
    on(&CSPkgBody::message, &CSMessageCmd::readTimeReq,
       [this](Player& player, std::uint32_t, cspkg::CSMessagePkg& reply) {
         // Sending the board doesn't count as reading it; this request alone moves the time
         // against which signIn counts new entries.
         player.of<Board>().readTime = this->world().now();
         wire::choose(reply, &CSMessageCmd::readTimeReq) = this->world().now();  // there is no answer to this
         return true;
       });
  }

  void begin(Player& player) override {
    if (isNeighbour(player.uin)) {
      // Four visits, dated from 29200 down to 7300 seconds ago, so that they go in oldest first.
      for (int i = 0; i < 4; ++i) visit(player, i);
    } else if (roleOf(player.uin) != Role::Official) {
      visit(player, 0);
    }
  }
  void newDay(Player& player) override {
    if (!isNeighbour(player.uin)) visit(player, 0);
  }

  void passTime(Player& player, std::uint32_t now) override {
    const auto& waiting = player.of<Awaited>().answers;
    const auto isDue = [now](const Awaited::Answer& each) { return each.due <= now; };
    if (std::ranges::none_of(waiting, isDue)) return;
    // Goes over a copy, because answering reaches into the states of other players while the loop
    // runs.
    for (const Awaited::Answer& each : std::vector(waiting)) {
      if (isDue(each)) answerAsNeighbour(each);
    }
    // What was due is dropped whether or not an answer was written, so an entry deleted meanwhile
    // isn't tried again.
    std::erase_if(player.of<Awaited>().answers, isDue);
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const Board& board = player.of<Board>();
    club.frdMsgNew.readTime = board.readTime;
    // New means later than the last reading: with a reading at 100, entries at 90, 100 and 110
    // count as one.
    club.frdMsgNew.MessageCount = static_cast<std::uint32_t>(std::ranges::count_if(
        board.entries, [&](const auto& entry) { return entry.text.time > board.readTime; }));
  }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    const Board& board = player.of<Board>();
    state.messageInfo.readTime = board.readTime;
    state.messageInfo.writeTime = board.entries.empty() ? 0 : board.entries.back().text.time;
  }

 private:
  // Shared by writing and replying. Refuses blank text, any '<', text that is too long and colours
  // from 10 up.
  static bool isFit(const cspkg::CSNewWriteMsg& text) {
    return !isBlank(text.msg) && text.msg.find('<') == std::string::npos &&
           utf16Length(text.msg) <= GDef::MAX_MESSAGE_BOARD && text.color < 10;
  }

  std::uint32_t add(Player& owner, cspkg::CSNewMsgContect text) const {
    Board& board = owner.of<Board>();
    board.entries.push_back({.id = ++board.lastId, .text = std::move(text)});
    // One entry comes in at a time, so dropping one is enough to stay within the limit. The places
    // shift with it, which is why callers get an id and no pointer.
    if (board.entries.size() > cspkg::CS_NEW_FRDMSG_MAX_COUNT) board.entries.erase(board.entries.begin());
    return board.lastId;
  }

  void show(Player& player, std::uint32_t uin, cspkg::CSNewGetFrdMsg& shown) {
    Player& owner = world().player(uin);
    const Board& board = owner.of<Board>();
    shown.readTime = board.readTime;
    Shown now{.owner = uin};
    for (const Board::Entry& entry : board.entries) {
      // The owner of the board sees everything on it, a writer sees their own private entries, and
      // others see neither those nor private replies.
      const bool concerns = player.uin == uin || player.uin == entry.text.uin;
      if (entry.text.hidden && !concerns) continue;
      shown.message.push_back(entry.text);
      // The entry is public and just its reply is private, so outsiders get the entry as if nobody
      // had answered.
      if (entry.text.count > 0 && entry.text.reply.hidden && !concerns) {
        shown.message.back().count = 0;
        shown.message.back().reply = {};
      }
      // Added for exactly the entries that were sent; otherwise every later place would point at
      // the wrong one.
      now.ids.push_back(entry.id);
    }
    player.of<Shown>() = std::move(now);
  }

  bool write(Player& player, const cspkg::CSNewWriteMsg& text) {
    if (!isFit(text) || text.uin == player.uin || !world().knows(text.uin)) return false;
    const std::uint32_t id = add(world().player(text.uin), {.uin = player.uin,
                                                            .name = player.name,
                                                            .time = world().now(),
                                                            .msg = text.msg,
                                                            .hidden = text.hidden != 0,
                                                            .color = text.color});
    // Extends the noted list as if the new entry had been sent at its end.
    if (player.of<Shown>().owner == text.uin) player.of<Shown>().ids.push_back(id);
    if (isNeighbour(text.uin)) {
      auto& answers = player.of<Awaited>().answers;
      // Due 300 seconds from now. When too many are waiting the oldest is forgotten, and that
      // entry stays without an answer.
      answers.push_back({.owner = text.uin, .id = id, .due = world().now() + 300});
      if (answers.size() > cspkg::CS_NEW_FRDMSG_MAX_COUNT) answers.erase(answers.begin());
    }
    return true;
  }

  /// The entry at this place of the player's own board; none when they were last sent another one.
  static Board::Entry* shown(Player& player, std::uint32_t index) {
    const Shown& last = player.of<Shown>();
    // Places count on the player's own board alone. An id whose entry has gone since then gives
    // null from find, so an old list can't hit another entry.
    if (last.owner != player.uin || index >= last.ids.size()) return nullptr;
    return find(player, last.ids[index]);
  }
  // The pointer holds until the entries change; adding or erasing one may move the others.
  static Board::Entry* find(Player& owner, std::uint32_t id) {
    auto& entries = owner.of<Board>().entries;
    const auto found = std::ranges::find(entries, id, &Board::Entry::id);
    return found == entries.end() ? nullptr : &*found;
  }

  // Serves players and neighbours alike. A reply already there is replaced, and the writer gets a
  // notice unless it is a neighbour.
  void reply(std::uint32_t owner, Board::Entry& entry, const cspkg::CSNewWriteMsg& text) {
    entry.text.count = 1;
    entry.text.reply = {
        .time = world().now(), .msg = text.msg, .hidden = text.hidden != 0, .color = text.color};
    const std::uint32_t writer = entry.text.uin;
    if (!isNeighbour(writer)) world().the<Postbox>().postNotice(world().player(writer), owner);
  }

  static bool remove(Player& player, const cspkg::CSNewDelFrdMsg& asked) {
    if (asked.cleanAll) {
      player.of<Board>().entries.clear();
      return true;
    }
    Board::Entry* entry = shown(player, asked.index);
    if (!entry) return false;
    // Takes away the reply and leaves the entry. Without a reply there is nothing to delete, and
    // the request fails.
    if (asked.type == cspkg::CS_MESSAGE_REPLY_REQ) {
      const bool hasReply = entry->text.count > 0;
      entry->text.count = 0;
      entry->text.reply = {};
      return hasReply;
    }
    // The id is copied into the condition, because entry points into the list whose elements are
    // moved during the erasing.
    std::erase_if(player.of<Board>().entries,
                  [id = entry->id](const Board::Entry& each) { return each.id == id; });
    return true;
  }

  // --- the neighbours ---

  /// One of them comes by and leaves a line, some with an answer.
  void visit(Player& owner, int which) const {
    std::vector<const Person*> others;
    for (const Person& person : people()) {
      // The turn is taken modulo the length of this list, so there must be a neighbour other than
      // the owner.
      if (isNeighbour(person.uin) && person.uin != owner.uin) others.push_back(&person);
    }
    const std::uint32_t turn = owner.uin + static_cast<std::uint32_t>(World::day(world().now())) + which * 3;
    const Person& guest = *others[turn % others.size()];
    const Talk& talk = kTalks[turn % std::size(kTalks)];
    cspkg::CSNewMsgContect text{.uin = guest.uin,
                                .name = guest.name,
                                .time = world().now() - (4 - which) * 7300,
                                .msg = talk.entry,
                                .color = turn % 10};
    // Neighbours have answered on their own boards already; on a player's board the answering is
    // left to the player.
    if (isNeighbour(owner.uin) && *talk.answer) {
      text.count = 1;
      text.reply = {.time = text.time + 1800, .msg = talk.answer, .color = (turn + 4) % 10};
    }
    add(owner, std::move(text));
  }

  void answerAsNeighbour(const Awaited::Answer& awaited) {
    static constexpr const char* kAnswers[] = {"谢谢你来玩！下次请你喝一杯", "哈哈，说得对！",
                                               "记住啦，改天去你店里坐坐", "你来了气氛就热闹了"};
    Board::Entry* entry = find(world().player(awaited.owner), awaited.id);
    // The entry may have been deleted or pushed out since, or may have a reply already.
    if (!entry || entry->text.count > 0) return;
    // The answer is as private as the entry; otherwise it would show on the board that somebody
    // had written in private.
    reply(awaited.owner, *entry,
          {.msg = kAnswers[awaited.id % std::size(kAnswers)], .hidden = entry->text.hidden, .color = 8});
  }
};

const Joins<MessageBoard> joins;

}  // namespace

}  // namespace velora::sandbox
