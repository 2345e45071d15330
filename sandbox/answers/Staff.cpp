// The staff: who works at the five posts of a club, for how long, and what they bring it.
//
// One worker a post. Friends cost nothing to hire and a sum to dismiss; assistants take contracts from the
// bag, and are dismissed for nothing. Who has served the time is gone. Another player who is hired gets a
// message with a wage. Six neighbours at most work for other neighbours, each for twelve hours, and then the
// next one does.

#include "sandbox/Staff.h"
#include "sandbox/Members.h"

#include <algorithm>

#include "app/StaffRules.h"
#include "features/messages/codes.schema.h"
#include "features/staff/codes.schema.h"
#include "features/staff/skill.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Mixing.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSHireCmd;
using cspkg::CSHireEmployment;
using cspkg::CSHireSkillUnion;
using cspkg::CSPkgBody;

/// Of the player who hires.
struct Workers {
  static constexpr const char* kName = "staff";
  // No two have the same jobType. takeOn() doesn't check that, so whoever calls it must know that
  // the post is free.
  std::vector<CSHireEmployment> all;
  std::uint32_t tipsSince = 0;                       // when the waiter began to collect; 0 without one
  std::uint32_t skillUses = 0;                       // of bartenders, today
  // Kept after the dancer has gone, since hadLeadDancer() may be asked about a time in the past.
  std::uint32_t dancersSince = 0, dancersUntil = 0;  // when the last lead dancer danced
  // The names are also the keys in the saved JSON; one that is absent gets its default when read.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Workers, all, tipsSince, skillUses, dancersSince, dancersUntil)

  auto at(std::uint32_t job) { return std::ranges::find(all, job, &CSHireEmployment::jobType); }
  bool has(std::uint32_t job) { return at(job) != all.end(); }
};

/// Of the player who was hired last.
struct Hired {
  static constexpr const char* kName = "hired";
  // `until` decides whether this still holds. `by` keeps the last employer even after that and
  // means nothing without it.
  std::uint32_t by = 0, since = 0, until = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Hired, by, since, until)
};

// Hiring a player is written down in two places: in the Workers of the one who hires and in the
// Hired of the one who works. takeOn() and dismiss() change both together. Time limits need no
// such step for Hired, because its `until` runs out by itself, while passTime() clears the
// Workers.
class StaffAnswers : public Answers, public Staff {
 public:
  explicit StaffAnswers(World& world) : Answers(world) {
    on(&CSPkgBody::hire, &CSHireCmd::getHireInfoReq, &CSHireCmd::getHireInfoRsp,
       [this](Player& player, const cspkg::CSHireGetInformationReq&, cspkg::CSHireGetInformationRsp& staff) {
         // 0 when the player works for nobody.
         staff.hiredByUin = wire::UInt64(0, employmentOf(player).by);
         staff.employmentItems = tell(player);
         return true;
       });
    answer(&CSHireCmd::hireFriendReq, &CSHireCmd::hireFriendRsp, &CSHireCmd::hireFriendErrorRsp,
           &StaffAnswers::hireFriend);
    answer(&CSHireCmd::hireNPCReq, &CSHireCmd::hireNPCRsp, &CSHireCmd::hireNPCErrorRsp,
           &StaffAnswers::hireAssistant);
    // Friends and assistants share dismiss(), which tells them apart by the id. The two requests
    // differ only in the kind of answer.
    answer(&CSHireCmd::fireFriendReq, &CSHireCmd::fireFriendRsp, &CSHireCmd::fireFriendErrorRsp,
           &StaffAnswers::dismiss);
    answer(&CSHireCmd::fireNPCReq, &CSHireCmd::fireNPCRsp, &CSHireCmd::fireNPCErrorRsp,
           &StaffAnswers::dismiss);

    on(&CSPkgBody::hireSkill, &CSHireSkillUnion::finishMakingWineReq, &CSHireSkillUnion::finishMakingWineRsp,
       [this](Player& player, const cspkg::CSHireSkillFinishMakingWineReq&,
              cspkg::CSHireSkillFinishMakingWineRsp& reply) {
         reply.result = finishMixing(player);
         // Told after the attempt, so the reply shows the drinks as they are now.
         this->world().the<Mixing>().tellCellar(player, reply.wineQueue, reply.wineCabinet);
         return reply.result == cspkg::CS_HIRE_SKILL_ERROR_OK;
       });
    on(&CSPkgBody::hireSkill, &CSHireSkillUnion::getStartingTimeReq, &CSHireSkillUnion::getStartingTimeRsp,
       [](Player& player, const cspkg::CSHireSkillGetStartingTimeReq&,
          cspkg::CSHireSkillGetStartingTimeRsp& reply) {
         reply.startSkillTime = player.of<Workers>().tipsSince;
         return true;
       });
    on(&CSPkgBody::hireSkill, &CSHireSkillUnion::getFeeReq, &CSHireSkillUnion::getFeeRsp,
       [this](Player& player, const cspkg::CSHireSkillGetFeeReq&, cspkg::CSHireSkillGetFeeRsp& reply) {
         reply.result = collectTips(player, reply.addMoney);
         reply.totalMoney = player.money;
         // Read after collectTips(), which starts the time anew when it pays.
         reply.startSkillTime = player.of<Workers>().tipsSince;
         return reply.result == cspkg::CS_HIRE_SKILL_ERROR_OK;
       });
  }

