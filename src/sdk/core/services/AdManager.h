#pragma once
#include <string>

#include "engine/base/Event.h"
#include "sdk/core/ManagerBase.h"

namespace Brivanta::MarketingSDK::Core::Ads {

// Films that the player watches for a reward.
class AdManager : public ManagerBase {
 public:
  explicit AdManager(Engine::Loop& loop) : ManagerBase(loop, ManagerInitializeTime::Consent) {}
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;

  // Tells whether it was watched to the end.
  void ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin, const std::string& screen = {});
  Engine::Event<> OnRewardedShowed, OnInitializeFinished;
  std::string PlatformId() const;
};

}  // namespace Brivanta::MarketingSDK::Core::Ads
