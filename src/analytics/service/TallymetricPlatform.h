/*
 * Declares the platform through which the SDK's analytics calls reach the service. It overrides
 * the point where a finished record is sent, and leaves the building of most records to its base
 * class.
 */
#pragma once
#include "analytics/service/Tallymetric.h"
#include "sdk/core/analytics/tallymetric/TallymetricRecordPlatform.h"

// Connects the SDK to the analytics service.
class TallymetricPlatform : public TallymetricRecordPlatform {
 public:
  TallymetricPlatform();

  void Initialize(const UnifiedConsentStatus& consentStatus) override;
  // Nothing to do here: TallymetricAdapter subscribes to the consent manager itself and reports
  // the changes as events.
  void DataSharableChanged(const UnifiedConsentStatus&) override {}
  void SetLogLevel(SDKLog::Level level) override;
  void SendEvent(const TallymetricData::IAnalyticData& record) override;
  void SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId, std::optional<float> time,
                      ProgressType progressType, const OptionalText& progressDetail) override;
  // Static in the service, so it needs no instance.
  void SetUsername(Text username) override { Tallymetric::SetUsername(username); }
  void AddOrUpdateAbTestData(const TallymetricData::ABTestData& abTestData) override;

 protected:
  void RefreshDeviceState() override;
};
