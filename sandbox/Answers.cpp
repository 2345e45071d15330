#include "sandbox/Answers.h"

namespace velora::sandbox {

const Answers::Answer* Answers::answerTo(const cspkg::CSPkg& asked) const {
  for (const Request& request : requests_) {
    if (request.isMeant(asked)) return &request.answer;
  }
  return nullptr;
}

std::vector<MakeAnswers>& allAnswers() {
  static std::vector<MakeAnswers> all;
  return all;
}

}  // namespace velora::sandbox
