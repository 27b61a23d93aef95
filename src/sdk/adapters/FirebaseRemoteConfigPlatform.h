/*
 * Declares a remote config platform that starts with the file's values and lays Firebase's over
 * them. Its private methods are the steps of one asynchronous chain, from the SDK start to the
 * activation.
 */
#pragma once
#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"

// Fetches remote config from Firebase. Its values replace those of the file.
class FirebaseRemoteConfigPlatform : public LocalRemoteConfigPlatform {
 public:
  std::string PlatformID() const override { return "Firebase"; }
  void Initialize(const UnifiedConsentStatus& consentStatus) override;
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

 private:
  void FirebaseSDKPostInitialize();
  void OnDefaultsSet();
  void SetValues();
  void DisplayData();
  void FetchDataAsync();
  void FetchComplete(const ServiceOutcome& outcome);
  void OnActivated(const std::string& error);
};
