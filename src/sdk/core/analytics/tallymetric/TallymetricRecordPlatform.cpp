/*
 * Builds a typed record from the plain arguments of each named Send call and hands it to
 * SendEvent, so that all events take one path. The consent and session events also carry device
 * state, which is refreshed just before their records are built. GenerateEvent is the step from
 * record to JSON: it combines a container, the record and the user data that SetUserData stored,
 * and gives an empty result when the JSON cannot be written.
 */
#include "sdk/core/analytics/tallymetric/TallymetricRecordPlatform.h"

#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/analytics/records/EventBuilder.h"
#include "sdk/core/analytics/records/LogData.h"
#include "sdk/core/analytics/records/PlayRecords.h"
#include "sdk/core/analytics/records/SessionRecords.h"
#include "sdk/core/analytics/records/UserData.h"
#include "sdk/core/util/UserUtils.h"

using namespace TallymetricData;

namespace {

// Reads the stored status without asking the system, so RefreshDeviceState should run before it.
bool AreNotificationsEnabled() { return UserUtils::NotificationStatus == UserUtils::PermissionStatus::Authorized; }

// A status other than Denied and Authorized is reported as NotDetermined, including any that
// UserUtils may add later.
ATTStatus UserAttStatus() {
  switch (UserUtils::GetIDFAStatus()) {
    case UserUtils::PermissionStatus::Denied: return ATTStatus::Denied;
    case UserUtils::PermissionStatus::Authorized: return ATTStatus::Authorized;
    default: return ATTStatus::NotDetermined;
  }
}

}  // namespace

// The returned status is dropped. The call is made for its effect on UserUtils, where
// AreNotificationsEnabled reads the status.
void TallymetricRecordPlatform::RefreshDeviceState() { UserUtils::GetNotificationStatus(); }

void TallymetricRecordPlatform::SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId,
                                               std::optional<float> time, ProgressType progressType,
                                               const OptionalText& progressDetail) {
  // The record is a temporary that lives until SendEvent returns. The same holds for the records
  // of the other Send methods below.
  SendEvent(LevelData(previousLevel, currentLevel, levelId, levelSessionId, time, progressType, progressDetail));
}

void TallymetricRecordPlatform::SendAdImpressionEvent(Text adName, AdType adType, double cpm, Text cpmCurrency,
                                                      Text network, const OptionalText& placementId,
                                                      const OptionalText& screenName) {
  SendEvent(AdImpressionData(adName, adType, cpm, cpmCurrency, network, placementId, screenName));
}

void TallymetricRecordPlatform::SendClickEvent(Text screenName, Text buttonName) {
  SendEvent(ClickData(screenName, buttonName));
}

void TallymetricRecordPlatform::SendConsentEvent(bool isGdprCountry, bool gdpr, bool cmp, Text action, Text type,
                                                 Text screen) {
  // Must come before the next line, where AreNotificationsEnabled is evaluated as an argument of
  // the record.
  RefreshDeviceState();
  SendEvent(ConsentData(isGdprCountry, gdpr, cmp, AreNotificationsEnabled(), UserAttStatus(), action, type, screen));
}

void TallymetricRecordPlatform::SendDiffEvent(Text itemId, Text itemType, std::int64_t itemAmount, Text reason,
                                              Text reasonAction, std::int64_t lastValue, DiffType diffType,
                                              const OptionalText& reasonId, std::optional<std::int64_t> reasonStep,
                                              const OptionalText& reasonEventUuid, const OptionalText& transactionId) {
  // The arguments follow the order of the record's constructor. Several neighbours share a type,
  // so a swap would compile and put values under the wrong names.
  SendEvent(DiffData(itemId, itemType, itemAmount, reason, reasonAction, lastValue, diffType, reasonId, reasonStep,
                     reasonEventUuid, transactionId));
}

void TallymetricRecordPlatform::SendGameEventEvent(std::int64_t eventId, Text eventType, std::int64_t joinCount,
                                                   Text joinType, std::int64_t missionId, Text missionStatus,
                                                   Text missionType, std::int64_t totalMissions,
                                                   std::int64_t claimedMissions) {
  // Five of the nine arguments are 64-bit integers and four are texts, so the order needs the same
  // care as in DiffData.
  SendEvent(EventData(eventId, eventType, joinCount, joinType, missionId, missionStatus, missionType, totalMissions,
                      claimedMissions));
}

void TallymetricRecordPlatform::SendEventJoinEvent(std::int64_t eventId, Text joinType, Text eventType) {
  SendEvent(EventJoinData(eventId, joinType, eventType));
}

