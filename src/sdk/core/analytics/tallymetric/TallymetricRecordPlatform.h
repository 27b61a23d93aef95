/*
 * Declares the layer between typed analytics calls and the platforms that deliver them. The Send
 * methods take an event's values as plain arguments, while the user data comes separately through
 * SetUserData and belongs to no single event. GenerateEvent takes the container and the record
 * through the same IAnalyticData interface and returns an optional, so a caller must test the
 * result before using it. Derived classes can call GenerateEvent and override RefreshDeviceState,
 * but the stored user data is private and out of their reach.
 */
#pragma once
#include "engine/data/JsonValue.h"
#include "sdk/core/analytics/tallymetric/TallymetricPlatformBase.h"

// The base of platforms that keep or send events. It turns each typed operation into its record, passes that to
// SendEvent, and builds envelopes with the current user data.
class TallymetricRecordPlatform : public TallymetricPlatformBase {
 public:
  // An empty time means that none was given, which a plain 0 could not tell apart from a level
  // that took no time.
  void SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId, std::optional<float> time,
                      ProgressType progressType, const OptionalText& progressDetail) override;
  void SendAdImpressionEvent(Text adName, AdType adType, double cpm, Text cpmCurrency, Text network,
                             const OptionalText& placementId, const OptionalText& screenName) override;
  void SendClickEvent(Text screenName, Text buttonName) override;
  // Three bools are followed by three texts, so the compiler accepts swapped arguments silently. A
  // caller must keep exactly this order.
  void SendConsentEvent(bool isGdprCountry, bool gdpr, bool cmp, Text action, Text type, Text screen) override;
  // The last four parameters may be empty. An empty reasonStep stays distinct from step 0.
  void SendDiffEvent(Text itemId, Text itemType, std::int64_t itemAmount, Text reason, Text reasonAction,
                     std::int64_t lastValue, DiffType diffType, const OptionalText& reasonId,
                     std::optional<std::int64_t> reasonStep, const OptionalText& reasonEventUuid,
                     const OptionalText& transactionId) override;
  void SendGameEventEvent(std::int64_t eventId, Text eventType, std::int64_t joinCount, Text joinType,
                          std::int64_t missionId, Text missionStatus, Text missionType, std::int64_t totalMissions,
                          std::int64_t claimedMissions) override;
  void SendEventJoinEvent(std::int64_t eventId, Text joinType, Text eventType) override;
  void SendSessionEvent(const TallymetricData::Identifications& identifications, bool isNotificationLogin,
                        Text notificationId, bool isGdprCountry, bool gdpr, bool cmp, Text country,
                        const OptionalText& username, const OptionalText& installSource) override;
  void SendSignUpEvent(bool isReferred, Text referenceToken) override;
  void SendSocialEvent(Text type, Text action, Text reason, const OptionalText& detail) override;
  void SendTutorialEvent(std::int64_t step, Text stepName, Text tutorialName) override;
  void SendUpgradeEvent(Text progressionType, std::int64_t progressionId, std::int64_t progressionLevel,
                        UpgradeType upgradeType) override;
  void SendAdErrorEvent(Text logType, const TallymetricData::AdErrorMessageData& message) override;
  void SendErrorEvent(Text logType, const TallymetricData::ErrorMessageData& message) override;
  // duplicateReceipt has three states: true, false and not given. The local currency and the local
  // price are separate options, so an implementation cannot take one for granted when it gets the
  // other.
  void SendIAPEvent(Text productName, Text productId, Text productType, double price, Text receiptInfo,
                    const OptionalText& localCurrency, std::optional<double> localPrice,
                    std::optional<bool> duplicateReceipt, const OptionalText& screenName) override;
  void SendBundleJoinEvent(Text bundleId, Text bundleType, Text bundleName, Text screen, const BundleItems& items,
                           const OptionalText& bundleBackendUuid) override;
  void SendAudioAdMissedOpportunityEvent(Text logType,
                                         const TallymetricData::AudioAdMissedOpportunityMessageData& message) override;
  void SetUserData(std::shared_ptr<TallymetricData::UserData> userData,
                   std::shared_ptr<TallymetricData::UserDataLite> userDataLite) override;

 protected:
  // Asks the device for what the player may have changed in its settings. Consent and session events tell it.
  virtual void RefreshDeviceState();

  // Logs the error and gives nothing when a record breaks one of its rules.
  std::optional<Engine::JsonValue> GenerateEvent(const TallymetricData::IAnalyticData& container,
                                                 const TallymetricData::IAnalyticData& record);

 private:
  // Both pointers start out null. Shared ownership keeps the objects alive here even after the
  // caller lets go of its own pointers.
  std::shared_ptr<TallymetricData::UserData> _userData;
  std::shared_ptr<TallymetricData::UserDataLite> _userDataLite;
};
