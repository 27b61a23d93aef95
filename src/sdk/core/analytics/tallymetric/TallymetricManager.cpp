/*
 * Chooses the platform when the manager is constructed and passes start-up and consent changes on
 * to it.
 */
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"

#include "sdk/core/Modules.h"
#include "sdk/core/analytics/tallymetric/DummyTallymetricPlatform.h"

using namespace Brivanta::MarketingSDK::Core;

// The module type registered as "Tallymetric" is looked up first, and DummyTallymetricPlatform is
// the fallback type for the creation.
TallymetricManager::TallymetricManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::SDKInitialize),
      _platform(GenericUtilities::CreateInstanceFromTypeName<TallymetricPlatformBase, DummyTallymetricPlatform>(
          GenericUtilities::GetModuleClassType<TallymetricPlatformBase>("Tallymetric"))) {
  SDKLog::Info("Tallymetric Manager created.", ".ctor");
}

void TallymetricManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  SDKLog::Info("Initializing Tallymetric Manager.");
  _platform->Initialize(consentStatus);
}

void TallymetricManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  // A change that comes before the platform is initialized is not forwarded; Initialize brings a
  // consent status of its own.
  if (IsInitialized()) _platform->DataSharableChanged(consentStatus);
}

// The cast gives null for another platform type, which converts to false.
bool TallymetricManager::IsDummy() const { return dynamic_cast<const DummyTallymetricPlatform*>(_platform.get()); }
