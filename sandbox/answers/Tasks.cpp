// Tasks: which ones a player works on, how far they have come, and what they bring.
//
// The game accepts main tasks by itself when their time has come; three daily ones are drawn each day, and
// the pinned one stands there every day. Whatever is counted is counted here too, from what the other answers
// tell (TaskBook::happened), since the game takes over each minute what the world says. The rest is read from
// how the player stands.

#include <algorithm>
#include <utility>

#include "app/TaskFinishEvent.h"
#include "base/Bits.h"
#include "features/shop/codes.schema.h"
#include "features/tasks/TaskRules.h"
#include "features/tasks/codes.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/DailyTasks.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/Mixing.h"
#include "sandbox/Staff.h"
#include "sandbox/TaskBook.h"
#include "tables/NewbieTask.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTaskUnion;

enum Kind { Main, Daily, SignIn, Pinned };
// Where a reward goes follows from its id alone: 1 is money, 2 experience, 10001 to 20000 go into
// the bag, and 20001 upward into the storage.
enum Reward { Money = 1, Experience = 2, FirstItem = 10001, FirstFurniture = 20001 };
constexpr std::uint32_t kFirstStep = TaskRules::kFirstStep, kLastStep = TaskRules::kLastStep;
// Counts the daily tasks still in the book as well, finished or carried over. A day that begins
// with one unclaimed task brings only two new ones, and finishing one makes no room for another.
constexpr std::uint32_t kMostDaily = 3;

struct Book {
  static constexpr const char* kName = "tasks";
  struct Running {
    std::uint32_t id = 0;
    std::vector<std::uint32_t> counts;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Running, id, counts)
  };
  // Daily ones stay in here after they are finished, so being here does not mean being open;
  // finishedToday tells.
  std::vector<Running> running;              // without the pinned one that is done
  std::vector<std::uint32_t> finished;       // main ones
  std::vector<std::uint32_t> finishedToday;  // daily and pinned ones
  std::int64_t day = 0;                      // for which those were drawn
  // Part of the seed of each draw. It goes up with every call of drawDaily(), so a second draw on
  // the same day does not begin from the same seed.
  std::uint32_t drawn = 0;                   // times that daily tasks were drawn
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Book, running, finished, finishedToday, day, drawn)

  auto find(std::uint32_t id) { return std::ranges::find(running, id, &Running::id); }
  static bool holds(const std::vector<std::uint32_t>& ids, std::uint32_t id) {
    return std::ranges::find(ids, id) != ids.end();
  }
};

