/*
 * Turns platform calls into lines of debug text. The overrides pass their own name, through
 * __func__, and their arguments to LogCall, which joins the texts that ArgumentText chooses by the
 * type of each argument. No state is kept between calls, and Initialize is the one operation that
 * does more than log, because it also reports that initialization has finished.
 */
#pragma once
#include "engine/data/EnumWords.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/analytics/records/GlobalData.h"
#include "sdk/core/analytics/records/LogData.h"
#include "sdk/core/analytics/records/SessionRecords.h"
#include "sdk/core/analytics/records/UserData.h"
#include "sdk/core/analytics/tallymetric/TallymetricPlatformBase.h"

// The platform that is used when no analytics module is installed. It writes every call to the debug log.
class DummyTallymetricPlatform : public TallymetricPlatformBase {
 public:
  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    // Of the consent status, just the dataSharable member goes to the log.
    LogCall(__func__, consentStatus.dataSharable);
    // Reported within the same call, as there is nothing to wait for here. Code that waits for the
    // end of initialization depends on it.
    InitializeFinished();
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    LogCall(__func__, consentStatus.dataSharable);
  }
  // The level is logged and not applied: LogCall keeps testing SDKLog::LogLevel, which this call
  // leaves alone.
  void SetLogLevel(SDKLog::Level level) override { LogCall(__func__, level); }
  // The record is passed on by reference, so it is not cut down to its base class on the way to
  // ArgumentText.
  void SendEvent(const TallymetricData::IAnalyticData& record) override { LogCall(__func__, record); }
  void SendLevelEvent(int previousLevel, int currentLevel, Text levelId, Text levelSessionId, std::optional<float> time,
                      ProgressType progressType, const OptionalText& progressDetail) override {
    LogCall(__func__, previousLevel, currentLevel, levelId, levelSessionId, time, progressType, progressDetail);
  }
  void SendAdImpressionEvent(Text adName, AdType adType, double cpm, Text cpmCurrency, Text network,
                             const OptionalText& placementId, const OptionalText& screenName) override {
    LogCall(__func__, adName, adType, cpm, cpmCurrency, network, placementId, screenName);
  }
  void SendClickEvent(Text screenName, Text buttonName) override { LogCall(__func__, screenName, buttonName); }
  void SendConsentEvent(bool isGdprCountry, bool gdpr, bool cmp, Text action, Text type, Text screen) override {
    LogCall(__func__, isGdprCountry, gdpr, cmp, action, type, screen);
  }
  void SendDiffEvent(Text itemId, Text itemType, std::int64_t itemAmount, Text reason, Text reasonAction,
                     std::int64_t lastValue, DiffType diffType, const OptionalText& reasonId,
                     std::optional<std::int64_t> reasonStep, const OptionalText& reasonEventUuid,
                     const OptionalText& transactionId) override {
    LogCall(__func__, itemId, itemType, itemAmount, reason, reasonAction, lastValue, diffType, reasonId, reasonStep,
            reasonEventUuid, transactionId);
  }
  void SendGameEventEvent(std::int64_t eventId, Text eventType, std::int64_t joinCount, Text joinType,
                          std::int64_t missionId, Text missionStatus, Text missionType, std::int64_t totalMissions,
                          std::int64_t claimedMissions) override {
    LogCall(__func__, eventId, eventType, joinCount, joinType, missionId, missionStatus, missionType, totalMissions,
            claimedMissions);
  }
  void SendEventJoinEvent(std::int64_t eventId, Text joinType, Text eventType) override {
    LogCall(__func__, eventId, joinType, eventType);
  }
  void SendSessionEvent(const TallymetricData::Identifications& identifications, bool isNotificationLogin,
                        Text notificationId, bool isGdprCountry, bool gdpr, bool cmp, Text country,
                        const OptionalText& username, const OptionalText& installSource) override {
    LogCall(__func__, identifications, isNotificationLogin, notificationId, isGdprCountry, gdpr, cmp, country, username,
            installSource);
  }
  void SendSignUpEvent(bool isReferred, Text referenceToken) override { LogCall(__func__, isReferred, referenceToken); }
  void SendSocialEvent(Text type, Text action, Text reason, const OptionalText& detail) override {
    LogCall(__func__, type, action, reason, detail);
  }
  void SendTutorialEvent(std::int64_t step, Text stepName, Text tutorialName) override {
    LogCall(__func__, step, stepName, tutorialName);
  }
  void SendUpgradeEvent(Text progressionType, std::int64_t progressionId, std::int64_t progressionLevel,
                        UpgradeType upgradeType) override {
    LogCall(__func__, progressionType, progressionId, progressionLevel, upgradeType);
  }
  void SendAdErrorEvent(Text logType, const TallymetricData::AdErrorMessageData& message) override {
    LogCall(__func__, logType, message);
  }
  void SendErrorEvent(Text logType, const TallymetricData::ErrorMessageData& message) override {
    LogCall(__func__, logType, message);
  }
  // The receipt parameter has no name, so the body cannot use it by accident. The fixed text
  // "(receipt)" takes its place in the line and keeps the later arguments in their positions.
  void SendIAPEvent(Text productName, Text productId, Text productType, double price, Text /*receiptInfo*/,
                    const OptionalText& localCurrency, std::optional<double> localPrice,
                    std::optional<bool> duplicateReceipt, const OptionalText& screenName) override {
    // Receipts must not appear in logs.
    LogCall(__func__, productName, productId, productType, price, "(receipt)", localCurrency, localPrice,
            duplicateReceipt, screenName);
  }
  void SendBundleJoinEvent(Text bundleId, Text bundleType, Text bundleName, Text screen, const BundleItems& items,
                           const OptionalText& bundleBackendUuid) override {
    LogCall(__func__, bundleId, bundleType, bundleName, screen, items, bundleBackendUuid);
  }
  // The pointers are logged by what they point to and released when the call returns, so this
  // platform does not keep the user data alive.
  void SetUserData(std::shared_ptr<TallymetricData::UserData> userData,
                   std::shared_ptr<TallymetricData::UserDataLite> userDataLite) override {
    LogCall(__func__, userData, userDataLite);
  }
  void SetUsername(Text username) override { LogCall(__func__, username); }
  void AddOrUpdateAbTestData(const TallymetricData::ABTestData& abTestData) override { LogCall(__func__, abTestData); }
  void SendAudioAdMissedOpportunityEvent(Text logType,
                                         const TallymetricData::AudioAdMissedOpportunityMessageData& message) override {
    LogCall(__func__, logType, message);
  }

 private:
  // Takes the first argument apart from the rest so that a comma goes between arguments and not
  // before the first. An operation therefore needs at least one argument to be logged this way.
  static void LogCall(const char* operation, const auto& first, const auto&... rest) {
    // Tested before any text is made, so that below the Debug level no record is turned into JSON
    // for a line that would not be shown.
    if (SDKLog::LogLevel < SDKLog::Level::Debug) return;
    // The fold runs from the left: the texts A, B and C become A, then "A, B", then "A, B, C".
    // Each separator is joined to the text after it first.
    const std::string arguments = (ArgumentText(first) + ... + (", " + ArgumentText(rest)));
    SDKLog::Debug(Engine::Format("Dummy {0} triggered with {1} params.", operation, arguments), operation);
  }

  // A record is shown as its JSON, or as the reason why it cannot be written.
  template <class T>
  static std::string ArgumentText(const T& value) try {
    // The first branch that compiles for T is taken, so their order matters. A character array
    // such as "(receipt)" can also be dereferenced, which would yield just its first character, so
    // ToText has to be tried before the dereference. Enumerations get their text from EnumName
    // here, not from the WordsOf lists that records use.
    if constexpr (Engine::DescribedEnum<T>) {
      return Engine::EnumName(value);
    } else if constexpr (requires { Engine::ToText(value); }) {
      return Engine::ToText(value);
    } else if constexpr (requires { *value; }) {
      // Serves optionals and smart pointers. An empty one gives no text but keeps its comma in the
      // line. The content goes through the whole choice again, and an optional bool that holds
      // false counts as filled, so its false is still shown.
      return value ? ArgumentText(*value) : "";
    } else if constexpr (std::is_polymorphic_v<T>) {
      // A class with virtual functions writes itself through its own Write, with a fresh writer so
      // that nothing carries over from an earlier argument.
      Engine::JsonWriter writer;
      return Engine::ToText(value.Write(writer));
    } else {
      // Takes what the earlier branches cannot handle, and leaves the conversion to the engine's
      // JSON support for the type.
      return Engine::WriteJson(value);
    }
  } catch (const Engine::JsonError& error) {
    // Caught for each argument on its own, so one value that cannot be written shows its reason
    // while the others in the line still appear as usual. The error does not reach the caller of
    // the operation.
    return error.what();
  }
};