  void begin(Player& player) override {
    if (roleOf(player.uin) != Role::Midway) return;
    // One whole tip period back, so that the waiter's first tips are ready at once: collectTips()
    // accepts the very moment at which the period is full.
    const std::uint32_t since = world().now() - StaffRules::kTipPeriod;
    const auto friendly = [&](std::uint32_t post, std::uint32_t uin) {
      takeOn(player, post, world().player(uin), since);
    };
    friendly(StaffRules::Dj, 640320007);
    friendly(StaffRules::Bartender, 640320006);
    friendly(StaffRules::LeadDancer, 640320009);
    takeOn(player, StaffRules::Waiter, 8, since);
    takeOn(player, StaffRules::Guard, 9, since);
  }
  void passTime(Player& player, std::uint32_t now) override {
    if (player.of<Workers>().all.empty()) return;
    Workers& staff = player.of<Workers>();
    // Who ends at exactly `now` is gone. The `by` and `until` of a hired player need no change
    // here.
    std::erase_if(staff.all, [now](const auto& worker) { return endOf(worker) <= now; });
    // The waiter may just have been removed. The dancers' times stay, as they describe the past.
    if (!staff.has(StaffRules::Waiter)) staff.tipsSince = 0;
  }
  void newDay(Player& player) override { player.of<Workers>().skillUses = 0; }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.hire.hiredByUin = wire::UInt64(0, employmentOf(player).by);
    club.hire.employmentItems = tell(player);
    club.hireSkill.startSkillTime = player.of<Workers>().tipsSince;
  }
  void comfort(Player& player, GameUser::ComfortParts& parts) override {
    for (const auto& worker : player.of<Workers>().all) {
      // Added to what is there, not set. A worker's share was fixed when he was hired and doesn't
      // follow his later levels.
      parts.hired += static_cast<int>(worker.comfortAddition);
    }
  }

  // --- what others ask ---

  Employment employmentOf(Player& player) override {
    const Hired& hired = player.of<Hired>();
    // A player's contract goes before the neighbours' own turns.
    if (hired.until > world().now()) return {hired.by, hired.since};
    const Employment turn = turnOf(player.uin);
    // After a player's contract has ended, a neighbour doesn't step back into a turn that was
    // already running. If the turn began at 0 and the contract ended at 18,000, he is free until
    // his next turn.
    return turn.since >= hired.until ? turn : Employment{};
  }
  bool hasWorker(Player& player, std::uint32_t job) override { return player.of<Workers>().has(job); }
  bool hadLeadDancer(Player& player, std::uint32_t time) override {
    const Workers& staff = player.of<Workers>();
    // The start belongs to the time and the end doesn't, so a dancer dismissed at 500 had danced
    // at 499 but not at 500.
    return time >= staff.dancersSince && time < staff.dancersUntil;
  }
  cspkg::CSFriendEmploymentInfo shownToVisitors(Player& host) override;

 private:
  /// `call(player, asked, answer)` tells the code that says why not, or nothing when it is done.
  using No = std::optional<std::uint32_t>;
  // Registers one request of hiring or dismissing. The call does the work and gives back a code or
  // nothing; here that becomes the error, or an answer with the new staff, money and comfort. A
  // new request of this kind needs only its own call.
  template <class Request, class Answer, class Error>
  void answer(Request CSHireCmd::*request, Answer CSHireCmd::*answer, Error CSHireCmd::*error,
              No (StaffAnswers::*call)(Player&, const typename Request::Value&)) {
    on(&CSPkgBody::hire, request,
       [=, this](Player& player, const typename Request::Value& asked, cspkg::CSHirePkg& reply) {
         if (const No code = (this->*call)(player, asked)) {
           wire::choose(reply, error).emplace().errorCode = *code;
           return false;
         }
         auto& done = wire::choose(reply, answer).emplace();
         // Everything from here on is read after the call, so the client gets the state that the
         // change has left.
         done.items = tell(player);
         done.totalMoney = player.money;
         // Only some of these answers have a field for gold. The test is made when the template is
         // compiled, and the others skip the line.
         if constexpr (requires { done.totalGold; }) done.totalGold = player.gold;
         done.comfort = this->world().comfort(player);
         return true;
       });
  }

  static std::uint32_t endOf(const CSHireEmployment& worker) {
    // The end is not stored but worked out from the start and the id, so a changed term also holds
    // for those who are already at work.
    return worker.startHireTime + StaffRules::termOf(worker.Id.low());
  }
  static std::vector<CSHireEmployment> tell(Player& player) {
    Workers& staff = player.of<Workers>();
    const auto bartender = staff.at(StaffRules::Bartender);
    // The count of the day lives in Workers and is put into the bartender's entry only here.
    // Dismissing one and hiring another therefore gives no fresh uses.
    if (bartender != staff.all.end()) bartender->skill.useTime = staff.skillUses;
    return staff.all;
  }

  // --- hiring ---

  No hireFriend(Player& player, const cspkg::CSHireHireReq& asked);
  No hireAssistant(Player& player, const cspkg::CSHireHireReq& asked);
  No dismiss(Player& player, const cspkg::CSHireFireReq& asked);
  void takeOn(Player& player, std::uint32_t post, Player& friendly, std::uint32_t since,
              const std::string& shortName = "") const;
  void takeOn(Player& player, std::uint32_t post, std::uint32_t assistant, std::uint32_t since) const;
  static void takeOn(Player& player, CSHireEmployment worker);

  // --- skills ---

  std::uint32_t finishMixing(Player& player) const;
  std::uint32_t collectTips(Player& player, std::uint32_t& money) const;

  // --- neighbours who work for neighbours ---

  static const std::vector<std::uint32_t>& neighbours();
  /// Who works for whom now, of those whom no player has hired.
  Employment turnOf(std::uint32_t uin) const;
};