void TallymetricRecordPlatform::SendSessionEvent(const Identifications& identifications, bool isNotificationLogin,
                                                 Text notificationId, bool isGdprCountry, bool gdpr, bool cmp,
                                                 Text country, const OptionalText& username,
                                                 const OptionalText& installSource) {
  // Needed for the notification state in the record, as in SendConsentEvent.
  RefreshDeviceState();
  // The caller supplies the identifications, consent flags and names, while the address, system
  // version, notification state and tracking status are read here at the time of the call. A
  // non-empty country is used as given: "FR" stays "FR", while an empty one with a locale country
  // of "DE" gives "DE".
  SendEvent(SessionData(DeviceUtils::IPAddress, identifications, isNotificationLogin, notificationId,
                        country.empty() ? UserUtils::GetLocaleCountry() : country,
                        DeviceUtils::OperatingSystemVersion(), AreNotificationsEnabled(), isGdprCountry, gdpr, cmp,
                        UserAttStatus(), username, installSource));
}

void TallymetricRecordPlatform::SendSignUpEvent(bool isReferred, Text referenceToken) {
  // Uses the address that DeviceUtils holds at this moment; no refresh is made for it here.
  SendEvent(SignUpData(DeviceUtils::IPAddress, isReferred, referenceToken));
}

void TallymetricRecordPlatform::SendSocialEvent(Text type, Text action, Text reason, const OptionalText& detail) {
  SendEvent(SocialData(type, action, reason, detail));
}

void TallymetricRecordPlatform::SendTutorialEvent(std::int64_t step, Text stepName, Text tutorialName) {
  SendEvent(TutorialData(step, stepName, tutorialName));
}

void TallymetricRecordPlatform::SendUpgradeEvent(Text progressionType, std::int64_t progressionId,
                                                 std::int64_t progressionLevel, UpgradeType upgradeType) {
  SendEvent(UpgradeData(progressionType, progressionId, progressionLevel, upgradeType));
}

void TallymetricRecordPlatform::SendAdErrorEvent(Text logType, const AdErrorMessageData& message) {
  // The ad error, error and audio ad messages share the LogData record and differ in the type of
  // the message. The logType is passed through without being compared with that type.
  SendEvent(LogData(logType, message));
}

void TallymetricRecordPlatform::SendErrorEvent(Text logType, const ErrorMessageData& message) {
  SendEvent(LogData(logType, message));
}

void TallymetricRecordPlatform::SendIAPEvent(Text productName, Text productId, Text productType, double price,
                                             Text receiptInfo, const OptionalText& localCurrency,
                                             std::optional<double> localPrice, std::optional<bool> duplicateReceipt,
                                             const OptionalText& screenName) {
  // Here the receipt does become part of the record, unlike in the dummy platform, so this record
  // must not be printed to a log.
  SendEvent(IAPData(productName, productId, productType, price, receiptInfo, localCurrency, localPrice,
                    duplicateReceipt, screenName));
}

void TallymetricRecordPlatform::SendBundleJoinEvent(Text bundleId, Text bundleType, Text bundleName, Text screen,
                                                    const BundleItems& items, const OptionalText& bundleBackendUuid) {
  SendEvent(BundleJoinData(bundleId, bundleType, bundleName, screen, items, bundleBackendUuid));
}

void TallymetricRecordPlatform::SendAudioAdMissedOpportunityEvent(Text logType,
                                                                  const AudioAdMissedOpportunityMessageData& message) {
  SendEvent(LogData(logType, message));
}

void TallymetricRecordPlatform::SetUserData(std::shared_ptr<UserData> userData,
                                            std::shared_ptr<UserDataLite> userDataLite) {
  // Both pointers are replaced on each call, so a null argument clears the stored one. The
  // parameters are copies already, and moving them avoids another change of the reference counts.
  _userData = std::move(userData);
  _userDataLite = std::move(userDataLite);
}

// Returns the finished event, or an empty optional when a value cannot be written. The caller has
// to test the result before using it.
std::optional<Engine::JsonValue> TallymetricRecordPlatform::GenerateEvent(const IAnalyticData& container,
                                                                          const IAnalyticData& record) {
  // The network can change after SetUserData, so it is read again for each event. A record whose
  // network_reachability is unset stays without one. The update is made in the shared objects, so
  // the caller that supplied them sees it too. The cast gives both pointers one type, which the
  // braced list needs, and leaves a null pointer null.
  for (UserData* data : {_userData.get(), static_cast<UserData*>(_userDataLite.get())})
    if (data && data->network_reachability) data->network_reachability = Engine::DeviceState::Current().network;
  // A new builder for each event, so that no data of an earlier record can stay in it.
  EventBuilder builder;
  builder.SetContainerData(container);
  // The user data goes in as raw pointers, so ownership stays with the two fields, which must not
  // be replaced before ToJObject is done.
  builder.AddEventData(record).AddDependencies(record, _userData.get(), _userDataLite.get());
  // JsonError is what WordList::Write throws for an enumeration value without a word, for example.
  // It ends here as a log line and an empty result, so one bad value costs this event and does not
  // stop the caller. Other exceptions pass through.
  try {
    return builder.ToJObject();
  } catch (const Engine::JsonError& error) {
    SDKLog::Error(error.what());
    return {};
  }
}
