/*
 * Asks the server about the gifts of two festivals and passes the answers on as events. Both use
 * the same query, told apart by an act code that each callback compares before it uses the answer.
 * Mid-Autumn can also be claimed, which hands over furniture; the National Day only fills its two
 * fields, which must be set before the event so that listeners read the new values.
 */
#include "features/activities/FestivalGifts.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/UnsavedFurniture.h"
#include "core/EventCenter.h"
#include "features/membership/codes.schema.h"
#include "features/membership/gifts.schema.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

using cspkg::CSPkgBody;
using cspkg::CSVIPGiftUnion;

void MidAutumnActivity::getGiftStatus() {
  ask(scope_, &CSPkgBody::vipGift, &CSVIPGiftUnion::queryActReq, cspkg::CS_AUTUMN_DAY_ACT,
      &CSVIPGiftUnion::queryActRsp, [](const cspkg::CSQueryActRsp* state) {
        if (state && state->type == cspkg::CS_AUTUMN_DAY_ACT) {
          fire(EventDef::UI_MIDAUTUMN_UPDATE, state->enable == 1);
        }
      });
}

void MidAutumnActivity::reqGetGift() {
  act(scope_, &CSPkgBody::vipGift, &CSVIPGiftUnion::getActReq, cspkg::CS_AUTUMN_DAY_ACT,
      &CSVIPGiftUnion::getActRsp,
      {.busy = &claiming_,
       .take =
           [](const cspkg::CSGetActRsp& gift) {
             MsgBox::ShowMsgBox("领取成功，【吟诗女郎家俱】已经放入您的仓库");
             receiveFurniture(GDef::POEM_FRN_TEMP_ID, 1, gift.endtime);
             // The gift is now gone, so listeners learn it without another query.
             fire(EventDef::UI_MIDAUTUMN_UPDATE, false);
           },
       .refused = [](wire::Said said) -> std::string {
         return said.code == cspkg::CS_ERROR_AUTUMN_DAY_NO_IN_TIME ? "现在是非活动期间哦"
                : said.code == cspkg::CS_ERROR_AUTUMN_DAY_ALREADY_GET ? "您已领取过该礼品了，不要混水摸鱼喔"
                                                                      : "领取失败";
       }});
}

void NationalDayActivity::getGiftInfo() {
  ask(scope_, &CSPkgBody::vipGift, &CSVIPGiftUnion::queryActReq, cspkg::CS_NATIONAL_DAY_ACT,
      &CSVIPGiftUnion::queryActRsp, [this](const cspkg::CSQueryActRsp* state) {
        if (!state || state->type != cspkg::CS_NATIONAL_DAY_ACT) return;
        // The index counts from 0, so the first gift becomes 1 and 0 stays free for "no answer
        // yet".
        lastPos = state->index + 1;
        // Seconds to ms, widened first: 1'349'000'000 * 1000 would not fit into 32 bits.
        lastGetTime = std::int64_t{state->beginTime} * 1000;
        fire(EventDef::UI_NATIONAL_UPDATE);
      });
}

}  // namespace velora
