#include "store/shop/BadgeController.h"

#include "engine/assets/RegisterComponent.h"
#include "store/purchases/StoreUtils.h"

ENGINE_COMPONENT(BadgeController);

void BadgeController::SetBadge(const Iap::BadgeInfo* badgeInfo) {
  const bool isShown = badgeInfo && (!badgeInfo->text.empty() || !badgeInfo->contents.empty());
  badge->SetActive(isShown);
  if (!isShown) return;
  const std::string title = StoreUtils::GetBadgeTitleFromContent(badgeInfo).value_or("");
  badgeText->text = title.empty() ? badgeInfo->text : title;
}

void BadgeController::PrintBadgeInfo(const Iap::BadgeInfo& badgeInfo) {
  Log::Info("badgeInfo.type : {}", badgeInfo.type);
  Log::Info("badgeInfo.text : {}", badgeInfo.text);
  for (const Iap::BadgeContent& content : badgeInfo.contents)
    Log::Info("BadgeInfo.content : {}-{}", content.lang, content.title);
}