// --- hiring ---

StaffAnswers::No StaffAnswers::hireFriend(Player& player, const cspkg::CSHireHireReq& asked) {
  const std::uint32_t uin = asked.Id.low();
  // Checked first, because the post is also added to a message code below.
  if (asked.jobType >= StaffRules::kPosts) return cspkg::CS_HIRE_ERROR_INVALID_JOB;
  // Players and assistants use the same kind of id, and this is what keeps the one request from
  // hiring the other's people.
  if (StaffRules::isAssistant(uin)) return cspkg::CS_HIRE_ERROR_PLAYER_TYPE_UNMATCH;
  if (uin == player.uin || !world().knows(uin)) return cspkg::CS_HIRE_ERROR_INVALID_FRIEND;
  Player& friendly = world().player(uin);
  // Someone who hasn't got a character yet would have no look to show at the post.
  if (friendly.character.avatarId == 0) return cspkg::CS_HIRE_ERROR_INVALID_FRIEND;
  // This counts the neighbours' own turns as well, so a neighbour who works for another one can't
  // be hired until the turn is over.
  if (employmentOf(friendly).by != 0) return cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_HIRED;
  if (player.of<Workers>().has(asked.jobType)) return cspkg::CS_HIRE_ERROR_INVALID_JOB;
  takeOn(player, asked.jobType, friendly, world().now(), asked.name);
  // Only real players get a message and a wage.
  if (livesHere(uin)) return std::nullopt;
  // The message codes must follow each other in the order of the posts: post 2 gets
  // CS_MSGTYPE_HIRE_DJ + 2.
  world().the<Postbox>().post(friendly, {.opUin = wire::UInt64(0, player.uin),
                                         .msgType = cspkg::CS_MSGTYPE_HIRE_DJ + asked.jobType,
                                         .itemType = cspkg::CS_MSGITEMTYPE_ITEM,
                                         .itemId = StaffRules::kWage});
  return std::nullopt;
}

