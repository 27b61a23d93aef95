#pragma once
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

namespace Brivanta::MarketingSDK::Core {

// When a manager begins: at the start, with the first connection, or when the player has said what is allowed.
enum class ManagerInitializeTime { SDKInitialize, Connection, Consent };

// One service of the maker. All of them are made at the start, in a fixed order, and begin in three waves.
class ManagerBase : public Engine::Service {
 public:
  explicit ManagerBase(Engine::Loop& loop, ManagerInitializeTime initializeTime = ManagerInitializeTime::SDKInitialize,
                       float initializeDelay = -1)
      : Service(loop), InitializeTime(initializeTime), InitializeDelay(initializeDelay) {}

  const ManagerInitializeTime InitializeTime;
  const float InitializeDelay;  // seconds after its wave; -1: none

  virtual void Initialize(const UnifiedConsentStatus& /*consentStatus*/, bool /*isFirstSession*/,
                          Engine::DateTime /*firstSessionTime*/) {}
  virtual void OnDataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void OnRemoteConfigLoaded() {}
  virtual void OnApplicationFocus(bool /*hasFocus*/) {}
  virtual void OnApplicationPause(bool /*isPaused*/) {}
};

}  // namespace Brivanta::MarketingSDK::Core
