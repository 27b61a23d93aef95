/*
 * Fixes the operations that an analytics platform has to offer. They are pure virtual, so a
 * platform class that leaves one out cannot be created. TallymetricManager calls Initialize with
 * the first consent status and passes later changes to DataSharableChanged once the platform is
 * initialized. Events arrive either as a finished record through SendEvent or as plain arguments
 * through the named Send methods, from which TallymetricRecordPlatform builds the record itself.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/analytics/AdRecords.h"
#include "sdk/core/analytics/tallymetric/TallymetricTypes.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"
#include "sdk/core/util/SDKLog.h"

// The interface of the maker's analytics service. A module registers its platform under the name "Tallymetric".
class TallymetricPlatformBase : public PlatformBase {
 public:
  using Text = const std::string&;
  using OptionalText = TallymetricData::OptionalText;
  using BundleItems = std::optional<std::vector<TallymetricData::IAPItemData>>;

  // An implementation reports the end of its start-up separately; the dummy platform does so with
  // InitializeFinished before it returns.
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  // TallymetricManager calls this only while IsInitialized is true, so an implementation has to
  // take its first status from Initialize.
  virtual void DataSharableChanged(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void SetLogLevel(SDKLog::Level level) = 0;
  // The record may be a temporary that ends with the call, as it is in TallymetricRecordPlatform.
  // A platform that sends later must write or copy it before returning.
  virtual void SendEvent(const TallymetricData::IAnalyticData& record) = 0;
  // The Text parameters are references as well and may be bound to temporaries, so they must not
  // be kept past the call.
  virtual void SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId,
                              std::optional<float> time, ProgressType progressType,
                              const OptionalText& progressDetail) = 0;
  virtual void SendAdImpressionEvent(Text adName, AdType adType, double cpm, Text cpmCurrency, Text network,
                                     const OptionalText& placementId, const OptionalText& screenName) = 0;
  virtual void SendClickEvent(Text screenName, Text buttonName) = 0;
  virtual void SendConsentEvent(bool isGdprCountry, bool gdpr, bool cmp, Text action, Text type, Text screen) = 0;
  // Neighbouring parameters often share a type, here and in SendGameEventEvent, so the compiler
  // does not notice two swapped arguments. Check the order by name in each override.
  virtual void SendDiffEvent(Text itemId, Text itemType, std::int64_t itemAmount, Text reason, Text reasonAction,
                             std::int64_t lastValue, DiffType diffType, const OptionalText& reasonId,
                             std::optional<std::int64_t> reasonStep, const OptionalText& reasonEventUuid,
                             const OptionalText& transactionId) = 0;
  virtual void SendGameEventEvent(std::int64_t eventId, Text eventType, std::int64_t joinCount, Text joinType,
                                  std::int64_t missionId, Text missionStatus, Text missionType,
                                  std::int64_t totalMissions, std::int64_t claimedMissions) = 0;
  virtual void SendEventJoinEvent(std::int64_t eventId, Text joinType, Text eventType) = 0;
  // The country may be empty; TallymetricRecordPlatform then uses the country of the locale.
  virtual void SendSessionEvent(const TallymetricData::Identifications& identifications, bool isNotificationLogin,
                                Text notificationId, bool isGdprCountry, bool gdpr, bool cmp, Text country,
                                const OptionalText& username, const OptionalText& installSource) = 0;
  virtual void SendSignUpEvent(bool isReferred, Text referenceToken) = 0;
  virtual void SendSocialEvent(Text type, Text action, Text reason, const OptionalText& detail) = 0;
  virtual void SendTutorialEvent(std::int64_t step, Text stepName, Text tutorialName) = 0;
  virtual void SendUpgradeEvent(Text progressionType, std::int64_t progressionId, std::int64_t progressionLevel,
                                UpgradeType upgradeType) = 0;
  virtual void SendAdErrorEvent(Text logType, const TallymetricData::AdErrorMessageData& message) = 0;
  virtual void SendErrorEvent(Text logType, const TallymetricData::ErrorMessageData& message) = 0;
  // receiptInfo must stay out of logs; the dummy platform prints a fixed text in its place.
  virtual void SendIAPEvent(Text productName, Text productId, Text productType, double price, Text receiptInfo,
                            const OptionalText& localCurrency, std::optional<double> localPrice,
                            std::optional<bool> duplicateReceipt, const OptionalText& screenName) = 0;
  // No list and an empty list are different values of items, and an override should keep them
  // apart.
  virtual void SendBundleJoinEvent(Text bundleId, Text bundleType, Text bundleName, Text screen,
                                   const BundleItems& items, const OptionalText& bundleBackendUuid) = 0;
  // Ownership is shared with the caller, so both sides see later changes to the same objects.
  // TallymetricRecordPlatform itself updates the network state in them. Either pointer may be
  // null.
  virtual void SetUserData(std::shared_ptr<TallymetricData::UserData> userData,
                           std::shared_ptr<TallymetricData::UserDataLite> userDataLite) = 0;
  virtual void SetUsername(Text username) = 0;
  virtual void AddOrUpdateAbTestData(const TallymetricData::ABTestData& abTestData) = 0;
  virtual void SendAudioAdMissedOpportunityEvent(
      Text logType, const TallymetricData::AudioAdMissedOpportunityMessageData& message) = 0;
};