StaffAnswers::No StaffAnswers::hireAssistant(Player& player, const cspkg::CSHireHireReq& asked) {
  const std::uint32_t id = asked.Id.low();
  if (asked.jobType >= StaffRules::kPosts) return cspkg::CS_HIRE_ERROR_INVALID_JOB;
  // 0 is refused on its own, whatever isAssistant() says of it.
  if (id == 0 || !StaffRules::isAssistant(id)) return cspkg::CS_HIRE_ERROR_INVALID_NPC;
  if (player.of<Workers>().has(asked.jobType)) return cspkg::CS_HIRE_ERROR_NPC_HAS_BEEN_HIRED;

  const std::uint32_t contract = StaffRules::contractOf(id), needed = StaffRules::contracts(id);
  // No more than needed, so that the rest of the contracts stay in the bag. Gold makes up for
  // those that are lacking: with 3 held of 5 needed, two are paid for and three are taken.
  const std::uint32_t held = std::min(player.inBag(contract), needed);
  const auto* row = world().row<cspkg::CSResPackage>(contract);
  if (!row) return cspkg::CS_HIRE_ERROR_INSUFFICIENT_PROP;
  // Paid before the contracts are taken, so that a refusal leaves the bag as it was. The product
  // is widened, as a count times a price might not fit into 32 bits.
  if (!player.pay(0, std::uint64_t{needed - held} * row->priceInGold)) {
    return cspkg::CS_HIRE_ERROR_INSUFFICIENT_GOLD;
  }
  player.takeFromBag(contract, held);
  takeOn(player, asked.jobType, id, world().now());
  return std::nullopt;
}

void StaffAnswers::takeOn(Player& player, std::uint32_t post, Player& friendly, std::uint32_t since,
                          const std::string& shortName) const {
  const auto rows = world().rows<cspkg::CSResHire>();
  const auto row = std::ranges::find(rows, friendly.level, &cspkg::CSResHire::friendLevel);
  // A shorter name from the request is used only if the real name begins with it: \"Ann\" will do
  // for \"Annabel\". Anything else, or an empty one, gives the full name, so a request can't make
  // up a name.
  CSHireEmployment worker{
      .jobType = post,
      .playerType = cspkg::CS_HIRE_EMPLOYEE_TYPE_FRIEND,
      .Id = wire::UInt64(0, friendly.uin),
      .startHireTime = since,
      .name = friendly.name.starts_with(shortName) && !shortName.empty() ? shortName : friendly.name,
      .characterId = friendly.character.avatarId};
  // A level without a row leaves comfort and the cost of dismissal at their defaults, and the
  // friend is hired all the same.
  if (row != rows.end()) {
    worker.comfortAddition = row->friendComfortAddition;
    worker.fireMoney = row->fireMoney;
  }
  // Replaces whatever contract the friend had before, so hireFriend() first makes sure that none
  // is running.
  friendly.of<Hired>() = {.by = player.uin, .since = since, .until = since + StaffRules::kTerm};
  takeOn(player, std::move(worker));
}

void StaffAnswers::takeOn(Player& player, std::uint32_t post, std::uint32_t assistant,
                          std::uint32_t since) const {
  // No Hired is written, since an assistant is no player and may work in many clubs at once. No
  // fireMoney is set either.
  takeOn(player, {.jobType = post,
                  .playerType = cspkg::CS_HIRE_EMPLOYEE_TYPE_NPC,
                  .Id = wire::UInt64(0, assistant),
                  .startHireTime = since,
                  .comfortAddition = StaffRules::comfortOf(assistant),
                  .name = std::string(StaffRules::nameOf(assistant)),
                  .characterId = StaffRules::assistantLook(post)});
}

