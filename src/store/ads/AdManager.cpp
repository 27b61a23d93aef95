/*
 * Listens for requests for rewarded ads and hands them to the marketing SDK with their callback,
 * the enum name of their origin and the screen id in snake case.
 */
#include "store/ads/AdManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "foundation/signals/StoreSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AdManager.h"

ENGINE_COMPONENT(AdManager);

void AdManager::OnCreated() {
  Singleton::OnCreated();
  // Only the singleton's instance listens, so a duplicate does not request the ad again.
  if (IsInstance()) Signals::Get<RequestRewardedAd>().AddListener(this, &AdManager::ShowRewardedAd);
}

void AdManager::ShowRewardedAd(const RewardedAdRequest& request) {
  MarketingSDK::Ads().ShowRewarded(request.Callback, Engine::EnumName(request.AdOrigin),
                                   TallymetricEventHelper::ToSnakeCase(request.ScreenId).value_or(""));
}
