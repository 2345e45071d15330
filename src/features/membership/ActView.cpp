/*
 * Shows the first package on offer and fetches it through GiftClaims, whose signal then disables
 * the button.
 */
#include "features/membership/ActView.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/activities/IActivityMgr.h"
#include "features/membership/GiftClaims.h"
#include "features/membership/IMemberGifts.h"
#include "tables/gifts.schema.h"

namespace velora {

bool ActView::isDone() const {
  // Goes by the flag of MemberGifts, while isHide() goes by the list of offers.
  return !rt::the<MemberGifts>().hasActivity;
}

bool ActView::isHide() const {
  return g_activityMgr->getCurActivity().empty();
}

void ActView::onCompCreated() {
  const auto offered = g_activityMgr->getCurActivity();
  // front() needs at least one offer.
  if (offered.empty()) return;
  const auto& package = *offered.front();
  _curActid = package.id;
  label_actname->setText(package.name);
  label_actdescribe->setText(package.desc);
  label_actContent->setText(package.content);
  group_content->setVisible(true);
  // The id is kept in a member because the handler runs long after the local list is gone.
  button_ok->setClickHandler([this] { rt::the<GiftClaims>().fetchPackage(_curActid); });
  button_ok->greyWhile(rt::the<GiftClaims>().fetching());
  rt::the<GiftClaims>().packageCame.listen(scope, [this] { button_ok->setDisabled(true); });
}

}  // namespace velora