// The common end of both ways to hire. It sets the times that hang on certain posts and then adds
// the worker.
void StaffAnswers::takeOn(Player& player, CSHireEmployment worker) {
  Workers& staff = player.of<Workers>();
  if (worker.jobType == StaffRules::Waiter) staff.tipsSince = worker.startHireTime;
  if (worker.jobType == StaffRules::LeadDancer) {
    staff.dancersSince = worker.startHireTime;
    staff.dancersUntil = endOf(worker);
  }
  // Last, because the move empties the worker, and the lines above still read it.
  staff.all.push_back(std::move(worker));
}

StaffAnswers::No StaffAnswers::dismiss(Player& player, const cspkg::CSHireFireReq& asked) {
  Workers& staff = player.of<Workers>();
  const auto worker = staff.at(asked.jobType);
  const bool isFriend = !StaffRules::isAssistant(asked.Id.low());
  // The id must fit too, not only the post. A late request for someone who has left then doesn't
  // dismiss the one who came after him.
  if (worker == staff.all.end() || !(worker->Id == asked.Id)) {
    return isFriend ? cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_FIRED : cspkg::CS_HIRE_ERROR_NPC_HAS_BEEN_FIRED;
  }
  // Nothing has been changed yet, so a player who can't pay keeps the worker.
  if (!player.pay(worker->fireMoney)) return cspkg::CS_HIRE_ERROR_NO_ENOUGH_MONEY_TO_FIRE;
  // employmentOf() asks for an end after now, so the friend is free from this very second.
  if (isFriend) world().player(asked.Id.low()).of<Hired>().until = world().now();
  if (asked.jobType == StaffRules::Waiter) staff.tipsSince = 0;
  // Cut short and not cleared: the time that was danced still counts.
  if (asked.jobType == StaffRules::LeadDancer) staff.dancersUntil = world().now();
  // The iterator is no longer valid after this, so all that needs the worker stands above.
  staff.all.erase(worker);
  return std::nullopt;
}

// --- skills ---

std::uint32_t StaffAnswers::finishMixing(Player& player) const {
  // One use a day for everybody, and more by the member's rights: a right of 1 makes two.
  const std::uint32_t uses = 1 + world().the<Members>().rightsOf(player).mixWineAtOnce;
  Workers& staff = player.of<Workers>();
  if (!staff.has(StaffRules::Bartender)) return cspkg::CS_HIRE_SKILL_ERROR_NO_SKILL;
  if (staff.skillUses >= uses) return cspkg::CS_HIRE_SKILL_ERROR_SKILL_HAS_BEEN_USED;
  if (!world().the<Mixing>().finishNow(player)) return cspkg::CS_HIRE_SKILL_ERROR_NO_MIXING_WINE;
  // Counted only once finishNow() has done something, so an attempt without drinks in the making
  // costs no use.
  ++staff.skillUses;
  staff.at(StaffRules::Bartender)->skill.lastUseSkillTime = world().now();
  return cspkg::CS_HIRE_SKILL_ERROR_OK;
}

std::uint32_t StaffAnswers::collectTips(Player& player, std::uint32_t& money) const {
  Workers& staff = player.of<Workers>();
  if (!staff.has(StaffRules::Waiter)) return cspkg::CS_HIRE_SKILL_ERROR_NO_SKILL;
  // `money` is left as it was on this way out and the one above.
  if (world().now() < staff.tipsSince + StaffRules::kTipPeriod) {
    return cspkg::CS_HIRE_SKILL_ERROR_TIME_DOESNOT_ARRIVE;
  }
  // One fee by the player's level, however long the tips have waited.
  money = world().level(player.level).baseOfFee;
  player.earn(money);
  // From now and not from when the tips were due, so time beyond the period isn't carried over to
  // the next one.
  staff.tipsSince = world().now();
  return cspkg::CS_HIRE_SKILL_ERROR_OK;
}

// --- neighbours ---

