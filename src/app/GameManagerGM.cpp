// Developers' commands: the server reads the text and says which of the player's numbers it changed.

#include <sstream>

#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/gm.schema.h"
#include "runtime/text/Markup.h"

namespace velora {

// The front of the list is the line under way, so a list that is not empty means one is still
// running, and a new text is then dropped as a whole.
void GameManager::GMCall(const std::string& text) {
  if (!InterfaceMgr::g_config->config.debugMode || !gmCallList_.empty()) return;
  std::istringstream lines(text);
  // Only a carriage return splits: a text with CR and LF between a and b gives a, and then b with
  // the line feed still before it.
  for (std::string line; std::getline(lines, line, '\r');) gmCallList_.push_back(line);
  // Noted now, because the list is empty by the time the closing message is decided on.
  gmMany_ = gmCallList_.size() > 1;
  if (!gmCallList_.empty()) sendGMLine();
}

void GameManager::sendGMLine() {
  ask(scope_, &cspkg::CSPkgBody::gm, &cspkg::CSGMUnion::gmReq, {.cmd = gmCallList_.front()},
      &cspkg::CSGMUnion::gmRsp, [this](const cspkg::CSGMCmdRsp* answer) {
        if (!answer) {
          // Emptying the whole list drops the lines after the failed one and lets GMCall() accept
          // a new text.
          const std::string line = std::exchange(gmCallList_, {}).front();
          InterfaceMgr::g_boxes->showUIOK("gm指令没有执行：" + rt::escapeMarkup(line));
          return;
        }
        gmCallList_.pop_front();
        onGMAnswer(*answer);
        if (!gmCallList_.empty()) {
          sendGMLine();
        } else if (gmMany_) {
          InterfaceMgr::g_boxes->showUIOK("gm指令列表发送完毕");
        }
      });
}

void GameManager::onGMAnswer(const cspkg::CSGMCmdRsp& answer) {
  // These are the type numbers of the answer, counted from 0, so the order matters.
  enum Kind {
    GM_CMD_ADDEXP,
    GM_CMD_ADDCOMFORT,
    GM_CMD_ADDCLUBLEVLE,
    GM_CMD_CHANGECLUBLEVEL,
    GM_CMD_ADDZB,
    GM_CMD_ADDMONEY,
    GM_CMD_ADDSP,
    GM_CMD_ADDSCORE = 13,  // those between change nothing here
  };
  GameUser& user = *InterfaceMgr::g_user;
  // This is the new total even for the kinds named ADD: experience 1 and an answer of 15 give 15,
  // not 16.
  const int value = static_cast<int>(answer.value);
  switch (answer.type) {
    case GM_CMD_ADDEXP:
      user.setExp(value);
      break;
    case GM_CMD_ADDCOMFORT:
      user.setComfort(value);
      break;
    case GM_CMD_ADDCLUBLEVLE:
    case GM_CMD_CHANGECLUBLEVEL:
      user.setExp(user.clubExp, value);
      break;
    case GM_CMD_ADDZB:
      user.setGold(answer.value);
      break;
    case GM_CMD_ADDMONEY:
      user.setMoney(answer.value);
      break;
    case GM_CMD_ADDSP:
      user.setHP(value);
      break;
    case GM_CMD_ADDSCORE:
      user.evaluation = value;
      fire(EventDef::UI_UPDATE_EVALUTION);
      break;
    default:
      break;
  }
}

}  // namespace velora
