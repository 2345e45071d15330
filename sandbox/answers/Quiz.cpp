// The reciting lady of party rooms asks everybody a question every six minutes. One costs a little stamina,
// and a right answer pays; the tenth and the fifteenth of a day bring a piece of furniture.

#include <algorithm>

#include "app/PartyRules.h"
#include "features/quiz/codes.schema.h"
#include "features/quiz/quiz.schema.h"
#include "features/turntable/TurntableRules.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/TableColumns.h"
#include "sandbox/TableFile.h"
#include "sandbox/Tables.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSActTmpCmd;
using rtppkg::CSPlayer;
using rtppkg::CSTcpPkgBody;

// A minute after a turn of the turntable has begun: then its light does not turn, nor do the games of masquerades
// begin by themselves.
constexpr std::uint32_t kBetween = 2 * TurntableRules::kTurn, kFirst = kBetween + 60;  // s
// Questions asked count towards the limit, answered or not. A right answer at level 7 pays 700.
constexpr std::uint32_t kMostADay = 20, kPays = 100;  // the latter for each level of the club
struct Prize {
  std::uint32_t right, furniture;
};
constexpr Prize kPrizes[] = {{10, 23071}, {15, 28073}};

struct Question {
  std::uint32_t number = 0;
  std::string question, answers;  // the right one first, with commas between
};

// The pointer only selects the type and is not read, so a null one will do. The fields are static
// because the type that is returned goes on referring to them.
const wire::Type& wireType(const Question*) {
  static const wire::Field fields[] = {
      number("number", offsetof(Question, number)),
      text("question", offsetof(Question, question), 200),
      text("answers", offsetof(Question, answers), 400),
  };
  static const wire::Type type = rowType<Question>("Question", fields);
  return type;
}

/// Of a player.
struct Quizzed {
  static constexpr const char* kName = "quiz";
  std::uint32_t asked = 0, right = 0;          // today
  // A question of 0 means that none is waiting.
  std::uint32_t question = 0, rightIndex = 0;  // the one that waits for an answer, from 1
  // A key missing from saved data takes its default.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Quizzed, asked, right, question, rightIndex)
};

// roomSecond picks who is asked, ask leaves the question's number and the place of its right
// option with the player, and answer checks the reply against them.
class QuizAnswers : public Answers {
 public:
  explicit QuizAnswers(World& world) : Answers(world) {
    // ask takes a remainder by the number of rows, so the table needs at least one.
    readTable(dataFolder() / "Questions.table", wireType(static_cast<Question*>(nullptr)), &questions_);
    on(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerReq,
       [this](Room&, CSPlayer& who, const rtppkg::CSAnswerReq& answered) {
         answer(this->world().player(who.uin.low()), answered);
         return true;
       });
  }

  // This also drops a waiting question, so an answer to yesterday's gets the error code.
  void newDay(Player& player) override { player.of<Quizzed>() = {}; }

  void roomSecond(Room& room, std::uint32_t now) override {
    const std::uint32_t since = now - room.info().createTime;
    // The first test must come first, as the unsigned subtraction would wrap below kFirst. With
    // six minutes for kBetween, the questions come at 420, 780 and 1140 s.
    if (since < kFirst || (since - kFirst) % kBetween != 0) return;
    const bool hasLady = std::ranges::any_of(room.data.decorationList.items, PartyRules::isPoet,
                                             &rtppkg::CSTcpClubDecorationItem::id);
    if (!hasLady) return;
    for (const CSPlayer& each : room.members()) {
      if (!livesHere(each.uin.low())) ask(world().player(each.uin.low()), now);
    }
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  void ask(Player& player, std::uint32_t now) {
    Quizzed& quizzed = player.of<Quizzed>();
    // The order matters: whoever has had the day's questions pays no stamina.
    if (quizzed.asked >= kMostADay || !player.spendStamina(1)) return;
    auto chance = chanceOf(world(), "quiz", {player.uin, now});
    const Question& row = questions_[chance() % questions_.size()];
    // Replaces a question still unanswered, so only the latest can be answered.
    quizzed.question = row.number;
    rtppkg::CSOneQuestionRsp told{.questionID = quizzed.question, .question = row.question};
    // "a,b" has size 3: 0 to 1 gives "a", 2 to 3 gives "b", and 4 ends the loop. The min turns "no
    // comma found" into the end of the text.
    for (std::size_t from = 0; from <= row.answers.size();) {
      const std::size_t end = std::min(row.answers.find(',', from), row.answers.size());
      told.option.push_back(row.answers.substr(from, end - from));
      from = end + 1;
    }
    // Copied before the shuffle moves it; its new place, counted from 1, is then looked up by
    // text.
    const std::string right = told.option.front();
    std::ranges::shuffle(told.option, chance);
    quizzed.rightIndex =
        1 + static_cast<std::uint32_t>(std::ranges::find(told.option, right) - told.option.begin());
    told.totoalSelf = kMostADay;
    // The count before this question; the reply to an answer includes it.
    told.alreadyAnwser = quizzed.asked++;
    told.alreadyRight = quizzed.right;
    rooms().tell(player.uin, &CSTcpPkgBody::tmpAct, &CSActTmpCmd::getOneQuestionRsp, std::move(told));
  }

  void answer(Player& player, const rtppkg::CSAnswerReq& answered) {
    Quizzed& quizzed = player.of<Quizzed>();
    // Without the test for 0, a request with questionID 0 would match a player who has no question
    // waiting.
    if (quizzed.question == 0 || answered.questionID != quizzed.question) {
      return rooms().tell(player.uin, &CSTcpPkgBody::tmpAct, &CSActTmpCmd::errorCodeRsp,
                          rtppkg::CS_ACT_TMP_QUESTION_ID_ERROR);
    }
    // Cleared before the answer is judged, so right or wrong there is one try and one payment.
    quizzed.question = 0;
    // 0 means right, 1 wrong.
    rtppkg::CSAnswerRsp result{.result = answered.index != quizzed.rightIndex};
    if (result.result == 0) {
      ++quizzed.right;
      result.money = kPays * player.level;
      player.earn(result.money);
      // right grows by one at a time and is compared for equality, so each prize falls due once a
      // day.
      const auto prize = std::ranges::find(kPrizes, quizzed.right, &Prize::right);
      if (prize != std::end(kPrizes)) {
        result.furnitureID = prize->furniture;
        player.addToStorage(prize->furniture, 1);
      }
    }
    result.totoalSelf = kMostADay;
    result.alreadyAnwser = quizzed.asked;
    result.alreadyRight = quizzed.right;
    rooms().tell(player.uin, &CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerRsp, result);
  }

  std::vector<Question> questions_;
};

const Joins<QuizAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
