#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Event.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(AnalyticPlatform, Facebook, Firebase, GameAnalytics, Tallymetric, Dummy, AnalyticsCacher)
BOOST_DEFINE_ENUM_CLASS(LevelStatus, Fail, Success, Start, Skip, Retry, Halt)

// A service that counts what happens in the game.
class AnalyticsPlatformBase : public Engine::Tracked {
 public:
  using Params = std::vector<std::pair<std::string, std::string>>;

  virtual AnalyticPlatform PlatformID() const = 0;
  virtual std::string UserId() const { return {}; }
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SetUserId(const std::string& /*userId*/) {}
  virtual void SetUserProperty(const std::string& /*propertyName*/, const std::string& /*value*/) {}
  virtual void LogGenericEvent(const std::string& key) { LogGenericEventWithParams(key, {}); }
  virtual void LogGenericEventWithParams(const std::string& /*key*/, const Params& /*params*/) {}

  bool IsInitialized() const { return _isInitialized; }
  Engine::Event<> OnInitializeFinished;

 protected:
  void InitializeFinished() {
    if (!std::exchange(_isInitialized, true)) OnInitializeFinished.Raise();
  }

 private:
  bool _isInitialized = false;
};
