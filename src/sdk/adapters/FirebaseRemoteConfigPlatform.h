#pragma once
#include "engine/net/Http.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"

// Fetches remote config from the backend. Its values replace those of the file. They are kept on the device, so the
// next start has them at once, also offline.
class FirebaseRemoteConfigPlatform : public LocalRemoteConfigPlatform {
 public:
  std::string PlatformID() const override { return "Firebase"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

 private:
  void FirebaseSDKPostInitialize();
  void FetchDataAsync();
  void FetchComplete(const Engine::HttpAnswer& answer);
  void Activate(const std::string& json);
  void WriteValues(const Values& served);

  Values _replaced;  // what the settings held before a value of the backend replaced it
};
