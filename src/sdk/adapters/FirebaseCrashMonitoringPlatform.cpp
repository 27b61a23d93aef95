/*
 * Passes the user, keys, lines and exceptions for crash reports to FirebaseCrashClient. Readiness
 * is reported only from the callback of FirebaseSDKController, but the other methods go straight
 * to the client without waiting for it. Each of them calls the client first and logs afterwards.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FirebaseCrashClient.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;

namespace {

class FirebaseCrashMonitoringPlatform : public CrashMonitoringPlatformBase {
 public:
  CrashesPlatform PlatformID() const override { return CrashesPlatform::Firebase; }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    const auto ready = [this] {
      InitializeFinished();
      SDKLog::Info("Firebase, crashlytics initialized.", "Initialize");
    };
    // The consent only goes to the controller; nothing in this class holds back a report because
    // of it.
    FirebaseSDKController::Initialize(consentStatus.dataSharable, Settings(), {this, ready});
  }
  void SetUserId(const std::string& userId) override {
    FirebaseCrashClient::Current().SetUserId(userId);
    SDKLog::Debug("Set user id for Firebase Crashlytics. UserId: " + userId);
  }
  void LogCustomException(const std::string& message) override {
    // The client empties its custom lines with this report, so a line from SetCustomLog appears
    // only in the first exception report after it.
    FirebaseCrashClient::Current().LogException(message);
    SDKLog::Info("Log custom exception for Firebase Crashlytics. exception message: " + message);
  }
  void SetCustomKey(const std::string& key, const std::string& value) override {
    // A key set again replaces its earlier value, and keys stay in all later reports.
    FirebaseCrashClient::Current().SetCustomKey(key, value);
    SDKLog::Info(Format("Set custom key for Firebase Crashlytics. key: {0}, value: {1}", key, value));
  }
  void SetCustomLog(const std::string& message) override {
    // The client keeps only the newest of these lines, up to 10000 characters.
    FirebaseCrashClient::Current().Log(message);
    SDKLog::Info("Set custom log for Firebase Crashlytics crashes. message: " + message);
  }
};

const Engine::RegisterKind<CrashMonitoringPlatformBase, FirebaseCrashMonitoringPlatform> firebaseCrashes("Firebase");

}  // namespace
