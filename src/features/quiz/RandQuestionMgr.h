#pragma once

// The quiz at parties: now and then the reciting lady asks everybody in the room a question. The server knows
// the right answer, and what it brings. A question waits until the player has finished another game.

#include <string>
#include <vector>

#include "base/Scope.h"
#include "features/quiz/quiz.schema.h"

namespace velora {

class RandQuestionMgr {
 public:
  static constexpr int ITEM_NUM = 4;
  static constexpr int kGivesUp = 5;

  struct Question {
    std::uint32_t curQuestionID = 0;
    std::string curAsk;
    std::vector<std::string> curContent;
  };
  Question curQuestion;
  // Today.
  std::uint32_t maxQuestionCanAnswer = 0, questionAnswered = 0, questionRight = 0;

  RandQuestionMgr();

  /// Takes a question as if it had come, without what it costs.
  void ask(const rtppkg::CSOneQuestionRsp& question);
  /// The first option is 1.
  void answer(std::uint32_t question, int option);

 private:
  void onAnswer(const rtppkg::CSAnswerRsp& result);
  void show();

  bool isOpen_ = false;  // has no answer yet
  Scope window_, scope_;
};

}  // namespace velora