const std::vector<std::uint32_t>& StaffAnswers::neighbours() {
  // Built at the first call and kept from then on. turnOf() works with the places in this list, so
  // its order has to stay the same.
  static const std::vector<std::uint32_t> all = [] {
    std::vector<std::uint32_t> uins;
    for (const Person& person : people()) {
      if (isNeighbour(person.uin)) uins.push_back(person.uin);
    }
    return uins;
  }();
  return all;
}

Staff::Employment StaffAnswers::turnOf(std::uint32_t uin) const {
  // Six groups, of each of which one works while the others are free. Their turns end at different times.
  constexpr std::uint32_t kGroups = 6, kApart = StaffRules::kTerm / kGroups;
  const auto& all = neighbours();
  const auto place = static_cast<std::uint32_t>(std::ranges::find(all, uin) - all.begin());
  // The end of the list as a place means that this uin is no neighbour.
  if (place == all.size()) return {};
  // The places go round the groups, and the division rounds up to count a group's members. Of 20
  // neighbours, group 1 has (20 - 1 + 5) / 6 = 4 and group 2 has 23 / 6 = 3. A group that a
  // neighbour was found in has at least one, so the remainder below is never by zero.
  const std::uint32_t group = place % kGroups, members = (all.size() - group + kGroups - 1) / kGroups;
  const std::uint32_t time = world().now() + group * kApart;
  // The number of the term goes round the members. The neighbour at place 13 is member 2 of group
  // 1; with four members he works in the terms whose number leaves 2.
  if (time / StaffRules::kTerm % members != place / kGroups) return {};
  // He works for the next one in the list, and the last one for the first. The start is that of
  // the running term, found by taking off what has passed of it.
  return {all[(place + 1) % all.size()], world().now() - time % StaffRules::kTerm};
}

cspkg::CSFriendEmploymentInfo StaffAnswers::shownToVisitors(Player& host) {
  // For a player's club, this is what visitors see. For a neighbour's it is replaced below by a
  // staff that is made up anew each time.
  std::vector<CSHireEmployment> staff = tell(host);
  if (isNeighbour(host.uin)) {
    // Assistants, the more the larger the club is, and the neighbour who works here now.
    constexpr std::uint32_t kLevelsAPost = 5;
    // A player for this call only, so that takeOn() can be used without writing anything into the
    // neighbour's own staff.
    Player shown(host.uin);
    for (std::uint32_t post = 0; post < StaffRules::kPosts; ++post) {
      // At level 12 the posts 0, 1 and 2 are filled, as 12 is above 0, 5 and 10. The assistants 7,
      // 8 and 9 take turns over the posts.
      if (host.level > post * kLevelsAPost) takeOn(shown, post, 7 + post % 3, world().now());
    }
    for (const std::uint32_t uin : neighbours()) {
      // Through employmentOf() and not turnOf(), so that a neighbour whom a player has hired
      // doesn't show up here as well.
      const Employment employment = employmentOf(world().player(uin));
      if (employment.by != host.uin) continue;
      auto& workers = shown.of<Workers>().all;
      // The post follows from the uin, so the same neighbour is always seen at the same one:
      // 640320008 gives 3 with five posts.
      const std::uint32_t post = uin % StaffRules::kPosts;
      // The assistant gives way to the neighbour, which keeps it at one worker a post.
      std::erase_if(workers, [post](const auto& worker) { return worker.jobType == post; });
      const Player& friendly = world().player(uin);
      workers.push_back({.jobType = post,
                         .playerType = cspkg::CS_HIRE_EMPLOYEE_TYPE_FRIEND,
                         .Id = wire::UInt64(0, uin),
                         .startHireTime = employment.since,
                         .name = friendly.name,
                         .characterId = friendly.character.avatarId});
    }
    staff = shown.of<Workers>().all;
  }
  cspkg::CSFriendEmploymentInfo info;
  for (const auto& worker : staff) {
    // Visitors get only these fields. Comfort, the cost of dismissal and the use of skills remain
    // the owner's business.
    info.employment.push_back({.position = worker.position,
                               .jobType = worker.jobType,
                               .playerType = worker.playerType,
                               .startHireTime = worker.startHireTime,
                               .name = worker.name,
                               .characterId = worker.characterId,
                               .uin = worker.Id});
  }
  return info;
}

const Joins<StaffAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
