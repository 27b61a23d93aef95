#pragma once
#include <map>
#include <optional>
#include <string>

#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/util/SDKLog.h"

// The calls that the adapters make to the Firebase client libraries. All answers arrive on the main thread.
class FirebaseClient {
 public:
  static FirebaseClient& Current();
  virtual ~FirebaseClient() = default;

  // Answers with the reason why the libraries cannot be used, or with an empty text.
  virtual void CheckAndFixDependencies(const Engine::Action<std::string>& done) = 0;
  virtual void SetLogLevel(SDKLog::Level level) = 0;
  virtual void GetInstallationId(const Engine::Action<std::string>& done) = 0;
  virtual void GetInstallationToken(const Engine::Action<std::string>& done) = 0;

  virtual void SetAnalyticsCollectionEnabled(bool isEnabled) = 0;
  virtual void LogEvent(const std::string& name, const AnalyticsPlatformBase::Params& params) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};

class FirebaseCrashClient {
 public:
  static FirebaseCrashClient& Current();
  virtual ~FirebaseCrashClient() = default;

  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
  virtual void Log(const std::string& line) = 0;  // for the next report
  virtual void LogException(const std::string& message) = 0;
};

// What the device shows of a push message.
struct FirebaseNotification {
  std::string Title, Body;
  std::optional<std::string> ChannelId;
};

// A push message. Without a notification it is only for the game.
struct FirebaseMessage {
  std::map<std::string, std::string> Data;
  std::optional<FirebaseNotification> Notification;
  std::string From;
  std::optional<std::string> Link;
};

class FirebaseMessagingClient {
 public:
  // How a request has ended.
  struct Outcome {
    bool IsCanceled = false;
    std::vector<std::string> Errors;
  };

  static FirebaseMessagingClient& Current();
  virtual ~FirebaseMessagingClient() = default;

  Engine::Event<std::string> TokenReceived;
  Engine::Event<std::optional<FirebaseMessage>> MessageReceived;

  virtual void SetTokenRegistrationOnInitEnabled(bool isEnabled) = 0;
  virtual void GetToken(const Engine::Action<std::string, Outcome>& done) = 0;
  virtual void Subscribe(const std::string& topic, const Engine::Action<Outcome>& done) = 0;
  virtual void Unsubscribe(const std::string& topic, const Engine::Action<Outcome>& done) = 0;
};
