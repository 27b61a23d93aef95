#pragma once
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

namespace Brivanta::MarketingSDK::Core {

// When a manager is initialized: at SDK start, on the first connection, or after the player's consent choice.
enum class ManagerInitializeTime { SDKInitialize, Connection, Consent };

// The base of the SDK's managers. All are created at start-up in a fixed order, and initialized in three waves.
class ManagerBase : public Engine::Service {
 public:
  explicit ManagerBase(Engine::Loop& loop, ManagerInitializeTime initializeTime = ManagerInitializeTime::SDKInitialize,
                       float initializeDelay = -1)
      : Service(loop), InitializeTime(initializeTime), InitializeDelay(initializeDelay) {}

  const ManagerInitializeTime InitializeTime;
  const float InitializeDelay;  // seconds after its wave; -1 for no delay

  virtual void Initialize(const UnifiedConsentStatus& /*consentStatus*/, bool /*isFirstSession*/,
                          Engine::DateTime /*firstSessionTime*/) {}
  virtual void OnDataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void OnRemoteConfigLoaded() {}
  virtual void OnApplicationFocus(bool /*hasFocus*/) {}
  virtual void OnApplicationPause(bool /*isPaused*/) {}
};

}  // namespace Brivanta::MarketingSDK::Core
