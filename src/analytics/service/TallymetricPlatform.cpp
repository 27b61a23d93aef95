/*
 * Makes the analytics service available to the SDK as one of its platforms. The constructor
 * creates the service if the settings turn it on, and the other methods pass their calls to it.
 * While there is no service, events and A/B data are dropped silently.
 */
#include "analytics/service/TallymetricPlatform.h"

#include "analytics/service/TallymetricLogs.h"
#include "engine/data/Record.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/util/UserUtils.h"

static const Engine::RegisterKind<TallymetricPlatformBase, TallymetricPlatform> tallymetricService("Tallymetric");

TallymetricPlatform::TallymetricPlatform() {
  // A service that already exists is kept, since there may be one in each process.
  if (Settings().isActiveTallymetric && !Tallymetric::Instance()) Tallymetric::Create();
}

// Only marks this platform as ready. The service fetches its configuration by itself, from
// Tallymetric::OnStarted.
void TallymetricPlatform::Initialize(const UnifiedConsentStatus&) {
  SetIsInitialized();
  SDKLog::Info("Tallymetric initializing.");
}

void TallymetricPlatform::SetLogLevel(SDKLog::Level level) {
  if (Tallymetric::Instance()) TallymetricLogs::SetLogLevel(level, false);
}

void TallymetricPlatform::SendEvent(const TallymetricData::IAnalyticData& record) {
  // Each stamp has a new id, so it is taken once for each event.
  if (Tallymetric* service = Tallymetric::Instance())
    service->CacheEvent(GenerateEvent(service->StampGlobalData(), record));
}

void TallymetricPlatform::SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId,
                                         std::optional<float> time, ProgressType progressType,
                                         const OptionalText& progressDetail) {
  // The mark is set before the event goes out, and only if it is still missing.
  if (UserUtils::IsOldUserUsingTempUserId() && !Tallymetric::IsPlayedWithTempUserId())
    Tallymetric::SetIsPlayedWithTempUserId(true);
  TallymetricRecordPlatform::SendLevelEvent(previousLevel, currentLevel, levelId, levelSessionId, time, progressType,
                                            progressDetail);
}

void TallymetricPlatform::AddOrUpdateAbTestData(const TallymetricData::ABTestData& abTestData) {
  if (Tallymetric* service = Tallymetric::Instance()) service->AddOrUpdateABTestData(abTestData);
}

void TallymetricPlatform::RefreshDeviceState() {
  TallymetricRecordPlatform::RefreshDeviceState();
  if (Tallymetric* service = Tallymetric::Instance()) service->RefreshAdvertisingId();
}
