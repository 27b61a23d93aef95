/*
 * Shows the ribbon when a badge has a text or contents, and hides it otherwise.
 */
#include "store/shop/BadgeController.h"

#include "engine/assets/RegisterComponent.h"
#include "store/purchases/StoreUtils.h"

ENGINE_COMPONENT(BadgeController);

void BadgeController::SetBadge(const Iap::BadgeInfo* badgeInfo) {
  const bool isShown = badgeInfo && (!badgeInfo->text.empty() || !badgeInfo->contents.empty());
  badge->SetActive(isShown);
  if (!isShown) return;
  const std::string title = StoreUtils::GetBadgeTitleFromContent(badgeInfo).value_or("");
  // The title from the contents wins, and the plain text fills in when it is missing or empty.
  badgeText->text = title.empty() ? badgeInfo->text : title;
}