// Holds nothing of its own: what is kept lies in the player's Book, fetched through bookOf(),
// which first brings it up to today. Other answers reach it through TaskBook and DailyTasks.
class Tasks : public Answers, public TaskBook, public DailyTasks {
 public:
  explicit Tasks(World& world) : Answers(world) {
    on(&CSPkgBody::task, &CSTaskUnion::acceptTaskReq, &CSTaskUnion::acceptTaskRsp,
       [this](Player& player, const cspkg::CSAcceptTaskReq& asked, cspkg::CSAcceptTaskRsp& reply) {
         const bool accepted = accept(player, asked.taskId);
         reply.taskId = accepted ? asked.taskId : 0;
         return accepted;
       });
    on(&CSPkgBody::task, &CSTaskUnion::finishTaskReq, &CSTaskUnion::finishTaskRsp,
       [this](Player& player, const cspkg::CSFinishTaskReq& asked, cspkg::CSFinishTaskRsp& reply) {
         reply.result = finish(player, asked, reply);
         // Told after finish(), so that the bits already include the task just finished, and the
         // level and experience what it has paid.
         tellFinished(player, reply.finished, &reply.dayTaskFinished);
         reply.curClubLevel = player.level;
         reply.curClubExp = player.exp;
         return reply.result == cspkg::CS_FINISH_TASK_RESULT_OK;
       });
    on(&CSPkgBody::task, &CSTaskUnion::specailTaskReq, &CSTaskUnion::result,
       [this](Player& player, const cspkg::CSTask& seen, std::uint32_t&) { return report(player, seen); });
    on(&CSPkgBody::task, &CSTaskUnion::refreshTaskReq, &CSTaskUnion::refreshTaskRsp,
       [this](Player& player, const cspkg::CSRefreshTaskReq& asked, cspkg::CSRefreshTaskRsp& reply) {
         reply.oldTaskId = asked.taskId;
         reply.result = refreshOne(player, asked.taskId, reply.newTaskId);
         return reply.result == cspkg::CS_REFRESH_TASK_OK;
       });
    on(&CSPkgBody::task, &CSTaskUnion::finishAllFreshTaskReq, &CSTaskUnion::finishAllFreshTaskRsp,
       [this](Player& player, const cspkg::CSFinishAllFreshTaskReq&, cspkg::CSFinishAllFreshTaskRsp& reply) {
         skipGuide(player);
         tellFinished(player, reply.finished);
         reply.curClubLevel = player.level;
         reply.curClubExp = player.exp;
         return true;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override { club.task = tell(player); }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override { state.task = tell(player); }

  // Adds to every running task with a condition for this event and object; a task with two such
  // conditions counts in both. Guide steps are left out, since finish() does not check their
  // conditions.
  void happened(Player& player, std::uint32_t event, std::uint32_t object, std::uint32_t times) override {
    for (Book::Running& task : bookOf(player).running) {
      const auto* row = rowOf(task.id);
      if (!row || isNewbieTask(task.id)) continue;
      for (std::size_t i = 0; i < task.counts.size(); ++i) {
        const auto& condition = row->finishCondition[i];
        // For these two a condition with object 0 takes whatever object comes; for other events 0
        // matches only object 0.
        const bool anyObject = event == cspkg::FINISH_EVENT_LOTTERY || event == cspkg::FINISH_EVENT_DICE;
        if (condition.eventType != event) continue;
        if (condition.objId != object && !(anyObject && condition.objId == 0)) continue;
        // Friends are told by how many they are by now, all others one by one.
        task.counts[i] = event == cspkg::FINISH_EVENT_VISIT_FRIEND ? times : task.counts[i] + times;
      }
    }
  }

  void passGuide(Player& player) override { endGuide(player); }

  // Replaces all daily tasks not yet finished at once. With three running and one of them
  // finished, two are erased and two drawn, and the finished one stays.
  std::uint32_t refresh(Player& player, cspkg::CSTaskData& tasks) override {
    Book& book = bookOf(player);
    // Checked before anything is erased, because otherwise the same tasks would come back with
    // their counts lost.
    if (!hasOtherDaily(player, book)) return cspkg::CS_USEITEM_RESULT_NO_TASK;
    std::vector<std::uint32_t> replaced;
    std::erase_if(book.running, [&](const Book::Running& task) {
      const auto* row = rowOf(task.id);
      if (!row || row->type != Daily || Book::holds(book.finishedToday, task.id)) return false;
      replaced.push_back(task.id);
      return true;
    });
    if (replaced.empty()) return cspkg::CS_USEITEM_RESULT_NO_TASK;
    drawDaily(player, book, replaced);
    tasks = tell(player);
    return cspkg::CS_USEITEM_RESULT_OK;
  }

  cspkg::CSTaskData tell(Player& player) override {
    cspkg::CSTaskData block;
    for (const Book::Running& task : bookOf(player).running) block.runTask.push_back(tell(player, task));
    tellFinished(player, block.finished, &block.dayTaskFinished);
    return block;
  }

 private:
  const cspkg::CSResTask* rowOf(std::uint32_t id) const { return world().row<cspkg::CSResTask>(id); }

  /// As of today.
  Book& bookOf(Player& player) const {
    // The first call of a day turns the book over and changes running, so an iterator into running
    // is taken only after this call. A new book has day 0 and is filled the same way.
    Book& book = player.of<Book>();
    const std::int64_t today = World::day(world().now());
    if (book.day == today) return book;
    // Set before the draw, because drawDaily() uses it for its seed.
    book.day = today;
    const auto paid = std::exchange(book.finishedToday, {});
    // Drops tasks that have no row any more, which the partition below relies on when it reads the
    // type without a check. Main ones stay with their counts. A daily or pinned one stays only if
    // it was met and not yet claimed.
    std::erase_if(book.running, [&](const Book::Running& task) {
      const auto* row = rowOf(task.id);
      if (!row || row->type == Main) return !row;
      return Book::holds(paid, task.id) ||
             !isMet(player, *row, task);  // what was earned can still be claimed
    });
    drawDaily(player, book);
    for (const auto& row : world().rows<cspkg::CSResTask>()) {
      // One carried over from yesterday is not opened a second time: claimed today, it comes back
      // tomorrow with its counts at zero.
      const bool waits = book.find(row.id) != book.running.end();
      if (row.type == Pinned && row.level <= player.level && !waits) open(book, row);
    }
    // The game shows the last ones first, and not all: those that lead on are to be among them.
    std::ranges::stable_partition(book.running,
                                  [this](const auto& task) { return rowOf(task.id)->type != Main; });
    return book;
  }

  static void open(Book& book, const cspkg::CSResTask& row) {
    book.running.push_back({.id = row.id, .counts = std::vector<std::uint32_t>(row.finishCondition.size())});
  }

  void drawDaily(Player& player, Book& book, const std::vector<std::uint32_t>& replaced = {}) const {
    std::vector<const cspkg::CSResTask*> choice;
    std::size_t has = 0;
    for (const auto& row : world().rows<cspkg::CSResTask>()) {
      if (row.type != Daily) continue;
      if (book.find(row.id) != book.running.end()) {
        ++has;
      } else if (row.level <= player.level) {
        choice.push_back(&row);
      }
    }
    auto chance =
        chanceOf(world(), "tasks", {player.uin, static_cast<std::uint64_t>(book.day), ++book.drawn});
    std::ranges::shuffle(choice, chance);
    // After the shuffle, the replaced ones move to the back and are drawn only when the others run
    // out. Stable, so the shuffled order holds within both groups. With 2001 replaced, one place
    // free and 2001 and 2007 to choose from, 2007 is taken.
    std::ranges::stable_partition(choice, [&](const auto* row) { return !Book::holds(replaced, row->id); });
    for (std::size_t i = 0; has < kMostDaily && i < choice.size(); ++i, ++has) open(book, *choice[i]);
  }

  /// A new club's three are all that there are for it.
  bool hasOtherDaily(const Player& player, Book& book) const {
    return std::ranges::any_of(world().rows<cspkg::CSResTask>(), [&](const auto& row) {
      return row.type == Daily && row.level <= player.level && book.find(row.id) == book.running.end();
    });
  }

  // Each refusal comes before the card is taken, and the card is taken before the book is changed,
  // so a refused request costs neither card nor task.
  std::uint32_t refreshOne(Player& player, std::uint32_t id, std::uint32_t& drawn) const {
    Book& book = bookOf(player);
    const auto* row = rowOf(id);
    const auto task = book.find(id);
    if (!row || row->type != Daily || task == book.running.end() || Book::holds(book.finishedToday, id)) {
      return cspkg::CS_REFRESH_TASK_NO_EXIST;
    }
    if (!hasOtherDaily(player, book)) return cspkg::CS_REFRESH_TASK_NO_TASK;
    if (!player.takeFromBag(TaskRules::kCard, 1)) return cspkg::CS_REFRESH_TASK_NO_GOODS;
    book.running.erase(task);
    drawDaily(player, book, {id});
    // open() appends, and hasOtherDaily() has made sure of something to draw, so the last entry is
    // a new one.
    drawn = book.running.back().id;
    return cspkg::CS_REFRESH_TASK_OK;
  }

  /// The steps of a new player's guide count as done from level 2 on.
  bool isFinished(Player& player, std::uint32_t id) const {
    return id == 0 || (isNewbieTask(id) && player.level > 1) || Book::holds(bookOf(player).finished, id);
  }

  // Only main tasks can be asked for. Money is required, not taken. The new task goes to the end
  // of the book, behind those of the day.
  bool accept(Player& player, std::uint32_t id) const {
    const auto* row = rowOf(id);
    Book& book = bookOf(player);
    if (!row || row->type != Main || row->level > player.level || isFinished(player, id)) return false;
    // preIDforPhone goes before preID wherever it is set. Where both are 0 there is no
    // predecessor, and isFinished() says yes.
    if (!isFinished(player, row->preIDforPhone != 0 ? row->preIDforPhone : row->preID)) return false;
    for (const auto& condition : row->acceptCondition) {
      if (condition.type == cspkg::ACCEPT_EVENT_COMFORT && world().comfort(player) < condition.value) {
        return false;
      }
      if (condition.type == cspkg::ACCEPT_EVENT_MONEY && !player.has(condition.value)) return false;
    }
    // Asked again, because the answer has not arrived: it runs already.
    if (book.find(id) == book.running.end()) open(book, *row);
    return true;
  }

  // --- progress ---

  std::uint32_t progress(Player& player, const cspkg::CSResFinishCondition& condition,
                         std::uint32_t counted) const {
    // What can be read from the player is read anew and the count ignored, so such progress can
    // fall again: money of 900 meets a goal of 800 until 200 of it are spent.
    switch (condition.eventType) {
      case cspkg::FINISH_EVENT_CLUB_LEVEL:
        return player.level;
      case cspkg::FINISH_EVENT_MONEY:
        return player.money;
      case cspkg::FINISH_EVENT_COMFORT:
        return world().comfort(player);
      case cspkg::FINISH_EVENT_EXPANSION:
        return player.expansion;
      case cspkg::FINISH_EVENT_BULIDING:
        return static_cast<std::uint32_t>(std::ranges::count(player.decoration.items, condition.objId,
                                                             [](const auto& piece) { return piece.id; }));
      case cspkg::FINISH_EVENT_HIRE:
        // objId is one more than the worker's number: 1 asks for worker 0. An objId of 0 names
        // nobody and is caught before the subtraction.
        return condition.objId > 0 && world().the<Staff>().hasWorker(player, condition.objId - 1) ? 1 : 0;
      case cspkg::FINISH_EVENT_LEVLEUP_WINE_STORAGE:
      case cspkg::FINISH_EVENT_UNLOCK_WINE:
      case cspkg::FINISH_EVENT_LEVLEUP_WINE:
      case cspkg::FINISH_EVENT_UNLOCK_WINECUP:
        return world().the<Mixing>().progress(player, condition.eventType, condition.objId);
      case cspkg::FINISH_EVENT_INVITE_VAMPIRE:
        // Takes the larger, since happened() counts nothing from before the task was opened:
        // counted 0 with the score reached gives 1, while counted 2 stays 2.
        return std::max(counted, cameToday(player, condition.objId) ? 1u : 0u);
      default:
        return counted;
    }
  }

  /// As the day's stars tell, also for one who came before the task did.
  bool cameToday(const Player& player, std::uint32_t vampire) const {
    return std::ranges::any_of(world().rows<cspkg::CSResNeutralVampireAttr>(), [&](const auto& row) {
      return row.type == vampire && row.needScore <= player.score;
    });
  }

  // All conditions have to hold at the same time. An eventType of 0 asks for nothing, so a row
  // with only such conditions is met at once.
  bool isMet(Player& player, const cspkg::CSResTask& row, const Book::Running& task) const {
    for (std::size_t i = 0; i < row.finishCondition.size(); ++i) {
      const auto& condition = row.finishCondition[i];
      const std::uint32_t counted = i < task.counts.size() ? task.counts[i] : 0;
      if (condition.eventType != 0 && progress(player, condition, counted) < condition.objValue) return false;
    }
    return true;
  }

  // Takes over the game's own counts for events from FULLSCREEN on; for the others the counts made
  // here stand. The numbers replace the old ones, so a repeated report adds nothing.
  bool report(Player& player, const cspkg::CSTask& seen) const {
    Book& book = bookOf(player);
    const auto task = book.find(seen.taskID);
    const auto* row = rowOf(seen.taskID);
    if (task == book.running.end() || !row) return false;
    for (std::size_t i = 0; i < task->counts.size() && i < seen.finishedNum.size(); ++i) {
      if (row->finishCondition[i].eventType >= TaskFinishEvent::FULLSCREEN) {
        task->counts[i] = seen.finishedNum[i];
      }
    }
    return true;
  }

  // --- finishing ---

  std::uint32_t finish(Player& player, const cspkg::CSFinishTaskReq& asked, cspkg::CSFinishTaskRsp& reply) {
    Book& book = bookOf(player);
    const auto* row = rowOf(asked.taskId);
    reply.task.taskID = asked.taskId;
    if (!row) return cspkg::CS_FINISH_TASK_NOT_EXIST;
    const bool today = row->type == Daily || row->type == Pinned;
    // Asked before the search in running: a finished daily one is still found there, and a
    // finished main one is not, which would give NOT_EXIST.
    if (today ? Book::holds(book.finishedToday, row->id) : isFinished(player, row->id)) {
      return cspkg::CS_FINISH_TASK_HAS_FINISHED;
    }
    const auto task = book.find(row->id);
    if (task == book.running.end()) return cspkg::CS_FINISH_TASK_NOT_EXIST;
    // Copied now, since the entry may be erased below and the payment may change what progress()
    // reads.
    reply.task = tell(player, *task);
    // Finish type 1 buys a daily task for gold and skips its conditions; with other kinds it has
    // no effect.
    const bool now = row->type == Daily && asked.finishType == 1;
    // Guide steps pass without a look at their conditions. For an unmet main task the result is OK
    // although nothing was finished, so the bits in reply.finished have to tell the difference.
    if (!now && !isNewbieTask(row->id) && !isMet(player, *row, *task)) {
      // The game then shows what is still missing.
      return today ? cspkg::CS_FINISH_TASK_NOT_SATISFIED : cspkg::CS_FINISH_TASK_RESULT_OK;
    }
    // The last thing that can refuse, so gold is taken only for a task that is then finished.
    if (now && !player.pay(0, TaskRules::kFinishNow)) return cspkg::CS_FINISH_TASK_NOT_ENOUGH_ZB;

    (today ? book.finishedToday : book.finished).push_back(row->id);
    if (row->type != Daily) book.running.erase(task);  // a daily one stays until tomorrow
    if (row->id == TaskRules::kFreeFinish) world().the<Mixing>().finishNow(player);
    pay(player, *row, reply);
    return cspkg::CS_FINISH_TASK_RESULT_OK;
  }

  void pay(Player& player, const cspkg::CSResTask& row, cspkg::CSFinishTaskRsp& reply) {
    if (row.type == Daily) player.earn(dailyMoney(player, row.difficulty));
    // The higher bound is tried first, as a furniture id would also pass for an item: 20005 goes
    // into the storage, 11005 into the bag, and an id from 3 to 10000 brings nothing.
    for (const auto& reward : row.rewards) {
      if (reward.id == Money) {
        if (row.type != Daily) player.earn(reward.value);
      } else if (reward.id == Experience) {
        world().addExp(player, reward.value);
      } else if (reward.id >= FirstFurniture) {
        player.addToStorage(reward.id, reward.value);
        reply.furniture.push_back({.id = reward.id, .quantity = reward.value});
      } else if (reward.id >= FirstItem) {
        player.addToBag(reward.id, reward.value);
        reply.goods.push_back({.id = reward.id, .quantity = reward.value});
      }
    }
  }

  std::uint64_t dailyMoney(Player& player, std::uint32_t difficulty) const {
    const double price = world().the<DrinkIncome>().averagePrice(player);
    return static_cast<std::uint64_t>(world().flow(player) * price * difficulty * 2 / 1000 * 1000);
  }

  /// Gives those of its steps that were still open.
  std::vector<const cspkg::CSResTask*> endGuide(Player& player) const {
    Book& book = bookOf(player);
    std::vector<const cspkg::CSResTask*> open;
    for (std::uint32_t id = kFirstStep; id <= kLastStep; ++id) {
      const auto* row = rowOf(id);
      if (!row || isFinished(player, id)) continue;
      open.push_back(row);
      book.finished.push_back(id);
    }
    std::erase_if(book.running, [](const Book::Running& task) { return isNewbieTask(task.id); });
    return open;
  }

  void skipGuide(Player& player) const {
    // All steps are closed and collected before experience is given. Reaching level 2 in between
    // would make isFinished() true for the rest, and their rewards would be lost. A second request
    // finds no open steps and pays nothing.
    const auto open = endGuide(player);
    for (const auto* row : open) {
      for (const auto& reward : row->rewards) {
        if (reward.id == Experience) world().addExp(player, reward.value);
      }
    }
    if (!open.empty()) player.earn(TaskRules::kSkipped);
  }

  // --- telling ---

  cspkg::CSTask tell(Player& player, const Book::Running& task) const {
    cspkg::CSTask told{.taskID = task.id, .finishedNum = task.counts};
    if (const auto* row = rowOf(task.id)) {
      for (std::size_t i = 0; i < told.finishedNum.size(); ++i) {
        told.finishedNum[i] = progress(player, row->finishCondition[i], task.counts[i]);
      }
    }
    return told;
  }

  void tellFinished(Player& player, std::vector<std::uint32_t>& all,
                    std::vector<std::uint32_t>* today = nullptr) const {
    all.assign(cspkg::CS_MAX_FINISH_TASK_NUM, 0);
    const Book& book = bookOf(player);
    for (const std::uint32_t id : book.finished) setBit(all, id);
    // Set by level as well, since steps passed by reaching level 2 need not be in finished.
    for (std::uint32_t id = kFirstStep; player.level > 1 && id <= kLastStep; ++id) setBit(all, id);
    if (!today) return;
    today->assign(cspkg::CS_MAX_FINISH_DAYTASK_NUM, 0);
    for (const std::uint32_t id : book.finishedToday) setBit(*today, id - TaskRules::kDailyFrom);
  }
};

const Joins<Tasks> joins;

}  // namespace

}  // namespace velora::sandbox
