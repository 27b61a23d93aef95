/*
 * Defines how the notification manager and a push service talk to each other. The manager calls
 * the public methods, which record the state and then call hooks that an adapter may override. In
 * the other direction, the adapter hands over tokens and messages through `TokenReceived` and
 * `MessageReceived`, which raise the events.
 */
#pragma once
#include <map>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"
#include "sdk/core/notification/GameNotificationChannel.h"

// An adapter for a push message service.
class RemoteNotificationPlatformBase : public PlatformBase {
 public:
  using Data = std::map<std::string, std::string>;
  using Channels = std::vector<GameNotificationChannel>;

  virtual std::string PlatformID() const { return "Dummy"; }
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SubscribeNotificationChannels(const Channels& /*channels*/) {}
  virtual void UnsubscribeNotificationChannels(const Channels& /*channels*/) {}

  bool IsEnabled() const { return _isEnabled; }
  bool IsAuthorized() const { return _isAuthorized; }
  void OnIsEnabledChanged(bool enabled);
  void Authorized();
  void Unauthorized();

  const std::string& RegistrationToken() const { return _token; }
  Engine::Event<std::string> OnTokenReceived;
  Engine::Event<Data> OnMessageReceived;

 protected:
  RemoteNotificationPlatformBase();

  // Runs on each call of `Authorized`, even if the adapter was authorized before, so an override
  // has to tolerate repeats.
  virtual void OnAuthorized() {}
  virtual void OnUnauthorized() {}
  void TokenReceived(const std::string& token);
  void MessageReceived(const Data& data) { OnMessageReceived.Raise(data); }

 private:
  // Authorization is not saved, so a new adapter starts without it.
  bool _isEnabled, _isAuthorized = false;
  std::string _token;
};
